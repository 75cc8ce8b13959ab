/*
 * Implements what tasks share: access to the owner's skills, animator and position, and capsule
 * casts against the physics world. The animator's move flag is shared by the owner's tasks, so
 * `MoveFlagHolder` remembers who last set it, and a release clears it only when no other running
 * task is remembered there.
 */
#include "combat/ai/TaskBase.h"

#include "combat/skills/AbilitySystem.h"
#include "engine/core/Assert.h"
#include "engine/physics/Collider.h"
#include "framework/util/PhysicsUtil.h"
#include "presentation/field/AnimatorControl.h"

using namespace Engine;
using namespace LumoFramework;

void ActionBase::Describe(TypeBuilder<ActionBase>& type) {
    // `info` is virtual, so this one property gives each subclass's own caption.
    type.Property("info", [](const ActionBase& task) { return task.info(); });
}

void ConditionBase::Describe(TypeBuilder<ConditionBase>& type) {
    type.Property("info", [](const ConditionBase& task) { return task.info(); });
}

Ability* ActionBase::ChosenAbility() const {
    return Abilities() ? Abilities()->GetAbility(Board().Get<int>(TreeVariables::SkillId)) : nullptr;
}

void ActionBase::SetTrigger(std::string_view name) const {
    if (AnimatorControl* animator = Animator())
        animator->SetTrigger(name);
}

void ActionBase::MoveBy(Vec3 step) const {
    // A step that isn't finite would spoil the position for good, since later steps add to it.
    TARN_ASSERT(IsFinite(step), step, m_Entity, this);
    Root().SetPosition(Position() + step);
}

float ActionBase::SpeedOr(float wanted) const {
    return wanted > 0 ? wanted : m_Entity->AttributeData.TotalMoveSpeed();
}

void ActionBase::HoldMoveFlag() {
    TARN_ASSERT(IsRunning(), this); // nobody respects a holder that doesn't run
    if (AnimatorControl* animator = Animator()) {
        // The latest caller takes over without asking; the former holder's release then leaves the
        // flag set.
        m_Entity->MoveFlagHolder = this;
        animator->SetBool(AnimatorConst::Bool_Move, true);
    }
}

void ActionBase::ReleaseMoveFlag() {
    // The holder stays recorded after a release. Once it stops running, it no longer blocks
    // others.
    if (AnimatorControl* animator = Animator(); animator && !IsHeldByAnother(m_Entity->MoveFlagHolder))
        animator->SetBool(AnimatorConst::Bool_Move, false);
}

bool ActionBase::IsHeldByAnother(const Handle<ActionTask>& holder) const {
    return holder && holder.Get() != this && holder->IsRunning();
}

// `Upper` copies `Lower`, so `Lower` must stay declared first.
BodyCapsule::BodyCapsule(const Entity& entity) : Lower(entity.GetTransform().Position()), Upper(Lower) {
    const CapsuleCollider* collider = entity.GetCapsuleCollider();
    if (!collider)
        return;
    const Vec3 centre = Lower + collider->Center();
    const Vec3 half = AxisUp * (collider->Height() / 2);
    Lower = centre - half;
    Upper = centre + half;
    Radius = collider->Radius();
}

std::span<const RaycastHit> BodyCapsule::Cast(Vec3 direction, float length, LayerMask layers) const {
    // One buffer serves all capsules: a cast from another `BodyCapsule` overwrites these hits too.
    static std::vector<RaycastHit> hits;
    hits.clear();
    PhysicsUtil::CapsuleCastAll(Lower, Upper, Radius, direction, hits, length, layers);
    return hits;
}
