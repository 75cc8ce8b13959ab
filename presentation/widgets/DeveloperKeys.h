#pragma once

#include "engine/ui/RectTransform.h"

// Aids that a developer puts on an object by hand. The game itself uses neither.

/// Opens the battle's dialogs from the keyboard: Q, W, E, R, T, X, P and Y.
class InGamePageTesty final : public Engine::Component {
private:
    void OnFrame(float deltaTime) override;
};

/// On key A, logs where `target` lies in each space, and moves `image` there.
class TestNoviceGuide final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<TestNoviceGuide>& type);

    Engine::Handle<Engine::RectTransform> target;
    Engine::Handle<Engine::Transform> image;

private:
    void OnAwake() override;
    void OnFrame(float deltaTime) override;
};
