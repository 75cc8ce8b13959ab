#pragma once

#include <cstdint>

// clang-format off
/// The attributes that only serve their bearer: name, id, and whether an addition stops at 0. Chances, bonuses and
/// resistances are per mille.
#define SOLO_ATTRIBUTES(X)                                                                                             \
    X(Hp, 1, true)                                                                                                     \
    X(Atk, 2, true)                                                                                                    \
    X(AtkRange, 3, false)                                                                                              \
    X(AtkSpeed, 4, true)          /* milliseconds between two shots */                                                 \
    X(MoveSpeed, 5, true)         /* tenths of a unit a second */                                                      \
    X(CritRes, 7, false)          /* taken off the attacker's critical chance */                                       \
    X(ParryDmg, 10, true)         /* how much of a hit a parry takes away */                                           \
    X(Dodge, 11, true)                                                                                                 \
    X(PointRate, 18, false)       /* for the scripts alone */                                                          \
    X(RestoreHp, 19, false)       /* strengthens the heals that one gets */                                            \
    X(BattleExpRate, 20, false)                                                                                        \
    X(MonsterDmgRate, 26, false)  /* against enemies that are no bosses */                                             \
    X(EleFireRes, 35, true)                                                                                            \
    X(EleIceRes, 36, true)                                                                                             \
    X(EleThunderRes, 37, true)                                                                                         \
    X(EleCorrodeRes, 38, true)                                                                                         \
    X(BaseMp, 44, false)          /* skill energy at the start */                                                      \
    X(RestoreMp, 45, false)       /* skill energy a second */                                                          \
    X(BurningDmgRate, 51, false)  /* against whoever burns */                                                          \
    X(SlowDownDmgRate, 52, false) /* against whoever is slowed */

/// The attributes with a twin, named "Team…", which every tank of the team gets. A twin has no floor.
#define TWINNED_ATTRIBUTES(X)                                                                                          \
    X(Crit, 6, true)                                                                                                   \
    X(CritDmg, 8, true)          /* the whole factor of a critical hit, not what it adds */                            \
    X(Parry, 9, true)                                                                                                  \
    X(DmgRate, 12, false)                                                                                              \
    X(DmgReduce, 13, false)                                                                                            \
    X(HpRate, 14, false)                                                                                               \
    X(AtkRate, 15, false)                                                                                              \
    X(AtkSpeedRate, 16, false)                                                                                         \
    X(MoveSpeedRate, 17, false)                                                                                        \
    X(AirDmgRate, 21, false)     /* this and the next four: against that sort of victim */                             \
    X(GroundDmgRate, 22, false)                                                                                        \
    X(LongDmgRate, 23, false)                                                                                          \
    X(ShortDmgRate, 24, false)                                                                                         \
    X(BossDmgRate, 25, false)                                                                                          \
    X(EleFireRate, 31, true)                                                                                           \
    X(EleIceRate, 32, true)                                                                                            \
    X(EleThunderRate, 33, true)                                                                                        \
    X(EleCorrodeRate, 34, true)                                                                                        \
    X(CureHpRate, 40, false)     /* strengthens the heals that one gives */                                            \
    X(GeneralDmgRate, 41, false) /* for `DamageType::Normal` */                                                        \
    X(SkillDmgRate, 42, false)   /* for `DamageType::Initiative` */                                                    \
    X(MpRate, 43, false)         /* speeds up `RestoreMp` */
// clang-format on

/// The 64 whole numbers that `AttributeBaseData` and `AttrItemData` have in common.
struct AttributeValues {
#define ATTRIBUTE_FIELD(name, id, hasFloor) std::int64_t name = 0;
#define ATTRIBUTE_TWIN_FIELD(name, id, hasFloor) std::int64_t Team##name = 0;
    SOLO_ATTRIBUTES(ATTRIBUTE_FIELD)
    TWINNED_ATTRIBUTES(ATTRIBUTE_FIELD)
    TWINNED_ATTRIBUTES(ATTRIBUTE_TWIN_FIELD)
#undef ATTRIBUTE_FIELD
#undef ATTRIBUTE_TWIN_FIELD

    /// Field by field, without floors.
    void Add(const AttributeValues& other);
};
