/*
 * Tracks one update's bundle files from the download folder to their installation. Intact
 * leftovers are counted first, then each finished download raises the same counter, and the file
 * that completes the count triggers the check and the install. Reuse has to come before the room
 * check and the downloads, because it shortens the update list that both work from. After the
 * first error the listener ignores progress and successes, so a late file can't install anything
 * during play.
 */
#include "framework/resources/download/DownloadBundleListener.h"

#include "engine/core/System.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/InstalledBundles.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/UpdateStep.h"

namespace LumoFramework {

namespace fs = std::filesystem;

namespace {

constexpr std::int32_t FirstReusedKey = -99998;
/// In bytes, for what the game writes itself.
constexpr std::uintmax_t RoomForSaves = 1 << 20;
/// In bytes.
constexpr std::int64_t LargestThatIsAwaited = 6 << 20;

} // namespace

// m_Wanted copies the list from the member, not from the moved-from parameter; this relies on
// ServerMainfest being declared first.
DownloadBundleListener::DownloadBundleListener(ResourcesManifest serverMainfest)
    : ServerMainfest(std::move(serverMainfest)), m_Wanted(ServerMainfest.UpdateFiles()) {
    ServerMainfest.TotalDiffCount = static_cast<std::int32_t>(m_Wanted.size());
    // The size is capped before the multiplication: 6 MiB or more gives 720 seconds, while 512 KiB
    // gives 60, which the next line raises to ShortestWait.
    const std::chrono::seconds ofItsSize(std::min(ServerMainfest.TotalDiffSize, LargestThatIsAwaited) * 120 >> 20);
    m_EndOfWait = Clock::now() + std::max(ShortestWait, ofItsSize);
}

fs::path DownloadBundleListener::CacheDirectory() {
    return ResourcesConfig::GetPersistentDataPath("Cache");
}

void DownloadBundleListener::ReuseDownloadedFiles() {
    for (const fs::path& file : FilesIn(CacheDirectory())) {
        const AssetBundleInfo* bundle = ServerMainfest.GetBundle(file.filename());
        if (!bundle)
            continue;
        // The hash is compared with the new manifest, so a complete file of another version is
        // removed too.
        if (MD5Tool::GetFileMD5(file) != bundle->Hash)
            fs::remove(file); // a half, or one of another version, which would fail the whole update
        else if (std::erase(ServerMainfest.UpdateFiles(), bundle->BundleName) > 0)
            TotalProgress.emplace_back(FirstReusedKey + m_Index++, static_cast<float>(bundle->Size));
    }
}

bool DownloadBundleListener::HasRoom() {
    std::uintmax_t needed = RoomForSaves;
    // Reused files are already off this list and on the disk, so they aren't counted: 3 MiB still
    // to fetch needs 4 MiB free.
    for (const std::string& name : ServerMainfest.UpdateFiles())
        needed += static_cast<std::uintmax_t>(ServerMainfest.GetBundle(name)->Size);
    std::error_code unknown;
    const fs::space_info disk = fs::space(Engine::System::PersistentFolder(), unknown);
    // If the free space can't be read, the update goes ahead.
    return unknown || disk.available >= needed;
}

void DownloadBundleListener::OnUpdate(std::int32_t transactionId, std::uint64_t progress) {
    if (m_IsError) // nobody waits any more
        return;
    auto own = std::ranges::find(TotalProgress, transactionId, &std::pair<std::int32_t, float>::first);
    if (own == TotalProgress.end())
        own = TotalProgress.emplace(own, transactionId, 0.0f);
    // Progress is a running total per download, so it replaces the old value: 100 reused bytes and
    // a download reporting 40, then 70, give 140, then 170.
    own->second = static_cast<float>(progress);

    float done = 0;
    for (const auto& [key, bytes] : TotalProgress)
        done += bytes;
    GuardedDispatch<ResBundleDonwloadProgressSignal>(done, static_cast<float>(ServerMainfest.TotalDiffSize));
    // The deadline is only checked when progress comes in.
    if (Clock::now() > m_EndOfWait)
        OnError(transactionId, "The start has waited long enough");
}

void DownloadBundleListener::OnSuccess(std::int32_t, const std::string*) {
    if (m_IsError)
        return;
    LogInDebugMode(fmt::format("【ResUpdate】 download success index :{0}", m_Index));
    // Reused files have raised the index already: with 5 wanted and 2 reused, the third success
    // starts the install.
    if (++m_Index == ServerMainfest.TotalDiffCount)
        MoveFile();
}

void DownloadBundleListener::OnError(std::int32_t, const std::string& errorMessage) {
    if (AppConst::DebugMode)
        LoggerHelper::ErrorFormat("【ResUpdate】 error:{0}", errorMessage);
    // The exchange lets only the first error through, however many downloads fail afterwards.
    if (!std::exchange(m_IsError, true))
        GuardedDispatch<ResBundleDonwloadErrorSignal>(errorMessage);
}

void DownloadBundleListener::MoveFile() {
    try {
        const std::vector<fs::path> files = FilesIn(CacheDirectory());
        if (!ValidFile(files))
            return Discard("【ResUpdate】: Valid file error");
        InstalledBundles::Install(files, ServerMainfest);
    } catch (const std::exception& error) {
        Discard("【ResUpdate】: Move file error");
        return LoggerHelper::Exception(error);
    }
    GuardedDispatch<ResBundleDownloadSuccessSignal>();
}

bool DownloadBundleListener::ValidFile(const std::vector<fs::path>& files) const {
    const auto isThere = [folder = CacheDirectory()](const std::string& name) {
        return fs::is_regular_file(folder / name);
    };
    const auto isIntact = [this](const fs::path& file) {
        const AssetBundleInfo* bundle = ServerMainfest.GetBundle(file.filename());
        return !bundle || MD5Tool::GetFileMD5(file) == bundle->Hash;
    };
    // Uses the full list, since the update list has lost the reused names. Presence is tested
    // first, so a missing bundle is found without hashing; files the manifest doesn't name pass.
    return std::ranges::all_of(m_Wanted, isThere) && std::ranges::all_of(files, isIntact);
}

void DownloadBundleListener::Discard(std::string_view errorMessage) {
    LoggerHelper::Guard([] { fs::remove_all(CacheDirectory()); });
    GuardedDispatch<ResBundleDonwloadErrorSignal>(errorMessage);
}

} // namespace LumoFramework
