/*
 * Drives a pooled health bar through one binding at a time: `Init` ties it to an entity, updates
 * read that entity's health into the fills, and `Despawn` unties it and posts it to the pool.
 * Updates get their data through `Health`, which is null on an unbound bar and so turns them into
 * no-ops. They share one trail tween, which is killed before new fills are written.
 */
#include "presentation/field/HealthViewBase.h"

#include "battle/entities/Entity.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Describe.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/util/LoggerHelper.h"
#include "presentation/field/Elements.h"
#include "presentation/field/FieldToUI.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// For a trail across the whole bar.
constexpr float TrailSeconds = 2;

float Share(std::int64_t part, std::int64_t whole) {
    // `whole` must not be zero. The casts keep the fraction: 30 of 120 gives 0.25.
    return static_cast<float>(part) / static_cast<float>(whole);
}

} // namespace

void HealthViewBase::Describe(TypeBuilder<HealthViewBase>& type) {
    type.Base<View>()
        .Property("ownerTransform", &HealthViewBase::ownerTransform, &HealthViewBase::ownerTransform)
        .Property("adjustSize", &HealthViewBase::adjustSize, &HealthViewBase::adjustSize)
        .Property("m_FillImage", &HealthViewBase::m_FillImage)
        .Property("m_FillImage_W", &HealthViewBase::m_FillImage_W)
        .Property("m_FillShield", &HealthViewBase::m_FillShield)
        .Property("m_HPText", &HealthViewBase::m_HPText)
        .Method("Init", &HealthViewBase::Init)
        .Method("Despawn", &HealthViewBase::Despawn)
        .Method("ShowUI", &HealthViewBase::ShowUI)
        .Method("HideUI", &HealthViewBase::HideUI)
        .Method("UpdateUI", &HealthViewBase::UpdateUI)
        .Method("UpdateShieldUI", &HealthViewBase::UpdateShieldUI)
        .Method("UpdateLimitShieldUI", &HealthViewBase::UpdateLimitShieldUI)
        .Method("OnReborn", &HealthViewBase::OnReborn)
        .Method("LongToString", [](HealthViewBase&, std::int64_t value) { return LongToString(value); });
}

void HealthView::Describe(TypeBuilder<HealthView>& type) {
    type.Base<HealthViewBase>();
}

void EnemyHealthView::Describe(TypeBuilder<EnemyHealthView>& type) {
    type.Base<HealthView>();
}

void HealthViewBase::OnAwake() {
    View::OnAwake();
    const Transform& root = GetTransform();
    // Parts are found by name and may come back null. The shield, number and canvas group are
    // checked before use; the fill, the trail and `rect` are not, so a template needs those three.
    m_FillImage = ComponentOf<Image>(root.FindDescendant("HPBar_Fill"));
    m_FillImage_W = ComponentOf<Image>(root.FindDescendant("HPBar_Fill_W"));
    m_FillShield = ComponentOf<Image>(root.FindDescendant("HPBar_Shield"));
    m_HPText = ComponentOf<Text>(root.FindDescendant("HPText"));
    rect = GetComponent<RectTransform>();
    m_CanvasGroup = GetComponent<CanvasGroup>();
    adjustSize = UsualLift;
}

void HealthViewBase::OnDisable() {
    // A bar that is used again needs a new `ownerTransform` before `Init`.
    ownerTransform = nullptr;
}

void HealthViewBase::Init(Entity* owner) {
    if (IsBound()) // "no need to initialise twice"
        return LoggerHelper::Warning("不需要初始化两次 " + GetObject().Name(), this);
    ShowUI();
    m_Owner = owner;
    m_BoundLife = this;
    // Without a "Top" the bar stays where it is, as `Follow` then returns early.
    m_OwnerTop = ownerTransform ? ownerTransform->FindDescendant("Top") : nullptr;

    // A trail left from the previous owner would go on changing the fill set below.
    m_FillTweener.Kill();
    if (m_FillShield)
        m_FillShield->SetFillAmount(0);
    // Works only once `m_Owner` and `m_BoundLife` are set above.
    if (const EntityHealth* health = Health()) {
        SetFills(health->HPRatio());
        ShowNumber(*health);
    }
    // Places the bar now, without waiting for the next late frame at its old position.
    Follow();
}

