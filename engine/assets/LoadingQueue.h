#pragma once

#include "engine/core/Callback.h"

namespace Engine {

/// Runs `work` once, in the next loading phase that begins, after the work queued before. Its exception is logged.
void QueueLoading(Action work);

} // namespace Engine
