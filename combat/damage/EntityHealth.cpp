/*
 * Carries one hit or heal from its caller to the victim's health. `ApplyDamage` builds a `Hit`,
 * whose `Run` announces it, puts damage through protection time, miss, immunity, rebound, shields
 * and sharing, then changes the health, reports the outcome and may end in `Die`. The stages work
 * on the same `DamageResult`, so each sees the amount that the one before has left; heals go
 * straight to the change. A hero's health is mirrored in a preference, which is read again only
 * when the revision of the preferences has moved.
 */
#include "combat/damage/EntityHealth.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameLogic.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/buffs/GuardBuffs.h"
#include "combat/buffs/ShieldBuffs.h"
#include "combat/damage/ChainReaction.h"
#include "combat/damage/FloatingText.h"
#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/util/AppConst.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/HealthViewBase.h"
#include "tables/lookups/ActorLookups.h"

#include <fmt/core.h>

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Whether the battle keeps statistics of it.
bool IsTank(const Entity& entity) {
    return entity.GetEntityType() == EntityType::Hero || entity.GetEntityType() == EntityType::OppositeHero;
}

// `OppositeHero` does not count. `IsHooking` is enough by itself, while the debug switch needs
// both flags. `Run` asks this before it looks at the sign, so heals are dropped too.
bool IsInvincible(const Entity& entity) {
    return entity.GetEntityType() == EntityType::Hero &&
           ((AppConst::DebugMode && AppConst::HeroInvincible) || AppConst::IsHooking);
}

} // namespace

/// One run of `ApplyDamage`. Signals, rebounds and shares run foreign code, so after each of them it asks whether there
/// still is a victim. The systems and buffs that it points to outlast it in any case.
class EntityHealth::Hit {
public:
    // The victim must have a buff system, since it is dereferenced here; `ApplyDamage` checks that
    // first.
    Hit(EntityHealth& health, Entity& victim, Entity* attacker, DamageResult& result)
        : m_Health(health), m_Victim(victim), m_VictimLife(&victim), m_Buffs(*victim.GetBuffSystem()),
          m_Attacker(attacker), m_Result(result) {}
    Hit(const Hit&) = delete;

    void Run(float angle) {
        if (IsInvincible(m_Victim) || !IsVictimAlive())
            return;
        // Posted ahead of the test for zero, so listeners hear of empty hits too. They may kill
        // the victim, hence the second look at it.
        Post<EntityBeHitSignal>(&m_Victim, m_Attacker.Get(), m_Result);
        // A miss goes on even with 0 damage, because `Lands` still has to count it and show its
        // text.
        if (!IsVictimAlive() || (!m_Result.Miss && m_Result.Damage == 0))
            return;

        // Looked up after the signal, whose listeners may add or end buffs, and ahead of the
        // branch for heals, because `UpdateBar` needs both shields there as well.
        m_Shield = m_Buffs.GetBuffByType<Buff_Shield>();
        m_LimitShield = m_Buffs.GetBuffByType<Buff_LimitShield>();
        const bool isHeal = m_Result.Damage < 0;
        if (isHeal || (Lands() && GetsThroughBuffs()))
            ChangeHealth(angle);
    }

private:
    // The handle has to be asked first: `m_Victim` is a plain reference, and dangles once the
    // entity is destroyed.
    bool IsVictimInPlay() const { return m_VictimLife && m_Victim.IsInPlay(); }
    bool IsVictimAlive() const { return IsVictimInPlay() && m_Health.CurHP() >= 1; }

    bool Lands() {
        // Counts hits that the protection time then swallows, and misses as well.
        ++m_Victim.BeHitCount;
        // Ask only once per hit: in `HeroEntityHealth` the answer no opens the next window. A miss
        // opens it too, as it is looked at only further down.
        if (m_Health.InProtectTime(m_Result.DamageType))
            return false;
        if (IsTank(m_Victim))
            Battle().OnBeHit(m_Victim, m_Attacker.Get(), m_Result);
        if (m_Result.Miss) {
            m_Health.BleedText(m_Result);
            return false;
        }
        // A parry adds just this effect here; the amount stays as it is.
        if (m_Result.Parry)
            SpawnFromPool({.Name = ViewConst::prefab_Effect_Player_Common_Gedang, .Parent = &m_Victim.TopOrSelf()});
        return true;
    }

