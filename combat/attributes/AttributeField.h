#pragma once

#include "combat/attributes/AttributeConst.h"

/// One of the `AttributeValues`, for code that treats them all alike.
struct AttributeField {
    bool IsTeamTwin() const { return Id > AttributeConst::TeamOffset; }

    const char* Name;
    int Id;
    std::int64_t AttributeValues::* Member;
    /// An addition stops at 0.
    bool HasFloor;
};

#define ATTRIBUTE_ENTRY(name, id, hasFloor) {#name, id, &AttributeValues::name, hasFloor},
#define ATTRIBUTE_TWIN_ENTRY(name, id, hasFloor)                                                                       \
    {"Team" #name, AttributeConst::Team##name, &AttributeValues::Team##name, false},
// clang-format off
inline constexpr AttributeField AttributeFields[] = {
    SOLO_ATTRIBUTES(ATTRIBUTE_ENTRY)
    TWINNED_ATTRIBUTES(ATTRIBUTE_ENTRY)
    TWINNED_ATTRIBUTES(ATTRIBUTE_TWIN_ENTRY)
};
// clang-format on
#undef ATTRIBUTE_ENTRY
#undef ATTRIBUTE_TWIN_ENTRY
