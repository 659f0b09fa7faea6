#include "server/http/NetworkUtils.h"
#include "engine/core/Utf8.h"
#include "engine/core/WorldLocal.h"
#include "engine/device/Machine.h"
#include "engine/storage/Settings.h"
#include "server/http/HttpRequest.h"

namespace {
struct PublicAddress {
    std::string m_address;
    std::shared_ptr<HttpRequest> m_question;
};
const engine::WorldLocal<PublicAddress> g_public;
}

const std::string& NetworkUtils::GetPublicIP(bool forceUseCached)
{
    auto& [address, question] = *g_public;
    if (question && question->isDone()) {
        if (question->error().empty()) address = engine::Trimmed(question->Text(), "\r\n");
        question.reset();
    }
    const std::string service = engine::Settings::Current().Get("address_check");
    if (address.empty() && !question && !forceUseCached && !service.empty()) {
        question = std::make_shared<HttpRequest>(service);
        question->Send();
    }
    return address;
}

std::string NetworkUtils::GetLocalIP()
{
    std::vector<std::string> addresses = engine::Machine::Current().IpAddresses();
    std::erase_if(addresses, [](const std::string& address) { return !address.starts_with("192.168."); });
    return addresses.empty() ? "127.0.0.1" : *std::ranges::min_element(addresses);
}
