#pragma once
// Small helpers around addresses and web pages.
#include "engine/core/Value.h"
#include <string>
#include <string_view>

class HttpUtils {
public:
    static bool HasNetworkConnection();
    static void OpenWebPage(const std::string& url); // in the player's browser; "/terms" is the game server's
    // Adds the entries of an object as a query; with `secure` an http address becomes an https one.
    static std::string MakeURL(std::string host, const engine::Value& parameters, bool secure);
    static engine::Value GetEntryFromResponse(std::string_view tableName, std::string_view response); // of a JSON object; else none
    static bool CheckStringIsAscii(std::string_view text);
};
