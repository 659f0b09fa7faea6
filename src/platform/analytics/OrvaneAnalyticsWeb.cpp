// Events and screens as requests to a web-analytics service.
#include "engine/core/TextNumbers.h"
#include "engine/net/HttpClient.h"
#include "engine/picture/Picture.h"
#include "foundation/codecs/UrlEncode.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/core/OrvaneCore.h"
#include <charconv>
#include <fmt/format.h>

using engine::World;

static constexpr size_t USUAL_LENGTH = 128; // of an address
static constexpr uint64_t SAMPLED_REST = 1; // of the sample number divided by the rate

// Accepts exactly 32 hexadecimal digits without dashes and gives none for any other id, which
// WebAnalyticsInit then leaves out of a sample.
std::optional<uint64_t> OrvaneAnalytics::SampleNumber(std::string_view deviceId)
{
    constexpr size_t DIGITS = 32;
    if (deviceId.size() != DIGITS || deviceId.find_first_not_of("0123456789abcdefABCDEF") != deviceId.npos) return {};
    // The first half of the id's bytes, which are stored field by field with the lowest byte first.
    const std::string digits = fmt::format("{}{}{}", deviceId.substr(12, 4), deviceId.substr(8, 4), deviceId.substr(0, 8));
    uint64_t number = 0;
    // An id that starts with 33221100 5544 7766 (spaces only for reading) gives the digits
    // 7766554433221100. Sixteen hexadecimal digits fill 64 bits exactly, so the number can't
    // overflow.
    std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    return number;
}

void OrvaneAnalytics::WebAnalyticsInit()
{
    if (m_bWebAnalyticsActive) m_eProvidersActive |= k_eWebAnalytics;
    const engine::Picture& picture = engine::Picture::Instance();
    m_sLang = OrvaneCore::GetSystemLanguageString();
    m_sScreenRes = fmt::format("{}x{}", picture.Width(), picture.Height());
    m_sClientId = OrvaneCore::DeviceIdentifier();
    // With a rate below 2 every user is sampled as long as web analytics is active; the division
    // below is only for larger rates.
    m_bSample = m_bWebAnalyticsActive;
    if (m_bWebAnalyticsActive && m_nWebAnalyticsSampleRate >= 2) {
        const std::optional<uint64_t> number = SampleNumber(m_sClientId);
        const uint64_t rest = number.value_or(0) % uint64_t(m_nWebAnalyticsSampleRate);
        // At a rate of 10, the number 41 leaves 1 and is sampled, while 40 leaves 0 and isn't. The
        // same device id gives the same answer at each start. An unusable id is logged as 0 but is
        // out because it has no number.
        m_bSample = number && rest == SAMPLED_REST;
        if (m_bWebAnalyticsLogging) OrvaneCore::Log(fmt::format("OrvaneAnalytics[WebAnalytics]: user sample ID is {}", rest));
    }
    if (m_bWebAnalyticsLogging) OrvaneCore::Log("OrvaneAnalytics[WebAnalytics]: sampling this user=" + engine::Value(m_bSample).ToText());
}

// Each parameter starts with "&", so the query must already hold its first one, the "v=1" in
// WebAnalyticsAddress. Values passed without escaping go in as they are and must fit an address
// already.
void OrvaneAnalytics::AddUrlParam(std::string& query, std::string_view key, std::string_view value, bool escape)
{
    query.append("&").append(key).append("=").append(escape ? ZT::UrlEncode(value) : value);
}

void OrvaneAnalytics::AddCommonParams(std::string& query) const
{
    AddUrlParam(query, "ul", m_sLang, false);
    AddUrlParam(query, "sr", m_sScreenRes, false);
    AddUrlParam(query, "cid", m_sClientId, false);
    AddUrlParam(query, "an", m_sWebAnalyticsAppName, true);
    AddUrlParam(query, "av", OrvaneCore::GetBundleVersion(), false);
    AddUrlParam(query, "tid", m_sWebAnalyticsPropertyID, false);
    AddUrlParam(query, "aid", OrvaneCore::GetBundleIdentifier(), false);
}

