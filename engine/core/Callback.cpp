#include "engine/core/Callback.h"

#include <atomic>

namespace Engine {

Detail::CallbackIdentity Detail::NewClosureIdentity() {
    static std::atomic<std::uintptr_t> serial;
    // No method or function has the code (0, 1).
    return {serial.fetch_add(1, std::memory_order_relaxed), {0, 1}};
}

} // namespace Engine
