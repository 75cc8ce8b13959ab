/*
 * Turns each request signal into one DownloadManager call, filling in the parameters that the
 * signal doesn't carry. The listener gets the outcome; the transaction id is dropped.
 */
#include "framework/resources/download/DownloadCommands.h"

#include "framework/core/InjectorFactory.h"
#include "framework/resources/download/DownloadManager.h"
#include "framework/resources/download/DownloadTasks.h"

#include <nlohmann/json.hpp>

namespace LumoFramework {

void DownloadFileCommand::Execute() {
    const auto& [listener, url, filePath] = Arguments<DownloadFileSignal>();
    // Zero means that the expected size is unknown.
    InjectorFactory::Get<DownloadManager>().DownloadFile(listener, url, filePath, 0);
}

void GetBytesCommand::Execute() {
    const auto& [listener, url, isCache, timeout] = Arguments<DownloadGetBytesSignal>();
    // The fixed false is the certificate option, which this signal can't request.
    InjectorFactory::Get<DownloadManager>().GetBytes(listener, url, isCache, false, timeout);
}

void PostBytesCommand::Execute() {
    const auto& [listener, url, fields] = Arguments<DownloadPostBytesSignal>();
    // The values stay JSON strings, so a field "a" with "1" is sent as {"a":"1"}; an empty map
    // gives {}. Text that isn't valid UTF-8 makes dump throw.
    InjectorFactory::Get<DownloadManager>().PostBytes(listener, url, nlohmann::json(fields).dump(), false,
                                                      DownloadTask::DefaultTimeOut);
}

} // namespace LumoFramework
