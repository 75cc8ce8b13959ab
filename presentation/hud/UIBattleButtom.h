#pragma once

#include "framework/ui/UIBase.h"

namespace Engine {
class Text;
}

/// A bottom panel that no battle opens. It listens for the start of a wave's time, and does nothing with it.
class UIBattleButtom : public LumoFramework::UIBase {
protected:
    void OnAwake() override;
    void OnDisable() override;

private:
    void OnStartRoundTime() {}

    Engine::Handle<Engine::Text> m_TimeText;
};
