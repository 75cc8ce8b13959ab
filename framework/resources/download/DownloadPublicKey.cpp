/*
 * Turns the configured hexadecimal digits into raw bytes, two digits to a byte, and pins them on a
 * request.
 */
#include "framework/resources/download/DownloadPublicKey.h"

#include "engine/web/WebRequest.h"

#include <charconv>

namespace LumoFramework {

void DownloadPublicKey::AttachTo(Engine::WebRequest& request) {
    std::string key;
    // An odd length or a foreign character leaves `key` empty, and that empty key is still pinned.
    if (PUB_KEY.size() % 2 == 0 && PUB_KEY.find_first_not_of("0123456789ABCDEF") == std::string::npos) {
        for (std::size_t i = 0; i < PUB_KEY.size(); i += 2) {
            unsigned char byte = 0;
            std::from_chars(PUB_KEY.data() + i, PUB_KEY.data() + i + 2, byte, 16);
            key += static_cast<char>(byte);
        }
    }
    request.PinPublicKey(key);
}

} // namespace LumoFramework
