/*
 * Flips flags of a tank's animator by name, and copies the name of its current state into a
 * caption at each late frame.
 */
#include "app/demos/AnimationDemo.h"

#include "engine/animation/Animator.h"
#include "engine/core/Describe.h"
#include "engine/ui/Text.h"

using namespace Engine;

void AnimationDemo::Describe(TypeBuilder<AnimationDemo>& type) {
    type.Base<Component>()
        .Field("Tank", &AnimationDemo::m_Tank)
        .Field("Caption", &AnimationDemo::m_Caption)
        .Method("SwitchFlag", &AnimationDemo::SwitchFlag);
}

void AnimationDemo::SwitchFlag(std::string_view name) {
    // The flag lives in the animator alone, so there is no copy to keep in step.
    m_Tank->SetBool(name, !m_Tank->GetBool(name));
}

void AnimationDemo::OnLateFrame(float) {
    m_Caption->SetText(std::string(m_Tank->StateName()));
}
