/*
 * Gives each variable name a number that stays the same while the program runs, and finds, adds
 * and merges a board's variables by it.
 */
#include "engine/trees/Blackboard.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"

#include <algorithm>

namespace Engine {

namespace {

struct KeyNames {
    /// By id. A game has a dozen or so.
    std::vector<std::string> Names{""};
};

} // namespace

BlackboardKey::BlackboardKey(std::string_view name) {
    std::vector<std::string>& names = Immortal<KeyNames>().Names;
    // For an unknown name this is the size of the list, which is just where the name is then
    // added. The empty name holds 0, so the first real one gets 1.
    m_Id = static_cast<std::uint32_t>(std::ranges::find(names, name) - names.begin());
    if (m_Id == names.size())
        names.emplace_back(name);
}

std::string BlackboardKey::Name() const {
    return Immortal<KeyNames>().Names[m_Id];
}

Blackboard::Variable& Blackboard::Obtain(BlackboardKey key) {
    TARN_ASSERT(key, this); // all without a name would be one
    const auto found = std::ranges::find(m_Variables, key, &Variable::Key);
    return found != m_Variables.end() ? *found : m_Variables.emplace_back(Variable{key});
}

// Values that the board already has win over the tree's initial ones.
void Blackboard::Merge(std::span<const Variable> variables) {
    for (const Variable& variable : variables)
        if (!Has(variable.Key))
            m_Variables.push_back(variable);
}

} // namespace Engine
