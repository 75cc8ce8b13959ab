#pragma once

#include "engine/scene/Component.h"

/// Answers the back key.
class UIEscManager final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<UIEscManager>& type);

    /// While scripts keep this set, the key does nothing.
    static inline bool IsKillEsc = false;

private:
    void OnFrame(float deltaTime) override;
};
