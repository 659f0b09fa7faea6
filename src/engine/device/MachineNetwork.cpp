#include "engine/device/Machine.h"
#include <arpa/inet.h>
#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>

namespace engine {

// Every address of an interface that is up and leads elsewhere.
template <class F> static void ForEachAddress(F visit)
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first)) return;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> list(first, freeifaddrs);
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        const bool isUp = (entry->ifa_flags & (IFF_UP | IFF_RUNNING)) == (IFF_UP | IFF_RUNNING);
        if (entry->ifa_addr && isUp && !(entry->ifa_flags & IFF_LOOPBACK)) visit(std::string_view(entry->ifa_name), *entry->ifa_addr);
    }
}

static bool ReachesFar(const sockaddr& address)
{
    if (address.sa_family == AF_INET6) return !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6&>(address).sin6_addr);
    return address.sa_family == AF_INET;
}

eReach Machine::Reach() const
{
    eReach reach = eReach::None;
    ForEachAddress([&](std::string_view name, const sockaddr& address) {
        if (!ReachesFar(address)) return;
        const bool isMobile = name.starts_with("ww") || name.starts_with("ppp");
        reach = std::max(reach, isMobile ? eReach::Mobile : eReach::LocalNetwork);
    });
    return reach;
}

std::vector<std::string> Machine::IpAddresses() const
{
    std::vector<std::string> addresses;
    ForEachAddress([&](std::string_view, const sockaddr& address) {
        char text[INET_ADDRSTRLEN];
        if (address.sa_family != AF_INET) return;
        addresses.push_back(inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in&>(address).sin_addr, text, sizeof text));
    });
    return addresses;
}

std::vector<std::string> Machine::HardwareAddresses() const
{
    std::vector<std::string> addresses;
    ForEachAddress([&](std::string_view, const sockaddr& address) {
        if (address.sa_family != AF_PACKET) return;
        const auto& link = reinterpret_cast<const sockaddr_ll&>(address);
        std::string text;
        for (int i = 0; i < link.sll_halen; ++i) text += fmt::format("{:02X}", link.sll_addr[i]);
        if (text.find_first_not_of('0') != text.npos) addresses.push_back(std::move(text));
    });
    return addresses;
}

}
