#pragma once

#include "engine/tween/Tween.h"
#include "framework/ui/View.h"

namespace Engine {
class CanvasGroup;
class Image;
class RectTransform;
class Text;
} // namespace Engine
class Entity;
class EntityHealth;

/// The small pooled health bar over an entity: a fill, a white trail that also shows a shield, and optionally a fill
/// for a shield that counts hits, and a number. While it is bound to no entity it ignores updates.
class HealthViewBase : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<HealthViewBase>& type);

    /// Binds it; `ownerTransform` must be set. On a bound bar it only warns.
    void Init(Entity* owner);
    /// Unbinds it and gives it back to its pool.
    void Despawn();

    void ShowUI();
    void HideUI();
    /// The owner's health has changed.
    void UpdateUI();
    /// Health or shield has changed while a shield of that many points is on.
    void UpdateShieldUI(std::int64_t shield);
    /// The shield that counts hits has `left` of `full`.
    void UpdateLimitShieldUI(int full, int left);
    void OnReborn() { UpdateUI(); }

    /// From 100000 on in whole thousands: "150k".
    static std::string LongToString(std::int64_t value);

    /// The entity's transform, set by whoever attaches the bar.
    Engine::Handle<Engine::Transform> ownerTransform;
    /// How far it floats above the owner's "Top", in UI units.
    float adjustSize = 0;

protected:
    static constexpr float UsualLift = 30.5f;

    void OnAwake() override;
    void OnDisable() override;

private:
    void OnLateFrame(float deltaTime) override;
    void Follow();
    bool IsBound() const { return static_cast<bool>(m_BoundLife); }
    /// The owner's; null while it is unbound.
    const EntityHealth* Health() const;
    void SetFills(float amount);
    /// Slides the trail from where it is, in the time that a whole bar's length times `distance` takes.
    void SlideTrail(float to, float distance);
    void ShowNumber(const EntityHealth& health);

    Engine::Handle<Engine::Image> m_FillImage;
    Engine::Handle<Engine::Image> m_FillImage_W;
    Engine::Handle<Engine::Image> m_FillShield;
    Engine::Handle<Engine::Text> m_HPText;
    Engine::Handle<Engine::RectTransform> rect;
    Engine::Tween m_FillTweener;
    Engine::Handle<Entity> m_Owner;
    Engine::Handle<Engine::Transform> m_OwnerTop;
    Engine::Handle<Engine::CanvasGroup> m_CanvasGroup;
    /// The life in which it was bound: one that reaches its pool without `Despawn` comes back free all the same.
    Engine::LifeHandle<HealthViewBase> m_BoundLife;
};

/// The bar of a hero.
class HealthView : public HealthViewBase {
public:
    static void Describe(Engine::TypeBuilder<HealthView>& type);
};

/// The bar of an enemy or an allied unit.
class EnemyHealthView : public HealthView {
public:
    static void Describe(Engine::TypeBuilder<EnemyHealthView>& type);
};
