#pragma once

#include "framework/commands/CommandChannel.h"

/// Adds a listener of signal `S`, or removes it: a view lists its signals once, for both enabling and disabling.
template <class S>
void SetListening(bool listens, const typename S::Handler& listener) {
    if (listens)
        LumoFramework::SignalOf<S>().AddListener(listener);
    else
        LumoFramework::SignalOf<S>().RemoveListener(listener);
}
