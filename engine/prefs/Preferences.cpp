#include "engine/prefs/Preferences.h"

#include "engine/core/Assert.h"
#include "engine/core/Files.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/prefs/PreferencesFile.h"

#include <fmt/core.h>

#include <atomic>
#include <thread>
#include <utility>

namespace Engine::Preferences {

namespace fs = std::filesystem;

namespace {

/// Seconds of real time from a change to its saving. Health is stored at every hit, so changes come in floods.
constexpr float SaveDelay = 2;

fs::path Beside(fs::path file, std::string_view ending) {
    return file += ending;
}

/// The error's text, or the empty text. For any thread.
std::string WriteWithCopy(const fs::path& file, const std::string& bytes) {
    try {
        WritePrivateFile(file, bytes);
        WritePrivateFile(Beside(file, ".copy"), bytes);
        return {};
    } catch (const std::exception& error) {
        return error.what();
    }
}

std::optional<Entries> TryRead(const fs::path& file) {
    try {
        return Decode(ReadFile(file));
    } catch (const std::system_error&) {
        return std::nullopt;
    }
}

/// Writes on a thread of its own. Thread and memory stay, so that a save in the middle of a fight allocates nothing.
class BackgroundWriter {
public:
    bool IsBusy() const { return m_IsBusy; }

    /// Not while it is busy.
    void Begin(const fs::path& file, const Entries& entries) {
        TARN_ASSERT(!m_IsBusy);
        if (m_File != file)
            m_File = file;
        m_Bytes = Encode(entries, std::move(m_Bytes));
        if (!std::exchange(m_HasThread, true))
            std::thread([this] { Serve(); }).detach(); // the store, and so this, is never destroyed
        m_IsUnanswered = m_IsBusy = true;
        m_IsBusy.notify_all();
    }

    /// Waits for the write that was begun last, and answers as `WriteWithCopy` did; none when it has answered before.
    std::optional<std::string> Finish() {
        if (!std::exchange(m_IsUnanswered, false))
            return std::nullopt;
        m_IsBusy.wait(true);
        return m_Error;
    }

private:
    void Serve() {
        for (;;) {
            m_IsBusy.wait(false);
            m_Error = WriteWithCopy(m_File, m_Bytes);
            m_IsBusy = false;
            m_IsBusy.notify_all();
        }
    }

    /// While it is set, the three below belong to the thread.
    std::atomic<bool> m_IsBusy = false;
    fs::path m_File;
    std::string m_Bytes;
    std::string m_Error;
    bool m_IsUnanswered = false;
    bool m_HasThread = false;
};

class Store {
public:
    Store() {
        Loop::Add(Phase::Destruction, {this, &Store::SaveWhenDue});
        std::atexit([] { Immortal<Store>().Save(); });
    }

    Entries& Content() {
        TARN_ASSERT(System::IsMainThread());
        if (m_File.empty())
            Load();
        return m_Entries;
    }

    void MarkChanged() {
        if (!std::exchange(m_IsChanged, true))
            m_ChangedAt = Time::RealTime();
    }

    bool Save() {
        FinishWriting();
        if (!std::exchange(m_IsChanged, false))
            return true;
        m_LastError.clear(); // whoever asks is told each time
        return Report(WriteWithCopy(m_File, Encode(m_Entries)));
    }

    void Unload() {
        FinishWriting();
        m_File.clear();
        m_IsChanged = false;
    }

private:
    void Load() {
        m_File = System::PersistentFolder() / "preferences";
        std::error_code ignored;
        std::optional<Entries> entries = fs::exists(m_File, ignored) ? TryRead(m_File) : Entries();
        if (!entries) {
            entries = TryRead(Beside(m_File, ".copy"));
            // Until the copy has taken its place the damaged file stays: without any, the next run would start empty.
            if (entries)
                fs::copy_file(m_File, Beside(m_File, ".damaged"), fs::copy_options::overwrite_existing, ignored);
            else
                fs::rename(m_File, Beside(m_File, ".damaged"), ignored);
            Log::Error(fmt::format("{0} is damaged: {1}", m_File.string(),
                                   entries ? "its copy takes its place" : "starting without preferences"));
            if (entries)
                Report(WriteWithCopy(m_File, Encode(*entries)));
        }
        m_Entries = std::move(entries).value_or(Entries());
    }

    void SaveWhenDue() {
        if (m_Writer.IsBusy())
            return;
        FinishWriting();
        // The delay would never end then, and in the background a program can be ended without a word.
        const bool isUrgent = Time::StandsStill() && m_LastError.empty();
        if (m_IsChanged && (isUrgent || Time::RealTime() - m_ChangedAt >= SaveDelay)) {
            m_Writer.Begin(m_File, m_Entries);
            m_IsChanged = false;
        }
    }

    void FinishWriting() {
        if (const std::optional<std::string> error = m_Writer.Finish())
            Report(*error);
    }

    bool Report(const std::string& error) {
        if (!error.empty()) {
            MarkChanged();
            if (error != m_LastError) // a full disk is met again every few seconds
                Log::Error(error);
        }
        m_LastError = error;
        return error.empty();
    }

    /// Empty until the first use.
    fs::path m_File;
    Entries m_Entries;
    bool m_IsChanged = false;
    float m_ChangedAt = 0;
    BackgroundWriter m_Writer;
    std::string m_LastError;
};

template <class T>
const T* Find(std::string_view key) {
    const Entries& entries = Immortal<Store>().Content();
    const auto entry = entries.find(key);
    return entry == entries.end() ? nullptr : std::get_if<T>(&entry->second);
}

template <class T, class Given>
void Set(std::string_view key, Given value) {
    Store& store = Immortal<Store>();
    Entries& entries = store.Content();
    const auto entry = entries.find(key);
    T* old = entry == entries.end() ? nullptr : std::get_if<T>(&entry->second);
    if (old && *old == value)
        return;
    if (old)
        *old = value; // a text keeps its room
    else
        entries[std::string(key)] = T(value);
    store.MarkChanged();
}

} // namespace

bool HasKey(std::string_view key) {
    return Immortal<Store>().Content().contains(key);
}

void DeleteKey(std::string_view key) {
    Store& store = Immortal<Store>();
    if (const auto entry = store.Content().find(key); entry != store.Content().end()) {
        store.Content().erase(entry);
        store.MarkChanged();
    }
}

void DeleteAll() {
    Immortal<Store>().Content().clear();
    Immortal<Store>().MarkChanged();
}

int GetInt(std::string_view key, int fallback) {
    const int* value = Find<int>(key);
    return value ? *value : fallback;
}

float GetFloat(std::string_view key, float fallback) {
    const float* value = Find<float>(key);
    return value ? *value : fallback;
}

std::string GetString(std::string_view key, std::string_view fallback) {
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

void SetInt(std::string_view key, int value) {
    Set<int>(key, value);
}

void SetFloat(std::string_view key, float value) {
    Set<float>(key, value);
}

void SetString(std::string_view key, std::string_view value) {
    Set<std::string>(key, value);
}

bool Save() {
    return Immortal<Store>().Save();
}

void Reload() {
    Immortal<Store>().Unload();
}

} // namespace Engine::Preferences
