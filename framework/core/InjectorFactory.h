#pragma once

#include "engine/core/Type.h"
#include "framework/core/IStartable.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

/// The process's singletons, by type, and the factory of plain objects. A singleton is never removed or replaced, so a
/// pointer to one stays good. A creation that fails is logged and yields null. Main thread only.
class InjectorFactory {
public:
    static void Describe(Engine::TypeBuilder<InjectorFactory>& type);

    /// The singleton of `T`, made with `args` if there is none yet. One whose creation failed isn't tried again.
    template <std::derived_from<Engine::Object> T, class... Args>
    static T* ToSingleton(Args&&... args) {
        const Engine::Type& type = Engine::TypeOf<T>();
        if (const Entry* entry = EntryOf(type))
            return static_cast<T*>(entry->Instance.get());
        return static_cast<T*>(Enter(type, CreateFromValue<T>(std::forward<Args>(args)...)));
    }
    static Engine::Object* ToSingleton(const Engine::Type& type, const Engine::ValueList& args = {});
    /// The singleton of the class of `o`, which itself isn't registered.
    template <int&... NotForExplicitTypes, std::derived_from<Engine::Object> T>
    static Engine::Object* ToSingleton(const T& o, const Engine::ValueList& args = {}) {
        Engine::TypeOf<T>(); // a record knows how to create its class only from then on
        return ToSingleton(o.GetType(), args);
    }

    /// The singleton of `T`, else the first registered one that derives from or implements `T`, else null. The answer
    /// is remembered, so hot paths may ask each time.
    template <class T>
    static T* Find() {
        static T* found = nullptr;
        static std::size_t foundAmong = 0;
        if (foundAmong != s_Count) {
            found = dynamic_cast<T*>(Find(Engine::TypeOf<T>()));
            foundAmong = s_Count;
        }
        return found;
    }
    static Engine::Object* Find(const Engine::Type& type);
    /// What `Find` finds, for callers that can't do without; throws when there is none.
    template <class T>
    static T& Get() {
        T* found = Find<T>();
        if (!found)
            ThrowMissing(Engine::TypeOf<T>());
        return *found;
    }

    /// What `Find` finds; for a type that was never registered, a new object each time, which isn't registered either.
    template <class T>
    static std::shared_ptr<T> GetInstance() {
        return std::dynamic_pointer_cast<T>(GetInstance(Engine::TypeOf<T>()));
    }
    static std::shared_ptr<Engine::Object> GetInstance(const Engine::Type& type);
    /// The singleton of that full type name, or null.
    static Engine::Object* GetInstance(std::string_view fullName);
    static Engine::Object* GetInstanceInLua(std::string_view fullName) { return GetInstance(fullName); }

    /// A new object that isn't registered.
    template <std::derived_from<Engine::Object> T, class... Args>
    static std::shared_ptr<T> CreateFromValue(Args&&... args) {
        std::shared_ptr<T> created;
        LoggerHelper::Guard([&] {
            auto object = std::make_shared<T>(std::forward<Args>(args)...);
            if constexpr (std::derived_from<T, IStartable>)
                object->Start();
            created = std::move(object);
        });
        return created;
    }
    /// Fails for a component, and for any `args` at all: a type's record knows only the constructor without parameters.
    static std::shared_ptr<Engine::Object> CreateFromValue(const Engine::Type& type,
                                                           const Engine::ValueList& args = {});

    struct Entry {
        const Engine::Type* Class;
        /// Null when its creation failed.
        std::shared_ptr<Engine::Object> Instance;
    };
    /// In order of registration.
    static const std::vector<Entry>& Singletons();

private:
    static const Entry* EntryOf(const Engine::Type& type);
    static Engine::Object* Enter(const Engine::Type& type, const std::shared_ptr<Engine::Object>& instance);
    [[noreturn]] static void ThrowMissing(const Engine::Type& type);

    /// The number of entries, where `Find` can read it without a call.
    static inline std::size_t s_Count = 0;
};

} // namespace LumoFramework
