#pragma once

#include "engine/core/Asset.h"
#include "engine/core/Convert.h"

namespace Engine {

/// A described record, filled from a JSON object. Throws `BadCast`, naming the member that is unknown or doesn't fit.
template <class Record>
Record ReadRecord(const Value& json) {
    Record record;
    TypeOf<Record>().Fill(&record, ValueAs<ValueMap>(json));
    return record;
}

} // namespace Engine
