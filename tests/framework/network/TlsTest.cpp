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
#include <openssl/x509v3.h>

#include <fstream>

namespace {

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

Owned<EVP_PKEY> NewKey() {
    return {EVP_RSA_gen(2048), EVP_PKEY_free};
}

/// In the form that is pinned.
std::string PublicPart(const EVP_PKEY& key) {
    std::string bytes(static_cast<std::size_t>(i2d_PublicKey(&key, nullptr)), 0);
    auto* out = reinterpret_cast<unsigned char*>(bytes.data());
    i2d_PublicKey(&key, &out);
    return bytes;
}

/// The stand-in server with a certificate for 127.0.0.1 that it has signed itself.
struct Tls : testing::Test {
    Tls() {
        const Owned<X509> certificate(X509_new(), X509_free);
        X509_set_version(certificate.get(), X509_VERSION_3);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_NAME* name = X509_get_subject_name(certificate.get());
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        const Owned<X509_EXTENSION> address(X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"),
                                            X509_EXTENSION_free);
        X509_add_ext(certificate.get(), address.get(), -1);
        X509_set_pubkey(certificate.get(), key.get());
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        {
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
        EXPECT_TRUE(RunUntil([&] { return !socket.IsConnecting(); }));
        return socket.Send(Protocol::Frame{1140}.ToBytes()) && RunUntil([&] { return socket.Recv().has_value(); });
    }

    LogCapture log;
    TempFolder folder;
    std::filesystem::path pem = folder / "server.pem";
    Owned<EVP_PKEY> key = NewKey();
    DevServer server{{.ResourceFolder = folder.Path(), .CertificateFile = pem, .KeyFile = pem}};
};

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
        EXPECT_EQ(request.Poll(), pinned == right ? Result::Success : Result::ConnectionError) << request.Error();
        EXPECT_EQ(request.Bytes(), pinned == right ? "manifest" : "");
    }
}

TEST_F(Tls, TheDownloadModuleAcceptsExactlyTheKeyOfItsSetting) {
    using namespace LumoFramework;
    struct Outcome final : IDownloadListener {
        void OnError(std::int32_t, const std::string&) override { Text += '-'; }
        void OnSuccess(std::int32_t, const std::string*) override { Text += '+'; }
        std::string Text;
    };
    std::filesystem::create_directory(folder / "2");
    std::ofstream(folder / "2/file") << "content";
    const std::string url = server.ResourceUrl() + "/Android/Release/v1.0/2/file";

    std::string right;
    for (const unsigned char byte : PublicPart(*key))
        right += fmt::format("{0:02X}", byte);
    std::string oneDigitOff = right;
    oneDigitOff[100] = right[100] == '0' ? '1' : '0';

    DownloadManager downloads;
    for (const std::string& setting : {right, oneDigitOff, std::string()}) {
        DownloadPublicKey::PUB_KEY = setting;
        const auto outcome = std::make_shared<Outcome>();
        downloads.GetBytes(outcome, url, false, true, 5);
        downloads.DownloadFile(outcome, url, folder / "copy", 0);
        ASSERT_TRUE(RunUntil([&] { return downloads.Execute(0), outcome->Text.size() == 2; }));
        EXPECT_EQ(outcome->Text, setting == right ? "++" : "--") << setting;
    }
}

TEST_F(Tls, ASessionNeedsATrustedCertificateForItsHost) {
    EXPECT_FALSE(Talks(server.SocketUrl()));
    setenv("SSL_CERT_FILE", pem.c_str(), 1);
    EXPECT_TRUE(Talks(server.SocketUrl()));
    EXPECT_FALSE(Talks("wss://localhost:" + std::to_string(server.Port()) + "/game"));
}

} // namespace
