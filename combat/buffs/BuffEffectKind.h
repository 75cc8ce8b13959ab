#pragma once

/// What a buff does: a `Buff` row's `AttriID`. BuffKinds.cpp names the class of each.
enum class BuffEffectKind {
    None = 0,
    Frozen = 1,
    Paralysis = 2,
    Attribute = 3,
    DamageImmune = 4,
    Shield = 5,
    ChangeHp = 6,
    ConditionAttribute = 7,
    SaveLife = 8,
    EncircleBulletSpeed = 9,
    LimitShield = 10,
    ReboundDamage = 11,
    ShareDamage = 12,
    ChangeMp = 13,
    MarkOverlayNumToNewBuff = 14,
};

/// The mark that a buff puts on its bearer, for damage bonuses and conditions.
enum class BuffStatus { None = -1, Burnning = 1, SlowDown = 2 };
