/*
 * Fills a material from JSON and gives the type system access to its fields and parameters.
 * `Decode` resolves asset references first, then sends the entries of "Parameters" through
 * `SetParameter` and the other members to the described fields.
 */
#include "engine/render/Material.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"

namespace Engine {

namespace {

// The kind of the JSON value picks the kind of parameter: a number makes a float, a string a
// colour, a list a vector. [2, 3] is filled up to (2, 3, 0, 0); anything else must convert to a
// `Vec4`.
void SetParameter(Parameters& parameters, std::string_view name, const Value& value) {
    if (float number = 0; TryValueAs(value, number))
        return parameters.SetFloat(name, number);
    if (value.If<std::string>())
        return parameters.SetColor(name, ValueAs<Color>(value));
    if (const ValueList* list = value.AsList(); list && list->size() == 2)
        return parameters.SetVector(name, {ValueAs<Vec2>(value), 0, 0});
    parameters.SetVector(name, ValueAs<Vec4>(value));
}

} // namespace

void Material::Describe(TypeBuilder<Material>& type) {
    type.Base<Asset>()
        .Field("Shader", &Material::m_Shader)
        .Field("Blend", &Material::m_Blend)
        .Field("Texture", &Material::m_Texture)
        .Method("Instantiate", &Material::Instantiate)
        .Method("GetFloat", [](Material& self, std::string_view name) { return self.GetFloat(name); })
        .Method("GetColor", [](Material& self, std::string_view name) { return self.GetColor(name); })
        .Method("GetVector", [](Material& self, std::string_view name) { return self.GetVector(name); })
        .Method("SetFloat", [](Material& self, std::string_view name, float value) { self.SetFloat(name, value); })
        .Method("SetColor", [](Material& self, std::string_view name, Color value) { self.SetColor(name, value); })
        .Method("SetVector", [](Material& self, std::string_view name, Vec4 value) { self.SetVector(name, value); });
}

std::shared_ptr<Material> Material::Decode(const AssetSource& source) {
    auto material = std::make_shared<Material>();
    for (const auto& member : ValueAs<ValueMap>(ResolveAssets(ParseJson(source.Bytes), source))) {
        if (member.first == Value("Parameters")) {
            for (const auto& [name, value] : ValueAs<ValueMap>(member.second))
                SetParameter(*material, ValueAs<std::string_view>(name), value);
        } else if (member.first != Value("class")) {
            // Members are filled one at a time, since "Parameters" is no described field and
            // "class" is skipped.
            TypeOf<Material>().Fill(static_cast<Object*>(material.get()), {member});
        }
    }
    return material;
}

std::shared_ptr<Material> Material::Instantiate() const {
    // The texture is held by a shared pointer, so the copy refers to the same texture object, not
    // to a duplicate.
    auto copy = std::make_shared<Material>(*this);
    copy->SetName(Name() + " (Instance)");
    return copy;
}

} // namespace Engine
