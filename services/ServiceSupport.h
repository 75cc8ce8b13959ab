#pragma once

#include "engine/scene/Scene.h"
#include "engine/script/ScriptTable.h"
#include "framework/mvc/BaseModelCenter.h"

/// What several services need of the game round them. They also run without it, so none of these insists on it.
namespace Services {

/// The shared data object of that id; null while there is none.
template <class T>
T* FindSharedData(int id) {
    auto* models = LumoFramework::InjectorFactory::Find<LumoFramework::BaseModelCenter>();
    return models ? models->DataMgr().GetBusinessData<T>(id) : nullptr;
}

/// A global table of the scripts; null without it, or without scripts.
Engine::ScriptTablePtr FindScriptModel(std::string_view name);

/// The `T` of the scene object of that name. When there is none, one is made that outlives its scene.
template <class T>
T& PersistentComponent(Engine::Handle<T>& kept, std::string_view objectName) {
    if (!kept) {
        Engine::SceneObject* object = Engine::Scene::Find(objectName);
        if (!object) {
            object = &Engine::SceneObject::Create(std::string(objectName));
            object->KeepAcrossScenes();
        }
        kept = &object->GetOrAddComponent<T>();
    }
    return *kept;
}

/// Whether an SDK can take this id or key: it is there, and has blanks at most at its ends.
bool IsUsableCredential(const std::optional<std::string>& text);

/// Only ASCII letters change.
std::string InLowerCase(std::string text);

/// A value of parsed JSON as text: null is empty, a list or an object is its JSON.
std::string TextOfJsonValue(const Engine::Value& value);

/// A flag as log lines spell it.
constexpr std::string_view TrueOrFalse(bool flag) {
    return flag ? "True" : "False";
}

} // namespace Services
