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

namespace {

template <class... Classes>
std::shared_ptr<BuffBase> AcquireOneOf(BuffEffectKind kind) {
    std::shared_ptr<BuffBase> buff;
    ((kind == Classes::Kind && (buff = RefPool::Acquire<Classes>())) || ...);
    return buff;
}

} // namespace

std::shared_ptr<BuffBase> AcquireBuff(BuffEffectKind kind) {
    if (kind == BuffEffectKind::None)
        return RefPool::Acquire<BuffBase>();
    return AcquireOneOf<Buff_Frozen,                 //
                        Buff_Paralysis,              //
                        Buff_Attribute,              //
                        Buff_DamageImmune,           //
                        Buff_Shield,                 //
                        Buff_ChangeHp,               //
                        Buff_ConditionAttribute,     //
                        Buff_SaveLife,               //
                        Buff_EncircleBulletSpeed,    //
                        Buff_LimitShield,            //
                        Buff_ReboundDamange,         //
                        Buff_ShareDamage,            //
                        Buff_ChangeMp,               //
                        Buff_MarkOverlayNumToNewBuff //
                        >(kind);
}
