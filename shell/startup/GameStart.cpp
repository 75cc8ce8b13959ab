/*
 * Owns the game context and drives it from the engine's callbacks. The root object must outlive
 * the first scene, since later steps load others while the context keeps running.
 */
#include "shell/startup/GameStart.h"

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"
#include "shell/startup/GameContext.h"

void GameStart::Describe(Engine::TypeBuilder<GameStart>& type) {
    type.Base<Component>().Field("UILoading", &GameStart::UILoading);
}

void GameStart::OnStart() {
    GetObject().KeepAcrossScenes();
    m_Context = GameContext::Create(GetObject());
    if (UILoading)
        UILoading->AddListener();
}

// The context is null until OnStart has built it.
void GameStart::OnFrame(float deltaTime) {
    if (m_Context)
        m_Context->Update(deltaTime);
}

void GameStart::OnFixedStep(float deltaTime) {
    if (m_Context)
        m_Context->FixedUpdate(deltaTime);
}
