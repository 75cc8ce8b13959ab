/*
 * Registers the clip, the controller and their two components, and gives the easings the names
 * that a clip's "ease" uses.
 */
#include "engine/animation/AnimationTypes.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/core/Describe.h"

namespace Engine {

void RegisterAnimationTypes() {
    Register<AnimationClip, AnimatorController, Animation, Animator>();
    using enum AnimationClip::Easing;
    DescribeEnum<AnimationClip::Easing>({{"Linear", Linear}, {"Smooth", Smooth}, {"Step", Step}});
}

} // namespace Engine
