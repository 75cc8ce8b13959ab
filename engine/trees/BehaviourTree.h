#pragma once

#include "engine/core/Asset.h"
#include "engine/trees/Blackboard.h"

namespace Engine {

/// A parsed tree, shared by all who run it. Stored as JSON:
///
///     { "class": "BehaviourTree", "repeat": true,
///       "variables": [ { "name": "SkillCall", "type": "text", "value": "1|2" } ],
///       "root": { "node": "Selector", "dynamic": true, "children": [
///           { "task": "Condition_CheckDead", "invert": true },
///           { "task": "Action_WaitTime", "fields": { "Time": {"var": "Pause"} } } ] } }
///
/// | node               | members                                                                                    |
/// |--------------------|--------------------------------------------------------------------------------------------|
/// | Sequence, Selector | "dynamic": begin at the first child in every tick, interrupting a later one that runs      |
/// | Parallel           | "until": "Failure" (the default), "Success" or "End" of a child; the others are interrupted |
/// | Repeat             | one child, one run a tick; "count", or "until": "Success" or "Failure"; neither: for ever  |
/// | Invert             | one child                                                                                  |
///
/// A variable's type is int, float, bool, text, vec3, cell, transform or the name of an enumeration.
class BehaviourTree : public Asset {
public:
    enum class Kind : std::uint8_t { Sequence, Selector, Parallel, Repeat, Invert, Action, Condition };
    /// The result of a child that ends a parallel or repeating node.
    enum class Until : std::uint8_t { Never, Failure, Success, End };

    /// Nodes lie parent first; a node's children begin right after it, and each one's `End` is its next sibling.
    struct Node {
        Kind What = Kind::Sequence;
        Until EndsOn = Until::Never;
        bool IsDynamic = false;
        bool IsInverted = false;
        /// The index after its last descendant.
        std::uint32_t End = 0;
        /// Of a repeating node; 0 for no limit.
        std::uint32_t Count = 0;
    };

    struct Leaf {
        std::uint32_t NodeIndex;
        const Type* Class;
        ValueMap Fields;
    };

    /// Throws `ContentError` for an unknown node, class, field or member.
    static std::shared_ptr<BehaviourTree> Decode(const AssetSource& source);

    /// Whether it begins again when its root has ended.
    bool Repeats() const { return m_Repeats; }
    std::span<const Node> Nodes() const { return m_Nodes; }
    std::span<const Leaf> Leaves() const { return m_Leaves; }
    std::span<const Blackboard::Variable> Variables() const { return m_Variables; }

private:
    void ReadNode(const Value& text);

    bool m_Repeats = true;
    std::vector<Node> m_Nodes;
    std::vector<Leaf> m_Leaves;
    std::vector<Blackboard::Variable> m_Variables;
};

} // namespace Engine
