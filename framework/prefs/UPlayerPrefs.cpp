/*
 * Puts caches in front of Preferences, so that repeated reads and unchanged writes don't reach the
 * store. A read asks the cache of its kind and goes to the store on a miss; a write that changes
 * something updates the cache, raises the revision and goes straight to the store. Longs are kept
 * in the store as decimal text and lists as text with "|" after each element, so both pass through
 * the string cache. The caches and the revision are shared by the whole program and take no lock.
 */
#include "framework/prefs/UPlayerPrefs.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Numbers.h"
#include "engine/prefs/Preferences.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/TextMap.h"

#include <fmt/format.h>

#include <ranges>

namespace LumoFramework {

using namespace Engine;

namespace {

template <class T>
struct Cached {
    // May be the default that the first reader gave, which later readers then get too, until the
    // key is written or deleted.
    T Content{};
    /// Known to be in the store, and not just some reader's default.
    bool IsStored = false;
};

struct Caches {
    TextMap<Cached<int>> Ints;
    TextMap<Cached<float>> Floats;
    TextMap<Cached<std::string>> Strings;
    // Numbers parsed from the texts in Strings, to save parsing again. An entry here needs its
    // text there, whose IsStored speaks for both.
    TextMap<std::int64_t> Longs;
};

// Starts at 1, so a caller whose remembered revision begins at 0 sees a change at its first look.
std::uint64_t revision = 1;

Caches& Cache() {
    return Immortal<Caches>();
}

// Null on a miss; unlike ValueAt, it adds no entry.
template <class T>
T* Find(TextMap<T>& cache, std::string_view key) {
    const auto entry = cache.find(key);
    return entry == cache.end() ? nullptr : &entry->second;
}

template <class T>
void Drop(TextMap<T>& cache, std::string_view key) {
    if (const auto entry = cache.find(key); entry != cache.end())
        cache.erase(entry);
}

template <class T, class Given>
const T& Read(TextMap<Cached<T>>& cache, std::string_view key, Given fallback, T (*read)(std::string_view, Given)) {
    if (const Cached<T>* cached = Find(cache, key))
        return cached->Content;
    T content = read(key, fallback);
    // An answer other than the default must come from the store. One equal to it proves nothing,
    // so it counts as not stored and the next write goes through. With 7 stored and default 0, the
    // entry is marked and SetInt with 7 does nothing; with no value, SetInt with 0 still writes.
    // The test must precede the move below, which empties the content.
    const bool isStored = content != fallback;
    return (ValueAt(cache, key) = {std::move(content), isStored}).Content;
}

bool IsSame(int a, int b) {
    return a == b;
}

bool IsSame(std::string_view a, std::string_view b) {
    return a == b;
}

bool IsSame(float a, float b) {
    const float relative = 0.000001f * std::max(std::abs(a), std::abs(b));
    return std::abs(a - b) < std::max(relative, 8 * std::numeric_limits<float>::denorm_min());
}

/// A key holds one kind: what the other caches have for it is no longer in the store.
template <class T>
void Supersede(TextMap<Cached<T>>& cache, std::string_view key) {
    if (Cached<T>* cached = Find(cache, key))
        cached->IsStored = false;
}

template <class T, class Given>
void Write(TextMap<Cached<T>>& cache, std::string_view key, Given value, void (*write)(std::string_view, Given)) {
    Cached<T>& cached = ValueAt(cache, key);
    // Returns without touching the content, so small steps of a float are measured against the
    // last value written and can't add up unnoticed.
    if (cached.IsStored && IsSame(cached.Content, value))
        return;
    // One of these is the cache being written, so the flag is set again only afterwards. The
    // others lose theirs: after SetString "5" and SetInt 5, another SetString "5" must reach the
    // store.
    Supersede(Cache().Ints, key);
    Supersede(Cache().Floats, key);
    Supersede(Cache().Strings, key);
    cached.Content = value;
    cached.IsStored = true;
    ++revision;
    write(key, value);
}

// The reference is to the cache entry itself, so copy it before the key is written or deleted.
const std::string& ReadString(std::string_view key, std::string_view fallback) {
    return Read(Cache().Strings, key, fallback, Preferences::GetString);
}

// {1, 2, 3} becomes "1|2|3|" and an empty list an empty text. Reading splits at each "|" and skips
// empty pieces, so strings come back unchanged only if they are not empty and contain no "|".
template <class T>
void WriteList(std::string_view key, const std::vector<T>& list) {
    fmt::memory_buffer text;
    for (const T& element : list)
        fmt::format_to(fmt::appender(text), "{0}|", element);
    UPlayerPrefs::SetString(key, {text.data(), text.size()});
}

template <class T>
std::vector<T> ReadNumbers(std::string_view key) {
    std::vector<T> list;
    for (const std::string& piece : UPlayerPrefs::GetStringArray(key)) {
        const std::optional<T> number = Engine::ParsePaddedNumber<T>(piece);
        if (!number) {
            // Logs the bad piece and keeps the numbers before it: "1|x|3|" gives just 1.
            LoggerHelper::Exception(std::invalid_argument(
                fmt::format("\"{0}\" in preference \"{1}\" is no {2}-bit number", piece, key, 8 * sizeof(T))));
            break;
        }
        list.push_back(*number);
    }
    return list;
}

} // namespace

void UPlayerPrefs::Describe(TypeBuilder<UPlayerPrefs>& type) {
    using Key = std::string_view;
    using std::optional;
    type.Static("HasKey", &HasKey)
        .Static("DeleteKey", &DeleteKey)
        .Static("DeleteAll", &DeleteAll)
        .Static("Save", &Save)
        .Static("SetString", &SetString)
        .Static("SetInt", &SetInt)
        .Static("SetFloat", &SetFloat)
        .Static("SetLong", &SetLong)
        .Static("SetBool", &SetBool)
        .Static("GetString", &GetString)
        .Static("GetInt", [](Key key, optional<int> given) { return GetInt(key, given.value_or(0)); })
        .Static("GetFloat", [](Key key, optional<int> given) { return GetFloat(key, given.value_or(0)); })
        .Static("GetBool", [](Key key, optional<bool> given) { return GetBool(key, given.value_or(false)); })
        .Static("GetLong", [](Key key, optional<std::int64_t> given) { return GetLong(key, given.value_or(0)); })
        .Static("GetLongString", [](Key key, optional<Key> given) { return GetLongString(key, given.value_or("0")); })
        .Static("SetStringArray", &SetStringArray)
        .Static("SetIntArray", &SetIntArray)
        .Static("SetLongArray", &SetLongArray)
        .Static("GetStringArray", &GetStringArray)
        .Static("GetIntArray", &GetIntArray)
        .Static("GetLongArray", &GetLongArray);
}

// Asks the store, because a cache entry may be no more than a reader's default.
bool UPlayerPrefs::HasKey(std::string_view key) {
    return Preferences::HasKey(key);
}

void UPlayerPrefs::DeleteKey(std::string_view key) {
    Preferences::DeleteKey(key);
    ++revision;
    // Any of the four may have an entry for the key, and one left behind would go on answering
    // reads.
    Drop(Cache().Ints, key);
    Drop(Cache().Floats, key);
    Drop(Cache().Strings, key);
    Drop(Cache().Longs, key);
}

void UPlayerPrefs::DeleteAll() {
    Preferences::DeleteAll();
    ++revision;
    Cache() = {};
}

// The caches hold nothing back, since Write has already passed each change on.
void UPlayerPrefs::Save() {
    Preferences::Save();
}

std::uint64_t UPlayerPrefs::Revision() {
    return revision;
}

void UPlayerPrefs::SetString(std::string_view key, std::string_view val) {
    // The number was parsed from the old text, and GetLong would return it before looking at the
    // new one.
    Drop(Cache().Longs, key);
    Write(Cache().Strings, key, val, Preferences::SetString);
}

void UPlayerPrefs::SetInt(std::string_view key, int val) {
    Write(Cache().Ints, key, val, Preferences::SetInt);
}

void UPlayerPrefs::SetFloat(std::string_view key, float val) {
    Write(Cache().Floats, key, val, Preferences::SetFloat);
}

void UPlayerPrefs::SetLong(std::string_view key, std::int64_t val) {
    // Whether the store has it is for the text's entry to say: the cached number may be a reader's default.
    ValueAt(Cache().Longs, key) = val;
    const fmt::format_int text(val);
    // Not through SetString, which would drop the number just cached. The text lives in a local
    // buffer, and the cache entry takes a copy.
    Write(Cache().Strings, key, std::string_view(text.data(), text.size()), Preferences::SetString);
}

std::string UPlayerPrefs::GetString(std::string_view key, std::string_view defaultVal) {
    return ReadString(key, defaultVal);
}

int UPlayerPrefs::GetInt(std::string_view key, int defaultValue) {
    return Read(Cache().Ints, key, defaultValue, Preferences::GetInt);
}

// The default is a whole number, converted before it is compared with what the store returns.
float UPlayerPrefs::GetFloat(std::string_view key, int defaultValue) {
    return Read(Cache().Floats, key, static_cast<float>(defaultValue), Preferences::GetFloat);
}

// Tries the parsed number, then a cached text, then the store. A text that is no number gives the
// default of this call.
std::int64_t UPlayerPrefs::GetLong(std::string_view key, std::int64_t defaultValue) {
    if (const std::int64_t* number = Find(Cache().Longs, key))
        return *number;
    if (const auto* text = Find(Cache().Strings, key))
        return Engine::ParsePaddedNumber<std::int64_t>(text->Content).value_or(defaultValue);
    // The default travels as text, so that the string cache can hold it. For a missing key and
    // default 5, "5" is cached as text, parsed, and 5 cached as the number.
    const std::optional number = Engine::ParsePaddedNumber<std::int64_t>(ReadString(key, std::to_string(defaultValue)));
    return number ? ValueAt(Cache().Longs, key) = *number : defaultValue;
}

std::string UPlayerPrefs::GetLongString(std::string_view key, std::string_view defaultValue) {
    // A cached number always has its cached text.
    if (const auto* cached = Find(Cache().Strings, key))
        return cached->Content;
    const std::string& text = ReadString(key, defaultValue);
    // Remembers the number for GetLong on the way; the text is returned as it stands, even when it
    // is no number.
    if (const std::optional number = Engine::ParsePaddedNumber<std::int64_t>(text))
        ValueAt(Cache().Longs, key) = *number;
    return text;
}

void UPlayerPrefs::SetStringArray(std::string_view key, const std::vector<std::string>& list) {
    WriteList(key, list);
}

void UPlayerPrefs::SetIntArray(std::string_view key, const std::vector<int>& list) {
    WriteList(key, list);
}

void UPlayerPrefs::SetLongArray(std::string_view key, const std::vector<std::int64_t>& list) {
    WriteList(key, list);
}

std::vector<std::string> UPlayerPrefs::GetStringArray(std::string_view key) {
    std::vector<std::string> list;
    // Checked first, so that a missing key doesn't leave an empty default in the string cache.
    if (!HasKey(key))
        return list;
    for (const auto piece : std::views::split(ReadString(key, {}), '|'))
        if (!piece.empty())
            list.emplace_back(piece.begin(), piece.end());
    return list;
}

std::vector<int> UPlayerPrefs::GetIntArray(std::string_view key) {
    return ReadNumbers<int>(key);
}

std::vector<std::int64_t> UPlayerPrefs::GetLongArray(std::string_view key) {
    return ReadNumbers<std::int64_t>(key);
}

} // namespace LumoFramework
