#pragma once

#include "engine/scene/SceneObject.h"

/// Small services for scripts.
class Util {
public:
    static void Describe(Engine::TypeBuilder<Util>& type);

    // These three take a number, its text, a boolean or none (0), round halves to the even neighbour, and throw for
    // anything else and for what is out of range.
    static std::int32_t Int(const Engine::Value& o);
    static std::int64_t Long(const Engine::Value& o);
    /// In single precision, then to two decimal places. A double, so that a script's 0.12 equals it.
    static double Float(const Engine::Value& o);

    /// Below `max`.
    static int Random(int min, int max);
    /// Up to and including `max`.
    static float Random(float min, float max);
    /// What follows the last "_", or all of it.
    static std::string Uid(std::string_view uid);
    /// Milliseconds since 1970-01-01 00:00 UTC.
    static std::int64_t GetTime();

    /// The object at that path below `go`, or null. Scripts may give an object or any of its components.
    static Engine::SceneObject* Child(Engine::Transform& go, std::string_view subnode);
    /// The same below the parent of `go`.
    static Engine::SceneObject* Peer(Engine::Transform& go, std::string_view subnode);

    /// Collects the script state, which frees the objects and assets that only scripts still held. All else is freed
    /// as soon as its last holder goes.
    static void ClearMemory();

    static void Log(std::string_view str);
    static void LogWarning(std::string_view str);
    static void LogError(std::string_view str);

    /// A new component in place of the one of that class that the object may have.
    template <class T>
    static T& Add(Engine::SceneObject& go) {
        if (T* old = go.GetComponent<T>())
            old->DestroyNow();
        return go.AddComponent<T>();
    }
    template <class T>
    static T* Get(Engine::Transform& go, std::string_view subnode) {
        const Engine::SceneObject* child = Child(go, subnode);
        return child ? child->GetComponent<T>() : nullptr;
    }
};
