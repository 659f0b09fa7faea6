#pragma once
// One question and one answer over UDP, such as to a time server. Waits for it: for a thread of its own.
#include <cstdint>
#include <optional>
#include <stop_token>
#include <string>

namespace engine {

std::optional<std::string> AskByDatagram(const std::string& host, uint16_t port, std::string_view question, double seconds,
                                         std::stop_token stop);

}
