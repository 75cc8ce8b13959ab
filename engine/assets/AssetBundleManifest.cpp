/*
 * Walks the stored dependencies breadth first, using the growing result as its own queue; names
 * already listed are skipped, so circles end.
 */
#include "engine/assets/AssetBundleManifest.h"

#include "engine/core/Describe.h"

#include <algorithm>

namespace Engine {

void AssetBundleManifest::Describe(TypeBuilder<AssetBundleManifest>& type) {
    type.Base<Asset>().Field("Dependencies", &AssetBundleManifest::m_Dependencies);
}

std::vector<std::string> AssetBundleManifest::GetAllDependencies(std::string_view bundle) const {
    std::vector<std::string> all;
    const auto addThoseOf = [&](std::string_view user) {
        const auto direct = m_Dependencies.find(user);
        if (direct == m_Dependencies.end())
            return;
        for (const std::string& name : direct->second)
            if (name != bundle && std::ranges::find(all, name) == all.end())
                all.push_back(name);
    };
    addThoseOf(bundle);
    // By index, because the call appends to `all`. With A: [B, C] and B: [D, A], asking for A
    // gives B, C, D.
    for (std::size_t next = 0; next < all.size(); ++next)
        addThoseOf(all[next]);
    return all;
}

} // namespace Engine
