#pragma once

namespace Engine {

/// While one lives, nothing may change the hierarchy, nor switch objects or components on or off: somebody walks them,
/// or calls hooks that promise not to. Breaking that is a failed assertion.
class SceneLock {
public:
    SceneLock() { ++s_Holders; }
    SceneLock(const SceneLock&) = delete;
    ~SceneLock() { --s_Holders; }

    static bool IsHeld() { return s_Holders > 0; }

private:
    static inline int s_Holders = 0;
};

} // namespace Engine
