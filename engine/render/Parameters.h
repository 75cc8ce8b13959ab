#pragma once

#include "engine/core/Math.h"

#include <vector>

namespace Engine {

/// The name of a material parameter, as a number. Making one looks the text up: keep it where it is used every frame.
class ParameterName {
public:
    ParameterName(std::string_view name);
    ParameterName(const char* name) : ParameterName(std::string_view(name)) {}

    friend bool operator==(ParameterName, ParameterName) = default;

private:
    int m_Id;
};

/// Named floats, vectors and colours: those of a material, or those that one renderer lays over its materials'.
class Parameters {
public:
    void SetFloat(ParameterName name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetColor(ParameterName name, Color color) { SetVector(name, {color.r, color.g, color.b, color.a}); }
    void SetVector(ParameterName name, Vec4 value);

    bool Has(ParameterName name) const { return Find(name) != nullptr; }
    float GetFloat(ParameterName name, float absent = 0) const { return GetVector(name, Vec4(absent)).x; }
    Color GetColor(ParameterName name, Color absent = {}) const {
        const Vec4* value = Find(name);
        return value ? Color{value->x, value->y, value->z, value->w} : absent;
    }
    Vec4 GetVector(ParameterName name, Vec4 absent = {}) const {
        const Vec4* value = Find(name);
        return value ? *value : absent;
    }

    void Clear() { m_Entries.clear(); }

private:
    struct Entry {
        ParameterName Name;
        Vec4 Content;
    };

    const Vec4* Find(ParameterName name) const {
        for (const Entry& entry : m_Entries)
            if (entry.Name == name)
                return &entry.Content;
        return nullptr;
    }

    std::vector<Entry> m_Entries;
};

/// The names that the shaders read; `Shader` tells their meaning.
struct ShaderNames {
    static const ShaderNames& Get();

    ParameterName Color{"_Color"}, ToonColor{"_ToonColor"}, Power{"_Power"}, Tiling{"_Tiling"}, Offset{"_Offset"};
    ParameterName FaceDilate{"_FaceDilate"}, OutlineColor{"_OutlineColor"}, OutlineWidth{"_OutlineWidth"};
    ParameterName ShadowColor{"_ShadowColor"}, ShadowOffset{"_ShadowOffset"};
    ParameterName Center{"_Center"}, SliderX{"_SliderX"}, SliderY{"_SliderY"};
};

} // namespace Engine
