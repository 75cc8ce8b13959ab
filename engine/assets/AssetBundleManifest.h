#pragma once

#include "engine/core/Asset.h"

#include <map>

namespace Engine {

/// Which bundles the assets of each bundle refer to. Stored as JSON: {"Dependencies": {bundle: [bundle, ...], ...}}.
class AssetBundleManifest final : public Asset {
public:
    /// The manifest's name in the platform's bundle.
    static constexpr std::string_view AssetName = "AssetBundleManifest";

    static void Describe(TypeBuilder<AssetBundleManifest>& type);

    /// The direct ones in their stored order, then theirs, and so on; each once, and never `bundle` itself.
    std::vector<std::string> GetAllDependencies(std::string_view bundle) const;

private:
    std::map<std::string, std::vector<std::string>, std::less<>> m_Dependencies;
};

} // namespace Engine
