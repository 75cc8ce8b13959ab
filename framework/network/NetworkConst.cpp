/*
 * Chooses between the debug and the release servers at each call, so a change of
 * `AppConst::DebugMode` or of the servers counts from the next call on, and keeps the login token
 * in the preferences.
 */
#include "framework/network/NetworkConst.h"

#include "framework/prefs/UPlayerPrefs.h"
#include "framework/util/AppConst.h"

namespace LumoFramework {
namespace {

constexpr const char* LoginTokenKey = "Token_Login";

} // namespace

NetworkConst::Servers NetworkConst::ReleaseServers;
NetworkConst::Servers NetworkConst::DebugServers;

std::string NetworkConst::ResourceURL() {
    // With the base "base" and version 1.0.3, a release build asks for
    // "base/Android/Release/v1.0.3/" once the caller has appended its part.
    return AppConst::DebugMode ? DebugServers.ResourceBase + "/Android/Debug/v"
                               : ReleaseServers.ResourceBase + "/Android/Release/v";
}

std::string NetworkConst::ResourceServerURL() {
    return (AppConst::DebugMode ? DebugServers : ReleaseServers).VersionCheckBase + "/versionCheck";
}

std::string NetworkConst::LoginToken() {
    return UPlayerPrefs::GetString(LoginTokenKey, "");
}

void NetworkConst::SetLoginToken(const std::string& token) {
    UPlayerPrefs::SetString(LoginTokenKey, token);
}

} // namespace LumoFramework
