#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace LumoFramework {

/// The caller's side of a request: `OnUpdate` any number of times, then exactly one of the other two, all on the main
/// thread. The download module keeps its listeners alive until then.
class IDownloadListener {
public:
    virtual void OnError(std::int32_t transactionId, const std::string& errorMessage) = 0;
    /// `progress` is the number of bytes received so far.
    virtual void OnUpdate(std::int32_t /*transactionId*/, std::uint64_t /*progress*/) {}
    /// `bytes` is null for a file download.
    virtual void OnSuccess(std::int32_t transactionId, const std::string* bytes) = 0;

protected:
    ~IDownloadListener() = default;
};

using DownloadListenerPtr = std::shared_ptr<IDownloadListener>;

} // namespace LumoFramework
