#pragma once

#include "engine/core/Asset.h"

/// The built-in resource "Deployment": where this build's updates come from. No update can change it. The login's
/// address is in `TankSettings`.
class Deployment : public Engine::Asset {
public:
    static void Describe(Engine::TypeBuilder<Deployment>& type);
    /// Hands the settings to `NetworkConst` and `DownloadPublicKey`; throws when the resource is missing.
    static void Apply();

    /// As in `NetworkConst::Servers`.
    std::string ResourceBase;
    std::string VersionCheckBase;
    std::string DebugResourceBase;
    std::string DebugVersionCheckBase;
    /// In the form that `DownloadPublicKey::PUB_KEY` tells.
    std::string PublicKey;
};
