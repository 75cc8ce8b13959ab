/*
 * Runs HTTP requests and reads of local files through libcurl without blocking. A `WebRequest`
 * owns a `Transfer`, which holds the libcurl handle, the settings, the received data and the
 * result. `Send` adds the handle to the one multi handle that all requests share; `Poll` then
 * drives every running transfer and hands each ended one to its own `Finish`. Data arrives in
 * `OnData` during such a poll and goes to `Bytes` or to the download handler. The result leaves
 * `InProgress` once and then stays.
 */
#include "engine/web/WebRequest.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"

#include <curl/curl.h>
#include <fmt/core.h>
#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <openssl/x509.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <fstream>
#include <utility>
#include <vector>

namespace Engine {

namespace fs = std::filesystem;

namespace {

/// A transfer moves a limited number of buffers per poll, so a large one keeps fast lines busy at 60 polls a second.
constexpr long ReceiveBufferSize = 512 * 1024;
constexpr long MaxRedirects = 5;
constexpr int FirstErrorStatus = 400;

// A `unique_ptr` for what a C library allocates, released by the function given as `Free`. It
// isn't called for null.
template <class T, auto Free>
using Owned = std::unique_ptr<T, decltype([](T* pointer) { Free(pointer); })>;

/// What all transfers run in; it keeps their connections for reuse.
struct Session {
    Session() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        Multi = curl_multi_init();
    }
    CURLM* Multi;
};

class Address {
public:
    explicit Address(const std::string& url) {
        const bool parsed =
            url.find('\0') == std::string::npos &&
            (url.starts_with('/') ? Set(CURLUPART_SCHEME, "file") && Set(CURLUPART_PATH, url, CURLU_URLENCODE)
                                  : Set(CURLUPART_URL, url));
        const std::string scheme = Part(CURLUPART_SCHEME);
        if (!parsed || (scheme != "http" && scheme != "https" && scheme != "file"))
            throw std::invalid_argument(fmt::format("Invalid address \"{0}\"", url));
    }

    std::string Part(CURLUPart part, unsigned flags = 0) const {
        char* text = nullptr;
        curl_url_get(m_Url.get(), part, &text, flags);
        // libcurl allocates the text, and the caller must free it. The returned string is copied
        // from it before `owner` lets go. A part that is absent gives an empty string.
        const Owned<char, curl_free> owner(text);
        return text ? text : "";
    }

private:
    bool Set(CURLUPart part, const std::string& text, unsigned flags = 0) {
        return curl_url_set(m_Url.get(), part, text.c_str(), flags) == CURLUE_OK;
    }

    Owned<CURLU, curl_url_cleanup> m_Url{curl_url()};
};

class FileHandler final : public DownloadHandler {
public:
    // Opening the file here makes a bad path throw at once in `DownloadTo`, before anything is
    // sent.
    explicit FileHandler(fs::path file) : m_File(std::move(file)) {
        // A bare file name has no parent path, and there is no folder to create.
        if (m_File.has_parent_path())
            fs::create_directories(m_File.parent_path());
        m_Stream.open(m_File, std::ios::binary);
        Check();
    }

    bool ReceiveData(const char* data, std::size_t dataLength) override {
        m_Stream.write(data, static_cast<std::streamsize>(dataLength));
        Check();
        return true;
    }

    void CompleteContent() override {
        // The stream buffers, so a full disk may show only when closing writes out the rest. The
        // exception from `Check` then turns the request into a `DataProcessingError`.
        m_Stream.close();
        Check();
    }

private:
    void Check() const {
        if (!m_Stream)
            throw std::system_error(errno, std::generic_category(), "Can't write " + m_File.string());
    }

    fs::path m_File;
    std::ofstream m_Stream;
};

/// libcurl's form of a pinned key: the SHA-256 of its SubjectPublicKeyInfo. All zeros, which no key has, for bad bytes.
std::string PinOf(std::string_view key) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest{};
    auto* const begin = reinterpret_cast<const unsigned char*>(key.data());
    // `d2i_PublicKey` moves `next` past what it has read. Comparing it with the end below rejects
    // a key with extra bytes after it.
    const unsigned char* next = begin;
    const Owned<EVP_PKEY, EVP_PKEY_free> parsed(
        key.empty() ? nullptr : d2i_PublicKey(EVP_PKEY_RSA, nullptr, &next, static_cast<long>(key.size())));
    // The first `i2d_PUBKEY` only measures; the second writes, and moves `end` along, which is why
    // it gets a pointer of its own.
    const int size = parsed && next == begin + key.size() ? i2d_PUBKEY(parsed.get(), nullptr) : 0;
    if (size > 0) {
        std::vector<unsigned char> info(static_cast<std::size_t>(size));
        unsigned char* end = info.data();
        i2d_PUBKEY(parsed.get(), &end);
        SHA256(info.data(), info.size(), digest.data());
    }
    // A failed parse leaves entries in OpenSSL's error queue, where a later TLS call on this
    // thread could take them for its own.
    ERR_clear_error();

