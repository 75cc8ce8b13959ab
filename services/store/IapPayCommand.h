#pragma once

#include "framework/commands/EventCommand.h"

/// Reports the paid product in its event to the server.
class IapPayCommand : public LumoFramework::EventCommand {
public:
    void Execute() override;

    /// The purchase token of a receipt: empty for one that is no JSON, "p" for one that lacks it. Either is reported
    /// all the same, and the server decides.
    static std::string GetGooglePlayToken(const std::string& receipt);
};
