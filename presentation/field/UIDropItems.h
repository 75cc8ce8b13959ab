#pragma once

#include "presentation/field/UIDropItemBase.h"

#include <array>

namespace Engine {
class Sprite;
class SpriteRenderer;
class WorldText;
} // namespace Engine

/// A pickup that comes in heaps: each is turned at random, so that they don't spin in step.
class UIDropHeapItem : public UIDropItemBase {
public:
    static void Describe(Engine::TypeBuilder<UIDropHeapItem>& type);

    void PlayAni() override;

protected:
    void TurnAtRandom();

private:
    /// Seconds before the flight.
    float m_TempDeltaTime = 0;
};

class UIDropExperience : public UIDropHeapItem {};
class UIDropInGameGold : public UIDropHeapItem {};

/// In the coin dungeon it hops to its place, in game time.
class UIDropGold : public UIDropHeapItem {
public:
    void PlayAni() override;
};

/// Any other item, with its icon, its name and the effect of its quality.
class UIDropEquipItem : public UIDropItemBase {
public:
    static void Describe(Engine::TypeBuilder<UIDropEquipItem>& type);

    void Init() override;
    void SetData(const UIDropItemData& data, Engine::Transform* parent, int index, bool isRecyleImmediately) override;
    void Recycle(bool immediately) override;

private:
    /// Takes off what its last item has left, but for the name's colour.
    void Undress();
    void Dress();

    Engine::Handle<Engine::SpriteRenderer> m_Icon;
    /// The template's, shown until the item's own has loaded.
    std::shared_ptr<Engine::Sprite> m_PlainIcon;
    Engine::Handle<Engine::WorldText> m_Name;
    /// By quality, from 1.
    std::array<Engine::Handle<Engine::SceneObject>, 6> m_QualityEffects;
    /// Marks it on the ground until it is collected.
    Engine::Handle<Engine::SceneObject> m_TargetEffect;
};
