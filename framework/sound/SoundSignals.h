#pragma once

#include "framework/signals/Signal.h"

// How the game makes sound; `SoundCommandGroup` maps these. A text is the clip's asset name, a volume is from 0 to 1.
namespace LumoFramework {

struct PlayBGMSignal : Signal<std::string> {};
struct StopBGMSignal : Signal<> {};
/// Stops the music, and starts the new one after two seconds.
struct ChangeBGMSignal : Signal<std::string> {};
/// True pauses, false resumes.
struct PauseBGMSignal : Signal<bool> {};
struct ToggleBGMSignal : Signal<bool> {};

struct PlaySFXSignal : Signal<std::string> {};
/// Not throttled.
struct PlaySFXFreeSignal : Signal<std::string> {};
struct PlaySFXByVolumeSignal : Signal<std::string, float> {};
/// Name, position in the world, volume.
struct PlaySFXAtPointSignal : Signal<std::string, Engine::Vec3, float> {};
struct PlayLoopSFXSignal : Signal<std::string> {};
struct StopLoopSFXSignal : Signal<std::string> {};
struct SetPlayLoopSFXVolumeSignal : Signal<double> {};
struct ToggleSFXSignal : Signal<bool> {};

} // namespace LumoFramework