    // 32 bytes of digest make 44 characters and a closing zero, which fit into these 64.
    std::array<unsigned char, 2 * SHA256_DIGEST_LENGTH> base64{};
    EVP_EncodeBlock(base64.data(), digest.data(), SHA256_DIGEST_LENGTH);
    return std::string("sha256//") + reinterpret_cast<const char*>(base64.data());
}

} // namespace

// Lives on the heap at a fixed address, since libcurl keeps pointers to it, to `Detail` and to
// `Body`. Moving a `WebRequest` moves only the pointer to it, and copying is ruled out.
struct WebRequest::Transfer {
    using Clock = std::chrono::steady_clock;

    Transfer() = default;
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        // The order matters: the easy handle must be out of the multi handle before its cleanup,
        // and the header list must last as long as the handle that uses it.
        Leave();
        curl_easy_cleanup(Easy);
        curl_slist_free_all(Headers);
    }

    template <class T>
    void Set(CURLoption option, T value) {
        // `curl_easy_setopt` is variadic and converts nothing, so `T` must be the exact type that
        // the option expects. Hence `1L` and `long{...}` at the calls.
        if (const CURLcode code = curl_easy_setopt(Easy, option, value))
            throw std::runtime_error(curl_easy_strerror(code));
    }

    int Status() const {
        long status = 0;
        curl_easy_getinfo(Easy, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    // libcurl takes a returned count other than `length` as a failure and stops the transfer. An
    // empty piece returns 0, which is its length and thus no failure.
    static std::size_t OnData(char* data, std::size_t, std::size_t length, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        return length == 0 || transfer.Guard([&] { transfer.Receive(data, length); }) ? length : 0;
    }

    // Without a handler, error pages are kept in `Bytes` as well. With one they are dropped before
    // the end of this function, so they neither count as received nor renew the patience.
    void Receive(const char* data, std::size_t length) {
        if (!Handler) {
            Bytes.append(data, length);
        } else if (Status() >= FirstErrorStatus) {
            return; // An error page is not the content that was asked for.
        } else {
            // `Received` is still 0 only for the first piece, so the length is announced once.
            // libcurl reports -1 when the server gave none.
            curl_off_t announced = -1;
            if (Received == 0 && curl_easy_getinfo(Easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced) == CURLE_OK &&
                announced >= 0)
                Handler->ReceiveContentLength(static_cast<std::uint64_t>(announced));
            if (!Handler->ReceiveData(data, length))
                throw std::runtime_error("The download handler refused the data");
        }
        // With an expected size of 1000, a piece that arrives after 900 bytes still counts as
        // news; after 1000 bytes nothing does, and the patience runs out even while data flows.
        if (ExpectedSize == 0 || Received < ExpectedSize)
            LastNews = Clock::now();
        Received += length;
    }

    /// Exceptions must not pass through libcurl; they become the request's error.
    template <class Work>
    bool Guard(Work&& work) {
        try {
            work();
            return true;
        } catch (const std::exception& error) {
            Fail(Result::DataProcessingError, error.what());
            return false;
        }
    }

    /// The first failure counts.
    void Fail(Result result, std::string text) {
        // When `OnData` has failed, libcurl also reports a write error to `Finish`. This check
        // keeps the `DataProcessingError` and its text.
        if (State != Result::InProgress)
            return;
        State = result;
        Error = std::move(text);
    }

    // The HTTP status is looked at before libcurl's code, so an error page that was cut short is
    // still a `ProtocolError`. `CompleteContent` runs only when both are good, and may yet fail
    // the request.
    void Finish(CURLcode code) {
        Leave();
        if (Status() >= FirstErrorStatus)
            Fail(Result::ProtocolError, fmt::format("HTTP status {0}", Status()));
        else if (code != CURLE_OK)
            Fail(Result::ConnectionError, Detail[0] ? Detail : curl_easy_strerror(code));
        else if (!Handler || Guard([&] { Handler->CompleteContent(); }))
            State = Result::Success;
        Handler.reset();
    }

    void Leave() {
        // The exchange lets this be called repeatedly: `Finish`, `GiveUp` and the destructor all
        // do, and the handle is removed once.
        if (std::exchange(Running, false))
            curl_multi_remove_handle(Multi, Easy);
    }

    // For a request that has ended, this changes neither result nor error. For one that wasn't
    // sent yet it sets the failure, and `Send` then throws.
    void GiveUp(std::string text) {
        Leave();
        Fail(Result::ConnectionError, std::move(text));
        Handler.reset();
    }

    bool IsOutOfPatience() const { return Patience.count() > 0 && Clock::now() - LastNews > Patience; }

    // Must stay above `Easy`: members are initialized in this order, and the session's
    // `curl_global_init` has to run before `curl_easy_init`.
    CURLM* const Multi = Immortal<Session>().Multi;
    CURL* const Easy = curl_easy_init();
    curl_slist* Headers = nullptr;
    std::string Scheme;
    std::string Body;
    std::shared_ptr<DownloadHandler> Handler;
    bool Running = false;
    Result State = Result::InProgress;
    std::string Error;
    // libcurl writes its detailed message here. While it is empty, `Finish` falls back on the
    // general text for the code.
    char Detail[CURL_ERROR_SIZE] = {};
    std::uint64_t Received = 0;
    std::uint64_t ExpectedSize = 0;
    /// 0 for endless.
    std::chrono::seconds Patience{0};
    Clock::time_point LastNews;
    std::string Bytes;
};

WebRequest::WebRequest(const std::string& url) : m_Transfer(std::make_unique<Transfer>()) {
    const Address address(url);
    Transfer& transfer = *m_Transfer;
    transfer.Scheme = address.Part(CURLUPART_SCHEME);
    // libcurl copies strings given as options, so the temporary may go after the call.
    // `CURLOPT_POSTFIELDS` is the exception, see `Put`.
    transfer.Set(CURLOPT_URL, address.Part(CURLUPART_URL).c_str());
    transfer.Set(CURLOPT_PRIVATE, &transfer);
    transfer.Set(CURLOPT_WRITEDATA, &transfer);
    transfer.Set(CURLOPT_WRITEFUNCTION, &Transfer::OnData);
    transfer.Set(CURLOPT_ERRORBUFFER, transfer.Detail);
    transfer.Set(CURLOPT_BUFFERSIZE, ReceiveBufferSize);
    transfer.Set(CURLOPT_NOSIGNAL, 1L);
    // Ending a request would else wait for its name look-up, which can hang far beyond the time-out.
    transfer.Set(CURLOPT_QUICK_EXIT, 1L);
    transfer.Set(CURLOPT_FOLLOWLOCATION, 1L);
    transfer.Set(CURLOPT_MAXREDIRS, MaxRedirects);
    // On a 301, 302 or 303 libcurl would else go on without the body that `Put` sends.
    transfer.Set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_ALL});
    // A redirection must not lead round the certificate check.
    transfer.Set(CURLOPT_REDIR_PROTOCOLS_STR, transfer.Scheme == "https" ? "https" : "http,https");
    if (const std::string host = address.Part(CURLUPART_HOST); host == "127.0.0.1" || host == "localhost")
        transfer.Set(CURLOPT_PROXY, "");
}

