#include "presentation/loading/UILoading.h"

#include "engine/core/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/download/UpdateSignals.h"
#include "shell/game/GameCommandEvent.h"

#include <algorithm>

using namespace LumoFramework;

void UILoading::Describe(Engine::TypeBuilder<UILoading>& type) {
    type.Base<Component>()
        .Field("LoadingBar", &UILoading::LoadingBar)
        .Field("PercentText", &UILoading::PercentText)
        .Field("TipsText", &UILoading::TipsText)
        .Field("DownloadingText", &UILoading::DownloadingText);
}

void UILoading::AddListener() {
    InjectorFactory::ToSingleton<ResBundleDonwloadProgressSignal>()->AddListener(
        {this, &UILoading::OnDownLoadingResource});
    CommandChannel::GetInstance().GetEventDispatcher().AddListener(GameCommandEvent::GameLoadingEvent,
                                                                   EventCallback{this, &UILoading::OnLoadingResource});
}

void UILoading::SetTips(std::string_view text) {
    if (TipsText && !text.empty())
        TipsText->SetText(text);
}

void UILoading::FillTo(float amount, float seconds, bool isDownloading) {
    PercentText->GetObject().SetActive(!isDownloading);
    DownloadingText->GetObject().SetActive(isDownloading);
    m_Tweener.Kill();
    m_Tweener = Engine::Tween::Fill(*LoadingBar, amount, seconds);
}

void UILoading::OnLoadingResource(IEvent& progress) {
    // A little ahead, so that the bar is full before the last step ends.
    FillTo(progress.DataAs<float>() + 0.1f, 0.3f, false);
    m_Tweener.OnUpdate(
        {this, [this] { PercentText->SetText(std::to_string(static_cast<int>(LoadingBar->FillAmount() * 100))); }});
}

void UILoading::OnDownLoadingResource(float downloaded, float total) {
    constexpr float Megabyte = 1024 * 1024;
    downloaded = std::clamp(downloaded, 0.0f, std::max(total, 0.0f));
    FillTo(total > 0 ? downloaded / total : 1, 0.1f, true);
    DownloadingText->SetText(fmt::format("{0:.2f}MB / {1:.2f}MB", downloaded / Megabyte, total / Megabyte));
}
