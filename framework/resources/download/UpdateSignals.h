#pragma once

#include "framework/resources/download/ResourcesManifest.h"
#include "framework/signals/Signal.h"

// The signals of the update, in the order of a run. Every error signal carries its text.
namespace LumoFramework {

/// The resource address.
struct ResStartDelBundleSignal : Signal<std::string> {};
/// The bytes of the built-in manifest.
struct ResManifestLoadFromStreamSignal : Signal<std::string> {};
/// The resource address, the highest installed version, the built-in manifest.
struct ResCheckUpdateSignal : Signal<std::string, std::int32_t, std::shared_ptr<ResourcesManifest>> {};
/// The address of the version's folder, the built-in manifest.
struct ResStartDownloadBundleSignal : Signal<std::string, std::shared_ptr<ResourcesManifest>> {};
struct ResManifestDownloadSuccessSignal : Signal<> {};
/// Bytes done, bytes in all.
struct ResBundleDonwloadProgressSignal : Signal<float, float> {};

// The run ends with exactly one of the five signals below.
/// The run ended before the server's manifest was asked for; also when there is nothing to update.
struct ResCheckUpdateErrorSignal : Signal<std::string> {};
struct ResMainfestDownloadErrorSignal : Signal<std::string> {};
struct ResIsLatestVersionSignal : Signal<> {};
struct ResBundleDownloadSuccessSignal : Signal<> {};
struct ResBundleDonwloadErrorSignal : Signal<std::string> {};

// For a platform that copies its built-in bundles out first; nothing dispatches them.
struct ResStartCopyBundleSignal : Signal<std::string> {};
struct ResCopyProgressSignal : Signal<float> {};
struct ResCopySuccessSignal : Signal<> {};
struct ResCopyErrorSignal : Signal<std::string> {};

} // namespace LumoFramework
