#pragma once

#include "engine/core/Object.h"

namespace Engine {

/// A span of time that somebody ends: a stay in a battle, a request that may be given up.
class Epoch : public Object {
public:
    /// The next one begins at once.
    void End() { BeginNewLife(); }
};

/// Made of an epoch, it is true until that ends or its owner is gone.
using Ticket = LifeHandle<const Epoch>;

} // namespace Engine
