#pragma once
// The form in which design tables travel and are cached: Base64 of the text's length in bytes (4 bytes, lowest first) and the text in
// zlib's form. What can't be read throws std::runtime_error. No cipher is applied; a scene may still hold the settings of one.
#include "foundation/scene/SceneSingleton.h"
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Encryption : public ZT::SceneSingleton<Encryption> {
public:
    void Awake() override; // checks the settings, where there are any

    static std::string Encrypt(std::string_view text) { return Compress(text); }
    static std::string Decrypt(std::string_view payload) { return Decompress(payload); }
    static std::string Compress(std::string_view text);
    static std::string Decompress(std::string_view payload);

    static std::string GetString(std::span<const uint8_t> bytes); // Base64
    static std::vector<uint8_t> GetBytes(std::string_view base64);

private:
    static const bool g_described;
    std::string PASSWORD;    // 32 hexadecimal digits
    std::vector<uint8_t> IV; // 8 bytes
};
