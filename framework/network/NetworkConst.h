#pragma once

#include <cstdint>
#include <string>

namespace LumoFramework {

/// The network's settings. The login address is the network module's; the session's comes with each login.
class NetworkConst {
public:
    /// The name of the run file in the persistent folder.
    static constexpr std::string_view CacheSpDataPath = "Batting";

    /// Where a deployment keeps its resources. The program takes them from its built-in settings.
    struct Servers {
        /// With the project's path segment.
        std::string ResourceBase;
        std::string VersionCheckBase;
    };
    static Servers ReleaseServers;
    static Servers DebugServers;

    /// What the app version and "/" are appended to; this and the next follow `AppConst::DebugMode`.
    static std::string ResourceURL();
    static std::string ResourceServerURL();

    /// Kept in the preferences.
    static std::string LoginToken();
    static void SetLoginToken(const std::string& token);

    static inline std::string ServerLink;
    static inline std::int32_t ServerId = 0;
    static inline std::string GameToken;
    static inline std::string GamePath;
};

} // namespace LumoFramework
