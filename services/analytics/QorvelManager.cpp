/*
 * Starts the attribution SDK from the service settings, forwards game events to it and passes its
 * results on to the attribution record. Init has to succeed first: until then events are only
 * logged and a listener isn't registered.
 */
#include "services/analytics/QorvelManager.h"

#include "framework/mvc/BaseModelCenter.h"
#include "framework/util/AppConst.h"
#include "services/ServiceSettings.h"
#include "services/analytics/QorvelAttributeBusinessData.h"
#include "services/analytics/QorvelSdk.h"
#include "tables/ModelConst.h"

using namespace LumoFramework;

void QorvelManager::Init() {
    const auto settings = ServiceSettings::Load();
    QorvelSdk::init(settings->AttributionAppId, settings->AttributionAppKey, settings->AttributionSignWay,
                    AppConst::DebugMode);
}

void QorvelManager::SetOnAttributeListener() {
    QorvelSdk::getInstance().setOnAttributeListener(std::make_shared<AttributeListener>());
}

void QorvelManager::LogEvent(std::string_view name, const TextPairs& parameters) {
    QorvelSdk& sdk = QorvelSdk::getInstance();
    // Direct initialisation is needed, since std::string's constructor from a string_view is
    // explicit. The name also serves as the event's id.
    const std::optional<std::string> eventName(name);
    const std::optional map = parameters;
    sdk.logCustomEvent(eventName, eventName, map);
    sdk.logAppsFlyerCustomEvent(eventName, map);
}

void AttributeListener::onAttributionChanged(const std::string& jsonAttr) {
    if (jsonAttr.empty())
        return;
    BaseDataManager& data = InjectorFactory::Get<BaseModelCenter>().DataMgr();
    // The values live in the preferences, so a fresh record still sees the earlier ones.
    data.SetBusinessData<QorvelAttributeBusinessData>(ModelConst::QORVEL_ATTRIBUTE_DATA)->DealAttributeData(jsonAttr);
}
