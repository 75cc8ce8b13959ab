#pragma once

#include "framework/ui/UIBase.h"

/// A dialog that holds one count of the battle's pause while it is enabled.
class PausingDialog : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<PausingDialog>& type);

protected:
    // An override calls these too.
    void OnEnable() override;
    void OnDisable() override;

    static void PlayClick();
};
