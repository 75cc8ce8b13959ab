#pragma once

#include "combat/attributes/AttributeValues.h"
#include "engine/core/Object.h"

struct ActorBusinessData;

/// The ids by which tables and scripts name attributes (`AttributeConst::Atk`, `AttributeConst::TeamCrit`), and the
/// table codes that the damage formula tells apart.
struct AttributeConst {
    static void Describe(Engine::TypeBuilder<AttributeConst>& type);

    /// From an attribute's id to its team twin's.
    static constexpr int TeamOffset = 100;

#define ATTRIBUTE_ID(name, id, hasFloor) static constexpr int name = id;
#define ATTRIBUTE_TWIN_ID(name, id, hasFloor) static constexpr int Team##name = TeamOffset + id;
    SOLO_ATTRIBUTES(ATTRIBUTE_ID)
    TWINNED_ATTRIBUTES(ATTRIBUTE_ID)
    TWINNED_ATTRIBUTES(ATTRIBUTE_TWIN_ID)
#undef ATTRIBUTE_ID
#undef ATTRIBUTE_TWIN_ID

    // An actor's `PosType`.
    static constexpr int AirNpc = 1;
    static constexpr int GroundNpc = 2;
    // An actor's `AtkType`.
    static constexpr int MeleeAttackNpc = 1;
    static constexpr int LongRangeAttackNpc = 2;
    // An actor's `ActorType`.
    static constexpr int NormalNpc = 2;
    static constexpr int EliteNpc = 3;
    static constexpr int BossNpc = 4;
    static constexpr int MinionNpc = 8;

    static constexpr int EleTypeFire = 1;
    static constexpr int EleTypeIce = 2;
    static constexpr int EleTypeThunder = 3;
    static constexpr int EleTypeCorrode = 4;

    // The modes of a damage row's `DmgAddPer`: a bonus at low health, at high health, and for each step of health lost.
    static constexpr int DmageFactorType1 = 1;
    static constexpr int DmageFactorType2 = 2;
    static constexpr int DmageFactorType3 = 3;
};

/// False for null.
bool IsBoss(const ActorBusinessData* actor);
