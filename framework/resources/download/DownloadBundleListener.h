#pragma once

#include "framework/resources/download/IDownloadListener.h"
#include "framework/resources/download/ResourcesManifest.h"

#include <chrono>

namespace LumoFramework {

/// Follows the bundle files of one update into the download folder, reports their progress, and installs them when all
/// are there. It ends the update, with `ResBundleDownloadSuccessSignal` or `ResBundleDonwloadErrorSignal`.
///
/// The start waits for that end, so on a slow line it comes before the files do: those go on arriving while the player
/// plays, and the next start installs them.
class DownloadBundleListener final : public IDownloadListener {
public:
    /// The start waits two minutes for each mebibyte, but at least so long and at most twelve minutes. Tests shorten
    /// it.
    static inline std::chrono::seconds ShortestWait{90};

    /// The manifest has been compared with the old one: its update list names the bundles to fetch.
    explicit DownloadBundleListener(ResourcesManifest serverMainfest);

    /// The download folder.
    static std::filesystem::path CacheDirectory();
    /// The number of bundles that are done.
    std::int32_t Index() const { return m_Index; }

    /// Counts the files that an earlier run left intact in the download folder as done, and takes them off the update
    /// list. Those that aren't intact in this version go.
    void ReuseDownloadedFiles();
    /// Whether the disk has room for the bundles that are still to fetch, and some left for settings and runs.
    bool HasRoom();
    /// Deletes the download folder, and ends the update with that error.
    void Discard(std::string_view errorMessage);
    /// Checks the download folder and moves its files into the persistent folder; when that fails, deletes it.
    void MoveFile();

    void OnError(std::int32_t transactionId, const std::string& errorMessage) override;
    void OnUpdate(std::int32_t transactionId, std::uint64_t progress) override;
    void OnSuccess(std::int32_t transactionId, const std::string* bytes) override;

    ResourcesManifest ServerMainfest;
    /// The bytes done, in order of first report: of each download by its transaction id, and of each reused file by a
    /// negative key.
    std::vector<std::pair<std::int32_t, float>> TotalProgress;

private:
    using Clock = std::chrono::steady_clock;

    bool ValidFile(const std::vector<std::filesystem::path>& files) const;

    /// The whole update list, as it was before any file was reused.
    std::vector<std::string> m_Wanted;
    std::int32_t m_Index = 0;
    Clock::time_point m_EndOfWait;
    bool m_IsError = false;
};

} // namespace LumoFramework
