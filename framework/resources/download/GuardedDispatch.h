#pragma once

#include "framework/core/InjectorFactory.h"

namespace LumoFramework {

/// Dispatches the singleton of signal `S`, and logs the exception of a listener or command. False when there was one.
template <class S, class... Args>
bool GuardedDispatch(const Args&... args) {
    return LoggerHelper::Guard([&] { InjectorFactory::ToSingleton<S>()->Dispatch(args...); });
}

} // namespace LumoFramework
