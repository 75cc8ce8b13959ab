#pragma once

#include "framework/commands/Command.h"
#include "framework/resources/download/IDownloadListener.h"
#include "framework/signals/Signal.h"

#include <map>

// Requests of the download module as signals, for an application that maps them; this game doesn't.
namespace LumoFramework {

/// Listener, address, file path.
struct DownloadFileSignal : Signal<DownloadListenerPtr, std::string, std::string> {};
/// Listener, address, whether to cache, time-out in seconds.
struct DownloadGetBytesSignal : Signal<DownloadListenerPtr, std::string, bool, int> {};
/// Listener, address, and the fields that are sent as a JSON object.
struct DownloadPostBytesSignal : Signal<DownloadListenerPtr, std::string, std::map<std::string, std::string>> {};

struct DownloadFileCommand : SignalCommand {
    void Execute() override;
};
struct GetBytesCommand : SignalCommand {
    void Execute() override;
};
struct PostBytesCommand : SignalCommand {
    void Execute() override;
};

} // namespace LumoFramework
