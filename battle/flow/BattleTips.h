#pragma once

#include "engine/core/Callback.h"

/// The short messages of the battle's flow, by the ids of their language texts.
struct BattleTips {
    static constexpr int BattleOver = 50047;
    static constexpr int ChooseSkill = 50048;
    // What a mode is about.
    static constexpr int CoinTrial = 51001;
    static constexpr int TankTrial = 51002;
    static constexpr int EquipmentTrial = 51003;
    static constexpr int OpenBox = 51004;
    static constexpr int UpShoot = 51005;
    static constexpr int Defense = 51006;
    static constexpr int TalentBoss = 51008;

    static constexpr int Cleared = 52005;
    static constexpr int TrialTimeOut = 52006;
    static constexpr int TalentTimeOut = 51009;
    static constexpr int SpecialLevelStart = 52009;
    static constexpr int SpecialLevelEnd = 52010;
    // The tutorial writes these on the ground.
    static constexpr int HowToMove = 125005;
    static constexpr int TeamJoined = 125008;

    /// In the tips panel, which closes itself.
    static void Show(int languageId, const Engine::Action& whenClosed = {});
    /// At the heroes' start, until the level is left.
    static void WriteOnGround(int languageId);
};
