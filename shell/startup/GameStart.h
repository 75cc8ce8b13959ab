#pragma once

#include "engine/scene/Component.h"

class GameContext;

/// The loading screen, as the entry component knows it.
class LoadingView : public Engine::Component {
public:
    /// Subscribes to "GameLoadingEvent" and to the download's progress.
    virtual void AddListener() = 0;
    virtual void SetTips(std::string_view text) = 0;
};

/// The entry component, on the first scene's root object: it builds the game context and hands it every frame and fixed
/// step. Pause and quit it keeps to itself.
class GameStart : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<GameStart>& type);

    /// Set in the scene.
    Engine::Handle<LoadingView> UILoading;

private:
    void OnStart() override;
    void OnFrame(float deltaTime) override;
    void OnFixedStep(float deltaTime) override;

    std::shared_ptr<GameContext> m_Context;
};
