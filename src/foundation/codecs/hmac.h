#pragma once
// Signatures of messages with a secret key: HMAC over the usual digests, as text.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace ZT {

class hmac {
public:
    static std::string MD5(std::string_view key, std::string_view message);  // hexadecimal; letters outside ASCII count as "?"
    static std::string SHA1(std::string_view key, std::string_view message); // Base64
    static std::string SHA1(std::string_view key, std::span<const uint8_t> data);
    static std::string SHA256(std::string_view key, std::string_view message, bool b64encode); // Base64 or hexadecimal
    static std::string Digest(std::string_view bytes);                                         // SHA-256 without a key, hexadecimal
    static std::string ByteToString(std::span<const uint8_t> buff);                            // two lower-case hexadecimal digits each
};

}
