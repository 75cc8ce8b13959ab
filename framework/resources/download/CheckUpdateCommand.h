#pragma once

#include "framework/resources/download/UpdateStep.h"

namespace LumoFramework {

/// Second in an update: learns from the server's version check what resources to fetch.
class CheckUpdateCommand final : public UpdateStep {
public:
    void Execute() override;
    void OnError(std::int32_t transactionId, const std::string& errorMessage) override;
    void OnSuccess(std::int32_t transactionId, const std::string* bytes) override;

private:
    void Fail(std::string_view text);

    /// The resource address, and after the answer that of the version's folder.
    std::string m_Url;
    std::int32_t m_MaxResVersion = -1;
    std::shared_ptr<ResourcesManifest> m_StreamMainfest;
};

} // namespace LumoFramework