std::string OrvaneAnalytics::WebAnalyticsAddress(CollectType type) const
{
    std::string address;
    address.reserve(USUAL_LENGTH);
    address = "https://" + m_sWebAnalyticsHost + "/collect?v=1";
    AddCommonParams(address);
    AddUrlParam(address, "t", type == CollectType::k_eScreen ? "appview" : "event", false);
    return address;
}

void OrvaneAnalytics::WebAnalyticsLogEvent(const std::string& category, const std::string& action, const std::optional<std::string>& label,
                                           std::optional<int> value)
{
    if (!m_bSample || !m_bWebAnalyticsLogEvents) return;
    // Serves the log line as well, where a missing value shows as nothing.
    const std::string number = value ? std::to_string(*value) : "";
    std::string address = WebAnalyticsAddress(CollectType::k_eEvent);
    AddUrlParam(address, "ec", category, true);
    AddUrlParam(address, "ea", action, true);
    if (label) AddUrlParam(address, "el", *label, true);
    // A missing value is left out, whereas a zero is sent as "ev=0".
    if (value) AddUrlParam(address, "ev", number, true);
    if (m_bWebAnalyticsLogging)
        OrvaneCore::Log(fmt::format("OrvaneAnalytics[WebAnalytics]: LogEvent {}.{}({},{})", category, action, label.value_or(""), number));
    StartTask(Submit(std::move(address)));
}

void OrvaneAnalytics::WebAnalyticsLogScreen(const std::string& name)
{
    if (!m_bSample || !m_bWebAnalyticsLogScreens) return;
    std::string address = WebAnalyticsAddress(CollectType::k_eScreen);
    AddUrlParam(address, "cd", name, true);
    if (m_bWebAnalyticsLogging) OrvaneCore::Log("OrvaneAnalytics[WebAnalytics]: LogScreen " + name);
    StartTask(Submit(std::move(address)));
}

void OrvaneAnalytics::WebAnalyticsLogEventParameters(const std::string& name, const std::optional<Texts>& parameters)
{
    if (!m_bSample || !m_bWebAnalyticsLogEvents) return;
    std::string category = m_sWebAnalyticsDefaultEventCategory, action = name;
    // "Shop.Buy.Sword" gives category Shop and action Buy; what follows the second point is
    // dropped. For "Shop.Buy" the second search finds nothing, the length becomes huge, and substr
    // cuts it at the end. A name without a point keeps the default category.
    if (const size_t point = name.find('.'); point != name.npos) {
        category = name.substr(0, point);
        action = name.substr(point + 1, name.find('.', point + 1) - point - 1);
    }
    std::optional<std::string> label;
    std::optional<int> value;
    // The first whole number becomes the value and the first other text the label; keys and
    // further entries are not sent. From 7, Sword, 3 come the value 7 and the label Sword. A
    // number too large for an int, such as 3000000000, counts as text.
    for (const auto& [key, text] : parameters.value_or(Texts())) {
        const std::optional<int64_t> number = engine::ParseInteger(text);
        const bool isNumber = number && std::in_range<int>(*number); // which never is a label
        if (isNumber && !value) value = int(*number);
        if (!isNumber && !label) label = text;
    }
    WebAnalyticsLogEvent(category, action, label, value);
}

// The address is taken by value so that it lives in the coroutine across the wait; a reference to
// the caller's string would dangle. The answer isn't looked at, so a failed request is not
// repeated.
engine::Task OrvaneAnalytics::Submit(std::string address)
{
    if (m_sWebAnalyticsHost.empty()) co_return;
    const auto exchange = engine::HttpClient::Current().Send({.url = address});
    co_await engine::Until([&] { return exchange->IsDone(); });
}

void OrvaneAnalytics::TestSampling(int rate)
{
    constexpr int DRAWS = 1'000'000;
    engine::Random& random = World::Current().GetRandom();
    int count = 0;
    for (int i = 0; i < DRAWS; ++i) {
        // Two draws are joined into one number, the first as its upper 32 bits, to resemble the
        // 64-bit number made from a device id.
        const uint64_t high = random.Next(), number = high << 32 | random.Next();
        // The rate must not be zero. The share logged below should come near 1 / rate, about 0.1
        // for 10.
        count += number % uint64_t(rate) == SAMPLED_REST;
    }
    OrvaneCore::LogWarning(fmt::format("SAMPLING TEST: {} out of {} = {}", count, DRAWS, double(count) / DRAWS));
}
