#pragma once

#include "framework/mvc/BaseControllerCenter.h"

class ModelCenter;
class ViewCenter;

/// The game's controller centre: it makes the game's command groups, and initialises the other two centres after the
/// modules.
class ControllerCenter : public LumoFramework::BaseControllerCenter {
public:
    static void Describe(Engine::TypeBuilder<ControllerCenter>& type);

    ControllerCenter(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseModelCenter& modelCenter,
                     LumoFramework::BaseViewCenter& viewCenter);

    void RegCommandGroup(LumoFramework::BaseCommandChannel& channel, LumoFramework::BaseModelCenter& modelCenter,
                         LumoFramework::BaseViewCenter& viewCenter) override;
    void Init() override;

private:
    /// Null when the centre that was given isn't the game's.
    ModelCenter* m_ModelCenter;
    ViewCenter* m_ViewCenter;
};
