#pragma once

#include "framework/ui/UIBase.h"

/// A dialog that holds one count of the battle's pause while it is enabled.
class PausingDialog : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<PausingDialog>& type);

    /// The sound of a dialog's button.
    static void PlayClick();

protected:
    // An override calls these too.
    void OnEnable() override;
    void OnDisable() override;
};
