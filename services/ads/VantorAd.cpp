/*
 * Turns the JSON of the SDK's callbacks into ad and reward records, and those back into JSON. An
 * ad's type is read first to pick its class, then the shared fields are filled; ToString goes
 * through the virtual Members, which each subclass extends with its own field. JsonObject lets
 * missing members read as empty, so the parsing code needs no checks of its own.
 */
#include "services/ads/VantorAd.h"

#include "engine/core/Json.h"
#include "framework/util/LoggerHelper.h"
#include "services/ServiceSupport.h"
#include "services/ads/VANTORAndroid.h"

using namespace Engine;

namespace {

/// A JSON object whose missing members are empty.
class JsonObject {
public:
    explicit JsonObject(const Value* object) {
        // Null, or a value other than an object, leaves the map empty.
        if (object && object->AsMap())
            m_Map = *object->AsMap();
    }

    explicit JsonObject(std::string_view json) {
        // The map is assigned after both parsing and conversion succeed, so an error in either
        // leaves it empty.
        if (!json.empty())
            LumoFramework::LoggerHelper::Guard([&] { m_Map = ValueAs<ValueMap>(ParseJson(json)); });
    }

    std::string Text(std::string_view name) const {
        const Value* member = FindEntry(m_Map, name);
        return member ? Services::TextOfJsonValue(*member) : "";
    }

    // A missing member gives an empty object, so an ad without "error" gets an empty code and
    // message.
    JsonObject Inner(std::string_view name) const { return JsonObject(FindEntry(m_Map, name)); }

private:
    ValueMap m_Map;
};

// Just "2" and "5" have classes of their own; "0", "-1" or no type at all gives a plain VantorAd.
std::shared_ptr<VantorAd> NewAdOfItsType(const JsonObject& members) {
    const std::string type = members.Text("adType");
    if (type == VantorAdType::BUTTONAD) {
        const auto button = std::make_shared<VantorButtonAd>();
        button->ButtonImageUrl = members.Text("buttonImageUrl");
        return button;
    }
    if (type == VantorAdType::NATIVEAD) {
        const auto native = std::make_shared<VantorNativeAd>();
        native->NativeAd = members.Text("nativeAd");
        return native;
    }
    return std::make_shared<VantorAd>();
}

} // namespace

VantorAdPtr VantorAd::Parse(std::string_view json) {
    const JsonObject members(json);
    const JsonObject error = members.Inner("error");
    const std::shared_ptr<VantorAd> ad = NewAdOfItsType(members);
    ad->PositionId = members.Text("positionId");
    ad->AdType = members.Text("adType");
    ad->PlatformId = members.Text("platformId");
    ad->PlatformDesc = members.Text("platformDesc");
    ad->Error = {error.Text("code"), error.Text("message")};
    return ad;
}

std::string VantorAd::ToString() const {
    return ToJson(Value(Members()));
}

std::string VantorAd::LoadedLine() const {
    return "onAdLoaded>>>" + ToString();
}

void VantorAd::OnClicked() const {
    VANTORAndroid::VANTORSDKLogicalApi().Call("onClicked", PositionId);
}

void VantorAd::OnDisplayed() const {
    VANTORAndroid::VANTORSDKLogicalApi().Call("onDisplayed", PositionId);
}

void VantorAd::OnClosed() const {
    VANTORAndroid::VANTORSDKLogicalApi().Call("onClosed", PositionId);
}

ValueMap VantorAd::Members() const {
    // The keys must match those that Parse reads, or a text from ToString would lose fields when
    // parsed again.
    return {{"positionId", PositionId},
            {"adType", AdType},
            {"platformId", PlatformId},
            {"platformDesc", PlatformDesc},
            {"error", Value(ValueMap{{"code", Error.Code}, {"message", Error.Message}})}};
}

ValueMap VantorButtonAd::Members() const {
    ValueMap members = VantorAd::Members();
    members.emplace_back("buttonImageUrl", ButtonImageUrl);
    return members;
}

std::string VantorNativeAd::LoadedLine() const {
    // Shows the native ad's text alone, without the placement and network that the base line has.
    return "onAdLoaded>>>vantorNativeAd.nativeAd=" + NativeAd;
}

ValueMap VantorNativeAd::Members() const {
    ValueMap members = VantorAd::Members();
    members.emplace_back("nativeAd", NativeAd);
    return members;
}

VantorRewardItem VantorRewardItem::Parse(std::string_view json) {
    const JsonObject members(json);
    // Values go in by the order of the declared fields; all are strings, so a swap would compile
    // unnoticed.
    return {members.Text("platform"), members.Text("forPosId"), members.Text("platformPosId"),
            members.Text("rewardType"), members.Text("rewardAmount")};
}

std::string VantorRewardItem::ToString() const {
    return ToJson(Value(ValueMap{{"platform", Platform},
                                 {"forPosId", ForPosId},
                                 {"platformPosId", PlatformPosId},
                                 {"rewardType", RewardType},
                                 {"rewardAmount", RewardAmount}}));
}