WebRequest::WebRequest(WebRequest&&) noexcept = default;
WebRequest& WebRequest::operator=(WebRequest&&) noexcept = default;
WebRequest::~WebRequest() = default;

WebRequest WebRequest::Get(const std::string& url) {
    return WebRequest(url);
}

WebRequest WebRequest::Put(const std::string& url, std::string body) {
    WebRequest request(url);
    Transfer& transfer = *request.m_Transfer;
    if (transfer.Scheme == "file")
        throw std::invalid_argument(fmt::format("Can't send to the local file \"{0}\"", url));
    // `CURLOPT_POSTFIELDS` keeps the pointer and copies nothing, so the body must be in its final
    // place first. The explicit size lets it contain zero bytes.
    transfer.Body = std::move(body);
    transfer.Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.Body.size()));
    transfer.Set(CURLOPT_POSTFIELDS, transfer.Body.data());
    // The post fields make this a POST for libcurl; only the method's name is replaced.
    transfer.Set(CURLOPT_CUSTOMREQUEST, "PUT");
    // libcurl would call the body a form, and ask for leave before sending a large one.
    for (const char* header : {"Content-Type: application/octet-stream", "Expect:"})
        transfer.Headers = curl_slist_append(transfer.Headers, header);
    transfer.Set(CURLOPT_HTTPHEADER, transfer.Headers);
    return request;
}

