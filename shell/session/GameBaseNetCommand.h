#pragma once

#include "framework/network/NetworkManager.h"
#include "shell/game/MvcCommand.h"

/// The base of a command that sends a `Request` and waits for an `Answer`.
template <class Request, class Answer>
class GameBaseNetCommand : public MvcCommand {
public:
    void Execute() override { m_NetMgr = LumoFramework::InjectorFactory::Find<LumoFramework::NetworkManager>(); }

protected:
    LumoFramework::NetworkManager* m_NetMgr = nullptr;
};
