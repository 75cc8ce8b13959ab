/*
 * Describes both settings types to the engine field by field. The network fields come from the
 * same list that declares them, so described names and members stay in step.
 */
#include "services/ads/QvVantorSettings.h"

#include "engine/core/Describe.h"

void VantorData::Describe(Engine::TypeBuilder<VantorData>& type) {
#define VANTOR_DESCRIBE(FieldType, name) type.Field(#name, &VantorData::name);
    VANTOR_NETWORK_FIELDS(VANTOR_DESCRIBE)
}

void QvVantorSettings::Describe(Engine::TypeBuilder<QvVantorSettings>& type) {
    type.Base<Asset>()
        .Field("appIdAndroid", &QvVantorSettings::appIdAndroid)
        .Field("appIdIos", &QvVantorSettings::appIdIos)
        .Field("ios", &QvVantorSettings::ios)
        .Field("android", &QvVantorSettings::android);
}
