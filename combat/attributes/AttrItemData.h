#pragma once

#include "combat/attributes/AttributeValues.h"
#include "engine/core/Object.h"

namespace Engine {
class ScriptTable;
}

/// A tank's attributes as they come from the scripts. A script can fill one in place when it is held by `shared_ptr`.
class AttrItemData : public Engine::Object, public AttributeValues {
public:
    static void Describe(Engine::TypeBuilder<AttrItemData>& type);

    AttrItemData() = default;
    /// Reads each field under its name, but for `MonsterDmgRate`, `BurningDmgRate` and `SlowDownDmgRate`, which only
    /// buffs give. Without a table all are 0.
    explicit AttrItemData(const Engine::ScriptTable* attrInfo);

    AttrItemData operator+(const AttrItemData& other) const;
};
