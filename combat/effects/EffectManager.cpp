/*
 * Spawns pooled effects for other code and shows one tip at a time beside a UI element. `ShowTip`
 * removes the tip before it, spawns and places the new one and sets a timer, which ends in
 * `DespawnTip`, as does `SomethingClick`. The tip's template and the layer that it goes into are
 * looked up at first use and kept.
 */
#include "combat/effects/EffectManager.h"

#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "engine/window/Screen.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Unscaled.
constexpr float TipSeconds = 4;
/// That of the template, in units of the canvas.
constexpr float TipWidth = 600;

// Only the tip's height follows the target; sideways it is placed by the middle of the screen, and
// the arrow alone moves towards the target. Without an arrow its offset counts as 0.
void PointAt(RectTransform& tip, const RectTransform& target) {
    const Vec3 corner = target.TransformPoint(Vec3(target.GetRect().Min(), 0));
    const Vec2 onScreen = RectTransform::WorldToScreen(corner, GameNode::UICamera());
    const float screenWidth = Screen::Size().x;
    RectTransform* arrow = RectTransform::Of(tip.Find("jiantou")); // arrow
    const float arrowY = arrow ? arrow->AnchoredPosition().y : 0;
    tip.SetAnchoredPosition(GameLogic::ConvertScreenResolution(screenWidth * 0.5f, onScreen.y - arrowY));
    if (!arrow)
        return;
    // The space beside a tip in the middle: if the converted width is 1080, (1080 - 600) / 2 =
    // 240.
    const float margin = (GameLogic::ConvertScreenResolutionX(screenWidth) - TipWidth) * 0.5f;
    arrow->SetAnchoredPosition(
        {GameLogic::ConvertScreenResolutionX(onScreen.x + target.SizeDelta().x * 0.5f - margin), arrowY});
}

} // namespace

void EffectManager::Describe(TypeBuilder<EffectManager>& type) {
    type.Base<IModule>()
        .Method("AddEffect", &EffectManager::AddEffect)
        .Method("ShowTip", &EffectManager::ShowTip)
        .Method("DespawnTip", &EffectManager::DespawnTip)
        .Static("SomethingClick", &EffectManager::SomethingClick);
}

void EffectManager::SomethingClick() {
    InjectorFactory::Get<EffectManager>().DespawnTip();
}

EffectManager::Bounds EffectManager::GetRectTransformBounds(const RectTransform& transform) {
    const std::array<Vec3, 4> corners = transform.WorldCorners();
    // Starts at a corner instead of zero, which would pull the origin into the bounds.
    Bounds bounds{corners[0], corners[0]};
    for (const Vec3& corner : corners)
        bounds = {glm::min(bounds.Min, corner), glm::max(bounds.Max, corner)};
    return bounds;
}

// The instance reaches the caller only through `action`.
void EffectManager::AddEffect(std::string_view name, Transform* parent, const Callback<void(Transform*)>& action) {
    SpawnFromPool({.Name = name, .Parent = parent}, action);
}

void EffectManager::ShowTip(const RectTransform& target, std::string_view desc) {
    const Action close{this, &EffectManager::DespawnTip};
    // The timer is found by its callback, so clearing and setting must use the same one. Left
    // running, the timer of an earlier tip would close the new one too soon.
    TimersManager::ClearTimer(close);
    DespawnTip();

    if (!m_TipTemplate)
        if (const auto loaded = GetResMgr().LoadAssetSync<Template>(ViewConst::prefab_SkillTips))
            m_TipTemplate = &loaded->Root().GetTransform();
    auto* tip = InjectorFactory::Get<ObjectPoolManager>().SpawnT<RectTransform>(
        ViewConst::prefab_SkillTips, m_TipTemplate.Get(), {}, {}, ToastLayer());
    if (!tip)
        return;
    if (Text* text = tip->GetObject().GetComponentInChildren<Text>())
        text->SetText(desc);
    PointAt(*tip, target);
    // Remembered so that the timer, a click or the next tip can return it to the pool.
    m_CurrentTip = tip;
    TimersManager::SetTimer(TipSeconds, close);
}

void EffectManager::DespawnTip() {
    // Also runs when no tip is showing, as at the first `ShowTip`.
    ReturnToPool(m_CurrentTip);
}

RectTransform* EffectManager::ToastLayer() {
    // Searches the scene by path only while the handle is empty, so a layer that was destroyed is
    // looked up again.
    if (!m_ToastLayer)
        if (const SceneObject* layer = Scene::Find("UIRoot/Canvas/UI_Toast_Layer"))
            m_ToastLayer = RectTransform::Of(&layer->GetTransform());
    return m_ToastLayer.Get();
}

ResourcesManager& EffectManager::GetResMgr() {
    return InjectorFactory::Get<ResourcesManager>();
}
