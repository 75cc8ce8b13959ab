#pragma once

#include "engine/assets/BundleFile.h"

namespace Packer {

/// What a source file becomes, by its ending. Its bytes are stored as they are.
struct ContentKind {
    std::string_view Ending;
    /// What its view name begins with, before the underscore.
    std::string_view Kind;
    /// Empty when each file has to name its own.
    std::string_view Class;
    /// Checks the entry's bytes, takes the class that they name, and answers the view names that they refer to. Throws
    /// for bytes that don't fit. Null for bytes that aren't looked at.
    std::vector<std::string> (*Examine)(Engine::BundleEntry& entry) = nullptr;
};

/// Null for an unknown ending.
const ContentKind* FindContentKind(std::string_view ending);

} // namespace Packer
