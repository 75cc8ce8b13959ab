#pragma once

#include "engine/core/Math.h"

namespace LumoFramework {

struct GameConst {
    /// Turns the tables' thousandths (milliseconds, rates per mille) into units.
    static constexpr float MilliValue = 0.001f;
    /// Turns move speeds, which tables give in tenths, into units.
    static constexpr float TenthValue = 0.1f;

    static constexpr char LuaBundleName[] = "lua_common.motor3d";

    // Blackboard variables that behaviour trees and their tasks share.
    static constexpr char BBParameterTarget[] = "Target";
    static constexpr char BBParameterDestination[] = "Destination";
    static constexpr char BBParameterSkillId[] = "SkillId";
    static constexpr char BBParameterPickUp[] = "PickUp";
    static constexpr char BBParameterThrow[] = "Throw";
    static constexpr char BBParameterPush[] = "Push";
    static constexpr char BBParameterTargetPosition[] = "TargetPosition";
    static constexpr char BBParameterBody[] = "Body";

    /// This blueprint layer of a tile map bounds the battle.
    static constexpr char BattleLayerName[] = "Pa_Inside";
    /// The path graphs of ground units and of flying ones.
    static constexpr char AStarPathLandGraph[] = "Land";
    static constexpr char AStarPathFlyGraph[] = "Fly";

    /// The blood-bag rune.
    static constexpr char Rune_Blood_Name[] = "prefab_Rune_7007";
    static constexpr int Rune_Blood_Id = 7007;

    // Where a hero follows the main one, by team size and place in the team. All others follow at the zero offset.
    static constexpr Engine::Vec3 SubHeroOffset_2_2{1.4f, 0, 0};
    static constexpr Engine::Vec3 SubHeroOffset_3_2{-0.693f, 0, -1.2f};
    static constexpr Engine::Vec3 SubHeroOffset_3_3{0.693f, 0, -1.2f};
};

} // namespace LumoFramework
