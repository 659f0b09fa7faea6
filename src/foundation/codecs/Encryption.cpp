#include "foundation/codecs/Encryption.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "foundation/Assert.h"
#include <algorithm>
#include <cstring>
#include <openssl/evp.h>
#include <stdexcept>
#include <zlib.h>

static constexpr size_t PREFIX = 4;
static constexpr size_t MOST_EXPANSION = 1032, SLACK = 1024; // zlib can't make more of what it gets

void Encryption::Awake()
{
    SceneSingleton::Awake();
    ZT::Assert::Test(PASSWORD.empty() || PASSWORD.size() == 32, "Password needs to 32 bit", this);
    if (!IV.empty() && IV.size() != 8) throw std::invalid_argument("the setting IV needs 8 bytes");
}

std::string Encryption::GetString(std::span<const uint8_t> bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(), int(bytes.size()));
    return text;
}

std::vector<uint8_t> Encryption::GetBytes(std::string_view base64)
{
    std::string text(base64);
    text.append((4 - text.size() % 4) % 4, '=');
    const size_t padding = text.size() - std::min(text.find('='), text.size());
    std::vector<uint8_t> bytes(text.size() / 4 * 3);
    const int count = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t*>(text.data()), int(text.size()));
    if (count != int(bytes.size()) || padding > 2) throw std::runtime_error("this is no Base64");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Encryption::Compress(std::string_view text)
{
    uLongf size = compressBound(text.size());
    std::vector<uint8_t> payload(PREFIX + size);
    for (size_t i = 0; i < PREFIX; ++i) payload[i] = uint8_t(text.size() >> (8 * i));
    if (compress(&payload[PREFIX], &size, reinterpret_cast<const uint8_t*>(text.data()), text.size()) != Z_OK)
        throw std::runtime_error("the text can't be compressed");
    payload.resize(PREFIX + size);
    return GetString(payload);
}

// The length in front is trusted: a longer text is cut, a shorter one ends in zeros.
std::string Encryption::Decompress(std::string_view payload)
{
    std::vector<uint8_t> bytes = GetBytes(payload);
    if (bytes.size() < PREFIX) throw std::runtime_error("the payload has no length");
    size_t length = 0;
    for (size_t i = 0; i < PREFIX; ++i) length |= size_t(bytes[i]) << (8 * i);
    if (length > std::min<size_t>(INT32_MAX, (bytes.size() - PREFIX) * MOST_EXPANSION + SLACK))
        throw std::runtime_error("the payload can't be that long");

    std::string text(length, '\0');
    z_stream stream{};
    stream.next_in = bytes.data() + PREFIX;
    stream.avail_in = uInt(bytes.size() - PREFIX);
    stream.next_out = reinterpret_cast<uint8_t*>(text.data());
    stream.avail_out = uInt(length);
    if (inflateInit(&stream) != Z_OK) throw std::runtime_error("zlib doesn't start");
    const int result = inflate(&stream, Z_FINISH);
    const bool isFull = stream.avail_out == 0 && (result == Z_OK || result == Z_BUF_ERROR);
    inflateEnd(&stream);
    if (result != Z_STREAM_END && !isFull) throw std::runtime_error("the payload is damaged");
    return engine::RepairText(std::move(text));
}

const bool Encryption::g_described =
    engine::Describe<Encryption>("Encryption").Set<&Encryption::PASSWORD>("PASSWORD").Set<&Encryption::IV>("IV");
