/*
 * Fetches the server's manifest and decides what follows: nothing to do, a new manifest alone, or
 * bundles to download. The command retains itself while the answers are pending. Once the bundle
 * stage starts, its end arrives as a success or error signal, and the handlers for those two
 * signals release the command. Paths that stop earlier call End themselves, so code that
 * dispatches one of the two bundle signals must not call it as well.
 */
#include "framework/resources/download/DownloadBundleCommand.h"

#include "framework/network/NetworkConst.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/DownloadBundleListener.h"
#include "framework/resources/download/InstalledBundles.h"

namespace LumoFramework {

namespace {

constexpr int ReportMessageId = 102;

} // namespace

void DownloadBundleCommand::Execute() {
    std::tie(m_Url, m_StreamMainfest) = Arguments<ResStartDownloadBundleSignal>();
    CompareMainfestDifference();
    // Both signals are singletons that now hold a handler on this object, so End has to remove
    // exactly this pair.
    InjectorFactory::ToSingleton<ResBundleDownloadSuccessSignal>()->AddListener(
        {this, &DownloadBundleCommand::OnLoadComplete});
    InjectorFactory::ToSingleton<ResBundleDonwloadErrorSignal>()->AddListener(
        {this, &DownloadBundleCommand::OnLoadError});
    // The answers come after Execute has returned; Release in End is the counterpart.
    Retain();
}

void DownloadBundleCommand::CompareMainfestDifference() {
    // Names are appended without a separator, here and in Download, so m_Url has to end with its
    // own slash.
    const std::string url = m_Url + std::string(ResourcesConfig::AssetBundleInfoFile);
    Downloads().GetBytes(AsListener(), url, false, true, RequestTimeOut);
    LogInDebugMode("【ResUpdate】：AssetBundleInfoFile URL " + url);
}

// Concerns the manifest request only, since bundle downloads report to DownloadBundleListener. No
// bundle signal is sent here, hence the direct End.
void DownloadBundleCommand::OnError(std::int32_t, const std::string& errorMessage) {
    GuardedDispatch<ResMainfestDownloadErrorSignal>(errorMessage);
    End();
}

void DownloadBundleCommand::OnSuccess(std::int32_t, const std::string* bytes) {
    GuardedDispatch<ResManifestDownloadSuccessSignal>();

    ResourcesManifest old;
    ResourcesManifest server;
    const auto load = [&] {
        old = LoadOldManifest();
        server.Load(std::string_view(*bytes));
        // Runs inside the guarded step, so a manifest that fails here ends the update before its
        // version or file list is used.
        server.Validate();
    };
    if (!RunOrReport<ResMainfestDownloadErrorSignal>(load))
        return End();
    if (!server.IsNewVersion(old)) {
        GuardedDispatch<ResIsLatestVersionSignal>();
        LogInDebugMode("【ResUpdate】：Res Is Latest Version.");
        return End();
    }

    // Kept for the report in OnLoadComplete, because the manifest itself is moved into the
    // listener.
    m_OldVersion = old.Version();
    m_NewVersion = server.Version();
    server.CompareDifference(old);
    // A failure in here goes out as the bundle error signal, and OnLoadError then ends the
    // command.
    RunOrReport<ResBundleDonwloadErrorSignal>([&] {
        if (server.UpdateFiles().empty())
            InstallManifestAlone(server);
        else
            Download(std::move(server));
    });
}

ResourcesManifest DownloadBundleCommand::LoadOldManifest() const {
    if (!InstalledBundles::HasManifest())
        return m_StreamMainfest ? *m_StreamMainfest : ResourcesManifest();
    ResourcesManifest installed;
    installed.Load(InstalledBundles::ManifestPath());
    return installed;
}

void DownloadBundleCommand::InstallManifestAlone(const ResourcesManifest& server) {
    // Saved before the signal goes out: if saving throws, no success is announced.
    server.Save(InstalledBundles::ManifestPath());
    GuardedDispatch<ResBundleDownloadSuccessSignal>();
    LogInDebugMode("【ResUpdate】：Save serverMainfest to " + InstalledBundles::ManifestPath().string());
}

void DownloadBundleCommand::Download(ResourcesManifest server) {
    // "bundles that differ"
    LogInDebugMode(fmt::format("【ResUpdate】：差异化资源数量： {0}", server.UpdateFiles().size()));
    // The queued downloads share this one listener, which keeps it and its manifest alive after
    // this method returns.
    const auto listener = std::make_shared<DownloadBundleListener>(std::move(server));
    // A failure here only costs the reuse: names still on the update list are downloaded again.
    LoggerHelper::Guard([&] { listener->ReuseDownloadedFiles(); });

    const std::vector<std::string>& missing = listener->ServerMainfest.UpdateFiles();
    // "bundles still to fetch"
    LogInDebugMode(fmt::format("【ResUpdate】：增量更新的资源数量：{0}", missing.size()));
    // With no download queued, no OnSuccess would come to trigger the install, so it is started
    // here.
    if (missing.empty())
        return listener->MoveFile();
    // Whole bundles would fill the disk just like halves, and at every start anew.
    if (!listener->HasRoom())
        return listener->Discard("The disk has no room for it");
    for (const std::string& name : missing) {
        const std::string url = m_Url + name;
        const std::string path = DownloadBundleListener::CacheDirectory() / name;
        Downloads().DownloadFile(listener, url, path, listener->ServerMainfest.GetBundle(name)->Size);
        LogInDebugMode("【ResUpdate】：Update file " + url);
        LogInDebugMode("【ResUpdate】：Cache file path " + path);
    }
}

void DownloadBundleCommand::OnLoadComplete() {
    // "path" and "oldPath" carry version numbers: an update from 41 to 42 sends "42" and "41".
    const std::string report = ToJson({{"messageId", ReportMessageId},
                                       {"platformType", PlatformType},
                                       {"version", AppConst::Version},
                                       {"path", std::to_string(m_NewVersion)},
                                       {"oldPath", std::to_string(m_OldVersion)},
                                       {"devId", AppConst::DeviceID}});
    LogInDebugMode(fmt::format("【ResUpdate】：Bundle Load Success {0}.", report));
    // Sent without a listener: the command ends at once and doesn't depend on the answer.
    Downloads().PostBytes(nullptr, NetworkConst::ResourceServerURL(), report, false, RequestTimeOut);
    End();
}

void DownloadBundleCommand::OnLoadError(const std::string&) {
    End();
}

void DownloadBundleCommand::End() {
    InjectorFactory::Get<ResBundleDownloadSuccessSignal>().RemoveListener(
        {this, &DownloadBundleCommand::OnLoadComplete});
    InjectorFactory::Get<ResBundleDonwloadErrorSignal>().RemoveListener({this, &DownloadBundleCommand::OnLoadError});
    Release();
}

} // namespace LumoFramework
