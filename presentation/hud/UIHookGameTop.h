#pragma once

#include "framework/ui/UIBase.h"
#include "presentation/hud/BossBar.h"

namespace Engine {
class Text;
}

/// The top bar of the idle mode: the boss bar, what has been gathered, and the buttons to the scripts' idle panels.
/// Opening it starts the idle run.
class UIHookGameTop : public LumoFramework::UIBase, public BossBar {
public:
    static void Describe(Engine::TypeBuilder<UIHookGameTop>& type);

    void OnOpen() override;
    void MakeBossHP() { ShowBosses(); }
    /// Shows the scripts' idle model, and has the heroes made anew.
    void RefreshScene();

    void ClickBack();
    void ClickSetUp();
    void ClickAuto();
    void ClickBox();

protected:
    void OnAwake() override;
    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

private:
    void Listen(bool listens);
    void ShowModel();

    Engine::Handle<Engine::Text> bottomText;
    /// For up to an hour, four hours, a day, and longer.
    std::vector<Engine::Handle<Engine::SceneObject>> bottomArts;
    /// The red dots of the two kinds of idle task.
    Engine::Handle<Engine::SceneObject> fastRedObj;
    Engine::Handle<Engine::SceneObject> caoweiRedObj;
};
