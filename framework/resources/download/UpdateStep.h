#pragma once

#include "framework/commands/Command.h"
#include "framework/resources/download/DownloadManager.h"
#include "framework/resources/download/GuardedDispatch.h"
#include "framework/resources/download/UpdateSignals.h"
#include "framework/util/AppConst.h"

namespace LumoFramework {

/// A command of the update, which makes one request and stays retained until it has dealt with the answer.
class UpdateStep : public SignalCommand, public IDownloadListener {
protected:
    /// In seconds: for a manifest, and for the install report.
    static constexpr int RequestTimeOut = 30;
    /// What the version-check endpoint calls Android.
    static constexpr int PlatformType = 1;

    static DownloadManager& Downloads() { return InjectorFactory::Get<DownloadManager>(); }
    DownloadListenerPtr AsListener() { return {shared_from_this(), this}; }
    /// A JSON object of numbers and texts, in this order and without blanks.
    static std::string ToJson(const Engine::ValueMap& members);
};

/// An exception of `work` is logged, and ends the update through `ErrorSignal`. False when there was one.
template <class ErrorSignal>
bool RunOrReport(const auto& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        LoggerHelper::Exception(error);
        GuardedDispatch<ErrorSignal>(error.what());
        return false;
    }
}

} // namespace LumoFramework
