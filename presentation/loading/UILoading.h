#pragma once

#include "engine/tween/Tween.h"
#include "framework/commands/TmEvent.h"
#include "shell/startup/GameStart.h"

namespace Engine {
class Image;
class Text;
} // namespace Engine

/// The loading screen of the start-up: a bar, with its percentage or with the sizes of a download, and a tip.
class UILoading : public LoadingView {
public:
    static void Describe(Engine::TypeBuilder<UILoading>& type);

    void AddListener() override;
    /// An empty text changes nothing.
    void SetTips(std::string_view text) override;

    Engine::Handle<Engine::Image> LoadingBar;
    /// Without the percent sign, which is the object "LoadingProgress/%".
    Engine::Handle<Engine::Text> PercentText;
    Engine::Handle<Engine::Text> TipsText;
    Engine::Handle<Engine::Text> DownloadingText;

private:
    void OnAwake() override;
    void OnDestroy() override { m_Tweener.Kill(); }
    void OnLoadingResource(LumoFramework::IEvent& progress);
    /// In bytes.
    void OnDownLoadingResource(float downloaded, float total);
    void FillTo(float amount, float seconds, bool isDownloading);

    /// The percent sign; optional.
    Engine::Handle<Engine::SceneObject> GText;
    Engine::Tween m_Tweener;
};
