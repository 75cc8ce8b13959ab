/*
 * Owns the scene objects, steps their components and destroys them. Enabled components sit in one
 * list per step, which `RunStep` walks in the phases of the loop. Destruction has two stages:
 * `DestroyNow` ends an object or component and moves it to the graveyard, and `RunDestruction`
 * frees the memory later, when no hook further up the stack can still be using it. Loading goes
 * through `Replace`, which places all roots before their hooks run.
 */
#include "engine/scene/Scene.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/Template.h"

namespace Engine {

struct Scene::State {
    /// The enabled components that want one of the steps. Those that left are null until the list is compacted.
    struct StepList {
        std::vector<Component*> Components;
        // The number of nulls in `Components`.
        std::size_t Holes = 0;
        // Holds off `Compact`, which would shift components under the running walk.
        bool IsRunning = false;
    };

    // The start list has no phase of its own; `RunStep` empties it before each of the other steps.
    State() {
        Loop::Add(Phase::FixedStep, [] { RunStep(Component::Fixed); });
        Loop::Add(Phase::Frame, [] { RunStep(Component::Frame); });
        Loop::Add(Phase::LateFrame, [] { RunStep(Component::Late); });
        Loop::Add(Phase::Destruction, RunDestruction);
    }

    std::string Name;
    /// Also the templates' objects; in no order.
    std::vector<std::unique_ptr<SceneObject>> Objects;
    SiblingList Roots;
    StepList Lists[Component::StepCount];
    // Components waiting for their `Refresh`. Walks may nest, each using the part from its own
    // `first` onwards.
    std::vector<Component*> Worklist;
    /// Scene objects and components to destroy at the end of the frame.
    std::vector<Handle<Object>> Doomed;
    /// Destroyed, but perhaps still in the middle of a call.
    std::vector<std::unique_ptr<Object>> Graveyard;
};

namespace {

// Depth first, a parent before its children. An inactive object cuts off its whole branch. The
// result is what `test` returns, which may lie deeper than the object tested.
template <class Test>
SceneObject* FindActive(std::span<Transform* const> siblings, const Test& test) {
    for (const Transform* transform : siblings) {
        if (!transform->GetObject().ActiveInHierarchy())
            continue;
        if (SceneObject* found = test(transform->GetObject()))
            return found;
        if (SceneObject* found = FindActive(transform->Children(), test))
            return found;
    }
    return nullptr;
}

/// The active object at `path`, whose first name is that of `start`.
SceneObject* FollowPath(SceneObject& start, std::string_view path) {
    // "Door/Handle" splits into "Door", compared here, and "Handle", passed on to the children.
    // Without a slash the whole path is the name.
    const std::size_t slash = path.find('/');
    if (!start.ActiveInHierarchy() || start.Name() != path.substr(0, slash))
        return nullptr;
    if (slash == path.npos)
        return &start;
    // Goes on after a child that fails, as siblings may share a name and only a later one may have
    // the rest of the path.
    for (const Transform* child : start.GetTransform().Children())
        if (SceneObject* found = FollowPath(child->GetObject(), path.substr(slash + 1)))
            return found;
    return nullptr;
}

} // namespace

void Scene::Describe(TypeBuilder<Scene>& type) {
    type.StaticProperty("Name", &Scene::Name)
        .Static("Find", &Scene::Find)
        .Static("FindWithTag", &Scene::FindWithTag)
        .Static("FindComponent", [](const Type& wanted) { return FindComponent(wanted); });
}

Scene::State& Scene::Get() {
    return Immortal<State>();
}

std::span<Transform* const> Scene::Roots() {
    return Get().Roots.All();
}

SiblingList& Scene::RootList() {
    return Get().Roots;
}

std::vector<Component*>& Scene::Worklist() {
    return Get().Worklist;
}

const std::string& Scene::Name() {
    return Get().Name;
}

SceneObject* Scene::Find(std::string_view nameOrPath) {
    // "Door/Handle" may begin at any active object, "/Door/Handle" only at a root.
    if (!nameOrPath.starts_with('/'))
        return FindActive(Roots(), [&](SceneObject& object) { return FollowPath(object, nameOrPath); });
    for (const Transform* root : Roots())
        if (SceneObject* found = FollowPath(root->GetObject(), nameOrPath.substr(1)))
            return found;
    return nullptr;
}

SceneObject* Scene::FindWithTag(std::string_view tag) {
    return FindActive(Roots(), [&](SceneObject& object) { return object.Tag() == tag ? &object : nullptr; });
}

Component* Scene::FindComponent(const Type& type) {
    const SceneObject* found =
        FindActive(Roots(), [&](SceneObject& object) { return object.GetComponent(type) ? &object : nullptr; });
    return found ? found->GetComponent(type) : nullptr;
}

void Scene::DestroyRoots(bool alsoKept) {
    // Hooks may give a root a parent, and make new roots. Bounded, since one may answer each destruction with another.
    constexpr int MaxRounds = 8;
    // Each round walks a copy, because destroying a root changes the list. A root that a hook has
    // destroyed meanwhile can still be read, since its memory waits in the graveyard. Later rounds
    // catch the roots that hooks have made.
    for (int round = 0; round < MaxRounds; ++round)
        for (const Transform* root : std::vector(Roots().begin(), Roots().end()))
            if (!root->Parent() && (alsoKept || !root->GetObject().m_Kept))
                root->GetObject().DestroyNow();
}

void Scene::Clear() {
    DestroyRoots(true);
}

// Roots marked as kept survive. The copy's root is only a holder: its children become the scene's
// roots.
void Scene::Replace(const Template& content) {
    DestroyRoots(false);
    Get().Name = content.Name();
    SceneObject& holder = content.Root().Copy();
    // A copy, since unlinking changes the holder's children during the loop.
    const std::vector<Transform*> roots(holder.m_Transform->Children().begin(), holder.m_Transform->Children().end());
    // All roots are in the scene before the first hook runs, so that a hook finds the others.
    const std::size_t first = Worklist().size();
    for (Transform* root : roots) {
        root->Unlink();
        root->Link(nullptr);
        root->GetObject().UpdateActiveFlags();
    }
    // Goes before the hooks run, so that none of them meets the empty holder.
    holder.DestroyNow();
    RefreshWorklist(first);
}

// Walks by index, as a hook may start a walk of its own and make the vector grow. If this one
// covers 0 to 3, an inner one may add entries 3 and 4 and cuts the list back to 3 before it
// returns.
void Scene::RefreshWorklist(std::size_t first) {
    std::vector<Component*>& changed = Worklist();
    const std::size_t end = changed.size();
    for (std::size_t i = first; i < end; ++i)
        changed[i]->Refresh();
    TARN_ASSERT(changed.size() == end); // each walk inside this one has taken its own components off again
    changed.resize(first);
}

// Gathers the components first, since hooks may change the hierarchy. `m_Live` is read just before
// each call, so one that an earlier hook has disabled or destroyed is passed over.
template <class... Args>
void Scene::Notify(void (Component::*hook)(Args...), Args... args) {
    std::vector<Component*> components;
    for (const Transform* root : Roots())
        root->GetObject().GetComponentsInChildren(components);
    for (Component* component : components)
        if (component->m_Live)
            Log::Guard([&] { (component->*hook)(args...); }, component);
}

void Scene::NotifyBackground(bool inBackground) {
    Notify(&Component::OnBackground, inBackground);
}

void Scene::NotifyFocus(bool hasFocus) {
    Notify(&Component::OnFocus, hasFocus);
}

void Scene::NotifyQuit() {
    Notify(&Component::OnQuit);
}

// `m_Index` must match the object's place in the list, since `Bury` finds it by that.
void Scene::Own(std::unique_ptr<SceneObject> object) {
    auto& objects = Get().Objects;
    object->m_Index = static_cast<std::uint32_t>(objects.size());
    objects.push_back(std::move(object));
}

void Scene::Bury(SceneObject& object) {
    State& state = Get();
    std::unique_ptr<SceneObject>& place = state.Objects[object.m_Index];
    TARN_ASSERT(place.get() == &object, &object);
    // The last object takes the freed place, so nothing else moves. With five objects and index 1
    // buried, the one at 4 gets index 1.
    state.Objects.back()->m_Index = object.m_Index;
    std::swap(place, state.Objects.back());
    state.Graveyard.push_back(std::move(state.Objects.back()));
    state.Objects.pop_back();
}

void Scene::Bury(std::unique_ptr<Component> component) {
    Get().Graveyard.push_back(std::move(component));
}

// Kept as a handle, so something destroyed before its turn reads as none and is skipped.
void Scene::DestroyLater(Object& objectOrComponent) {
    Get().Doomed.emplace_back(&objectOrComponent);
}

void Scene::Enlist(Component& component) {
    for (const Component::Step step : {Component::Start, Component::Fixed, Component::Frame, Component::Late}) {
        if (!component.m_HasStep[step])
            continue;
        TARN_ASSERT(component.m_ListIndex[step] == Component::Unlisted, &component); // or it would step twice
        State::StepList& list = Get().Lists[step];
        // Compacts only when the list would have to grow and more than half of it is holes: 64
        // full slots with 40 holes shrink to 24, while 32 holes let it grow.
        if (list.Components.size() == list.Components.capacity() && list.Holes * 2 > list.Components.size())
            Compact(step);
        // Taken after compacting, which changes the size.
        component.m_ListIndex[step] = static_cast<std::uint32_t>(list.Components.size());
        list.Components.push_back(&component);
    }
}

// Leaves a null instead of erasing, so that the indices of the others and a running walk stay
// valid. Does nothing for a component that isn't listed.
void Scene::Delist(Component& component, Component::Step step) {
    const std::uint32_t index = std::exchange(component.m_ListIndex[step], Component::Unlisted);
    if (index == Component::Unlisted)
        return;
    State::StepList& list = Get().Lists[step];
    TARN_ASSERT(list.Components[index] == &component, &component);
    list.Components[index] = nullptr;
    ++list.Holes;
}

// Closes the gaps without changing the order: A, null, B becomes A, B, and the index of B goes
// from 2 to 1.
void Scene::Compact(Component::Step step) {
    State::StepList& list = Get().Lists[step];
    if (list.IsRunning || list.Holes == 0)
        return;
    std::uint32_t kept = 0;
    for (std::size_t i = 0; i < list.Components.size(); ++i) {
        if (Component* component = list.Components[i]) {
            component->m_ListIndex[step] = kept;
            list.Components[kept++] = component;
        }
    }
    list.Components.resize(kept);
    list.Holes = 0;
}

/// Components that are enabled meanwhile aren't reached.
template <class Hook>
void Scene::RunList(Component::Step step, Hook hook) {
    State::StepList& list = Get().Lists[step];
    TARN_ASSERT(!list.IsRunning); // the end of the inner run would close the gaps of the outer
    list.IsRunning = true;
    // The end is fixed beforehand, and the walk goes by index because enlisting may move the
    // vector's storage.
    for (std::size_t i = 0, end = list.Components.size(); i < end; ++i)
        if (Component* component = list.Components[i])
            Log::Guard([&] { hook(*component); }, component);
    list.IsRunning = false;
    // Must follow the reset of `IsRunning`, or it would return at once.
    Compact(step);
}

void Scene::RunStep(Component::Step step) {
    // Repeats because an `OnStart` may enable further components, which land behind the end of the
    // current run. Compacting after each run removes those already started, so the list becomes
    // empty once no new ones come.
    while (!Get().Lists[Component::Start].Components.empty()) {
        RunList(Component::Start, [](Component& component) {
            // Dropped before the hook, so that it isn't started twice even if `OnStart` throws or
            // switches the component off and on.
            component.DropStep(Component::Start);
            component.OnStart();
        });
    }
    const float deltaTime = Time::DeltaTime();
    if (step == Component::Fixed)
        RunList(step, [deltaTime](Component& component) { component.OnFixedStep(deltaTime); });
    else if (step == Component::Frame)
        RunList(step, [deltaTime](Component& component) { component.OnFrame(deltaTime); });
    else
        RunList(step, [deltaTime](Component& component) { component.OnLateFrame(deltaTime); });
}

void Scene::RunDestruction() {
    State& state = Get();
    for (std::size_t i = 0; i < state.Doomed.size(); ++i) { // hooks may doom more
        Object* doomed = state.Doomed[i].Get();
        if (auto* object = dynamic_cast<SceneObject*>(doomed))
            object->DestroyNow();
        else if (doomed)
            static_cast<Component*>(doomed)->DestroyNow();
    }
    state.Doomed.clear();
    while (!state.Graveyard.empty()) { // a destructor may let go of a template, which buries more
        // Taken out of the list before it is destroyed at the end of the round, so that its
        // destructor finds the graveyard in order when it buries more.
        const std::unique_ptr<Object> last = std::move(state.Graveyard.back());
        state.Graveyard.pop_back();
    }
}

} // namespace Engine
