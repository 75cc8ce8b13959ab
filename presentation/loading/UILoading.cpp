/*
 * Shows start-up progress from two sources, the game's loading event and the download signal, once
 * AddListener has subscribed to them. Both handlers set a tip and go through FillTo, which
 * switches between the percentage and the size text and replaces the running bar tween.
 */
#include "presentation/loading/UILoading.h"

#include "engine/core/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/download/UpdateSignals.h"
#include "presentation/loading/LoadingLanguageManager.h"
#include "shell/game/GameCommandEvent.h"

#include <algorithm>

using namespace LumoFramework;

namespace {

/// "1,234.50MB"
std::string Megabytes(float bytes) {
    constexpr float Megabyte = 1024 * 1024;
    std::string text = fmt::format("{0:.2f}MB", bytes / Megabyte);
    // Works from the point leftwards, so the positions still to come stay valid: 1234567.00
    // becomes 1234,567.00, then 1,234,567.00. The test is for more than 3, or 123.00 would get a
    // leading comma.
    for (std::size_t digits = text.find('.'); digits != std::string::npos && digits > 3; digits -= 3)
        text.insert(digits - 3, 1, ',');
    return text;
}

} // namespace

void UILoading::Describe(Engine::TypeBuilder<UILoading>& type) {
    type.Base<Component>()
        .Field("LoadingBar", &UILoading::LoadingBar)
        .Field("PercentText", &UILoading::PercentText)
        .Field("TipsText", &UILoading::TipsText)
        .Field("DownloadingText", &UILoading::DownloadingText);
}

void UILoading::OnAwake() {
    if (Engine::Transform* sign = GetTransform().Find("LoadingProgress/%"))
        GText = &sign->GetObject();
}

void UILoading::AddListener() {
    SignalOf<ResBundleDonwloadProgressSignal>().AddListener({this, &UILoading::OnDownLoadingResource});
    Events().AddListener(GameCommandEvent::GameLoadingEvent, {this, &UILoading::OnLoadingResource});
}

void UILoading::SetTips(std::string_view text) {
    if (TipsText && !text.empty())
        TipsText->SetText(text);
}

void UILoading::FillTo(float amount, float seconds, bool isDownloading) {
    PercentText->GetObject().SetActive(!isDownloading);
    if (GText)
        GText->SetActive(!isDownloading);
    DownloadingText->GetObject().SetActive(isDownloading);
    // The old tween goes first, or two would pull the same bar towards different amounts.
    m_Tweener.Kill();
    m_Tweener = Engine::Tween::Fill(*LoadingBar, amount, seconds);
}

void UILoading::OnLoadingResource(IEvent& progress) {
    const auto share = progress.DataAs<float>();
    SetTips(share <= 0.5f ? LoadingLanguageManager::Get(LoadingLanguageManager::StartingTip)
                          : LoadingLanguageManager::Random());
    // A little ahead, so that the bar is full before the last step ends.
    FillTo(share + 0.1f, 0.3f, /*isDownloading=*/false);
    // Must follow FillTo, which has just put a new tween in place. The number follows the bar as
    // it moves, not the reported share, and is cut to a whole: 0.456 shows as 45.
    m_Tweener.OnUpdate(
        {this, [this] { PercentText->SetText(std::to_string(static_cast<int>(LoadingBar->FillAmount() * 100))); }});
}

void UILoading::OnDownLoadingResource(float downloaded, float total) {
    SetTips(LoadingLanguageManager::Get(LoadingLanguageManager::DownloadingTip));
    // The total is made non-negative first, because std::clamp needs an upper bound no lower than
    // the 0 below it.
    total = std::max(total, 0.0f);
    downloaded = std::clamp(downloaded, 0.0f, total);
    // A total of 0 counts as finished and shows a full bar, which also avoids dividing by zero.
    FillTo(total > 0 ? downloaded / total : 1, 0.1f, /*isDownloading=*/true);
    DownloadingText->SetText(Megabytes(downloaded) + " / " + Megabytes(total));
}
