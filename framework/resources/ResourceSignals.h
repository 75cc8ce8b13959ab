#pragma once

#include "framework/signals/Signal.h"

namespace LumoFramework {

/// The update has ended, and the manifest and both maps were read again from what is installed now.
struct ResourceManifestSignal : Signal<> {};
/// An asynchronous load of a bundle file has ended.
struct ResBundleLoadSuccessSignal : Signal<> {};
struct ResBundleLoadErrorSignal : Signal<> {};
/// For a platform with expansion files; nothing dispatches it.
struct ObbNotExistSignal : Signal<> {};

} // namespace LumoFramework
