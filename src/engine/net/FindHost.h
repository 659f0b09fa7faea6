#pragma once
// Asks the system's name service, on a thread that wants to be able to end meanwhile.
#include <cstdint>
#include <stop_token>
#include <string>
#include <sys/socket.h>
#include <vector>

namespace engine {

struct HostAddress {
    sockaddr_storage m_address{};
    socklen_t m_length = 0;
};
// None when there is no such host, or none was found in that time.
std::vector<HostAddress> FindHost(const std::string& host, uint16_t port, double seconds, std::stop_token stop);

}
