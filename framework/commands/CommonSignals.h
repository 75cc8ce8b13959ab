#pragma once

#include "engine/core/Asset.h"
#include "engine/scene/SceneObject.h"
#include "framework/core/IView.h"
#include "framework/signals/Signal.h"

// The signals that `CommonCommandGroup` maps. Every callback is optional, and never comes inside the posting.
namespace LumoFramework {

using AssetCallback = Engine::Callback<void(std::shared_ptr<Engine::Asset> asset)>;
using SpawnCallback = Engine::Callback<void(Engine::Transform* instance)>;
using SpawnListCallback = Engine::Callback<void(const std::vector<Engine::Transform*>& instances)>;

/// Template name, number of instances to make in advance, callback. Never calls back without the template.
struct PreloadSignal : Signal<std::string, int, Engine::Action> {};
/// Asset name, whether its bundle stays resident, callback. Never calls back for an unknown name.
struct LoadAssetSignal : Signal<std::string, bool, AssetCallback> {};
/// Asset name, whether a resident bundle may go too.
struct UnloadAssetSignal : Signal<std::string, bool> {};

/// Template name, parent or none, local position and rotation, callback. The instance is null without the template, and
/// also when the parent's life ends before the template has loaded.
struct SpawnFromPoolSignal
    : Signal<std::string, Engine::LifeHandle<Engine::Transform>, Engine::Vec3, Engine::Quat, SpawnCallback> {};
/// `SpawnFromPoolSignal` with one instance for each position; there must be as many rotations.
struct SpawnListFromPoolSignal : Signal<std::string, Engine::Handle<Engine::Transform>, std::vector<Engine::Vec3>,
                                        std::vector<Engine::Quat>, SpawnListCallback> {};
struct DespawnToPoolSignal : Signal<Engine::Handle<Engine::Transform>> {};

struct AddViewSignal : Signal<IView*> {};
struct RemoveViewSignal : Signal<IView*> {};

} // namespace LumoFramework
