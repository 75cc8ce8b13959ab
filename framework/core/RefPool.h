#pragma once

#include "framework/core/IReference.h"
#include "framework/core/ObjectPool.h"

namespace LumoFramework {

/// The pool of one class of plain objects, which it clears as they come back.
class RefCollection final : public ObjectPool {
protected:
    void OnBecameInvisible(Engine::Object& target) override;
};

/// Recycles plain objects, in one collection for each exact class. A class takes part by deriving from `Engine::Object`
/// and `IReference` and having a constructor without parameters. Main thread only.
class RefPool {
public:
    /// A used object, blank since its return, or else a fresh one; null if none can be made.
    template <class T>
        requires std::derived_from<T, Engine::Object> && std::derived_from<T, IReference>
    static std::shared_ptr<T> Acquire() {
        return std::static_pointer_cast<T>(Acquire(Engine::TypeOf<T>()));
    }
    static std::shared_ptr<Engine::Object> Acquire(const Engine::Type& type);

    /// Gives it back; doing so twice, or with null, is harmless. A full collection lets go of it instead, so an object
    /// that releases itself must be held by its caller.
    static void Release(Engine::Object* reference);
    template <class T>
    static void Release(const std::shared_ptr<T>& reference) {
        Release(reference.get());
    }

    /// Whether it is handed out and not yet given back.
    static bool IsContains(const Engine::Object* instance);

    static RefCollection& GetReferenceCollection(const Engine::Type& referenceType);
};

} // namespace LumoFramework
