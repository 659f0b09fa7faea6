#pragma once
#include <string>

struct IPv6Utility {
    static std::string ResolveIPv4Address(std::string ipv4) { return ipv4; } // the system translates it where the network needs that
};
