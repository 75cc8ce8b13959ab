#pragma once

namespace LumoFramework {

/// An `Engine::Object` that `RefPool` recycles.
class IReference {
public:
    /// Puts it back into its freshly made state. Called when it is given back, not when it is taken.
    virtual void Clear() = 0;

protected:
    ~IReference() = default;
};

} // namespace LumoFramework
