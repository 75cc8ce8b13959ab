#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/TextField.h"

/// The ad test application's first screen, in the scene "StartSDK": it fills `AppContext`, and opens the test panel.
class StartSDK : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<StartSDK>& type);

protected:
    void OnStart() override;

private:
    void OnAppIdChanged(const std::string& text);
    static void OpenPanel();

    Engine::Handle<Engine::TextField> m_AppId;
    // Their options stand in the order of the enumerations.
    Engine::Handle<Engine::DropDown> m_Environment;
    Engine::Handle<Engine::DropDown> m_Ccpa;
    Engine::Handle<Engine::DropDown> m_Gdpr;
    Engine::Handle<Engine::Button> m_StartButton;
};
