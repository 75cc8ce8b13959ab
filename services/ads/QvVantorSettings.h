/*
 * Declares the ad settings from one list macro: each X(type, name) entry becomes a member of
 * VantorData here and a described field of the same name in its Describe. A new entry therefore
 * needs no other edit for those two, but renaming one also changes the name it is described under.
 * AndroidConfigBean is written out by hand and doesn't follow the list.
 */
#pragma once

#include "engine/core/Asset.h"

// clang-format off
#define VANTOR_NETWORK_FIELDS(X) \
    X(std::string, LastTime) X(bool, facebook_enable) \
    X(bool, admob_enable) X(std::string, admob_appId) \
    X(bool, motorAD_enable) X(std::string, motorAD_gameId) \
    X(bool, applovin_enable) X(std::string, applovin_sdkKey) \
    X(bool, ironSrc_enable) X(std::string, ironSrc_appKey) \
    X(bool, arlington_enable) X(std::string, arlington_appId) \
    X(bool, mopub_enable) X(std::string, mopub_appId) \
    X(bool, tapjoy_enable) X(std::string, tapjoy_appId) \
    X(bool, chartboost_enable) X(std::string, chartboost_appId) \
    X(std::string, chartboost_appSignature) X(bool, pangle_enable) \
    X(std::string, pangle_appId) X(bool, vungle_enable) \
    X(std::string, vungle_appId) X(bool, adcolony_enable) \
    X(std::string, adcolony_appId) X(std::string, adcolony_desNSPhotoLibrary) \
    X(std::string, adcolony_desNSCamera) X(std::string, adcolony_desNSMotion) \
    X(std::string, adcolony_desNSPhotoLibraryAdd) X(bool, mintegral_enable) \
    X(std::string, mintegral_appId) X(std::string, mintegral_apiKey) \
    X(bool, fyber_enable) X(std::string, fyber_appId)
// clang-format on

/// Which ad networks a build for one platform uses, and their ids. It is there for the build's tools.
struct VantorData {
    static void Describe(Engine::TypeBuilder<VantorData>& type);

    // LastTime is the sole test: a record with networks enabled but no LastTime isn't valid, nor
    // is a default one.
    bool IsValid() const { return !LastTime.empty(); }

// The {} starts the flags at false and the texts empty, so a fresh record enables no network.
#define VANTOR_DECLARE(FieldType, name) FieldType name{};
    VANTOR_NETWORK_FIELDS(VANTOR_DECLARE)
#undef VANTOR_DECLARE
};

/// The ad bridge's built-in settings, of which it reads only `appIdAndroid`.
class QvVantorSettings : public Engine::Asset {
public:
    // VANTOR::init loads the asset by this name.
    static constexpr char AssetName[] = "VANTORSettings";

    static void Describe(Engine::TypeBuilder<QvVantorSettings>& type);

    std::string appIdAndroid;
    std::string appIdIos;
    VantorData ios;
    VantorData android;
};

/// The networks' ids as an Android build's tools name them.
struct AndroidConfigBean {
    std::string admob_applicationId;
    std::string ironsource_appkey;
    std::string applovin_key;
    std::string motorads_gameid;
    std::string arlington_appid;
    std::string chartboost_appid;
    std::string mopub_appid;
    std::string pangle_appid;
    std::string chartboost_appsignature;
    std::string tapjoy_sdkkey;
    std::string vungle_appid;
    std::string adcolony_appid;
    // These switches are texts, while the matching ones in VantorData are bools.
    std::string vantor_facebook_enable;
    std::string vantor_admob_enable;
    std::string vantor_applovin_enable;
};