std::string WebRequest::PathOf(const std::string& url) {
    return Address(url).Part(CURLUPART_PATH, CURLU_URLDECODE);
}

void WebRequest::SetTimeout(int seconds) {
    TARN_ASSERT(!m_Transfer->Running);
    constexpr int Longest = 24 * 24 * 60 * 60; // libcurl counts milliseconds in 31 bits.
    // 24 days are 2,073,600,000 ms, just below the limit of 2,147,483,647; 25 days would exceed
    // it. Negative values become 0, which means no time-out.
    m_Transfer->Set(CURLOPT_TIMEOUT, long{std::clamp(seconds, 0, Longest)});
}

void WebRequest::SetPatience(int seconds, std::uint64_t expectedSize) {
    TARN_ASSERT(!m_Transfer->Running);
    m_Transfer->Patience = std::chrono::seconds(seconds);
    m_Transfer->ExpectedSize = expectedSize;
}

void WebRequest::PinPublicKey(std::string_view key) {
    TARN_ASSERT(!m_Transfer->Running);
    // libcurl compares the pinned key even when the two checks below are off. They are off because
    // the key alone decides, whoever signed the certificate and whatever host it names; they must
    // not be switched off without the pin.
    m_Transfer->Set(CURLOPT_PINNEDPUBLICKEY, PinOf(key).c_str());
    m_Transfer->Set(CURLOPT_SSL_VERIFYPEER, 0L);
    m_Transfer->Set(CURLOPT_SSL_VERIFYHOST, 0L);
}

void WebRequest::DownloadTo(const fs::path& file) {
    SetDownloadHandler(std::make_shared<FileHandler>(file));
}

void WebRequest::SetDownloadHandler(std::shared_ptr<DownloadHandler> handler) {
    TARN_ASSERT(!m_Transfer->Running);
    m_Transfer->Handler = std::move(handler);
}

void WebRequest::Send() {
    Transfer& transfer = *m_Transfer;
    // The state is checked too, so that a request which has ended, or was aborted before it was
    // sent, is refused.
    if (transfer.Running || transfer.State != Result::InProgress)
        throw std::logic_error("A web request can be sent only once");
    if (const CURLMcode code = curl_multi_add_handle(transfer.Multi, transfer.Easy))
        throw std::runtime_error(curl_multi_strerror(code));
    transfer.Running = true;
    // Patience starts here, so time between creating and sending the request doesn't count.
    transfer.LastNews = Transfer::Clock::now();
}

WebRequest::Result WebRequest::Poll() {
    if (!m_Transfer->Running)
        return m_Transfer->State;
    int count = 0;
    curl_multi_perform(m_Transfer->Multi, &count);
    // The ended transfers may belong to other requests, since all share the multi handle. The
    // private pointer set in the constructor leads to the owner, whose next `Poll` returns the
    // stored result.
    while (const CURLMsg* ended = curl_multi_info_read(m_Transfer->Multi, &count)) {
        char* owner = nullptr;
        curl_easy_getinfo(ended->easy_handle, CURLINFO_PRIVATE, &owner);
        // The result is passed by value because `Finish` removes the handle, after which `ended`
        // is no longer valid.
        reinterpret_cast<Transfer*>(owner)->Finish(ended->data.result);
    }
    // Checked again because the loop may just have finished this request. Other requests' patience
    // is left to their own polls.
    if (m_Transfer->Running && m_Transfer->IsOutOfPatience())
        m_Transfer->GiveUp(fmt::format("Nothing new came for {0} s", m_Transfer->Patience.count()));
    return m_Transfer->State;
}

void WebRequest::Abort() {
    m_Transfer->GiveUp("Request aborted");
}

const std::string& WebRequest::Error() const {
    return m_Transfer->Error;
}

int WebRequest::Status() const {
    return m_Transfer->Status();
}

std::uint64_t WebRequest::DownloadedBytes() const {
    return m_Transfer->Received;
}

const std::string& WebRequest::Bytes() const {
    return m_Transfer->Bytes;
}

} // namespace Engine
