/*
 * Connects the signals of an update with the commands that do its work, and leads its possible
 * endings back to one callback. `StartUpdate` stores the callback and dispatches the first signal
 * with the server's address. The success signal, the signal for an already current version and the
 * three error signals all arrive at `OnComplete`, so the caller goes on after a failure just as
 * after a success.
 */
#include "framework/resources/download/ResourcesUpdater.h"

#include "framework/commands/SignalCommandMapper.h"
#include "framework/resources/download/CheckUpdateCommand.h"
#include "framework/resources/download/DelCacheBundleCommand.h"
#include "framework/resources/download/DownloadBundleCommand.h"
#include "framework/util/AppConst.h"

namespace LumoFramework {

namespace {

/// The game goes on with the bundles that it has, so nothing else would show that the update was lost.
void LogFailedDownload(const std::string& errorMsg) {
    // In debug mode `OnFailer` already hands the message to `LogInDebugMode`.
    if (!AppConst::DebugMode)
        LoggerHelper::Error("The update failed: " + errorMsg);
}

} // namespace

ResourcesUpdater::ResourcesUpdater(SignalCommandMapper& mapper) {
    // The listeners are bound to this object, so it must outlive their use.
    InjectorFactory::ToSingleton<ResCheckUpdateErrorSignal>()->AddListener({this, &ResourcesUpdater::OnFailer});
    InjectorFactory::ToSingleton<ResMainfestDownloadErrorSignal>()->AddListener({this, &ResourcesUpdater::OnFailer});
    InjectorFactory::ToSingleton<ResBundleDonwloadErrorSignal>()->AddListener({this, &ResourcesUpdater::OnFailer});
    InjectorFactory::Get<ResMainfestDownloadErrorSignal>().AddListener(&LogFailedDownload);
    InjectorFactory::Get<ResBundleDonwloadErrorSignal>().AddListener(&LogFailedDownload);
    InjectorFactory::ToSingleton<ResIsLatestVersionSignal>()->AddListener({this, &ResourcesUpdater::OnComplete});
    InjectorFactory::ToSingleton<ResBundleDownloadSuccessSignal>()->AddListener({this, &ResourcesUpdater::OnComplete});
    InjectorFactory::ToSingleton<ResManifestLoadFromStreamSignal>();
    InjectorFactory::ToSingleton<ResManifestDownloadSuccessSignal>();
    InjectorFactory::ToSingleton<ResBundleDonwloadProgressSignal>();

    mapper.Map<ResStartDelBundleSignal>().To<DelCacheBundleCommand>();
    mapper.Map<ResCheckUpdateSignal>().To<CheckUpdateCommand>();
    mapper.Map<ResStartDownloadBundleSignal>().To<DownloadBundleCommand>();
}

void ResourcesUpdater::StartUpdate(const std::string& serverUrl, Engine::Action callback) {
    // Stored before the dispatch, because an ending may be reported while the dispatch is still
    // running.
    m_UpdateComplete = std::move(callback);
    RunOrReport<ResCheckUpdateErrorSignal>(
        [&] { InjectorFactory::Get<ResStartDelBundleSignal>().Dispatch(serverUrl); });
}

void ResourcesUpdater::OnComplete() {
    // The member is emptied before the call, so a callback runs once at most, and one that starts
    // another update doesn't lose the new callback.
    LoggerHelper::Guard(std::exchange(m_UpdateComplete, nullptr));
}

void ResourcesUpdater::OnFailer(const std::string& errorMsg) {
    LogInDebugMode(errorMsg);
    OnComplete();
}

} // namespace LumoFramework