    // Puts the damage through the victim's buffs, and returns whether any hit is left to change
    // the health. The order matters: the rebound sees the amount before the shields lower it, and
    // only what they let through is shared.
    bool GetsThroughBuffs() {
        if (auto* immunity = m_Buffs.GetBuffByType<Buff_DamageImmune>(); immunity && immunity->Immune())
            return false;
        // A rebound and a share can both set off another hit, so both ask `MayGoOn`. When it says
        // no, this hit still goes on, only without them.
        if (auto* rebound = m_Buffs.GetBuffByType<Buff_ReboundDamange>();
            rebound && m_Attacker && ChainReaction::MayGoOn()) {
            rebound->Rebound(*m_Attacker, m_Result);
            if (!IsVictimAlive())
                return false;
        }
        if (m_Shield) {
            m_Result.Damage = m_Shield->Resist(m_Result.Damage);
            // A hit that is absorbed whole ends here, so neither `EntityApplyDamageSignal` nor
            // `lostHPListener` reports it.
            if (m_Result.Damage == 0)
                return false;
        }
        if (m_LimitShield && m_LimitShield->Resist(m_Result)) {
            m_Health.BleedText(m_Result);
            return false;
        }
        // Only a share that was handed over can have run foreign code since the last check, so
        // only then is the victim looked at again.
        return !ChainReaction::MayGoOn() || !Share() || IsVictimAlive();
    }

    /// Whether somebody was handed a share.
    bool Share() {
        // The first living bearer in the group takes the share; further bearers get nothing.
        for (Entity* mate : m_Victim.EntityMgr().GetEntityGroup(m_Victim.GetEntityType())) {
            const BuffSystem* buffs = mate->GetBuffSystem();
            const auto* sharing = buffs ? buffs->GetBuffByType<Buff_ShareDamage>() : nullptr;
            if (!sharing || mate->Dead) // a body has no health to lose
                continue;
            // A copy with the same flags: if the share of 100 is 30, the mate is hit for 30 and
            // the victim keeps 70.
            DamageResult share(m_Result, sharing->ShareDamage(m_Result));
            // Taken off before the mate's run, whose own shields may change `share.Damage`.
            m_Result.Damage -= share.Damage;
            mate->GetEntityHealth()->ApplyDamage(m_Attacker.Get(), share, /*hittedAngle=*/0);
            // Leaves the loop at once, as the mate's hit may have changed the group that it walks
            // through.
            return true;
        }
        return false;
    }

    void ChangeHealth(float angle) {
        const std::int64_t before = m_Health.CurHP();
        // When this is skipped, statistics, text and health stay untouched and `lost` is 0, but
        // the signal, the flinch and the bar still follow.
        if (!IsRepeated())
            TakeDamage(before);
        // Measured before the signal, whose listeners may change the health again. It is the real
        // loss: 100 damage at 30 health gives 30, and a heal gives a negative number.
        const std::int64_t lost = before - m_Health.CurHP();

        Post<EntityApplyDamageSignal>(&m_Victim, m_Attacker.Get(), m_Result);
        // Heals are below 1, and so is a hit whose whole amount was shared out; neither makes the
        // victim flinch.
        if (IsVictimInPlay() && m_Result.Damage >= 1)
            m_Victim.BeHit(angle, m_Result.PlayHitAni);
        // Asks for being in play, not alive: a victim at 0 still needs its bar updated and its
        // death below.
        if (!IsVictimInPlay())
            return;
        UpdateBar();
        if (m_Victim.GetEntityType() == EntityType::Enemy && m_Result.Crit)
            GameLogic::CameraShake(CameraShakeType::Crit);
        m_Health.lostHPListener(m_Victim.ActorData->ID, lost);
        // Reads the health anew, so a listener that has just restored some of it averts the death.
        if (IsVictimInPlay() && m_Health.CurHP() <= 0)
            m_Health.Die(m_Attacker.Get());
    }

