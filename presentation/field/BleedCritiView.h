#pragma once

#include "framework/ui/View.h"

namespace Engine {
class RectTransform;
class Text;
} // namespace Engine
struct DamageResult;
enum class EleType;

/// A pooled text that drifts off an entity: a hit's number, "miss", a heal or a buff's name. Its template ends it.
class BleedCritiView : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<BleedCritiView>& type);

    void SetValue(Engine::Transform* entity, const DamageResult& result);
    /// Shows the text as it is.
    void SetTextValue(Engine::Transform* entity, std::string_view text);
    void SetTextColor(EleType element);

    /// "2500" gives "2.5k", and so on with "m" and "b". What is below 1000, or no number, stays.
    static std::string LargeNumber(std::string_view text);

    Engine::Color EleType_None{1, 1, 1, 1};
    Engine::Color EleType_Flame{1, 30 / 255.0f, 30 / 255.0f, 1};
    Engine::Color EleType_Frost{27 / 255.0f, 172 / 255.0f, 1, 1};
    Engine::Color EleType_Thunder{1, 226 / 255.0f, 32 / 255.0f, 1};
    Engine::Color EleType_Corrosion{1, 1, 1, 1};

protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    void OnLateFrame(float deltaTime) override;
    void PlaceAt(const Engine::Transform& entity);

    Engine::Handle<Engine::Text> m_Text;
    Engine::LifeHandle<Engine::Transform> m_EntityTrans;
    Engine::Handle<Engine::RectTransform> m_RectTrans;
    /// From the entity, in UI units: where it is, and where it drifts to.
    Engine::Vec2 m_CurOffset{0};
    Engine::Vec2 m_TarOffset{0};
    /// What each use starts in.
    Engine::Color m_TemplateColor;
};
