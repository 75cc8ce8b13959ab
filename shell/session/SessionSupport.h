#pragma once

#include "framework/core/InjectorFactory.h"
#include "framework/network/IncommingMessage.h"

class PlayerData;

/// The steps that the game client, the login and the relogin have in common.
namespace Session {

/// Ids of language texts, which also serve as error codes.
constexpr int NetworkFailure = 620001;
constexpr int TimedOut = 620002;

/// Calls a method of one of SessionServices.h, if anybody implements it.
template <class Service, class... Parameters, class... Arguments>
void Tell(void (Service::*method)(Parameters...), const Arguments&... arguments) {
    if (Service* service = LumoFramework::InjectorFactory::Find<Service>())
        (service->*method)(arguments...);
}

/// Throws before the config step has made it.
PlayerData& Player();
/// The language text of an error, or its number when there is none.
std::string ErrorText(int errorId);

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
