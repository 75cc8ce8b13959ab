/*
 * Runs one skill of an entity from cast to end. `Execute` joins `Begin`, which checks and
 * announces the cast, with `StartTimeLine`, which starts its effects; `Update` then moves the
 * status from running to completed or stopped. The owner's attributes are copied at the start, and
 * animation, time line and duration all use that copy until `UpdateAbilityData` renews it. Signals
 * may remove the owner, so methods hold the ability alive while they still need it.
 */
#include "combat/skills/Ability.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/EntitySignals.h"
#include "combat/effects/AutoDespawnView.h"
#include "combat/effects/EffectManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/Cooldown.h"
#include "combat/skills/SkillSeconds.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "engine/ui/RectTransform.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/ui/UIManager.h"
#include "presentation/field/AnimatorControl.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float UIEffectSeconds = 5;

SkillTimeLineSystem* TimeLinesOf(const Entity* entity) {
    return entity ? entity->GetSkillTimeLineSystem() : nullptr;
}

void OnUIEffectArrived(Transform* effect) {
    if (!effect)
        return;
    // Kept in the shared `EffectManager`, so that the next `ShowUIEffect` of any ability can
    // return it to the pool.
    InjectorFactory::Get<EffectManager>().InitiativeSkillUIEffect = effect;
    if (RectTransform* rect = RectTransform::Of(effect))
        rect->SetOffsets({}, {});
    AutoDespawnView::Attach(*effect, UIEffectSeconds);
}

} // namespace

// The cooldown is a component on the owner's object and is reached through a handle, which is
// tested before use because the component can be destroyed separately.
Ability::Ability(Entity& owner, const SkillBusinessData& skillData)
    : SkillData(&skillData), m_AbilityType(static_cast<AbilityType>(skillData.Kind)), m_Owner(&owner),
      m_Cooldown(&owner.GetObject().AddComponent<Cooldown>()) {
    m_Cooldown->InitData(this);
}

Entity* Ability::Owner() const {
    return m_Owner.Get();
}

void Ability::SetOwner(Entity* owner) {
    m_Owner = owner;
}

Cooldown* Ability::GetCooldown() const {
    return m_Cooldown.Get();
}

bool Ability::IsCoolingDown() const {
    return m_Cooldown && m_Cooldown->IsCooldown;
}

void Ability::RemoveCooldown() {
    if (m_Cooldown)
        m_Cooldown->DestroyNow();
}

// The cast drops the fraction of the sum, so 7.9 counts as 7. Without an owner only the skill's
// own distance counts.
int Ability::Range() const {
    return static_cast<int>((m_Owner ? m_Owner->AttributeData.TotalAttackRange() : 0) + SkillData->Distance);
}

float Ability::SkillTime() const {
    // Uses the copied attributes, so later changes to the owner don't alter the duration until the
    // copy is renewed.
    return SkillSeconds(SkillData->ActDuration, *SkillData, m_AttributeData);
}

bool Ability::IsTargetInRange() const {
    const int range = Range();
    // A range of 0 or less means no limit, and passes even without a target. With a limit, both
    // owner and target must exist.
    if (range <= 0)
        return true;
    return m_Owner && m_Target &&
           ZorTransformExtention::DistanceXZ(m_Owner->GetTransform(), m_Target->GetTransform()) <=
               static_cast<float>(range);
}

bool Ability::Execute(Entity* target) {
    const auto keep = KeepAlive(); // a listener may despawn the owner
    if (!Begin(target))
        return false;
    StartTimeLine();
    return true;
}

bool Ability::Begin(Entity* target) {
    Entity* owner = Owner();
    if (!owner || IsCoolingDown())
        return false;
    // Set before the range test, which reads `m_Target` and not the parameter.
    m_Target = target;
    if (!IsTargetInRange())
        return false;

    TARN_ASSERT(owner->IsInPlay(), SkillData->ID, owner);
    const auto keep = KeepAlive();
    // Copied before the animation, whose speed comes from this copy. Cooldown and status are also
    // set before the signal, so its listeners find the ability already running.
    m_AttributeData = owner->AttributeData;
    if (m_Cooldown)
        m_Cooldown->IsCooldown = true;
    m_Status = AbilityStatus::Running;
    PlayCastAnimation(*owner);
    Post<EntityUseSkillSignal>(owner, this);
    Battle().OnAttack(*owner, m_AbilityType);
    return true;
}

void Ability::StartTimeLine() {
    // The target is read from its handle again, since listeners in `Begin` may have removed it.
    if (SkillTimeLineSystem* timeLines = TimeLinesOf(Owner()))
        timeLines->TriggerTimeLine(SkillData->TimeLineID, m_AttributeData, m_Target.Get());
    ShowUIEffect();
}

void Ability::PlayCastAnimation(Entity& owner) const {
    AnimatorControl* animator = owner.GetAnimatorControl();
    if (!animator || SkillData->CastActID.empty())
        return;
    animator->RestTrigger(AnimatorConst::Trigger_BeHit);
    animator->SetTrigger(SkillData->CastActID);
    // This speed stays on the animator until `OnEnd` sets it back to 1.
    if (SkillData->OrAffectedBySpeed == 1)
        animator->SetSpeed(m_AttributeData.AttackSpeedDivisor());
}

void Ability::ShowUIEffect() const {
    if (SkillData->UIEffect.empty())
        return;
    // The old effect goes back before the new one is requested, because its arrival overwrites the
    // only reference to it.
    ReturnToPool(InjectorFactory::Get<EffectManager>().InitiativeSkillUIEffect);
    SpawnFromPool({.Name = SkillData->UIEffect, .Parent = UIManager::DialogLayerParent()}, OnUIEffectArrived);
}

void Ability::UpdateAbilityData(Entity* target) {
    const Entity* owner = Owner();
    if (!owner)
        return;
    const auto keep = KeepAlive();
    m_AttributeData = owner->AttributeData;
    m_Target = target;
    if (SkillTimeLineSystem* timeLines = TimeLinesOf(owner))
        timeLines->UpdateTimeLineData(SkillData->TimeLineID, m_AttributeData, target);
}

void Ability::Update() {
    if (m_Status != AbilityStatus::Running)
        return;
    const float skillTime = SkillTime();
    // A negative duration means no time limit: the skill lasts until its target is out of range or
    // gone. From 0 up, time alone ends it, so the two conditions exclude each other.
    if (skillTime < 0 && !IsTargetInRange())
        StopAbility();
    if (skillTime >= 0 && IsTimeUp(skillTime - m_SkillTimer))
        m_Status = AbilityStatus::Completed;
    m_SkillTimer += Time::FixedDeltaTime;
}

void Ability::OnEnd() {
    OnReplacedEnd();
    // The owner is tested after the signal, as a listener may have removed it.
    if (AnimatorControl* animator = m_Owner ? m_Owner->GetAnimatorControl() : nullptr)
        animator->SetSpeed(1);
}

// Ends the ability without touching the animator's speed. It also resets the timer, which `Begin`
// doesn't do, so this or `OnEnd` must run before the next cast or the old time counts towards it.
void Ability::OnReplacedEnd() {
    if (Entity* owner = Owner())
        Post<EntityAttackFinishSignal>(owner, m_AbilityType);
    m_SkillTimer = 0;
}

void Ability::StopAbility() {
    // The status is written after the time line has been stopped, so the ability must survive that
    // call.
    const auto keep = KeepAlive();
    if (SkillTimeLineSystem* timeLines = TimeLinesOf(Owner()))
        timeLines->StopTimeLine(SkillData->TimeLineID);
    m_Status = AbilityStatus::Stopped;
}
