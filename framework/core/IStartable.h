#pragma once

namespace LumoFramework {

/// A class whose creation runs overridden operations, which a constructor can't. The injector starts what it creates;
/// whoever constructs one directly calls `Start` next.
class IStartable {
public:
    virtual void Start() = 0;

protected:
    ~IStartable() = default;
};

} // namespace LumoFramework
