/*
 * Offers the ad SDK's Java classes as tables of methods, and plays the life of an ad behind them.
 * A placement goes from `Load` to `FinishLoading`, which puts it into the loaded set; `Show` takes
 * it out and shows a card, and `FinishAd` reports the end and loads it again. Calls to the
 * listener are handed to the SDK's own thread. The listener and the loaded set are shared between
 * threads under one lock, which is released before the listener is called.
 */
#include "engine/platform/AdSdk.h"

#include "engine/core/Immortal.h"
#include "engine/core/Json.h"

namespace Engine {

using namespace Android;

namespace {

constexpr char Network[] = "stand-in";
constexpr char NetworkId[] = "99";
constexpr int BannerHeight = 50;

// Without a failure text the "error" entry is left out altogether.
std::string AdText(const std::string& placement, std::string_view failure = {}) {
    ValueMap ad{{"positionId", placement},
                {"adType", placement == AdSdk::RewardedPlacement ? "4" : "0"},
                {"platformId", NetworkId},
                {"platformDesc", Network}};
    if (!failure.empty())
        ad.emplace_back("error", Value(ValueMap{{"code", "1"}, {"message", failure}}));
    return ToJson(Value(std::move(ad)));
}

std::string RewardText(const std::string& placement) {
    return ToJson(Value(ValueMap{{"platform", Network},
                                 {"forPosId", placement},
                                 {"platformPosId", "stand-in-video"},
                                 {"rewardType", "reward"},
                                 {"rewardAmount", "1"}}));
}

} // namespace

AdSdk& AdSdk::Get() {
    return Immortal<AdSdk>();
}

AdSdk::AdSdk() {
    // Both classes below share this setter, so there is one listener, and the one set last
    // replaces any before it.
    const Method setListener = Procedure([this](const Arguments& given) {
        const std::scoped_lock lock(m_StateLock);
        m_Listener = given.at(0).As<InstancePtr>();
    });
    MethodTable entry = EntryMethods();
    entry["setVantorAdListener"] = setListener;
    AddClass("com.vantor.www.VANTOR",
             {"destroy", "loadBanner", "displayBanner", "hideBanner", "setUserTags", "setUsePrivacyPolicy",
              "setIABUSPrivacyString"},
             std::move(entry));
    AddClass("com.vantor.www.logical.VANTORSDKLogical",
             {"setMotorSDKVer", "setMotorVer", "setTestModel", "onClicked", "onDisplayed", "onClosed"},
             {{"setMotorVantorListener", setListener}});
    const auto showToast = [this](const Arguments& given) { ShowCard(given.at(0).ToString(), /*fillsScreen=*/false); };
    AddClass("com.vantor.www.utils.Motor2Android", {}, {{"showToast", Procedure(showToast)}});
}

MethodTable AdSdk::EntryMethods() {
    MethodTable methods;
    methods["init"] = Procedure([this](const Arguments&) { Load(RewardedPlacement); });
    methods["loadAd"] = Procedure([this](const Arguments& placements) {
        for (const Datum& placement : placements)
            Load(placement.As<std::string>());
    });
    // Handlers that answer a value are stored as they are; those that return nothing are wrapped
    // in `Procedure`.
    methods["isLoaded"] = [this](const Arguments& given) {
        const std::scoped_lock lock(m_StateLock);
        return m_Loaded.contains(given.at(0).As<std::string>());
    };
    methods["displayAd"] = Procedure([this](const Arguments& given) { Show(given.at(0).As<std::string>()); });
    methods["displayTestView"] = Procedure([this](const Arguments&) {
        ShowCard("This card stands in for the ad SDK's test view.", /*fillsScreen=*/true);
    });
    methods["fetchAdEcpm"] = [](const Arguments&) { return "1.25"; };
    // The height goes to the listener passed as third argument, not to `m_Listener`; with null
    // there nobody is told.
    methods["getBannerHeight"] = Procedure([this](const Arguments& given) {
        if (const InstancePtr listener = given.at(2).As<InstancePtr>())
            AnswerFromOwnThread([listener] { listener->Call("onBannerHeightCallback", BannerHeight); });
    });
    // Makes a getter and a setter for each law, such as getConsentStateAboutCcpa. The lambdas copy
    // the pointer to the member, so they outlive the loop. The setter's second argument turns true
    // into 1 and false into 2.
    for (const auto& [law, consent] : {std::pair("Ccpa", &m_CcpaConsent), std::pair("Gdpr", &m_GdprConsent)}) {
        methods[std::string("getConsentStateAbout") + law] = [consent](const Arguments&) { return *consent; };
        methods[std::string("setIsAgreePrivacyAbout") + law] =
            Procedure([consent](const Arguments& given) { *consent = given.at(1).As<bool>() ? 1 : 2; });
    }
    return methods;
}

void AdSdk::SendCallback(std::string method, std::string json) {
    // The texts are copied into the task, because it may run after this call has returned.
    AnswerFromOwnThread([=, this] { Tell(method, json); });
}

void AdSdk::Load(std::string placement) {
    AnswerFromOwnThread([=, this] { FinishLoading(placement); });
}

void AdSdk::Show(const std::string& placement) {
    std::unique_lock lock(m_StateLock);
    // Erasing tests and uses up the ad in one step under the lock, so of two quick calls for one
    // loaded ad only the first gets it.
    const bool wasLoaded = m_Loaded.erase(placement) > 0;
    lock.unlock();
    // A failing display has used up the ad too, so both cases load the placement anew.
    if (!wasLoaded || IsFailing("display")) {
        SendCallback("onAdFailedToDisplay",
                     AdText(placement, wasLoaded ? "The ad can't be played" : "No ad is loaded"));
        return Load(placement);
    }
    // Sent off before the card is shown, since without a window the ad is over at once.
    SendCallback("onAdDisplayed", AdText(placement));
    // The end of the card is passed on to the SDK's thread, where `FinishAd` may call the listener
    // directly.
    ShowCard("This card stands in for an advertisement.", /*fillsScreen=*/true,
             [=, this] { AnswerFromOwnThread([=, this] { FinishAd(placement); }); });
}

// A failed load is not tried again from here; the placement stays unloaded until something else
// calls for it.
void AdSdk::FinishLoading(const std::string& placement) {
    if (IsFailing("load"))
        return Tell("onAdFailedToLoad", AdText(placement, "No ad is on offer"));
    {
        // The block ends the lock before `Tell`, which takes the same mutex and would otherwise
        // deadlock. The placement is entered first, so a listener that asks isLoaded during
        // onAdLoaded hears yes.
        const std::scoped_lock lock(m_StateLock);
        m_Loaded.insert(placement);
    }
    Tell("onAdLoaded", AdText(placement));
}

// The reward is told before the closing, and the new load comes last, so during onAdClosed this
// placement normally isn't loaded yet.
void AdSdk::FinishAd(const std::string& placement) {
    if (placement == RewardedPlacement)
        Tell("onUserEarnedReward", RewardText(placement));
    Tell("onAdClosed", AdText(placement));
    FinishLoading(placement);
}

// Copies the listener under the lock but calls it without, since its callback may come back into
// isLoaded or displayAd, which lock too. With no listener set the message is dropped.
void AdSdk::Tell(std::string_view method, const std::string& json) {
    std::unique_lock lock(m_StateLock);
    const InstancePtr listener = m_Listener;
    lock.unlock();
    if (listener)
        listener->Call(method, json);
}

} // namespace Engine
