/*
 * Shows a short explanatory tip next to whatever was clicked, and closes it at the next press. A
 * click loads the tip's template once and keeps it. Each tip is then created under the tips layer
 * and given its texts and the clicked transform, from which it works out its own place. Both tip
 * views compare the current frame with the one they appeared in, so the press that opens a tip
 * can't close it too.
 */
#include "presentation/widgets/SimpleTips.h"

#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/widgets/NewPress.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Canvas units.
constexpr float HalfHeight = 625;
constexpr float DropBelowTarget = 90;
constexpr float BottomMargin = 200;

} // namespace

// The two fields are numbers; ShowTip looks up the texts anew for each tip, so they follow the
// language table.
void UISimpleClickView::Describe(TypeBuilder<UISimpleClickView>& type) {
    type.Base<Component>().Field("TitleLan", &UISimpleClickView::TitleLan).Field("DesLan", &UISimpleClickView::DesLan);
}

void UISimpleClickView::OnAwake() {
    Btn = &GetObject().GetOrAddComponent<Button>();
    Btn->OnClick.Add({this, &UISimpleClickView::OnClick});
}

void UISimpleClickView::OnClick() {
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_ButtonClick);
    if (m_TipTemplate) {
        ShowTip();
        return;
    }
    const auto onLoaded = [this](std::shared_ptr<Template> loaded) {
        m_TipTemplate = std::move(loaded);
        if (m_TipTemplate)
            ShowTip();
    };
    UIManager::ResMgr().LoadAssetAsync<Template>(ViewConst::prefab_UICurrencyItemTip, /*bResident=*/false,
                                                 InThisLife(*this, onLoaded));
}

void UISimpleClickView::ShowTip() {
    if (auto* tip = m_TipTemplate->Instantiate(UIManager::TipsLayerParent()).GetComponent<UISimpleTipView>())
        tip->SetData(LanguageManager::Get(TitleLan), LanguageManager::Get(DesLan), GetTransform());
}

void UISimpleTipView::Describe(TypeBuilder<UISimpleTipView>& type) {
    using Self = UISimpleTipView;
    type.Base<Component>()
        .Field("Title", &Self::Title)
        .Field("Desc", &Self::Desc)
        .Field("ContentMove", &Self::ContentMove)
        .Field("ContentRect", &Self::ContentRect)
        .Field("MaxX", &Self::MaxX)
        .Method("SetData", &Self::SetData);
}

void UISimpleTipView::SetData(std::string_view title, std::string_view desc, Transform& target) {
    m_ShownInFrame = Time::FrameCount();
    Title->SetText(title);
    Desc->SetText(desc);
    // Half the tip's height is kept free at the top: a tip 200 high gets 625 - 100 = 525.
    MaxY = std::max(0.0f, HalfHeight - 0.5f * ContentRect->Size().y);
    // The world position goes in first and is read back as a local one, because the limits are in
    // the parent's units.
    ContentMove->SetPosition(target.Position());
    const Vec3 at = ContentMove->LocalPosition();
    // For a very tall tip the limits cross, and the upper one wins.
    const float y = std::min(std::max(at.y - DropBelowTarget, BottomMargin - MaxY), MaxY);
    // With MaxY 525, a target at y -300 asks for -390 and gets the lower limit, 200 - 525 = -325.
    ContentMove->SetLocalPosition({std::min(std::max(at.x, -MaxX), MaxX), y, 0});
}

void UISimpleTipView::OnFrame(float) {
    if (NewPress() && Time::FrameCount() != m_ShownInFrame)
        GetObject().Destroy();
}

void UISimpleTipViewNoDestroy::Describe(TypeBuilder<UISimpleTipViewNoDestroy>& type) {
    using Self = UISimpleTipViewNoDestroy;
    type.Base<Component>().Field("Title", &Self::Title).Field("Desc", &Self::Desc).Method("SetData", &Self::SetData);
}

void UISimpleTipViewNoDestroy::SetData(std::string_view title, std::string_view desc, Transform*) {
    Title->SetText(title);
    Desc->SetText(desc);
}

// The frame is noted here and not in SetData, since this tip is hidden and shown again without new
// texts.
void UISimpleTipViewNoDestroy::OnEnable() {
    m_ShownInFrame = Time::FrameCount();
}

void UISimpleTipViewNoDestroy::OnFrame(float) {
    if (NewPress() && Time::FrameCount() != m_ShownInFrame)
        GetObject().SetActive(false);
}
