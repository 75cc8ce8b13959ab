#pragma once

#include "engine/core/Type.h"

namespace LumoFramework {

/// The player's choices and progress, cached in front of the engine's preferences: a key is read from there once, and
/// written only when its value changes. A read of an absent key caches its default, which later reads then answer
/// whatever default they pass. `PrefsConst` names the keys. Main thread only.
class UPlayerPrefs {
public:
    static void Describe(Engine::TypeBuilder<UPlayerPrefs>& type);

    /// Asks the store, not the caches.
    static bool HasKey(std::string_view key);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();
    /// Flushes at once, without waiting for the store's next save.
    static void Save();

    /// Grows whenever a key is changed or deleted, and is never 0. While it stands still, a reader on a hot path may
    /// keep what it has read.
    static std::uint64_t Revision();

    static void SetString(std::string_view key, std::string_view val);
    static void SetInt(std::string_view key, int val);
    /// A change of less than a millionth isn't one.
    static void SetFloat(std::string_view key, float val);
    /// Stored as decimal text.
    static void SetLong(std::string_view key, std::int64_t val);
    static void SetBool(std::string_view key, bool value) { SetInt(key, value); }

    static std::string GetString(std::string_view key, std::string_view defaultVal = {});
    static int GetInt(std::string_view key, int defaultValue = 0);
    static float GetFloat(std::string_view key, int defaultValue = 0);
    /// A stored text that is no number gives the default.
    static std::int64_t GetLong(std::string_view key, std::int64_t defaultValue = 0);
    /// Lets scripts read a 64-bit value without loss.
    static std::string GetLongString(std::string_view key, std::string_view defaultValue = "0");
    static bool GetBool(std::string_view key, bool defaultValue = false) { return GetInt(key, defaultValue) > 0; }

    // A list is one text with "|" after each element, so an element can't be empty or contain one.
    static void SetStringArray(std::string_view key, const std::vector<std::string>& list);
    static void SetIntArray(std::string_view key, const std::vector<int>& list);
    static void SetLongArray(std::string_view key, const std::vector<std::int64_t>& list);
    static std::vector<std::string> GetStringArray(std::string_view key);
    // A piece that is no number is logged, and ends the list.
    static std::vector<int> GetIntArray(std::string_view key);
    static std::vector<std::int64_t> GetLongArray(std::string_view key);
};

} // namespace LumoFramework
