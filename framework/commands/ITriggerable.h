#pragma once

#include "engine/core/Value.h"

namespace LumoFramework {

/// Something that a dispatcher tells of every event, before the listeners.
class ITriggerable {
public:
    /// False ends the dispatch.
    virtual bool Trigger(const Engine::Value& key, const Engine::Value& data) = 0;

protected:
    ~ITriggerable() = default;
};

} // namespace LumoFramework
