/*
 * Parses a behaviour tree from JSON into one flat array of nodes, parents first, with lists of
 * task leaves and variables beside it. `Decode` takes the outer members and hands the root to
 * `ReadNode`, which calls itself for the children. Every object is read through `Members`, which
 * removes what is taken, so whatever remains at the end is an error. Task classes are tried out
 * while loading, so that a bad tree fails here and not in a run.
 */
#include "engine/trees/BehaviourTree.h"

#include "engine/core/Json.h"
#include "engine/trees/Task.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

using Kind = BehaviourTree::Kind;
using Until = BehaviourTree::Until;

/// A JSON object whose members are taken one by one, so that misspelt ones are left over.
class Members {
public:
    explicit Members(const Value& text) : m_Left(ValueAs<ValueMap>(text)) {}

    // A missing key isn't an error but gives `otherwise`. The value is converted before the entry
    // is erased, because it lives in that entry.
    template <class T>
    T Take(std::string_view key, T otherwise = {}) {
        const auto found = std::ranges::find(m_Left, Value(key), &ValueMap::value_type::first);
        if (found == m_Left.end())
            return otherwise;
        T value = ValueAs<T>(found->second);
        m_Left.erase(found);
        return value;
    }

    // Call this after the last `Take`, or members that are merely unread yet are reported as
    // wrong.
    void ExpectNoMore() const {
        if (!m_Left.empty())
            throw ContentError(fmt::format("\"{0}\" doesn't belong here", m_Left.front().first.ToString()));
    }

private:
    ValueMap m_Left;
};

// The text must match exactly, including its case.
template <class T>
T Choose(const std::string& name, std::initializer_list<std::pair<std::string_view, T>> choices) {
    for (const auto& [text, choice] : choices)
        if (text == name)
            return choice;
    throw ContentError(fmt::format("\"{0}\" is no choice here", name));
}

/// Only enumerations are described by nothing but constants.
bool IsEnumeration(const Type* type) {
    const auto isConstant = [](const FieldInfo& field) { return field.IsStatic && !field.Set; };
    return type && !type->Base() && type->Methods().empty() && std::ranges::all_of(type->Fields(), isConstant);
}

// Accepts a constant's name or a number, and gives 0 when there is no value.
int ReadEnumerator(const Type& enumeration, const Value& value) {
    if (!value.If<std::string>())
        return value.IsNone() ? 0 : ValueAs<int>(value);
    const FieldInfo* constant = enumeration.FindField(*value.If<std::string>());
    if (!constant)
        throw ContentError(fmt::format("{0} has no value \"{1}\"", enumeration.Name(), value.ToString()));
    // The constants are static, so there is no object to read them from.
    return ValueAs<int>(constant->Get(nullptr));
}

Blackboard::Variable ReadVariable(const Value& text) {
    Members members(text);
    Blackboard::Variable variable{BlackboardKey(members.Take<std::string>("name"))};
    const auto type = members.Take<std::string>("type");
    // The type decides which alternative the variant holds, and `Blackboard::Get` answers only for
    // that one: a variable declared as float gives 0 when read as int. Without a "value" it starts
    // out as 0, false or empty. A transform can't be stored, so a "value" given with it is left
    // over and rejected below.
    if (type == "int")
        variable.Content = members.Take<int>("value");
    else if (type == "float")
        variable.Content = members.Take<float>("value");
    else if (type == "bool")
        variable.Content = members.Take<bool>("value");
    else if (type == "text")
        variable.Content = members.Take<std::string>("value");
    else if (type == "vec3")
        variable.Content = members.Take<Vec3>("value");
    else if (type == "cell")
        variable.Content = members.Take<glm::ivec2>("value");
    else if (type == "transform")
        variable.Content = LifeHandle<Transform>();
    else if (IsEnumeration(variable.Enumeration = Type::FindByName(type)))
        variable.Content = ReadEnumerator(*variable.Enumeration, members.Take<Value>("value"));
    else
        throw ContentError(fmt::format("there is no variable type \"{0}\"", type));
    members.ExpectNoMore();
    return variable;
}

