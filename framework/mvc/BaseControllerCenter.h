#pragma once

#include "framework/core/IModule.h"
#include "framework/core/InjectorFactory.h"

namespace LumoFramework {

class BaseCommandChannel;
class BaseModelCenter;
class BaseViewCenter;

/// Holds the modules and alone ticks them, the first registered first. A module's
/// exception ends that tick and reaches the caller.
class BaseControllerCenter : public Engine::Object, public IStartable {
public:
    static void Describe(Engine::TypeBuilder<BaseControllerCenter>& type);

    BaseControllerCenter(BaseCommandChannel& channel, BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
        : m_Channel(channel), m_Models(modelCenter), m_Views(viewCenter) {}

    /// Calls `RegCommandGroup`.
    void Start() final { RegCommandGroup(m_Channel, m_Models, m_Views); }
    /// Registers the common command group. An override calls this first, then adds the application's groups.
    virtual void RegCommandGroup(BaseCommandChannel& channel, BaseModelCenter& modelCenter, BaseViewCenter& viewCenter);

    virtual void Init();
    virtual void Pause(bool pause);
    virtual void Execute(float deltaTime);
    virtual void FixedUpdate(float fixedDeltaTime);
    /// Shuts every module; they stay registered.
    virtual void Release();

    /// Makes `T` a singleton with `args` and appends it to the modules; null when its creation failed. A second
    /// registration is logged as an error and answers the first.
    template <std::derived_from<IModule> T, class... Args>
    T* Registered(Args&&... args) {
        T* module = InjectorFactory::ToSingleton<T>(std::forward<Args>(args)...);
        Append(Engine::TypeOf<T>(), module);
        return module;
    }
    /// The module of exactly that class or full type name, or null.
    template <std::derived_from<IModule> T>
    T* FindModule() const {
        return static_cast<T*>(FindModule(Engine::TypeOf<T>()));
    }
    IModule* FindModule(std::string_view strModuleName) const;
    /// Forgets the modules without shutting them.
    void UnRegisteredAll() { m_Modules.clear(); }

    BaseCommandChannel& Channel() const { return m_Channel; }

protected:
    BaseCommandChannel& m_Channel;

private:
    struct Entry {
        const Engine::Type* Class;
        /// Null when its creation failed.
        IModule* Module;
    };

    void Append(const Engine::Type& type, IModule* module);
    IModule* FindModule(const Engine::Type& type) const;
    template <class... Args>
    void Tick(void (IModule::*operation)(Args...), Args... args);

    BaseModelCenter& m_Models;
    BaseViewCenter& m_Views;
    std::vector<Entry> m_Modules;
};

} // namespace LumoFramework
