/*
 * Carries a component through its life, from waking to burial. `Refresh` is the centre: it
 * compares the switches and destruction flags with `m_Live`, and on a change runs the hooks and
 * puts the component on or off the step lists of `Scene`. Destruction goes through it too, by way
 * of `Finish`, before the memory is handed to the scene's graveyard.
 */
#include "engine/scene/Component.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLock.h"

#include <algorithm>

namespace Engine {

void Component::Describe(TypeBuilder<Component>& type) {
    type.Field("Enabled", &Component::m_Enabled, &Component::SetEnabled)
        .Property("Object", &Component::GetObject)
        .Property("Transform", &Component::GetTransform)
        .Property("IsActiveAndEnabled", &Component::IsActiveAndEnabled)
        .Method("GetComponent", [](Component& self, const Type& wanted) { return self.m_Object->GetComponent(wanted); })
        .Method("CallLater", &CallLater)
        .Method("Destroy", &Component::Destroy);
}

void Component::SetEnabled(bool enabled) {
    if (std::exchange(m_Enabled, enabled) != enabled)
        Refresh();
}

void Component::Refresh() {
    // Waking needs only an active object; a component whose own switch is off wakes as well.
    if (m_Object->m_Active && !m_Awake && !m_Destroyed) {
        m_Awake = true;
        Log::Guard([this] { OnAwake(); }, this);
    }
    // Worked out after `OnAwake`, which may have changed the switches.
    const bool live = m_Object->m_Active && m_Enabled && !m_Destroyed;
    if (live == m_Live)
        return;
    TARN_ASSERT(!SceneLock::IsHeld(), this);
    // Set before the hooks, so that a `Refresh` from within one sees the new state and doesn't run
    // the same hook again.
    m_Live = live;
    if (live) {
        Scene::Enlist(*this);
        Log::Guard([this] { OnEnable(); }, this);
        return;
    }
    for (const Step step : {Start, Fixed, Frame, Late})
        Scene::Delist(*this, step);
    Log::Guard([this] { OnDisable(); }, this);
}

void Component::DropStep(Step step) {
    // Keeps `Enlist` from listing it for this step when it is enabled again; that is also how
    // `OnStart` comes only once.
    m_HasStep[step] = false;
    Scene::Delist(*this, step);
}

void Component::OnFixedStep(float) {
    DropStep(Fixed);
}

void Component::OnFrame(float) {
    DropStep(Frame);
}

void Component::OnLateFrame(float) {
    DropStep(Late);
}

void Component::WatchTransform() {
    std::vector<Component*>& watchers = m_Transform->m_Watchers;
    if (std::ranges::find(watchers, this) == watchers.end())
        watchers.push_back(this);
}

void Component::Destroy() {
    if (this != m_Transform && !std::exchange(m_DestroyRequested, true))
        Scene::DestroyLater(*this);
}

bool Component::IsDestroyRequested() const {
    return m_DestroyRequested || m_Object->IsDestroyRequested();
}

// `m_Destroyed` is set before `Refresh`, which therefore turns the component off and can't wake
// it. `OnDestroy` comes only to one that has been awake.
void Component::Finish() {
    if (std::exchange(m_Destroyed, true))
        return;
    m_DestroyRequested = true;
    Refresh();
    if (m_Awake)
        Log::Guard([this] { OnDestroy(); }, this);
    std::erase(m_Transform->m_Watchers, this);
}

void Component::DestroyNow() {
    if (this == m_Transform || m_Destroyed)
        return;
    Finish();
    Expire();
    if (m_Object->m_Destroyed) // it goes with its object, which is walking its components
        return;
    auto& siblings = m_Object->m_Components;
    // Looked up only now, since the hooks in `Finish` may have changed the list.
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<Component>::get);
    Scene::Bury(std::move(*self));
    siblings.erase(self);
}

std::uint32_t Component::Life() const {
    return m_Object->Life();
}

std::string Component::ToString() const {
    return m_Object ? m_Object->Path() + " (" + m_Type->FullName() + ")" : Object::ToString();
}

std::shared_ptr<Object> Component::KeepAlive() {
    return m_Object ? m_Object->KeepAlive() : Object::KeepAlive();
}

// Asked for a scene object, it gives its own; other types are looked for on that object.
Object* Component::PartOfType(const Type& type) {
    if (!m_Object)
        return nullptr;
    return type == TypeOf<SceneObject>() ? m_Object : m_Object->PartOfType(type);
}

} // namespace Engine
