#pragma once

#include <string>

namespace LumoFramework {

/// Start-up values and debug switches of the process.
struct AppConst {
    /// The suffix of every bundle file.
    static constexpr char ExtName[] = ".motor3d";

    /// Debug addresses, more log lines, the debug console.
    static inline bool DebugMode = false;
    /// The app version, as the resource server and the version check know it.
    static inline std::string Version;
    static inline std::string DeviceID;
    /// The two indexes: which bundle has an asset, and which atlas has a sprite.
    static inline std::string BundleMap;
    static inline std::string AllasMap;
    /// The idle mode runs: heroes take no damage.
    static inline bool IsHooking = false;
    /// With `DebugMode`: heroes take no damage.
    static inline bool HeroInvincible = false;
};

} // namespace LumoFramework
