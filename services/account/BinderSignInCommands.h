#pragma once

#include "framework/commands/EventCommand.h"

namespace Engine {
enum class SignInStatus;
}

// The sign-ins of a binding, one for each platform. Success sets the player's `SocialID`; failure dispatches
// "LoginFalier".

class BinderGooglePlayCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;

private:
    void OnAnswer(Engine::SignInStatus status);
};

class BinderGameCenterCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;
};

/// The game offers no such binding, and no event leads here.
class BinderFacebookCommand : public LumoFramework::EventCommand {
public:
    void Execute() override {}
};
