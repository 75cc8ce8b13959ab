/*
 * Tests the certificate checks, key pinning and frame handling of the network clients against
 * servers that run in the test process. The fixture writes a freshly signed certificate and its
 * key into one file and only then starts the development server, which is given that file for
 * both. A second, much simpler server answers the WebSocket handshake and then sends prepared
 * bytes, so a test controls each byte of the frames. Sockets and requests are asynchronous, so the
 * tests poll them through RunUntil before they judge an outcome.
 */
#include "devserver/DevServer.h"
#include "engine/web/WebRequest.h"
#include "framework/network/WebSocket.h"
#include "framework/resources/download/DownloadManager.h"
#include "framework/resources/download/DownloadPublicKey.h"
#include "protocol/Frame.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <fstream>
#include <future>

namespace {

// The deleter is a plain function pointer, so the matching OpenSSL free function has to be passed
// wherever an owner is made.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

Owned<EVP_PKEY> NewKey() {
    return {EVP_RSA_gen(2048), EVP_PKEY_free};
}

/// In the form that is pinned.
std::string PublicPart(const EVP_PKEY& key) {
    // With a null target i2d_PublicKey only returns the length. The second call writes the bytes
    // and moves the pointer it is given past them, hence the separate `out`.
    std::string bytes(static_cast<std::size_t>(i2d_PublicKey(&key, nullptr)), 0);
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    i2d_PublicKey(&key, &out);
    return bytes;
}

/// The stand-in server with a certificate for 127.0.0.1 that it has signed itself.
struct Tls : testing::Test {
    // The members are initialised before this body runs, so the server already knows the path of
    // the file, but it must not start before the file is complete.
    Tls() {
        const Owned<X509> certificate(X509_new(), X509_free);
        X509_set_version(certificate.get(), X509_VERSION_3);
        // Both times are offsets in seconds from now: valid since an hour ago and for one hour
        // more.
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        // The name still belongs to the certificate, so the entry added to it changes the subject
        // in place. The same name as issuer makes the certificate self-signed.
        X509_NAME* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        // Clients compare the host of the URL with this entry. "localhost" is not listed, which
        // the last test relies on.
        const Owned<X509_EXTENSION> address(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"),
                                            X509_EXTENSION_free);
        X509_add_ext(certificate.get(), address.get(), -1);
        X509_set_pubkey(certificate.get(), key.get());
        // The signature covers all the fields set above, so signing comes last.
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        {
            // The inner scope closes the file, and so flushes it, before the server starts.
            const Owned<BIO> file(BIO_new_file(pem.c_str(), "w"), BIO_free_all);
            PEM_write_bio_X509(file.get(), certificate.get());
            PEM_write_bio_PrivateKey(file.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
        }
        server.Start();
    }

    /// Whether a request on a new socket gets its answer.
    static bool Talks(const std::string& url) {
        LumoFramework::WebSocket socket(url);
        socket.Connect();
        // A failed handshake ends the connecting too, so this holds in both cases. Whether the
        // socket works shows only in Send and Recv.
        EXPECT_TRUE(RunUntil([&] { return !socket.IsConnecting(); }));
        return socket.Send(Protocol::Frame{1140}.ToBytes()) && RunUntil([&] { return socket.Recv().has_value(); });
    }

    // The order matters: the path needs the folder and the server needs the path. Destruction runs
    // backwards, so the server goes before the folder with its files.
    LogCapture log;
    TempFolder folder;
    std::filesystem::path pem = folder / "server.pem";
    Owned<EVP_PKEY> key = NewKey();
    DevServer server{{.ResourceFolder = folder.Path(), .CertificateFile = pem, .KeyFile = pem}};
};

/// Accepts one WebSocket, writes `bytes` on it as they are, and then neither reads nor closes until it is destroyed.
class RawServer {
public:
    /// Secure when it is given the file with a certificate and its key.
    RawServer(std::string bytes, const std::filesystem::path& pem) {
        if (!pem.empty()) {
            const Owned<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
            SSL_CTX_use_certificate_chain_file(context.get(), pem.c_str());
            SSL_CTX_use_PrivateKey_file(context.get(), pem.c_str(), SSL_FILETYPE_PEM);
            // The accept BIO copies this chain for each connection it accepts. The SSL object in
            // it holds its own reference to the context, which may therefore be released at the
            // end of the block.
            BIO_set_accept_bios(m_Link.get(), BIO_new_ssl(context.get(), /*client=*/0));
        }
        BIO_do_accept(m_Link.get()); // the first call only listens
        // The address asks for port 0, so the system picks a free port, which is known only once
        // the socket listens.
        Url = fmt::format("{0}://127.0.0.1:{1}", pem.empty() ? "ws" : "wss", BIO_get_accept_port(m_Link.get()));
        // The task uses `this`, so the object has to stay where it is while the task runs.
        m_Serving = std::async(std::launch::async, [this, bytes = std::move(bytes)] {
            BIO_do_accept(m_Link.get());
            // The frames go out in the same write as the handshake answer, so the client may
            // receive them together with the header.
            const std::string answer =
                "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: upgrade\r\n"
                "Sec-WebSocket-Accept: " +
                Accept(ReadKey()) + "\r\n\r\n" + bytes;
            BIO_write(m_Link.get(), answer.data(), static_cast<int>(answer.size()));
        });
    }

