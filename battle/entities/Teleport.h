#pragma once

#include "framework/ui/View.h"

/// The exit of a level, on its door. Driving through after the clear starts the following level, or after the last
/// one wins the battle.
class Teleport : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<Teleport>& type);

    /// Whether it is armed. The hero's first arrival disarms it, cleared level or not.
    bool Enable = false;

private:
    void OnFrame(float deltaTime) override;

    void SetNextStep();
};
