#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Math.h"
#include "framework/core/IModule.h"

namespace Engine {
class RectTransform;
class Template;
class Transform;
} // namespace Engine
namespace LumoFramework {
class ResourcesManager;
}

/// The module that spawns effects under a parent, and shows the one bubble that explains a skill.
class EffectManager : public LumoFramework::IModule {
public:
    /// An upright box in the world.
    struct Bounds {
        Engine::Vec3 Min;
        Engine::Vec3 Max;
    };

    static void Describe(Engine::TypeBuilder<EffectManager>& type);

    /// Closes the skill tip.
    static void SomethingClick();
    static Bounds GetRectTransformBounds(const Engine::RectTransform& transform);

    /// What a skill has laid over the screen at present; the next such skill takes it away.
    Engine::LifeHandle<Engine::Transform> InitiativeSkillUIEffect;

    /// Spawns that template at the origin of `parent`. Whoever receives the instance, which is null without the
    /// template, decides when it goes.
    void AddEffect(std::string_view name, Engine::Transform* parent,
                   const Engine::Callback<void(Engine::Transform*)>& action = {});

    /// Shows `desc` for four seconds, with an arrow that points at `target`.
    void ShowTip(const Engine::RectTransform& target, std::string_view desc);
    void DespawnTip();

    Engine::RectTransform* ToastLayer();
    LumoFramework::ResourcesManager& GetResMgr();

private:
    Engine::Handle<Engine::Transform> m_TipTemplate;
    Engine::Handle<Engine::RectTransform> m_ToastLayer;
    Engine::LifeHandle<Engine::RectTransform> m_CurrentTip;
};
