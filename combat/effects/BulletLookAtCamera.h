#pragma once

#include "framework/ui/View.h"

/// Makes its object a billboard, which the main camera always sees face on.
class BulletLookAtCamera : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<BulletLookAtCamera>& type);

    /// Degrees of spin about its own z axis in each fixed step.
    float Z = 0;

private:
    void OnFixedStep(float deltaTime) override;
};
