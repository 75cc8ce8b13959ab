/*
 * Keeps the ids of the shared data objects in one list and turns them into compile-time constants.
 * MODEL_CONSTANTS applies the macro it is given to each pair of name and number, so names and
 * values for any other use can come from the same list. The numbers are the keys of the data
 * manager: the settings go under 999, the player record under 1000 and the device record under
 * 1001. They run without a gap from 1 to 47 and from 999 to 1005. Two entries with the same number
 * would compile, yet share one place in the data manager, so a new entry needs an unused number.
 */
#pragma once

/// Every id of a shared data object, as `X(name, id)`. Scripts use the names, oddities included. Nothing is stored
/// under `SCENEDATTLE_DATA`.
#define MODEL_CONSTANTS(X)                                                                                             \
    X(SKILLLIST_DATA, 1)                                                                                               \
    X(SKILLTIMELINELIST_DATA, 2)                                                                                       \
    X(ACTOR_DATA, 3)                                                                                                   \
    X(SKILLBULLETCOMMON_DATA, 4)                                                                                       \
    X(SKILLMOVE_DATA, 5)                                                                                               \
    X(SCENEDATTLE_DATA, 6)                                                                                             \
    X(ACTORSTAR_DATA, 7)                                                                                               \
    X(ACTORATTR_DATA, 8)                                                                                               \
    X(ACTORLEVELUP_DATA, 9)                                                                                            \
    X(ATTRIBUTE_DATA, 10)                                                                                              \
    X(BUFF_DATA, 11)                                                                                                   \
    X(STAGEWORLD_DATA, 12)                                                                                             \
    X(MONSTER_DATA, 13)                                                                                                \
    X(WORLDBUSINESS_DATA, 14)                                                                                          \
    X(SKILLBULLETHOLE_DATA, 15)                                                                                        \
    X(SKILLBULLETlINEAR_DATA, 16)                                                                                      \
    X(SKILLBULLETNWAYS_DATA, 17)                                                                                       \
    X(SKILLBULLETRANDOM_DATA, 18)                                                                                      \
    X(SKILLBULLETSIN_DATA, 19)                                                                                         \
    X(SKILLBULLETSPIRAL_DATA, 20)                                                                                      \
    X(SKILLDAMAGE_DATA, 21)                                                                                            \
    X(SKILLBULLETPARABOLA_DATA, 22)                                                                                    \
    X(SKILLBULLETTYPE0_DATA, 23)                                                                                       \
    X(SKILLBULLETTYPE1_DATA, 24)                                                                                       \
    X(SKILLBULLETTYPE2_DATA, 25)                                                                                       \
    X(SKILLBULLETTYPE3_DATA, 26)                                                                                       \
    X(SKILLBULLETTYPE4_DATA, 27)                                                                                       \
    X(SKILLBULLETTYPE5_DATA, 28)                                                                                       \
    X(SKILLBULLETTYPE6_DATA, 29)                                                                                       \
    X(SKILLBULLETTYPE7_DATA, 30)                                                                                       \
    X(GLOBAL_DATA, 31)                                                                                                 \
    X(PASSIVESKILL_DATA, 32)                                                                                           \
    X(BOSSHPNUM_DATA, 33)                                                                                              \
    X(NPC_DATA, 34)                                                                                                    \
    X(SKILLBULLETTYPE8_DATA, 35)                                                                                       \
    X(STORE_DATA, 36)                                                                                                  \
    X(PASSIVESKILLPOOL_DATA, 37)                                                                                       \
    X(ITEM_DATA, 38)                                                                                                   \
    X(SKILLCALL_DATA, 39)                                                                                              \
    X(STAGE_LEVEL_UP_DATA, 40)                                                                                         \
    X(SKILLBULLETTYPE9_DATA, 41)                                                                                       \
    X(ACTORBATTLELV_DATA, 42)                                                                                          \
    X(ACTORCALL_DATA, 43)                                                                                              \
    X(IAP_DATA, 44)                                                                                                    \
    X(SKILLBULLETSPIRALNWAY_DATA, 45)                                                                                  \
    X(Sound_DATA, 46)                                                                                                  \
    X(SKILLBULLETTYPE10_DATA, 47)                                                                                      \
    X(SETTING_DATA, 999)                                                                                               \
    X(PLAYER_DATA, 1000)                                                                                               \
    X(USER_DEVICE_DATA, 1001)                                                                                          \
    X(QORVEL_ATTRIBUTE_DATA, 1002)                                                                                     \
    X(LOGSERVER_DATA, 1003)                                                                                            \
    X(EQUIP_DATA, 1004)                                                                                                \
    X(EVENT_DATA, 1005)

/// The ids under which the data manager keeps the look-ups and the other shared data objects.
struct ModelConst {
// MODEL_CONSTANT(ACTOR_DATA, 3) becomes static constexpr int ACTOR_DATA = 3; and brings its own
// semicolon, which is why the list has no separators. Such members are implicitly inline, so the
// header can be included in many source files without a definition elsewhere. Being constant
// expressions, they also work in a static_assert, as ConfigLoader does with Sound_DATA. In the
// list, each line but the last must end in a backslash, and a comment with two slashes would
// swallow the entries after it, because lines are joined before comments are removed.
#define MODEL_CONSTANT(name, id) static constexpr int name = id;
    // Declares one member for each entry; a name used twice fails to compile here. An id can't be
    // worked out from a bullet type's number: types 0 to 7 have 23 to 30, but type 8 has 35, type
    // 9 has 41 and type 10 has 47, while 23 + 8 = 31 is GLOBAL_DATA. Use the names instead. They
    // are case-sensitive, as in SKILLBULLETlINEAR_DATA with its small l, and changing a spelling
    // breaks the scripts that use it. The helper macro is removed right after this, but
    // MODEL_CONSTANTS stays defined for whoever includes the header.
    MODEL_CONSTANTS(MODEL_CONSTANT)
#undef MODEL_CONSTANT
};
