#pragma once

#include "framework/core/IModule.h"

/// The module that turns the server's data points into analytics events.
class GameDllWrapperManager : public LumoFramework::IModule {
public:
    void Init() override;
    void Shut() override;

    /// One event for each id that has a row in the server-log table, which gives its name.
    void SendAnylazeEvent(const std::vector<int>& ids);
};
