#pragma once

#include "engine/core/Type.h"

namespace LumoFramework {

/// Something that a dispatcher tells of every event, before the listeners.
class ITriggerable {
public:
    /// False ends the dispatch.
    virtual bool Trigger(const Engine::Value& key, const Engine::Value& data) = 0;
    /// With the type as its key.
    template <class T>
    bool Trigger(const Engine::Value& data) {
        return Trigger(Engine::TypeOf<T>(), data);
    }

protected:
    ~ITriggerable() = default;
};

} // namespace LumoFramework