void HealthViewBase::Despawn() {
    m_Owner = nullptr;
    m_OwnerTop = nullptr;
    ownerTransform = nullptr;
    m_BoundLife = nullptr;
    Post<DespawnToPoolSignal>(&GetTransform());
}

void HealthViewBase::ShowUI() {
    if (m_CanvasGroup)
        m_CanvasGroup->SetAlpha(1);
}

void HealthViewBase::HideUI() {
    // Only the alpha changes, so a hidden bar keeps following and taking updates.
    if (m_CanvasGroup)
        m_CanvasGroup->SetAlpha(0);
}

void HealthViewBase::UpdateUI() {
    const EntityHealth* health = Health();
    if (!health)
        return;
    m_FillTweener.Kill();
    const float ratio = health->HPRatio();
    // Must read the old fill before the next line replaces it. A drop from 0.8 to 0.5 slides the
    // trail for 0.3 * 2 = 0.6 s.
    SlideTrail(ratio, m_FillImage->FillAmount() - ratio);
    m_FillImage->SetFillAmount(ratio);
    ShowNumber(*health);
}

void HealthViewBase::UpdateShieldUI(std::int64_t shield) {
    const EntityHealth* health = Health();
    if (!health)
        return;
    m_FillTweener.Kill();
    const std::int64_t together = shield + health->CurHP();
    // With 600 of 1000 health, a shield of 200 fits: fill 0.6, trail to 0.8. A shield of 600 does
    // not, so the bar stands for 1200: fill 0.5, trail full. No shield is tested separately,
    // because at full health the sum equals the maximum and would take the other branch.
    if (shield <= 0 || together < health->FullHP()) {
        const float trail = shield <= 0 ? health->HPRatio() : Share(together, health->FullHP());
        m_FillImage->SetFillAmount(health->HPRatio());
        SlideTrail(trail, m_FillImage_W->FillAmount() - trail);
    } else {
        m_FillImage->SetFillAmount(Share(health->CurHP(), together));
        m_FillImage_W->SetFillAmount(1);
    }
    ShowNumber(*health);
}

void HealthViewBase::UpdateLimitShieldUI(int full, int left) {
    const EntityHealth* health = Health();
    if (!health)
        return;
    m_FillTweener.Kill();
    if (!m_FillShield)
        return;
    m_FillShield->SetFillAmount(left > 0 ? Share(left, full) : 0);
    // While hits remain, both health fills are emptied so that only the shield shows: 3 of 4 left
    // gives 0.75.
    SetFills(left > 0 ? 0 : health->HPRatio());
}

std::string HealthViewBase::LongToString(std::int64_t value) {
    // The division drops the rest: 99999 stays as it is, 150999 becomes "150k".
    return value > 99999 ? fmt::format("{0}k", value / 1000) : std::to_string(value);
}

const EntityHealth* HealthViewBase::Health() const {
    return IsBound() && m_Owner ? m_Owner->GetEntityHealth() : nullptr;
}

void HealthViewBase::OnLateFrame(float) {
    Follow();
}

void HealthViewBase::Follow() {
    if (!m_OwnerTop)
        return;
    // Without a main camera there is no point, and the bar keeps its last position.
    if (const auto top = FieldToUI(m_OwnerTop->Position()))
        rect->SetAnchoredPosition(*top + Vec2(0, adjustSize));
}

void HealthViewBase::SetFills(float amount) {
    m_FillImage->SetFillAmount(amount);
    m_FillImage_W->SetFillAmount(amount);
}

void HealthViewBase::SlideTrail(float to, float distance) {
    // `distance` is negative when health rises, hence the absolute value. Unscaled, so slow motion
    // does not stretch the trail.
    m_FillTweener = Tween::Fill(*m_FillImage_W, to, std::abs(distance) * TrailSeconds).SetUnscaled();
}

void HealthViewBase::ShowNumber(const EntityHealth& health) {
    if (m_HPText)
        m_HPText->SetText(LongToString(health.CurHP()));
}
