#pragma once

#include "engine/core/Math.h"
#include "framework/util/TextMap.h"

#include <memory>

namespace Engine {
class Template;
class Transform;
} // namespace Engine
namespace LumoFramework {
class PrefabPool;
}

/// One template by name, loaded or on its way. Who holds another name's holds another object, so a late load can't
/// reach the wrong shot.
class BulletTemplate {
public:
    explicit BulletTemplate(std::string_view name) : m_Name(name) {}

    const std::string& Name() const { return m_Name; }
    /// Null until it has arrived, and when it can't be loaded.
    Engine::Transform* Root() const;
    /// An instance from the pool of its name, which counts a bundle reference; null without the template.
    Engine::Transform* Spawn(Engine::Vec3 localPosition, Engine::Transform* parent = nullptr) const;

private:
    friend class BulletTemplates;

    std::string m_Name;
    std::shared_ptr<Engine::Template> m_Asset;
    bool m_IsLoading = false;
    /// An asynchronous load took a reference of its bundle.
    bool m_HoldsBundle = false;
    /// Known from the first spawn on; null for an effect of the shared pool.
    mutable LumoFramework::PrefabPool* m_Pool = nullptr;
    mutable bool m_HasSoughtPool = false;
};

/// The templates that this battle's bullets and patterns have asked for, so that each is loaded once and not for every
/// shot. `BulletManager` owns it.
class BulletTemplates {
public:
    /// Has it loaded in the background, unless it is there. Null for the empty name.
    std::shared_ptr<const BulletTemplate> Request(std::string_view name);
    /// Loads it at once, unless it is there. Null for the empty name, and when there is no such template.
    std::shared_ptr<const BulletTemplate> Load(std::string_view name);
    /// Lets go of templates and bundles. Who still holds a template keeps it.
    void Clear();

private:
    const std::shared_ptr<BulletTemplate>& EntryOf(std::string_view name);

    LumoFramework::TextMap<std::shared_ptr<BulletTemplate>> m_ByName;
};
