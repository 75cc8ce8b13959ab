#pragma once

#include "engine/core/Asset.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// An asset that scene objects are made from. It holds a tree of objects that are outside the scene and get no hooks.
///
/// Stored as JSON (comments allowed), one object per scene object; every member is optional:
///
///     { "name": "Door", "active": true, "tag": "Exit", "layer": 8,   // a child's layer defaults to its parent's
///       "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
///       "template": "prefab_Frame",      // start as a copy of that; components and children of the same name merge
///       "components": {
///         "Door": { "Speed": 2, "Leaf": {"ref": "Hinge/Leaf"}, "Creak": {"asset": "ogg_creak"} },
///         "BoxCollider": [ { ... }, { ... } ]                        // a list gives several of a class
///       },
///       "children": [ { "name": "Hinge", ... } ] }
///
/// A component of a class derived from `Transform` takes the plain transform's place. A "ref" is a path from the
/// template's root ("" is the root), and stands for that object or its component of the field's class. The root is
/// named after the asset. A scene is a template whose children are the scene's roots.
class Template final : public Asset {
public:
    static void Describe(TypeBuilder<Template>& type);
    /// Throws `ContentError` naming the object and the unknown class, field, method or path.
    static std::shared_ptr<Template> Decode(const AssetSource& source);
    /// A template of a text that refers to no other asset.
    static std::shared_ptr<Template> FromText(std::string_view name, std::string_view json);

    Template(const Template&) = delete;
    ~Template() override;

    SceneObject& Root() const { return *m_Root; }
    /// See `SceneObject::Instantiate`.
    SceneObject& Instantiate(Transform* parent = nullptr) const { return Root().Instantiate(parent); }
    SceneObject& Instantiate(Vec3 position, Quat rotation, Transform* parent = nullptr) const {
        return Root().Instantiate(position, rotation, parent);
    }

    Object* PartOfType(const Type& type) override;

private:
    Template() = default;

    Handle<SceneObject> m_Root;
};

} // namespace Engine
