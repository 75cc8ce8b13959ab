#pragma once

#include <string>

namespace LumoFramework {

/// The secure key store, which this platform doesn't have: nothing is kept.
struct KeychainUtils {
    static void SaveKeychain(std::string_view /*keychainKey*/, std::string_view /*keychainValue*/) {}
    static std::string LoadKeychain(std::string_view /*keychainKey*/) { return {}; }
    static void DeleteKeychain(std::string_view /*keychainKey*/) {}
    static void ClearKeychain() {}
};

} // namespace LumoFramework