    std::string Url;

private:
    std::string ReadKey() {
        std::string request;
        // Reading ends at the blank line after the headers, or when a read fails.
        for (char letter = 0; !request.ends_with("\r\n\r\n") && BIO_read(m_Link.get(), &letter, 1) == 1;)
            request += letter;
        // "Key: " matches the end of the header name Sec-WebSocket-Key. Its value is 16 bytes in
        // Base64, which makes 24 characters.
        return request.substr(request.find("Key: ") + 5, 24);
    }

    static std::string Accept(std::string key) {
        key += "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        unsigned char digest[SHA_DIGEST_LENGTH], text[32];
        SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
        // The digest of 20 bytes becomes 28 characters, and EVP_EncodeBlock adds a zero byte, so
        // 29 of the 32 bytes are used.
        return {text, text + EVP_EncodeBlock(text, digest, sizeof digest)};
    }

    Owned<BIO> m_Link{BIO_new_accept("127.0.0.1:0"), BIO_free_all};
    // Declared after the link, so it is destroyed first: the destructor of a future from
    // std::async waits for the task, which still uses the link. A client therefore has to connect,
    // or the wait does not end.
    std::future<void> m_Serving;
};

using namespace std::string_literals;

TEST_F(Tls, ASessionEndsWithItsLastFrameThoughTheServerKeepsItsHalfOpen) {
    setenv("SSL_CERT_FILE", pem.c_str(), /*overwrite=*/1);
    // The empty path gives a plain connection and the other a TLS one.
    for (const std::filesystem::path& certificate : {std::filesystem::path(), pem})
        for (const std::string& last : {"\x88\x02\x03\xE8"s /* close */, "\x8F\x00"s /* no such kind of frame */}) {
            // 0x82 is a complete binary frame and 0x02 its length. The message has to arrive
            // before the end is reported, and since the server does not close, the end can only
            // come from the last frame.
            const RawServer raw("\x82\x02hi" + last, certificate);
            LumoFramework::WebSocket socket(raw.Url);
            socket.Connect();
            EXPECT_TRUE(RunUntil([&] { return socket.Recv() == "hi"; })) << raw.Url;
            EXPECT_TRUE(RunUntil([&] { return socket.HasEnded(); })) << raw.Url;
        }
}

TEST_F(Tls, AMessageTakesTheRoomOfWhatCameNotOfWhatWasAnnounced) {
    const std::string longOne(40000, 'x');
    // Length 0x7E announces two more length bytes, here 0x9C40 = 40000. Length 0x7F announces
    // eight, of which this frame then delivers only "go".
    const RawServer raw("\x82\x02hi\x82\x7E\x9C\x40" + longOne + "\x82\x7F\x00\x80\0\0\0\0\0\0go"s /* 2^55 bytes */,
                        {});
    LumoFramework::WebSocket socket(raw.Url);
    socket.Connect();
    std::optional<std::string> message;
    ASSERT_TRUE(RunUntil([&] { return (message = socket.Recv()).has_value(); }));
    // The short message must not keep a buffer sized for the 40000 bytes that follow it.
    EXPECT_LT(message->capacity(), 100u);
    EXPECT_TRUE(RunUntil([&] { return socket.Recv() == longOne; }));
    // Gives the client time to read the huge announcement, which must neither end the connection
    // nor fail.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_TRUE(socket.IsConnected()) << socket.Error();
}

TEST_F(Tls, ADownloadNeedsTheServerToHoldThePinnedKey) {
    using Result = Engine::WebRequest::Result;
    std::filesystem::create_directory(folder / "2");
    std::ofstream(folder / "2/AssetbundleInfo") << "manifest";

    // The wrong key comes after the right one too, which a kept connection must not let through.
    const std::string right = PublicPart(*key), wrong = PublicPart(*NewKey());
    for (const std::string& pinned : {wrong, right, wrong}) {
        auto request = Engine::WebRequest::Get(server.ResourceUrl() + "/Android/Release/v1.0/2/AssetbundleInfo");
        request.PinPublicKey(pinned);
        request.Send();
        ASSERT_TRUE(RunUntil([&] { return request.Poll() != Result::InProgress; }));
        // A key that does not match counts as a failed connection, and no byte of the body is
        // handed over.
        EXPECT_EQ(request.Poll(), pinned == right ? Result::Success : Result::ConnectionError) << request.Error();
        EXPECT_EQ(request.Bytes(), pinned == right ? "manifest" : "");
    }
}

TEST_F(Tls, TheDownloadModuleAcceptsExactlyTheKeyOfItsSetting) {
    using namespace LumoFramework;
    struct Outcome final : IDownloadListener {
        // Each callback adds one character, so a length of two means that both downloads have
        // ended, whatever their order.
        void OnError(std::int32_t, const std::string&) override { Text += '-'; }
        void OnSuccess(std::int32_t, const std::string*) override { Text += '+'; }
        std::string Text;
    };
    std::filesystem::create_directory(folder / "2");
    std::ofstream(folder / "2/file") << "content";
    const std::string url = server.ResourceUrl() + "/Android/Release/v1.0/2/file";

    std::string right;
    // The setting is upper-case hexadecimal with two digits for each byte, so 10 becomes "0A".
    for (const unsigned char byte : PublicPart(*key))
        right += fmt::format("{0:02X}", byte);
    std::string oneDigitOff = right;
    // Changes a single digit, to 0 or, where it is 0 already, to 1, so the two settings surely
    // differ.
    oneDigitOff[100] = right[100] == '0' ? '1' : '0';

    DownloadManager downloads;
    for (const std::string& setting : {right, oneDigitOff, std::string()}) {
        DownloadPublicKey::PUB_KEY = setting;
        const auto outcome = std::make_shared<Outcome>();
        downloads.GetBytes(outcome, url, false, true, 5);
        downloads.DownloadFile(outcome, url, folder / "copy", 0);
        // The comma runs the manager once for each poll and leaves the size check as the
        // condition.
        ASSERT_TRUE(RunUntil([&] { return downloads.Execute(0), outcome->Text.size() == 2; }));
        EXPECT_EQ(outcome->Text, setting == right ? "++" : "--") << setting;
    }
}

TEST_F(Tls, ASessionNeedsATrustedCertificateForItsHost) {
    EXPECT_FALSE(Talks(server.SocketUrl()));
    setenv("SSL_CERT_FILE", pem.c_str(), 1);
    EXPECT_TRUE(Talks(server.SocketUrl()));
    // The same server and certificate, but a host name that the certificate does not carry.
    EXPECT_FALSE(Talks("wss://localhost:" + std::to_string(server.Port()) + "/game"));
}

} // namespace
