#pragma once

#include "engine/core/Asset.h"

/// The built-in resource "ServiceSettings": what the attribution and support services know this build by. Keep the keys
/// out of logs.
class ServiceSettings : public Engine::Asset {
public:
    static void Describe(Engine::TypeBuilder<ServiceSettings>& type);
    /// The defaults when the resource is missing.
    static std::shared_ptr<const ServiceSettings> Load();

    std::string AttributionAppId = "968652";
    /// 32 hexadecimal digits, issued with the app id.
    std::string AttributionAppKey;
    std::string AttributionSignWay = "avst";

    /// 32 hexadecimal digits.
    std::string SupportApiKey;
    std::string SupportDomain;
    std::string SupportPlatformId;
};
