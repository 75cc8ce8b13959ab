#pragma once

/// What the game's events are called.
struct GameCommandEvent {
    static constexpr char GameSettingEvent[] = "GameSettingEvent";
    static constexpr char GameInitSdkEvent[] = "GameInitSdkEvent";
    /// With the start-up's progress, a float from 0 to 1.
    static constexpr char GameLoadingEvent[] = "GameLoadingEvent";
    /// The session was lost: log in again.
    static constexpr char GameLoginEvent[] = "GameLoginEvent";
    /// Posted by the consent panel's script.
    static constexpr char GameAcceptPrivacyEvent[] = "GameAcceptPrivacyEvent";
    /// Posted by the scripts when the player asks to log in again.
    static constexpr char GameUserReLoginEvent[] = "GameUserReLoginEvent";
};

struct CommandEvent {
    static constexpr char GameTest[] = "GameTest";
    static constexpr char GameTest2[] = "GameTest2";
};
