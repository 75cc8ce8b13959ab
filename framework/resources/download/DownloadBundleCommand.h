#pragma once

#include "framework/resources/download/UpdateStep.h"

namespace LumoFramework {

/// The update's third step: fetches the version's manifest, has the bundles that differ downloaded and installed
/// (`DownloadBundleListener`), and reports the install.
class DownloadBundleCommand final : public UpdateStep {
public:
    void Execute() override;
    void OnError(std::int32_t transactionId, const std::string& errorMessage) override;
    void OnSuccess(std::int32_t transactionId, const std::string* bytes) override;

private:
    void CompareMainfestDifference();
    ResourcesManifest LoadOldManifest() const;
    void InstallManifestAlone(const ResourcesManifest& server);
    void Download(ResourcesManifest server);
    void OnLoadComplete();
    void OnLoadError(const std::string& errorMessage);
    void End();

    /// The address of the version's folder.
    std::string m_Url;
    std::shared_ptr<ResourcesManifest> m_StreamMainfest;
    std::int32_t m_OldVersion = -1;
    std::int32_t m_NewVersion = -1;
};

} // namespace LumoFramework
