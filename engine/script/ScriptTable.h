#pragma once

#include "engine/core/Convert.h"
#include "engine/script/ScriptReference.h"

namespace Engine {

/// A script table held by C++: the table itself, not a copy.
class ScriptTable final : public ScriptReference {
public:
    using ScriptReference::ScriptReference;

    /// The entry under a name, or under an index from 1, as a script would read it. Throws `BadCast` when it doesn't
    /// fit `T`; a missing entry fits pointers, texts, lists and `std::optional`.
    template <class T = Value>
    T Get(const Value& key) const {
        return ValueAs<T>(Read(key));
    }
    void Set(const Value& key, const Value& value) const;
    /// Of its array part.
    int Length() const;

    ValueList Items() const override;
    ValueMap Entries() const override;

private:
    Value Read(const Value& key) const;
};

using ScriptTablePtr = std::shared_ptr<ScriptTable>;

} // namespace Engine
