/*
 * Turns JSON text into a tree of objects that serves as a pattern for copies. The reader first
 * builds objects and components node by node and queues the fields, then fills them once
 * everything they may refer to exists. A node may start from a copy of another template, whose
 * children it then extends by name. The root stays detached, so nothing in the tree becomes
 * active. The template holds the root by a handle and destroys the tree in its destructor, also
 * when reading failed halfway.
 */
#include "engine/scene/Template.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

/// Builds a template's objects from its text: first all objects and components, then their fields, which may refer to
/// any of them.
class TemplateReader {
public:
    /// Sets `root` as soon as there is one, so that its owner cleans up after an error.
    TemplateReader(const AssetSource& source, Handle<SceneObject>& root) : m_Source(source), m_Root(root) {}

    void Read() {
        ReadObject(ValueAs<ValueMap>(ParseJson(m_Source.Bytes)), nullptr);
        for (const auto& [component, fields] : m_Unfilled)
            At(component->GetObject().Path(), [&] { Fill(*component, fields); });
    }

private:
    // Puts the object's path before the message of whatever `work` throws. Children are read
    // outside their parent's call, so an error names one object and not the chain above it.
    template <class Work>
    static void At(const std::string& path, const Work& work) {
        try {
            work();
        } catch (const std::exception& error) {
            throw ContentError(fmt::format("object \"{0}\": {1}", path, error.what()));
        }
    }

    // A missing key gives an empty value, so optional members need no check by the caller.
    template <class T>
    static T Member(const ValueMap& node, std::string_view key) {
        const Value* value = FindEntry(node, key);
        return value ? ValueAs<T>(*value) : T{};
    }

    static const Type& ComponentClass(const Value& name) {
        const Type* type = Type::FindByName(name.ToString());
        if (!type)
            throw ContentError(fmt::format("there is no class \"{0}\"", name.ToString()));
        return *type;
    }

    /// `inherited` are the children that the parent has from its base template, which a node may extend.
    void ReadObject(const ValueMap& node, SceneObject* parent, std::span<Transform* const> inherited = {}) {
        // The root is named after the asset; a "name" in its own node has no effect.
        const std::string name = parent ? Member<std::string>(node, "name") : std::string(m_Source.Name);
        SceneObject* object = nullptr;
        std::vector<ValueMap> children;
        At(parent ? parent->Path() + "/" + name : name, [&] {
            // Only inherited children are matched. If the base has "Body" and the node lists
            // "Body" and two "Hat" children, Body is changed in place and two Hats are made.
            const auto same =
                std::ranges::find(inherited, name, [](Transform* child) { return child->GetObject().Name(); });
            object = same != inherited.end() ? &(*same)->GetObject() : &CreateObject(node, name, parent);
            for (const auto& [key, value] : node)
                ReadMember(*object, key.ToString(), value);
            for (const Value& child : Member<ValueList>(node, "children"))
                children.push_back(ValueAs<ValueMap>(child));
        });
        // A snapshot from before the loop, which links new children: those must neither upset the
        // iteration nor count as inherited.
        const std::vector<Transform*> present(object->m_Transform->Children().begin(),
                                              object->m_Transform->Children().end());
        for (const ValueMap& child : children)
            ReadObject(child, object, present);
    }

    SceneObject& CreateObject(const ValueMap& node, const std::string& name, SceneObject* parent) {
        SceneObject* object = nullptr;
        if (const auto baseName = Member<std::string>(node, "template"); !baseName.empty()) {
            // Without a way to find assets, or when the asset found is no template, this is null
            // too and ends in the same error.
            const auto base =
                std::dynamic_pointer_cast<Template>(m_Source.FindAsset ? m_Source.FindAsset(baseName) : nullptr);
            if (!base)
                throw ContentError(fmt::format("there is no template \"{0}\"", baseName));
            // Copy leaves the result detached and adds no "(Clone)", unlike Instantiate.
            object = &base->Root().Copy();
            object->SetName(name);
        } else {
            const Type* transformType = &TypeOf<Transform>();
            // The transform's class has to be known when the object is created, so the components
            // are searched for it ahead of ReadComponents.
            for (const auto& [className, fields] : Member<ValueMap>(node, "components"))
                if (const Type& type = ComponentClass(className); type.DerivesFrom(*transformType))
                    transformType = &type;
            object = &SceneObject::CreateDetached(name, *transformType);
        }
        if (!parent)
            return *(m_Root = object);
        // Layer 0 counts as not set. This comes before the node's members are read, so a "layer"
        // of its own still wins.
        if (object->Layer() == 0)
            InheritLayer(*object, parent->Layer());
        object->m_Transform->Link(parent->m_Transform);
        return *object;
    }

