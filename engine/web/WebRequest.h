#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Engine {

/// Takes the answer of a request piece by piece, in place of the request's own buffer.
class DownloadHandler {
public:
    virtual ~DownloadHandler() = default;

    /// Before the first piece, when the server announces a length.
    virtual void ReceiveContentLength(std::uint64_t /*contentLength*/) {}
    /// False, or an exception, stops the request with `DataProcessingError`.
    virtual bool ReceiveData(const char* data, std::size_t dataLength) = 0;
    /// After the last piece of a request that succeeded. An exception makes it a `DataProcessingError`.
    virtual void CompleteContent() {}
};

/// One HTTP request. It never blocks: all running requests advance whenever one of them is polled, which their owners
/// do once a frame. Destroying it aborts it. Main thread only.
///
///     WebRequest request = WebRequest::Put(url, body);
///     request.SetTimeout(3);
///     request.Send();
///     ...
///     if (request.Poll() == WebRequest::Result::Success) Use(request.Bytes());
class WebRequest {
public:
    enum class Result {
        InProgress,
        Success,
        /// No connection, a time-out, a refused certificate, an answer cut short, a missing local file, `Abort`.
        ConnectionError,
        /// The HTTP status is 400 or more.
        ProtocolError,
        /// The answer couldn't be stored.
        DataProcessingError,
    };

    /// `url` is an http or https address, or the absolute path of a local file. Throws `std::invalid_argument` for
    /// anything else.
    static WebRequest Get(const std::string& url);
    /// Throws `std::invalid_argument` for anything but an http or https address.
    static WebRequest Put(const std::string& url, std::string body);
    /// The decoded path of an address that `Get` takes. Throws like it.
    static std::string PathOf(const std::string& url);

    WebRequest(WebRequest&&) noexcept;
    WebRequest& operator=(WebRequest&&) noexcept;
    ~WebRequest();

    // To be called before `Send`:
    /// For the whole request, in seconds of real time; 0 for none.
    void SetTimeout(int seconds);
    /// Also gives up when nothing new has come for so many seconds of real time. What exceeds `expectedSize`, in bytes,
    /// isn't new, so that an answer without end ends too; 0 expects any size.
    void SetPatience(int seconds, std::uint64_t expectedSize = 0);
    /// Accepts an https server only when it holds this RSA key (PKCS #1, DER), whoever signed its certificate. Bytes
    /// that are no such key refuse every server. Plain http has no certificate to check.
    void PinPublicKey(std::string_view key);
    /// Streams the answer into `file`, which is emptied now; its folder is created. Throws `std::system_error`.
    void DownloadTo(const std::filesystem::path& file);
    void SetDownloadHandler(std::shared_ptr<DownloadHandler> handler);

    void Send();
    /// Does the work that needs no waiting, and tells how the request stands.
    Result Poll();
    void Abort();

    /// Why it failed; else empty.
    const std::string& Error() const;
    /// The HTTP status; 0 while there is none.
    int Status() const;
    std::uint64_t DownloadedBytes() const;
    /// The answer so far, also that of a `ProtocolError`; empty when a file or a handler takes it.
    const std::string& Bytes() const;

private:
    struct Transfer;

    explicit WebRequest(const std::string& url);

    std::unique_ptr<Transfer> m_Transfer;
};

} // namespace Engine
