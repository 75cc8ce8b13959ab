#pragma once

#include "engine/core/Type.h"

namespace LumoFramework {

/// A long-lived service that the controller centre drives, in the order of registration. A module overrides only what
/// it needs.
class IModule : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<IModule>& type);

    /// When the resource manifest is ready. The two steps run from the first frame on, so also before this.
    virtual void Init() {}
    /// Every rendered frame; seconds of scaled time.
    virtual void Execute(float /*deltaTime*/) {}
    virtual void FixedUpdate(float /*fixedDeltaTime*/) {}
    /// When the context is released.
    virtual void Shut() {}
    virtual void Pause(bool /*pause*/) {}

protected:
    IModule() = default;
};

} // namespace LumoFramework
