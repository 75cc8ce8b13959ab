/*
 * Prepares the installed bundles for an update by comparing their manifest with the built-in one.
 * `Execute` requests the built-in manifest, and `OnSuccess` passes its bytes through
 * `ResManifestLoadFromStreamSignal` to `CompareLocalDifference`, which removes what is outdated,
 * redundant or damaged. The address, the highest usable version and the built-in manifest then go
 * on with `ResCheckUpdateSignal`. Failing to read the built-in manifest ends the step with
 * `ResCheckUpdateErrorSignal` instead.
 */
#include "framework/resources/download/DelCacheBundleCommand.h"

#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/InstalledBundles.h"
#include "framework/resources/download/MD5Tool.h"

namespace LumoFramework {

void DelCacheBundleCommand::Execute() {
    std::tie(m_Url) = Arguments<ResStartDelBundleSignal>();
    LoadSteamManifest();
    InjectorFactory::ToSingleton<ResManifestLoadFromStreamSignal>()->AddListener(
        {this, &DelCacheBundleCommand::CompareLocalDifference});
    Retain();
}

void DelCacheBundleCommand::LoadSteamManifest() {
    Downloads().GetBytes(AsListener(), ResourcesConfig::GetStreamingAssetsPath(ResourcesConfig::AssetBundleInfoFile),
                         false, false, RequestTimeOut);
}

void DelCacheBundleCommand::OnError(std::int32_t, const std::string& errorMessage) {
    LoggerHelper::ErrorFormat("Can't read the built-in bundle manifest: {0}", errorMessage);
    GuardedDispatch<ResCheckUpdateErrorSignal>(errorMessage);
    End();
}

void DelCacheBundleCommand::OnSuccess(std::int32_t, const std::string* bytes) {
    try {
        // Runs `CompareLocalDifference` within this call, so a built-in manifest that fails to
        // load or validate there is caught below.
        InjectorFactory::Get<ResManifestLoadFromStreamSignal>().Dispatch(*bytes);
    } catch (const std::exception& error) {
        LoggerHelper::Exception(error);
        // Once this step has ended the next one is running, whatever a later listener throws.
        if (bRetain()) {
            GuardedDispatch<ResCheckUpdateErrorSignal>(error.what());
            End();
        }
    }
}

void DelCacheBundleCommand::CompareLocalDifference(const std::string& bytes) {
    LoadInstalledManifest();
    m_StreamMainfest->Load(std::string_view(bytes));
    m_StreamMainfest->Validate();

    // Has to be set before the checks below, because `ValidLatestFile` may lower it again.
    m_MaxResVersion = std::max(m_StreamMainfest->Version(), m_PersistentMainfest.Version());
    if (m_StreamMainfest->IsNewVersion(m_PersistentMainfest)) {
        LoggerHelper::Guard([this] { RemoveOutdated(); });
    } else {
        // Each clean-up has its own guard, so that a failure in the first doesn't keep the second
        // from running, nor either of them the update from going on.
        LoggerHelper::Guard([this] { RemoveUnchanged(); });
        LoggerHelper::Guard([this] { ValidLatestFile(); });
    }

    InjectorFactory::Get<ResCheckUpdateSignal>().Dispatch(m_Url, m_MaxResVersion, m_StreamMainfest);
    End();
}

void DelCacheBundleCommand::LoadInstalledManifest() {
    const auto load = [this] {
        m_PersistentMainfest.Load(InstalledBundles::ManifestPath());
        m_PersistentMainfest.Validate();
    };
    // A damaged one counts as absent and is removed with its bundles; left there, it would stop every later update.
    if (InstalledBundles::HasManifest() && !LoggerHelper::Guard(load))
        m_PersistentMainfest = {};
}

void DelCacheBundleCommand::RemoveOutdated() {
    std::vector<std::string> names;
    // Names are taken from the built-in manifest, since the installed one may have been reset to
    // an empty one.
    for (const AssetBundleInfo& bundle : m_StreamMainfest->ListBundles())
        names.push_back(bundle.BundleName);
    InstalledBundles::Remove(names);
    LoggerHelper::Log("【ResUpdate】：Del from to persitent success");
}

/// Of a bundle that is the same in both, the built-in file serves. An installed one would win over it without ever
/// being checked, whatever it holds by now.
void DelCacheBundleCommand::RemoveUnchanged() {
    for (const AssetBundleInfo& installed : m_PersistentMainfest.ListBundles())
        if (const AssetBundleInfo* builtIn = m_StreamMainfest->GetBundle(installed.BundleName);
            builtIn && builtIn->Hash == installed.Hash)
            InstalledBundles::RemoveFile(installed.BundleName);
}

// Checks the installed bundles that differ from the built-in ones against the hashes in their own
// manifest. They stand or fall together: a single mismatch removes them all.
void DelCacheBundleCommand::ValidLatestFile() {
    m_PersistentMainfest.CompareDifference(*m_StreamMainfest);
    const std::vector<std::string>& installed = m_PersistentMainfest.UpdateFiles();
    if (installed.empty())
        return;
    // "bundles that differ from the built-in version"
    LoggerHelper::LogFormat("【ResUpdate】：和最初版本的差异化资源数量： {0}", installed.size());

    const auto isIntact = [this](const std::string& name) {
        return MD5Tool::GetFileMD5(ResourcesConfig::GetPersistentDataPath(name)) ==
               m_PersistentMainfest.GetBundle(name)->Hash;
    };
    if (std::ranges::all_of(installed, isIntact))
        return;
    // With the installed bundles gone, only the built-in version is left to report: with 5 built
    // in and 8 installed, the server is now told 5 instead of 8.
    m_MaxResVersion = m_StreamMainfest->Version();
    InstalledBundles::Remove(installed);
}

void DelCacheBundleCommand::End() {
    // The signal is a singleton that outlasts this step; a listener left on it would be called
    // again by the next dispatch.
    InjectorFactory::Get<ResManifestLoadFromStreamSignal>().RemoveListener(
        {this, &DelCacheBundleCommand::CompareLocalDifference});
    Release();
}

} // namespace LumoFramework
