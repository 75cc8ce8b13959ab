#pragma once

// The steps from the ready manifest to the first screen, in their order. Two more stand apart: GameLoadConfigCommand
// begins the chain, and GameLoginCommand follows the platform's sign-in.

#include "framework/commands/EventCommand.h"
#include "shell/game/MvcCommand.h"

#include <array>
#include <optional>

namespace Engine {
enum class SignInStatus;
}

/// Before the chain: registers the settings, and sets the login address. Does nothing without the settings asset.
class GameSettingCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;
};

/// Before the chain: starts the outside services.
class GameInitSdkCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;
};

/// Fills the language service with the chosen language's texts, and empties the master table. Also runs at each change
/// of language.
class GameLoadLanguageCommand : public MvcCommand {
public:
    void Execute() override;
    /// Gives one reference of the bundle back.
    static void UnloadBundle(const std::string& bundleName);

private:
    static constexpr std::array<std::string_view, 2> m_LanguageList{"ChineseSimplified", "English"};
};

/// Signs in to the platform, and goes on whether that worked or not.
class GameLoginGooglePlayCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void OnAnswer(Engine::SignInStatus status);
};

/// The same step for the other platform; this client's chain doesn't run it.
class GameLoginGameCenterCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void OnAnswer(bool success);
};

/// Loads the resident bundles, all at once.
class GameLoadBundleCommand : public MvcCommand {
public:
    void Execute() override;

private:
    static constexpr std::array<const char*, 8> bundleNames{"shader.motor3d",
                                                            "bmfont.motor3d",
                                                            "effect.motor3d",
                                                            "english.motor3d",
                                                            "bg.motor3d",
                                                            "spriteatlas_common.motor3d",
                                                            "spriteatlas_world.motor3d",
                                                            "uihomebottombar.motor3d"};

    void OnLoadSuccess();

    /// How many loads have completed.
    int m_LoadIndex = 0;
};

/// Builds the UI root and waits for the privacy consent. After a failed login it shows the error, and the chain ends.
class GameShowTipsCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void OnAccept();
};

/// Loads the game scene; then asks for the tutorial battle, or shows the home screen.
class GameLoadSceneCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void OnComplete();
    static bool ShouldEnterNewbie();
    void OnFirstEnterGame();
    void OnEnterMainView();
};

/// Loads the scene "Home". No compiled code binds it.
class GameLoadHomeSceneCommand : public MvcCommand {
public:
    void Execute() override;
};

/// Logs that it ran, with its script value: for trying bindings out.
class GameTestCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;
};
