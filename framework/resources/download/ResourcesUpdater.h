#pragma once

#include "engine/core/Callback.h"

namespace LumoFramework {

class SignalCommandMapper;

/// Updates what is installed to the latest resources. Its three steps are `DelCacheBundleCommand`,
/// `CheckUpdateCommand`, `DownloadBundleCommand`. A failed update stops nothing: the game goes on with what is
/// installed. The resource module owns it.
class ResourcesUpdater : public Engine::Object {
public:
    explicit ResourcesUpdater(SignalCommandMapper& mapper);

    /// `callback` runs exactly once, however the update ends.
    void StartUpdate(const std::string& serverUrl, Engine::Action callback);
    void OnComplete();
    void OnFailer(const std::string& errorMsg);

private:
    Engine::Action m_UpdateComplete;
};

} // namespace LumoFramework