    /// Whether a buff does again what the stored health of a resumed run has in it already.
    bool IsRepeated() const {
        return m_Result.FromBuff && m_Victim.GetEntityType() == EntityType::Hero && Battle().IsTeamRestored;
    }

    void TakeDamage(std::int64_t before) {
        // Only a deadly hit asks the buff. Equality counts, since damage of exactly `before`
        // leaves 0.
        if (m_Result.Damage >= before)
            if (auto* saveLife = m_Buffs.GetBuffByType<Buff_SaveLife>())
                m_Result.Damage = saveLife->Resist(m_Result.Damage);
        // Comes after the saved life has changed the amount, so the statistics get the final one,
        // though with any damage beyond the health that was left.
        Count();
        // Limits a heal to the missing health before subtracting, as a hugely negative amount
        // would overflow before `SetCurHP` could clamp it. At 80 of 100 a heal of -50 becomes
        // max(-50, -20) = -20, which gives 100.
        m_Health.SetCurHP(before - std::max(m_Result.Damage, before - m_Health.FullHP()));
        m_Health.BleedText(m_Result);
    }

    // A hit between two heroes is entered twice, once as taken and once as dealt. The attacker may
    // be null or gone by now.
    void Count() const {
        auto& battle = Battle();
        if (IsTank(m_Victim))
            battle.AddCombatData(m_Victim, m_Result, /*isAttacker=*/false);
        if (const Entity* attacker = m_Attacker.Get(); attacker && IsTank(*attacker))
            battle.AddCombatData(*attacker, m_Result, /*isAttacker=*/true);
    }

    void UpdateBar() const {
        HealthViewBase* bar = m_Victim.healthView.Get();
        if (!bar)
            return;
        // The shields were looked up at the start of the run and may have ended since. With both
        // active, the plain shield decides what the bar shows.
        if (m_Shield && !m_Shield->HasEnded())
            bar->UpdateShieldUI(m_Shield->MResistDamage());
        else if (m_LimitShield && !m_LimitShield->HasEnded())
            bar->UpdateLimitShieldUI(m_LimitShield->FullResistValue, m_LimitShield->CurResistValue());
        else
            bar->UpdateUI();
    }

    // Held for the whole run, so the hits that this one sets off begin while it still exists.
    const ChainReaction m_Running;
    EntityHealth& m_Health;
    Entity& m_Victim;
    const LifeHandle<Entity> m_VictimLife;
    BuffSystem& m_Buffs;
    const LifeHandle<Entity> m_Attacker;
    // The caller's own object, changed in place.
    DamageResult& m_Result;
    Buff_Shield* m_Shield = nullptr;
    Buff_LimitShield* m_LimitShield = nullptr;
};

