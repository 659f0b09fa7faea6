#include "foundation/codecs/hmac.h"
#include "engine/core/Utf8.h"
#include "foundation/codecs/Encryption.h"
#include "foundation/text/StringUtils.h"
#include <array>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <stdexcept>

namespace ZT {

template <size_t SIZE> static std::array<uint8_t, SIZE> Sign(const EVP_MD* digest, std::string_view key, std::span<const uint8_t> data)
{
    std::array<uint8_t, SIZE> result{};
    if (!HMAC(digest, key.data(), int(key.size()), data.data(), data.size(), result.data(), nullptr))
        throw std::runtime_error("the message can't be signed");
    return result;
}

static std::span<const uint8_t> BytesOf(std::string_view text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }

static std::string Ascii(std::string_view text)
{
    std::string ascii;
    while (!text.empty()) {
        const char32_t letter = engine::NextLetter(text);
        ascii += letter < 128 ? char(letter) : '?';
    }
    return ascii;
}

std::string hmac::MD5(std::string_view key, std::string_view message)
{
    return ByteToString(Sign<16>(EVP_md5(), Ascii(key), BytesOf(Ascii(message))));
}

std::string hmac::SHA1(std::string_view key, std::string_view message) { return SHA1(key, BytesOf(message)); }

std::string hmac::SHA1(std::string_view key, std::span<const uint8_t> data)
{
    return Encryption::GetString(Sign<20>(EVP_sha1(), key, data));
}

std::string hmac::SHA256(std::string_view key, std::string_view message, bool b64encode)
{
    const auto digest = Sign<32>(EVP_sha256(), key, BytesOf(message));
    return b64encode ? Encryption::GetString(digest) : ByteToString(digest);
}

std::string hmac::Digest(std::string_view bytes)
{
    std::array<uint8_t, 32> digest{};
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("no digest could be made");
    return ByteToString(digest);
}

std::string hmac::ByteToString(std::span<const uint8_t> buff) { return StringUtils::ToHexString(buff, true); }

}
