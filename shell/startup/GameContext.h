#pragma once

#include "framework/context/MVCSContext.h"

class LuaManager;

/// The game's composition root: its centres, modules and start-up bindings, and the way from the network to the
/// scripts. There is one in a process, and it is never torn down.
class GameContext : public LumoFramework::MVCSContext {
public:
    using MVCSContext::MVCSContext;
    /// Builds it and starts loading; then sets the display up for the game.
    static std::shared_ptr<GameContext> Create(Engine::SceneObject& rootDisplay);

    /// No module hears of a pause.
    void Pause(bool) override {}

protected:
    void InitMVC(Engine::SceneObject* rootDisplay) override;
    void RegisterManagers(Engine::SceneObject* rootDisplay) override;
    void MapToCommand() override;
    void HotUpdate() override;
    void OnManifestLoadSuccess() override;
    void PostCommand() override;

private:
    void RegistorLuaFunction();
    void OnNetHandler(std::int16_t opCode, std::string_view bytes);
    void OnConnect();
    void OnDisConnect();

    LuaManager* m_LuaMgr = nullptr;
};