    // Stops at children with a layer of their own: giving 3 to an object with children on 0 and 5
    // leaves them on 3 and 5, and what is below the latter untouched.
    static void InheritLayer(SceneObject& object, int layer) {
        object.SetLayer(layer);
        for (const Transform* child : object.GetTransform().Children())
            if (child->GetObject().Layer() == 0)
                InheritLayer(child->GetObject(), layer);
    }

    void ReadMember(SceneObject& object, const std::string& key, const Value& value) {
        // Under a detached root this only sets the switch; the active flag stays false and no
        // enable hooks run.
        if (key == "active")
            object.SetActive(ValueAs<bool>(value));
        else if (key == "tag")
            object.SetTag(ValueAs<std::string>(value));
        else if (key == "layer")
            InheritLayer(object, ValueAs<int>(value));
        else if (key == "position")
            object.GetTransform().SetLocalPosition(ValueAs<Vec3>(value));
        else if (key == "rotation")
            object.GetTransform().SetLocalRotation(ValueAs<Quat>(value));
        else if (key == "scale")
            object.GetTransform().SetLocalScale(ValueAs<Vec3>(value));
        else if (key == "components")
            ReadComponents(object, ValueAs<ValueMap>(value));
        else if (key != "name" && key != "template" && key != "children")
            throw ContentError(fmt::format("an object has no member \"{0}\"", key));
    }

    void ReadComponents(SceneObject& object, const ValueMap& components) {
        for (const auto& [className, content] : components) {
            const Type& type = ComponentClass(className);
            std::vector<Component*> present;
            // "Transform" also matches a transform of a subclass, so a text can place an object
            // without knowing the exact class.
            for (const auto& component : object.Components())
                if (component->GetType() == type ||
                    (type == TypeOf<Transform>() && component.get() == object.m_Transform))
                    present.push_back(component.get());
            std::size_t index = 0;
            // A list stands for several components of one class. With one present and two listed,
            // the first entry goes to the present one and the second gets a new one.
            for (const Value& fields : content.AsList() ? *content.AsList() : ValueList{content}) {
                m_Unfilled.emplace_back(index < present.size() ? present[index] : &object.Adopt(type), fields);
                ++index;
            }
        }
    }

    // References are paths looked up from the template's root, not from the object that holds
    // them. They are replaced by objects first, then asset names are resolved in the result.
    void Fill(Component& component, const Value& fields) const {
        const Value linked = ResolveLinks(fields, "ref", [this](const std::string& path) -> Value {
            const Transform* found = m_Root->GetTransform().Find(path);
            if (!found)
                throw ContentError(fmt::format("there is no object \"{0}\"", path));
            return &found->GetObject();
        });
        component.GetType().Fill(static_cast<Object*>(&component), ValueAs<ValueMap>(ResolveAssets(linked, m_Source)));
    }

    const AssetSource& m_Source;
    Handle<SceneObject>& m_Root;
    std::vector<std::pair<Component*, Value>> m_Unfilled;
};

void Template::Describe(TypeBuilder<Template>& type) {
    type.Base<Asset>()
        .Property("Root", &Template::Root)
        .Method("Instantiate", [](Template& self, Transform* parent) { return &self.Instantiate(parent); })
        .Method("GetComponent", &Template::PartOfType);
}

std::shared_ptr<Template> Template::Decode(const AssetSource& source) {
    // Exists before the reading starts, so an exception runs its destructor, which destroys the
    // objects made so far.
    const std::shared_ptr<Template> result(new Template);
    TemplateReader(source, result->m_Root).Read();
    // Only now: a value that referred to one of its objects before would have kept the template alive for ever.
    result->Root().m_Template = result.get();
    return result;
}

std::shared_ptr<Template> Template::FromText(std::string_view name, std::string_view json) {
    return std::static_pointer_cast<Template>(TypeOf<Template>().Decode({name, json, {}}));
}

Template::~Template() {
    // Null when reading failed before there was a root.
    if (SceneObject* root = m_Root.Get()) {
        // Cleared first, so that KeepAlive, if a hook leads to it during the destruction, doesn't
        // ask for a hold on a dying template.
        root->m_Template = nullptr;
        root->DestroyNow();
    }
}

// Asked for SceneObject it gives the root; for other classes it searches the root's components,
// not those of descendants.
Object* Template::PartOfType(const Type& type) {
    return type == TypeOf<SceneObject>() ? &Root() : Root().PartOfType(type);
}

} // namespace Engine
