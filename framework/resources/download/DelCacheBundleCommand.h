#pragma once

#include "framework/resources/download/UpdateStep.h"

namespace LumoFramework {

/// The update's first step: removes installed bundles that are older than the built-in ones, equal to them, or damaged,
/// and works out the highest version that is left.
class DelCacheBundleCommand final : public UpdateStep {
public:
    void Execute() override;
    void OnError(std::int32_t transactionId, const std::string& errorMessage) override;
    void OnSuccess(std::int32_t transactionId, const std::string* bytes) override;

private:
    void LoadSteamManifest();
    void CompareLocalDifference(const std::string& bytes);
    void LoadInstalledManifest();
    void RemoveOutdated();
    void RemoveUnchanged();
    void ValidLatestFile();
    void End();

    std::string m_Url;
    std::int32_t m_MaxResVersion = -1;
    ResourcesManifest m_PersistentMainfest;
    std::shared_ptr<ResourcesManifest> m_StreamMainfest = std::make_shared<ResourcesManifest>();
};

} // namespace LumoFramework
