#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/SceneObject.h"

/// Spins a prize wheel of six sectors, also while the game is paused.
class UIRotate final : public Engine::Component {
public:
    static constexpr float NoSector = -1;

    static void Describe(Engine::TypeBuilder<UIRotate>& type);

    /// Calls back once the wheel stands on sector `index`; for `NoSector`, as soon as it begins to settle.
    void Go(float index, Engine::Action callback);

    Engine::Handle<Engine::Transform> RotTrans;

private:
    void OnFrame(float deltaTime) override;

    /// Degrees a second, clockwise.
    float m_Speed = 1000;
    /// Seconds at full speed, and how many more when there is no sector to stop on.
    float m_ContinuousTime = 1.3f;
    float m_TenthAddTime = 1.5f;
    float m_FinIndex = NoSector;
    /// When the time at full speed is over.
    float m_RealTime = 0;
    /// Chooses where a spin without a sector comes to rest.
    bool m_IsBigWin = false;
    bool m_IsRotate = false;
    Engine::Action RotCallback;
};
