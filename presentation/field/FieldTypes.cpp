/*
 * Registers this folder's components with the engine's type descriptions, along with the enum
 * `JoystickType`. Most types go through `Register`, while `UIIphoneXAdjust` is described in place.
 */
#include "presentation/field/FieldTypes.h"

#include "engine/core/Describe.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/BleedCritiView.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/HealthViewBase.h"
#include "presentation/field/JoystickEventPassObj.h"
#include "presentation/field/UIDropItems.h"
#include "presentation/field/UIIphoneXAdjust.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;

void RegisterFieldTypes() {
    DescribeEnum<JoystickType>(
        {{"Fixed", JoystickType::Fixed}, {"Floating", JoystickType::Floating}, {"Dynamic", JoystickType::Dynamic}});
    // Described by a lambda here, so a new field of this class that needs describing is added in
    // this spot.
    Describe<UIIphoneXAdjust>([](TypeBuilder<UIIphoneXAdjust>& type) {
        type.Base<Component>().Field("sizeDelta", &UIIphoneXAdjust::sizeDelta);
    });
    // `HealthViewBase` stands before the bars that derive from it.
    Register<AnimatorControl, CameraFollow, HealthViewBase, HealthView, EnemyHealthView, BleedCritiView>();
    Register<UIDropItemBase, UIDropGold, UIDropInGameGold, UIDropExperience, UIDropEquipItem>();
    Register<Joystick, FixedJoystick, VariableJoystick, JoystickEventPassObj>();
}
