#pragma once

namespace LumoFramework {

/// Marks the `Engine::Object`s that the view centre keeps.
class IView {
public:
    virtual ~IView() = default;
};

} // namespace LumoFramework
