#pragma once

#include "engine/core/Asset.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptFunction.h"

#include <chrono>

namespace Engine {
class RectTransform;
class ScrollView;
class Slider;
} // namespace Engine

/// The functions for what scripts can't reach through the published classes alone. Scripts also get the modules here:
/// `GetNetworkManager`, `GetResManager` and the others of `Describe`.
class LuaHelper {
public:
    using TransformAction = Engine::Callback<void(Engine::Transform*)>;
    /// What the clock on the wall shows. Scripts give it as `os.date("*t")` does, with "millisecond" if they like.
    using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;

    static void Describe(Engine::TypeBuilder<LuaHelper>& type);

    /// By its full name, else by its plain name when that is unique; null when there is none.
    static const Engine::Type* GetType(std::string_view classname);

    /// Milliseconds since 1970-01-01 00:00 UTC.
    static std::int64_t GetCurTimeStamp();
    /// The same for a local time, by the offset that the time zone had in 1970.
    static std::int64_t ConvertDateTime(LocalTime time);

    static void OnCallLuaFunc(std::string_view data, const Engine::ScriptFunctionPtr& func);
    static void OnJsonCallFunc(std::string_view data, const Engine::ScriptFunctionPtr& func);

    /// Once, in unscaled seconds. Every call is a timer of its own.
    static void SetTimer(float timer, Engine::Action toDO);

    /// Null when the asset is something else. These two throw for an unknown view name.
    static std::shared_ptr<Engine::Template> LoadPrefabSync(std::string_view name);
    static std::shared_ptr<Engine::Asset> LoadObjectSync(std::string_view name);
    static void LoadPrefab(std::string_view prefabName, TransformAction action);
    static void UnLoadPrefab(std::string_view prefabName);

    static void SpawnFromPool(std::string_view name, Engine::Transform* parent, TransformAction action);
    static void DeSpawnToPool(Engine::Transform* transform);

    static void PlaySFX(std::string_view name);
    static void PlaySound(std::string_view soundName) { PlaySFX(soundName); }
    /// Stops whatever plays when `isOn` is false.
    static void PlayBGM(std::string_view name, bool isOn);

    static void AddBuffSelf(int buffId);
    /// Throws without a run record.
    static int GetBattleLeftAdTime();
    static void EnterHook();

    static Engine::Rect GetWorldRect(const Engine::RectTransform& rectTransform);
    /// `str` holds the entries with "|" between them.
    static void ShowGetItemTips(std::string_view str);
    static void OpenShop();
    /// Throws when the object has no camera.
    static void SetCameraColor(Engine::Transform& trans, Engine::Color color);

    static void SliderDoTo(Engine::Slider& val, float tar, float time, Engine::Action toDO);
    /// The vertical normalised position.
    static void ScrollDoTo(Engine::ScrollView& val, float tar, float time, Engine::Action toDO);

    /// The one it has, else a new one. Throws for an unknown class.
    static Engine::Component& AddComponent(Engine::SceneObject& gameObject, std::string_view componentName);
    /// Lets touches reach the battle's entities through the main camera.
    static void AddPhysicsRaycaster();
    static void RemovePhysicsRaycaster();

    static bool IsNull(const Engine::Value& target) { return target.IsNone(); }
    /// In single precision. Throws for a text that is no 64-bit integer.
    static float LuaInt64Division(std::string_view a, std::string_view b);
};
