/*
 * Passes an entity's animation commands on to its model's animator and answers questions about the
 * present state and the clips. It keeps the wanted speed and a frozen flag of its own, so that a
 * freeze can hold the animator at 0 and a thaw can bring back the latest speed. Clip questions go
 * through the owner: its actor data gives the clip's name, and the animator's controller gives the
 * length.
 */
#include "presentation/field/AnimatorControl.h"

#include "battle/entities/Entity.h"
#include "engine/animation/Animator.h"
#include "engine/core/Describe.h"
#include "tables/lookups/ActorLookups.h"

#include <boost/algorithm/string/replace.hpp>

using namespace Engine;

void AnimatorControl::Describe(TypeBuilder<AnimatorControl>& type) {
    type.Property("Owner", &AnimatorControl::Owner)
        .Method("SetBool", &AnimatorControl::SetBool)
        .Method("GetBool", &AnimatorControl::GetBool)
        .Method("SetTrigger", &AnimatorControl::SetTrigger)
        .Method("RestTrigger", &AnimatorControl::RestTrigger)
        .Method("SetSpeed", &AnimatorControl::SetSpeed)
        .Method("IsPlaying", &AnimatorControl::IsPlaying)
        .Method("GetCurAnimatorRatio", &AnimatorControl::GetCurAnimatorRatio)
        .Method("GetCurAnimatorLength", &AnimatorControl::GetCurAnimatorLength)
        .Method("GetAnimatorName", &AnimatorControl::GetAnimatorName)
        .Method("GetAnimatorLength", &AnimatorControl::GetAnimatorLength);
}

AnimatorControl::AnimatorControl(Entity& owner)
    : m_Animator(owner.GetObject().GetComponentInChildren<Animator>()), m_Owner(&owner) {}

AnimatorControl::AnimatorControl(Animator* animator) : m_Animator(animator) {}

Entity* AnimatorControl::Owner() const {
    return m_Owner.Get();
}

void AnimatorControl::SetBool(std::string_view name, bool value) {
    if (m_Animator)
        m_Animator->SetBool(name, value);
}

bool AnimatorControl::GetBool(std::string_view name) const {
    return m_Animator && m_Animator->GetBool(name);
}

void AnimatorControl::SetTrigger(std::string_view name) {
    // Only triggers are held back: SetBool and SetSpeed still reach a dead owner's animator.
    if (m_Owner && m_Owner->Dead && name != AnimatorConst::Trigger_Die)
        return;
    if (m_Animator)
        m_Animator->SetTrigger(name);
}

void AnimatorControl::RestTrigger(std::string_view name) {
    if (m_Animator)
        m_Animator->ResetTrigger(name);
}

void AnimatorControl::SetSpeed(float speed) {
    // Kept even while frozen: SetSpeed(2) then leaves the animator at 0, and the thaw sets it to
    // 2.
    m_Speed = speed;
    if (m_Animator && !m_IsFrozen)
        m_Animator->SetSpeed(speed);
}

void AnimatorControl::SetFrozen(bool frozen) {
    // The exchange stores the new flag and yields the old one, so a repeated call changes nothing.
    // It stands first in the condition so that the flag is kept even without an animator.
    if (std::exchange(m_IsFrozen, frozen) != frozen && m_Animator)
        m_Animator->SetSpeed(frozen ? 0 : m_Speed);
}

bool AnimatorControl::IsPlaying(std::string_view stateName) const {
    return m_Animator && m_Animator->Controller() && m_Animator->StateName() == stateName;
}

float AnimatorControl::GetCurAnimatorRatio() const {
    return m_Animator ? m_Animator->NormalizedTime() : 0;
}

float AnimatorControl::GetCurAnimatorLength() const {
    return m_Animator ? m_Animator->StateLength() : 0;
}

std::string AnimatorControl::GetAnimatorName(std::string_view action) const {
    if (!m_Owner || !m_Owner->ActorData)
        return {};
    std::string capitalised(action);
    if (!capitalised.empty())
        capitalised[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(capitalised[0])));
    // Here "{0}" takes the action, while in AnimatorConst's lists it takes the model's id. A path
    // "Boss_1002_{0}_Ani" with "attack1" gives "Boss_1002_Attack1_Ani".
    return boost::replace_all_copy(m_Owner->ActorData->AnimatorPath, "{0}", capitalised);
}

float AnimatorControl::GetAnimatorLength(std::string_view action) const {
    if (!m_Animator || !m_Animator->Controller())
        return 0;
    return m_Animator->Controller()->ClipLength(GetAnimatorName(action));
}
