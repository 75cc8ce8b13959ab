#pragma once

#include "engine/core/Assert.h"
#include "framework/commands/CommandChannel.h"

/// Adds a listener of signal `S`, or removes it: a view lists its signals once, for both enabling and disabling.
template <class S>
void SetListening(bool listens, const typename S::Handler& listener) {
    S& signal = LumoFramework::SignalOf<S>();
    TARN_ASSERT(!listens || !signal.Listener.Contains(listener), listener.Owner()); // it would hear everything twice
    if (listens)
        signal.AddListener(listener);
    else
        signal.RemoveListener(listener);
}
