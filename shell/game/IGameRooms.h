#pragma once

namespace LumoFramework {
class BaseControllerCenter;
class BaseModelCenter;
class BaseViewCenter;
} // namespace LumoFramework

/// What the rooms after the shell (battle, combat, services) add to the context, each at its place in the start-up. The
/// program makes its implementation an injector singleton before the first scene starts; without one the game ends at
/// its menus.
class IGameRooms {
public:
    /// The battle's signals that are listened to but not mapped.
    virtual void CreateSignals() = 0;
    /// The command groups before the sound's: battle, account binding, skills, purchases.
    virtual void RegisterMainGroups(LumoFramework::BaseControllerCenter& controlCenter,
                                    LumoFramework::BaseModelCenter& modelCenter,
                                    LumoFramework::BaseViewCenter& viewCenter) = 0;
    /// The command groups after the sound's: trial, defence, open box.
    virtual void RegisterModeGroups(LumoFramework::BaseControllerCenter& controlCenter,
                                    LumoFramework::BaseModelCenter& modelCenter,
                                    LumoFramework::BaseViewCenter& viewCenter) = 0;
    /// The modules between the framework's and the script bridge.
    virtual void RegisterModules(LumoFramework::BaseControllerCenter& controlCenter) = 0;

protected:
    ~IGameRooms() = default;
};
