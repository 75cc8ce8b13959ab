#pragma once

#include "framework/core/InjectorFactory.h"
#include "framework/network/IncommingMessage.h"

class PlayerData;
namespace Engine {
enum class SignInStatus;
}

/// The steps that the game client, the login, the relogin and the binding of an account have in common.
namespace Session {

/// Ids of language texts, which also serve as error codes.
constexpr int NetworkFailure = 620001;
constexpr int TimedOut = 620002;

/// Calls a method of `IGameServices` or `IGameBattle`, if anybody implements it.
template <class Service, class... Parameters, class... Arguments>
void Tell(void (Service::*method)(Parameters...), const Arguments&... arguments) {
    if (Service* service = LumoFramework::InjectorFactory::Find<Service>())
        (service->*method)(arguments...);
}

/// Throws before the config step has made it.
PlayerData& Player();
/// The language text of an error, or its number when there is none.
std::string ErrorText(int errorId);
/// Opens the panel of a line that goes away by itself.
void ShowTip(std::string text);

/// Each takes the answer of a platform's sign-in: on success the user's id becomes the player's `SocialID`.
bool TakeGooglePlaySignIn(Engine::SignInStatus status);
bool TakeGameCenterSignIn(bool success);

/// Sends the account login over HTTP. One of the handlers gets its outcome.
void SendAccountLogin(LumoFramework::IncommingMessageHandler onSuccess,
                      LumoFramework::IncommingMessageHandler onRefusal,
                      LumoFramework::IncommingMessageHandler onFailure);
/// Connects to the game server that the login service's answer names, and gives the account id. Nothing when the answer
/// doesn't decode.
std::optional<std::int64_t> ConnectToGameServer(const LumoFramework::IncommingMessage& answer,
                                                Engine::Action onConnected);
void SendGameLogin(std::int64_t accountId);
/// Fills the player's record from the game server's answer; false when that doesn't decode.
bool TakePlayerRecord(const LumoFramework::IncommingMessage& answer, std::int64_t accountId, std::string_view logLine);
/// Logs an error notice and gives its error id; nothing when it doesn't decode.
std::optional<int> ReadRefusal(const LumoFramework::IncommingMessage& notice);

void RemoveHttpHandler();
void RemoveSocketHandler();

} // namespace Session
