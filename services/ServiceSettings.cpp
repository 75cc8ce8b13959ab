/*
 * Describes the settings' fields to the engine by name and loads the resource, with a default
 * object in its place when there is none, so callers get a non-null pointer.
 */
#include "services/ServiceSettings.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"

void ServiceSettings::Describe(Engine::TypeBuilder<ServiceSettings>& type) {
    type.Base<Asset>()
        .Field("AttributionAppId", &ServiceSettings::AttributionAppId)
        .Field("AttributionAppKey", &ServiceSettings::AttributionAppKey)
        .Field("AttributionSignWay", &ServiceSettings::AttributionSignWay)
        .Field("SupportApiKey", &ServiceSettings::SupportApiKey)
        .Field("SupportDomain", &ServiceSettings::SupportDomain)
        .Field("SupportPlatformId", &ServiceSettings::SupportPlatformId);
}

std::shared_ptr<const ServiceSettings> ServiceSettings::Load() {
    const auto settings = Engine::BuiltIn::Load<ServiceSettings>("ServiceSettings");
    // The fallback is built anew on each call, with the initial values from the class.
    return settings ? settings : std::make_shared<ServiceSettings>();
}
