#pragma once
// The form in which design tables travel and are cached: Base64 of the text's length in bytes (4 bytes, lowest first) and the text in
// zlib's form. What can't be read throws std::runtime_error.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Encryption {
public:
    static std::string Encrypt(std::string_view text) { return Compress(text); }
    static std::string Decrypt(std::string_view payload) { return Decompress(payload); }
    static std::string Compress(std::string_view text);
    static std::string Decompress(std::string_view payload);

    static std::string GetString(std::span<const uint8_t> bytes); // Base64
    static std::vector<uint8_t> GetBytes(std::string_view base64);
};