/// Makes one task to see that the class and its fields fit.
Kind CheckTask(const BehaviourTree::Leaf& leaf) {
    const std::unique_ptr<Object> sample = leaf.Class->Create();
    // The JSON calls both kinds just "task", so the base class decides how the node is run.
    const bool isAction = dynamic_cast<ActionTask*>(sample.get());
    if (!isAction && !dynamic_cast<ConditionTask*>(sample.get()))
        throw ContentError(fmt::format("{0} is no task", leaf.Class->Name()));
    leaf.Class->Fill(sample.get(), leaf.Fields);
    return isAction ? Kind::Action : Kind::Condition;
}

// Takes only the members that this kind of node knows. A "count" on a Sequence therefore stays
// behind and is rejected by the caller, which also takes the children.
BehaviourTree::Node ReadBranch(Members& members) {
    BehaviourTree::Node node;
    node.What = Choose<Kind>(members.Take<std::string>("node"), {{"Sequence", Kind::Sequence},
                                                                 {"Selector", Kind::Selector},
                                                                 {"Parallel", Kind::Parallel},
                                                                 {"Repeat", Kind::Repeat},
                                                                 {"Invert", Kind::Invert}});
    if (node.What == Kind::Sequence || node.What == Kind::Selector) {
        node.IsDynamic = members.Take<bool>("dynamic");
    } else if (node.What == Kind::Parallel) {
        node.EndsOn = Choose<Until>(members.Take<std::string>("until", "Failure"),
                                    {{"Failure", Until::Failure}, {"Success", Until::Success}, {"End", Until::End}});
    } else if (node.What == Kind::Repeat) {
        node.Count = members.Take<std::uint32_t>("count");
        // Leaving out "until" gives the empty text and so `Never`. With a "count" of 3 and no
        // "until", only the count limits the node.
        node.EndsOn = Choose<Until>(members.Take<std::string>("until"),
                                    {{"", Until::Never}, {"Failure", Until::Failure}, {"Success", Until::Success}});
    }
    return node;
}

} // namespace

std::shared_ptr<BehaviourTree> BehaviourTree::Decode(const AssetSource& source) {
    Members members(ResolveAssets(ParseJson(source.Bytes), source));
    auto tree = std::make_shared<BehaviourTree>();
    // Taken only so that `ExpectNoMore` doesn't complain about it.
    members.Take<Value>("class");
    tree->m_Repeats = members.Take("repeat", true);
    // Of two variables with the same name the first one counts, because `Blackboard::Merge` skips
    // names that it has already.
    for (const Value& variable : members.Take<ValueList>("variables"))
        tree->m_Variables.push_back(ReadVariable(variable));
    const auto root = members.Take<Value>("root");
    members.ExpectNoMore();
    tree->ReadNode(root);
    return tree;
}

void BehaviourTree::ReadNode(const Value& text) {
    Members members(text);
    // An index and not a reference, because reading the children makes the vector grow and may
    // move the node.
    const auto index = static_cast<std::uint32_t>(m_Nodes.size());
    ValueList children;
    // A "task" makes this a leaf. "node" or "children" beside it are then left over and rejected.
    if (const auto className = members.Take<std::string>("task"); !className.empty()) {
        const Type* type = Type::FindByName(className);
        if (!type)
            throw ContentError(fmt::format("there is no task class \"{0}\"", className));
        // The node itself is added in the next step and lands at `index`. Leaves are therefore in
        // the order of their nodes.
        m_Leaves.push_back({index, type, members.Take<ValueMap>("fields")});
        // An inverted task carries a flag and needs no Invert node around it.
        m_Nodes.push_back({.What = CheckTask(m_Leaves.back()), .IsInverted = members.Take<bool>("invert")});
    } else {
        const Kind kind = m_Nodes.emplace_back(ReadBranch(members)).What;
        children = members.Take<ValueList>("children");
        // The other kinds take any number of children, even none.
        if ((kind == Kind::Repeat || kind == Kind::Invert) && children.size() != 1)
            throw ContentError("Repeat and Invert take exactly one child");
    }
    members.ExpectNoMore();
    for (const Value& child : children)
        ReadNode(child);
    // Known only now that all descendants have been added. For a Selector over a Sequence of A and
    // B, followed by C, the nodes 0 to 4 are Selector, Sequence, A, B, C and their ends are 5, 4,
    // 3, 4, 5. Going from the Sequence to its end, 4, leads to C.
    m_Nodes[index].End = static_cast<std::uint32_t>(m_Nodes.size());
}

} // namespace Engine
