/*
 * Turns a row's kind number into a pooled buff object of the matching class. BuffSystem asks for
 * one whenever it attaches a buff, starts it, and gives it back to the pool some time after its
 * end.
 */
#include "combat/buffs/BuffKinds.h"

#include "combat/buffs/AttributeBuffs.h"
#include "combat/buffs/Buff_EncircleBulletSpeed.h"
#include "combat/buffs/Buff_MarkOverlayNumToNewBuff.h"
#include "combat/buffs/GuardBuffs.h"
#include "combat/buffs/PeriodicBuffs.h"
#include "combat/buffs/ShieldBuffs.h"
#include "combat/buffs/StunBuffs.h"
#include "framework/core/RefPool.h"

using namespace LumoFramework;

std::shared_ptr<BuffBase> AcquireBuff(BuffEffectKind kind) {
    // Each label is the class's own constant, so two classes that claim the same number fail to
    // compile.
    switch (kind) {
    // Kind 0 is a real buff, which can still carry a tint, an effect and a status mark.
    case BuffEffectKind::None: return RefPool::Acquire<BuffBase>();
    case Buff_Frozen::Kind: return RefPool::Acquire<Buff_Frozen>();
    case Buff_Paralysis::Kind: return RefPool::Acquire<Buff_Paralysis>();
    case Buff_Attribute::Kind: return RefPool::Acquire<Buff_Attribute>();
    case Buff_DamageImmune::Kind: return RefPool::Acquire<Buff_DamageImmune>();
    case Buff_Shield::Kind: return RefPool::Acquire<Buff_Shield>();
    case Buff_ChangeHp::Kind: return RefPool::Acquire<Buff_ChangeHp>();
    case Buff_ConditionAttribute::Kind: return RefPool::Acquire<Buff_ConditionAttribute>();
    case Buff_SaveLife::Kind: return RefPool::Acquire<Buff_SaveLife>();
    case Buff_EncircleBulletSpeed::Kind: return RefPool::Acquire<Buff_EncircleBulletSpeed>();
    case Buff_LimitShield::Kind: return RefPool::Acquire<Buff_LimitShield>();
    case Buff_ReboundDamange::Kind: return RefPool::Acquire<Buff_ReboundDamange>();
    case Buff_ShareDamage::Kind: return RefPool::Acquire<Buff_ShareDamage>();
    case Buff_ChangeMp::Kind: return RefPool::Acquire<Buff_ChangeMp>();
    case Buff_MarkOverlayNumToNewBuff::Kind: return RefPool::Acquire<Buff_MarkOverlayNumToNewBuff>();
    }
    // Reached by a number outside the enum, such as 15; the caller then attaches nothing.
    return nullptr;
}
