#pragma once

#include <string_view>

namespace Packer {

/// Lies beside a version's bundles, for the errors of the content check; the game never reads it. A JSON object that
/// gives the source file of each "<bundle>/<view name>". Scenes and built-in resources have an empty bundle name.
inline constexpr std::string_view OriginsFile = "origins.json";

} // namespace Packer
