/*
 * Turns parameter names into small numbers, so that finding a value compares integers along a
 * short list.
 */
#include "engine/render/Parameters.h"

#include "engine/core/Immortal.h"

#include <map>
#include <string>

namespace Engine {

namespace {

struct Ids : std::map<std::string, int, std::less<>> {};

} // namespace

ParameterName::ParameterName(std::string_view name) {
    Ids& ids = Immortal<Ids>();
    const auto known = ids.find(name);
    // A new name gets the count of those before it: the first is 0, the next 1. Equal texts thus
    // share a number.
    m_Id = (known != ids.end() ? known : ids.emplace(name, static_cast<int>(ids.size())).first)->second;
}

void Parameters::SetVector(ParameterName name, Vec4 value) {
    for (Entry& entry : m_Entries) {
        if (entry.Name == name) {
            entry.Content = value;
            return;
        }
    }
    m_Entries.push_back({name, value});
}

const ShaderNames& ShaderNames::Get() {
    static const ShaderNames names;
    return names;
}

} // namespace Engine
