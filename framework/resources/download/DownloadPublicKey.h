#pragma once

#include <string>

namespace Engine {
class WebRequest;
}

namespace LumoFramework {

/// The certificate check of the resource server: over https only the holder of one key is accepted.
class DownloadPublicKey {
public:
    /// A deployment's setting: the server's RSA public key, PKCS #1 in DER, as upper-case hexadecimal digits:
    ///
    ///     openssl rsa -in server.key -RSAPublicKey_out -outform DER | xxd -p -u -c 0
    ///
    /// Any other text, the empty one too, refuses every https server.
    static inline std::string PUB_KEY;

    static void AttachTo(Engine::WebRequest& request);
};

} // namespace LumoFramework
