#pragma once

/// Every table that the client loads: `INDEXED(table, key column)`, or `PLAIN(table)` when the master table keeps no
/// index of it.
#define TABLE_SET(INDEXED, PLAIN)                                                                                      \
    INDEXED(Actor, ID)                                                                                                 \
    INDEXED(ActorAttr, ID)                                                                                             \
    INDEXED(ActorBattleLv, ID)                                                                                         \
    PLAIN(ActorCall)                                                                                                   \
    INDEXED(ActorLevelUp, Level)                                                                                       \
    INDEXED(ActorStar, ID)                                                                                             \
    INDEXED(Attribute, ID)                                                                                             \
    INDEXED(BossHpNum, ID)                                                                                             \
    INDEXED(BossStage, ID)                                                                                             \
    INDEXED(Buff, ID)                                                                                                  \
    INDEXED(Equip, ID)                                                                                                 \
    INDEXED(Event, ID)                                                                                                 \
    INDEXED(Global, ID)                                                                                                \
    PLAIN(Iap)                                                                                                         \
    INDEXED(Item, ID)                                                                                                  \
    INDEXED(LanguageBase, ID)                                                                                          \
    INDEXED(Language_ChineseSimplified, ID)                                                                            \
    INDEXED(Language_English, ID)                                                                                      \
    INDEXED(LogServer, ID)                                                                                             \
    INDEXED(Monster, ID)                                                                                               \
    INDEXED(Npc, NpcId)                                                                                                \
    INDEXED(PassiveSkill, ID)                                                                                          \
    INDEXED(PassiveSkillPool, ID)                                                                                      \
    INDEXED(Skill, ID)                                                                                                 \
    INDEXED(SkillBulletCommon, ID)                                                                                     \
    INDEXED(SkillBulletHole, ID)                                                                                       \
    INDEXED(SkillBulletLinear, ID)                                                                                     \
    INDEXED(SkillBulletNways, ID)                                                                                      \
    INDEXED(SkillBulletParabola, ID)                                                                                   \
    INDEXED(SkillBulletRandom, ID)                                                                                     \
    INDEXED(SkillBulletSin, ID)                                                                                        \
    INDEXED(SkillBulletSpiral, ID)                                                                                     \
    INDEXED(SkillBulletSpiralNway, ID)                                                                                 \
    INDEXED(SkillBulletType0, ID)                                                                                      \
    INDEXED(SkillBulletType1, ID)                                                                                      \
    PLAIN(SkillBulletType10)                                                                                           \
    INDEXED(SkillBulletType2, ID)                                                                                      \
    INDEXED(SkillBulletType3, ID)                                                                                      \
    INDEXED(SkillBulletType4, ID)                                                                                      \
    INDEXED(SkillBulletType5, ID)                                                                                      \
    INDEXED(SkillBulletType6, ID)                                                                                      \
    INDEXED(SkillBulletType7, ID)                                                                                      \
    INDEXED(SkillBulletType8, ID)                                                                                      \
    INDEXED(SkillBulletType9, ID)                                                                                      \
    INDEXED(SkillCall, CallID)                                                                                         \
    INDEXED(SkillDamage, ID)                                                                                           \
    INDEXED(SkillMove, ID)                                                                                             \
    INDEXED(SkillTimeLine, ID)                                                                                         \
    INDEXED(Sound, ID)                                                                                                 \
    INDEXED(Stage, ID)                                                                                                 \
    INDEXED(StageLevel, ID)                                                                                            \
    INDEXED(StageLevelUp, ID)                                                                                          \
    INDEXED(Store, ID)                                                                                                 \
    INDEXED(World, ID)