void EntityHealth::Describe(TypeBuilder<EntityHealth>& type) {
    // What the operations of the health take from scripts, and the formula hands them.
    Engine::Describe<DamageResult>([](TypeBuilder<DamageResult>& type) {
        type.Field("SkillDamageId", &DamageResult::SkillDamageId)
            .Field("Damage", &DamageResult::Damage)
            .Field("Miss", &DamageResult::Miss)
            .Field("Crit", &DamageResult::Crit)
            .Field("Parry", &DamageResult::Parry)
            .Field("PlayHitAni", &DamageResult::PlayHitAni)
            .Field("FromBuff", &DamageResult::FromBuff)
            .Field("DamageType", &DamageResult::DamageType)
            .Field("EleType", &DamageResult::EleType);
    });
    // Scripts pass the result to `ApplyDamage` by value, so what shields and sharing change in it
    // does not come back to them.
    type.Property("FullHP", &EntityHealth::FullHP)
        .Property("CurHP", &EntityHealth::CurHP, &EntityHealth::SetCurHP)
        .Property("HPRatio", &EntityHealth::HPRatio)
        .Property("LuaFullHP", &EntityHealth::LuaFullHP)
        .Property("LuaCurHP", &EntityHealth::LuaCurHP)
        .Property("lostHPListener", &EntityHealth::lostHPListener, &EntityHealth::lostHPListener)
        .Method("ApplyDamage", [](EntityHealth& health, Entity* attacker, DamageResult result,
                                  float hittedAngle) { health.ApplyDamage(attacker, result, hittedAngle); })
        .Method("BleedText", &EntityHealth::BleedText)
        .Method("Reborn", &EntityHealth::Reborn)
        .Method("InProtectTime", &EntityHealth::InProtectTime)
        .Method("Die", &EntityHealth::Die);
}

EntityHealth::EntityHealth(Entity& owner) : m_Owner(&owner) {
    TARN_ASSERT(owner.ActorData, &owner);
    if (owner.GetEntityType() == EntityType::Hero) {
        m_PrefsKey = fmt::format(PrefsConst::Hero_LastCurHP, owner.ActorData->ID);
        // The key must be set by now, because `CurHP` reads the preference through it. A stored 0
        // falls through to a full start.
        if (Battle().orRC == 1 && CurHP() > 0)
            return;
    }
    SetCurHP(FullHP());
}

std::int64_t EntityHealth::FullHP() const {
    const Entity* owner = m_Owner.Get();
    return owner ? owner->AttributeData.TotalHp() : 0;
}

std::int64_t EntityHealth::CurHP() const {
    if (!m_PrefsKey.empty()) {
        if (std::exchange(m_PrefsRevision, UPlayerPrefs::Revision()) != UPlayerPrefs::Revision())
            m_StoredHP = UPlayerPrefs::GetLong(m_PrefsKey);
        // Starts from the stored value each time, so a hero regains what a passing drop of the
        // full health hid: 100 stored reads 80 while the full health is 80, and 100 again
        // afterwards. For others the clamp below is lasting.
        m_CurHP = m_StoredHP;
    }
    // A bonus of less than -100 % makes the full health negative.
    m_CurHP = std::max<std::int64_t>(0, std::min(m_CurHP, FullHP()));
    return m_CurHP;
}

void EntityHealth::SetCurHP(std::int64_t value) {
    m_CurHP = std::max<std::int64_t>(0, std::min(value, FullHP()));
    if (m_PrefsKey.empty())
        return;
    UPlayerPrefs::SetLong(m_PrefsKey, m_CurHP);
    m_StoredHP = m_CurHP;
    // Taken after the write, so that this write does not count as a change and cause a needless
    // read.
    m_PrefsRevision = UPlayerPrefs::Revision();
}

float EntityHealth::HPRatio() const {
    const std::int64_t full = FullHP();
    return full > 0 ? static_cast<float>(CurHP()) / static_cast<float>(full) : 0;
}

// Does nothing for an owner without a buff system, which `Hit` relies on.
void EntityHealth::ApplyDamage(Entity* attacker, DamageResult& result, float hittedAngle) {
    // A health that was kept from an earlier life of the entity is no longer its own.
    if (Entity* owner = m_Owner.Get(); owner && owner->GetEntityHealth() == this && owner->GetBuffSystem())
        Hit(*this, *owner, attacker, result).Run(hittedAngle);
}

void EntityHealth::BleedText(const DamageResult& result) {
    if (m_Owner)
        FloatingText::ShowHit(*m_Owner, result);
}

void EntityHealth::Reborn() {
    SetCurHP(1);
}

void EntityHealth::Die(Entity* attacker) {
    if (m_Owner)
        m_Owner->Die(attacker);
}
