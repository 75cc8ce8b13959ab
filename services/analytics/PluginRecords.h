#pragma once

#include "engine/core/Asset.h"

// Records that come with the attribution bridge for builds and tools that we don't have yet.

namespace qorvelSdk::IOS {

struct Facebook {
    std::string appID;
    std::string appName;
};

/// The configuration of the bridge's iOS half.
struct QorvelConfigBean {
    Facebook facebook;
};

} // namespace qorvelSdk::IOS

namespace RoDEV::Plugin {

/// A base for the settings assets of SDKs.
class BaseSetting : public Engine::Asset {};

/// What an editor writes beside a field of such settings.
struct LabelAttribute {
    explicit LabelAttribute(std::string label = {}) : name(std::move(label)) {}

    std::string name;
};

} // namespace RoDEV::Plugin
