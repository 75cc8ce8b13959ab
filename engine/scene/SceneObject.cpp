/*
 * Builds, copies, switches and destroys the named objects that form the scene's tree. New and
 * copied objects start detached, and so inactive; linking their transform puts them in the tree,
 * and RefreshActive then settles the flags of the whole subtree before it lets hooks run. Copying
 * takes two passes, first objects and field values, then references, with m_Copy on each original
 * as the map between both trees. Copying and activation use the scene's worklist as a stack: each
 * notes the size at its start and takes only what lies above it.
 */
#include "engine/scene/SceneObject.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

#include <algorithm>

namespace Engine {

namespace {

// Climbs from the given class through its bases, so inherited fields are copied too. A field
// without a Copy function keeps what the constructor gave it.
void CopyFields(const Type* type, Object& from, Object& to) {
    for (; type; type = type->Base())
        for (const FieldInfo& field : type->Fields())
            if (field.Copy)
                field.Copy(&from, &to);
}

// Runs on the copy, once the whole tree has been copied. Until then a copied reference still leads
// to the original.
void RelinkFields(const Type* type, Object& copy, const Relinker& copies) {
    for (; type; type = type->Base())
        for (const FieldInfo& field : type->Fields())
            if (field.Relink)
                field.Relink(&copy, copies);
}

// Null means a root and passes. Callers check before they make anything, so a refused parent
// leaves no unplaced object behind.
void CheckParent(const Transform* parent) {
    if (parent && parent->GetObject().IsDestroyed())
        ThrowGone();
}

} // namespace

void SceneObject::Describe(TypeBuilder<SceneObject>& type) {
    using Flag = std::optional<bool>;
    type.Static("Create", [](std::string name, Transform* parent) { return &Create(std::move(name), parent); })
        .Property("Name", &SceneObject::Name, &SceneObject::SetName)
        .Property("Tag", &SceneObject::Tag, &SceneObject::SetTag)
        .Property("Layer", &SceneObject::Layer, &SceneObject::SetLayer)
        .Property("ActiveSelf", &SceneObject::ActiveSelf)
        .Property("ActiveInHierarchy", &SceneObject::ActiveInHierarchy)
        .Property("Transform", &SceneObject::GetTransform)
        .Method("SetActive", &SceneObject::SetActive)
        .Method("Instantiate", [](SceneObject& self, Transform* parent) { return &self.Instantiate(parent); })
        .Method("AddComponent", [](SceneObject& self, const Type& added) { return &self.AddComponent(added); })
        .Method("GetComponent", [](SceneObject& self, const Type& wanted) { return self.GetComponent(wanted); })
        .Method("GetComponentInChildren",
                [](SceneObject& self, const Type& wanted, Flag inactive) {
                    // An omitted argument counts as false, like the default of the C++ method.
                    return self.GetComponentInChildren(wanted, inactive.value_or(false));
                })
        .Method("GetComponentInParent",
                [](SceneObject& self, const Type& wanted) { return self.GetComponentInParent(wanted); })
        .Method("KeepAcrossScenes", &SceneObject::KeepAcrossScenes)
        .Method("Destroy", &SceneObject::Destroy)
        .Method("DestroyNow", &SceneObject::DestroyNow);
}

SceneObject& SceneObject::CreateDetached(std::string name, const Type& transformType) {
    if (!transformType.DerivesFrom(TypeOf<Transform>()))
        throw std::invalid_argument(transformType.FullName() + " is no transform");
    // This local pointer owns the object until Scene::Own takes it, so an exception from Adopt
    // frees it.
    std::unique_ptr<SceneObject> owned(new SceneObject);
    SceneObject& object = *owned;
    object.m_Name = std::move(name);
    object.m_Detached = true;
    object.Adopt(transformType);
    Scene::Own(std::move(owned));
    return object;
}

SceneObject& SceneObject::Create(std::string name, Transform* parent, const Type& transformType) {
    CheckParent(parent);
    SceneObject& object = CreateDetached(std::move(name), transformType);
    // Linking comes before the refresh, because the active flag is worked out from the parent.
    object.m_Transform->Link(parent);
    object.RefreshActive();
    return object;
}

// Builds the component and ties it to this object, but runs no hooks; that is left to the callers.
// Both checks come while `created` still owns the new component, so a refused one is freed.
Component& SceneObject::Adopt(const Type& type) {
    std::unique_ptr<Object> created = type.Create();
    if (!type.Is(TypeOf<Component>(), *created))
        throw std::invalid_argument(type.FullName() + " is no component");
    if (m_Transform && type.Is(TypeOf<Transform>(), *created))
        throw std::invalid_argument(Path() + " has its transform already");
    Component& component = *m_Components.emplace_back(static_cast<Component*>(created.release()));
    // The first component becomes the transform. CreateDetached relies on this and has checked the
    // class beforehand.
    if (!m_Transform)
        m_Transform = static_cast<Transform*>(&component);
    component.m_Object = this;
    component.m_Transform = m_Transform;
    component.m_Type = &type;
    return component;
}

// Adopt only builds; Refresh then runs the hooks that are due. A destroyed object accepts no more
// components, since its own have had their last hooks.
Component& SceneObject::AddComponent(const Type& type) {
    if (m_Destroyed)
        ThrowGone();
    Component& component = Adopt(type);
    component.Refresh();
    return component;
}

// Appends the source components to `originals`, parents before their children. Copy uses that list
// to relink the fields, to clear m_Copy and to clean up after an error.
SceneObject& SceneObject::CopyTree(Transform* parent, std::vector<Component*>& originals) const {
    TARN_ASSERT(!m_Copy, this); // a constructor or a field's copy has begun another copy of the same object
    SceneObject& copy = CreateDetached(m_Name, *m_Transform->m_Type);
    m_Copy = &copy;
    copy.m_Tag = m_Tag;
    copy.m_Layer = m_Layer;
    copy.m_ActiveSelf = m_ActiveSelf;
    copy.m_Components.reserve(m_Components.size());
    for (const auto& original : m_Components) {
        // The transform's twin exists since CreateDetached; the others are adopted in the original
        // order. Twins therefore have equal indices, which TwinOf depends on.
        Component& twin = original.get() == m_Transform ? *copy.m_Transform : copy.Adopt(*original->m_Type);
        CopyFields(original->m_Type, *original, twin);
        originals.push_back(original.get());
    }
    if (parent)
        copy.m_Transform->Link(parent);
    copy.m_Transform->m_Children.Reserve(m_Transform->ChildCount());
    for (const Transform* child : m_Transform->Children())
        child->GetObject().CopyTree(copy.m_Transform, originals);
    return copy;
}

// Returns the whole copy still detached, without having run creation hooks.
SceneObject& SceneObject::Copy() const {
    struct Copies final : Relinker {
        // What lies outside the copied tree has no m_Copy, so a reference to it stays as it is.
        Object* CopyOf(Object* original) const override {
            if (auto* object = dynamic_cast<SceneObject*>(original))
                return object->m_Copy ? object->m_Copy : object;
            auto* component = dynamic_cast<Component*>(original);
            return component && component->m_Object->m_Copy ? &TwinOf(*component) : original;
        }
        // Finds the twin by position: the component at index 2 of the original answers with index
        // 2 of the copy.
        static Component& TwinOf(const Component& original) {
            const auto& siblings = original.m_Object->m_Components;
            const auto index =
                std::ranges::find(siblings, &original, &std::unique_ptr<Component>::get) - siblings.begin();
            return *original.m_Object->m_Copy->m_Components[static_cast<std::size_t>(index)];
        }
    } copies;

    if (m_Destroyed)
        ThrowGone();
    std::vector<Component*>& originals = Scene::Worklist();
    const std::size_t first = originals.size();
    try {
        CopyTree(nullptr, originals);
    } catch (...) { // from a component's constructor
        // An object with three components is listed three times; the exchange makes sure that its
        // partial copy is destroyed once. Going backwards takes descendants before their ancestors
        // and leaves the entries of an outer walk alone.
        for (; originals.size() > first; originals.pop_back())
            if (SceneObject* partial = std::exchange(originals.back()->m_Object->m_Copy, nullptr))
                partial->DestroyNow();
        throw;
    }
    SceneObject& copy = *m_Copy;
    for (std::size_t i = first; i < originals.size(); ++i)
        RelinkFields(originals[i]->m_Type, Copies::TwinOf(*originals[i]), copies);
    // The map is cleared only after the last relinking, since a field may refer to any object of
    // the tree.
    for (std::size_t i = first; i < originals.size(); ++i)
        originals[i]->m_Object->m_Copy = nullptr;
    originals.resize(first);
    return copy;
}

// The copy is complete before it is linked, so `parent` may even lie inside the object being
// copied.
SceneObject& SceneObject::PlaceCopy(Transform* parent) const {
    CheckParent(parent);
    SceneObject& copy = Copy();
    copy.m_Name += "(Clone)";
    copy.m_Transform->Link(parent);
    return copy;
}

SceneObject& SceneObject::Instantiate(Transform* parent) const {
    SceneObject& copy = PlaceCopy(parent);
    copy.RefreshActive();
    return copy;
}

SceneObject& SceneObject::Instantiate(Vec3 position, Quat rotation, Transform* parent) const {
    SceneObject& copy = PlaceCopy(parent);
    // The place is set after linking, as world values depend on the parent, and before the
    // refresh, so that the creation hooks already see it.
    copy.m_Transform->SetPosition(position);
    copy.m_Transform->SetRotation(rotation);
    copy.RefreshActive();
    return copy;
}

// Climbs to the root and joins on the way back: C under B under A gives "A/B/C".
std::string SceneObject::Path() const {
    const Transform* parent = m_Transform->m_Parent;
    return parent ? parent->GetObject().Path() + "/" + m_Name : m_Name;
}

void SceneObject::SetLayer(int layer) {
    // Checked before the cast to eight bits, which would turn 256 into 0.
    if (layer < 0 || layer > 31)
        throw std::out_of_range("A layer is a number from 0 to 31, not " + std::to_string(layer));
    if (std::exchange(m_Layer, static_cast<std::uint8_t>(layer)) != layer)
        m_Transform->TellWatchers();
}

// This object changes even when switched off, but a switched-off child is skipped together with
// everything below it.
void SceneObject::SetLayerWithDescendants(int layer) {
    SetLayer(layer);
    for (const Transform* child : m_Transform->Children())
        if (child->GetObject().m_ActiveSelf)
            child->GetObject().SetLayerWithDescendants(layer);
}

void SceneObject::SetActive(bool active) {
    if (std::exchange(m_ActiveSelf, active) == active)
        return;
    // The parent hears of the switch even when it is inactive itself and the refresh below
    // therefore changes nothing.
    if (Transform* parent = m_Transform->m_Parent)
        parent->OnChildrenChanged();
    RefreshActive();
}

void SceneObject::UpdateActiveFlags() {
    const Transform* parent = m_Transform->m_Parent;
    const bool active = m_ActiveSelf && !m_Detached && (!parent || parent->GetObject().m_Active);
    // Descendants depend on this flag, so if it stays, theirs do too. With A on, B off below it
    // and C on below B, switching A off stops at B, which was inactive already.
    if (std::exchange(m_Active, active) == active)
        return;
    std::vector<Component*>& changed = Scene::Worklist();
    for (const auto& component : m_Components)
        changed.push_back(component.get());
    for (const Transform* child : m_Transform->Children())
        child->GetObject().UpdateActiveFlags();
}

void SceneObject::RefreshActive() {
    // All flags first, so that the first hook already sees the whole tree as it now is.
    const std::size_t first = Scene::Worklist().size();
    UpdateActiveFlags();
    Scene::RefreshWorklist(first);
}

// Searches depth first and doesn't ask whether this object is on. For descendants the own switch
// counts, not the active flag, so the search also works in a template, where nothing is active.
Component* SceneObject::GetComponentInChildren(const Type& type, bool includeInactive) const {
    if (Component* own = GetComponent(type))
        return own;
    for (const Transform* child : m_Transform->Children())
        if (includeInactive || child->GetObject().m_ActiveSelf)
            if (Component* found = child->GetObject().GetComponentInChildren(type, includeInactive))
                return found;
    return nullptr;
}

Component* SceneObject::GetComponentInParent(const Type& type) const {
    for (const Transform* at = m_Transform; at; at = at->m_Parent)
        if (Component* found = at->GetObject().GetComponent(type))
            return found;
    return nullptr;
}

void SceneObject::Destroy() {
    // The flag lets an object be queued once; after DestroyNow it is set as well, so a late call
    // does nothing.
    if (!std::exchange(m_DestroyRequested, true))
        Scene::DestroyLater(*this);
}

// Asks the ancestors each time, because a request marks only the object it was made on.
bool SceneObject::IsDestroyRequested() const {
    return m_DestroyRequested || (m_Transform->m_Parent && m_Transform->m_Parent->GetObject().IsDestroyRequested());
}

void SceneObject::DestroyNow() {
    // Set before any hook runs, so a hook that destroys this object again returns here.
    if (std::exchange(m_Destroyed, true))
        return;
    m_DestroyRequested = true;
    // The parent's hooks come first: they still see its children, and may take pooled ones away.
    for (const auto& component : m_Components)
        component->Finish();
    // Takes the first child anew each time, as hooks may change the list while it is emptied.
    while (m_Transform->ChildCount() > 0) {
        Transform& child = m_Transform->m_Children.First();
        child.GetObject().DestroyNow();
        child.Unlink(); // needed when the child's own hook is what destroys this object
    }
    m_Transform->Unlink();
    m_Active = false;
    // Expiry waits until the hooks of this object and its descendants have run.
    for (const auto& component : m_Components)
        component->Expire();
    Expire();
    Scene::Bury(*this);
}

// An active object can't belong to a template, which saves it the climb to the root, where the
// template is noted.
bool SceneObject::IsInTemplate() const {
    return !m_Active && m_Transform->Root().GetObject().m_Template;
}

std::shared_ptr<Object> SceneObject::KeepAlive() {
    return IsInTemplate() ? m_Transform->Root().GetObject().m_Template->KeepAlive() : nullptr;
}

} // namespace Engine
