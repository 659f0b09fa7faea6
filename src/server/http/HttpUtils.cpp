#include "server/http/HttpUtils.h"
#include "engine/core/Json.h"
#include "engine/device/Browser.h"
#include "engine/device/Machine.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "server/http/HttpEncoder.h"
#include "server/ServerController.h"

bool HttpUtils::HasNetworkConnection() { return engine::Machine::Current().Reach() != engine::eReach::None; }

void HttpUtils::OpenWebPage(const std::string& url)
{
    const auto server = ServerController::Instance();
    const std::string address = url.starts_with('/') && server ? server->GetServerURL() + url.substr(1) : url;
    const bool isOpen = engine::OpenInBrowser(address);
    if (!isOpen) Debug::LogErrorFormat("The page {} can't be opened", address);
    engine::Notice::Show(isOpen ? ZT::Localization::Get("TEXT_PageOpens") : ZT::Localization::Format("TEXT_PageNeedsBrowser", address));
}

std::string HttpUtils::MakeURL(std::string host, const engine::Value& parameters, bool secure)
{
    constexpr std::string_view PLAIN = "http://";
    if (secure && host.starts_with(PLAIN)) host.replace(0, PLAIN.size(), "https://");
    char separator = '?';
    for (const auto [key, value] : parameters.Entries()) {
        host += fmt::format("{}{}={}", separator, key, HttpEncoder::UrlEncode(value.ToText()));
        separator = '&';
    }
    return host;
}

engine::Value HttpUtils::GetEntryFromResponse(std::string_view tableName, std::string_view response)
{
    const engine::Value answer = engine::ReadJson(std::string(response));
    return answer.IsObject() ? answer[tableName] : engine::Value();
}

bool HttpUtils::CheckStringIsAscii(std::string_view text)
{
    return std::ranges::none_of(text, [](char letter) { return uint8_t(letter) > 127; });
}
