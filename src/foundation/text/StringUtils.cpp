#include "foundation/text/StringUtils.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "foundation/text/Locale.h"
#include "foundation/text/Localization.h"
#include <fmt/format.h>
#include <openssl/evp.h>
#include <regex>

namespace ZT {

static constexpr std::string_view gCurrencyWhitelist = "1234567890.,+-";
static constexpr int MOST_REPAIRS = 33;

namespace {

struct Metric {
    size_t m_digits, m_trailingZeros; // that a number needs to be shortened without being asked to
    char m_letter;
};
constexpr Metric METRICS[] = {{9, 7, 'B'}, {6, 4, 'M'}, {3, 2, 'K'}};

const Metric* MetricFor(std::string_view digits)
{
    const auto* found = std::ranges::find_if(METRICS, [&](const Metric& metric) { return digits.size() > metric.m_digits; });
    return found != std::end(METRICS) ? found : nullptr;
}

std::string Shortened(std::string_view digits, const Metric& metric, size_t decimals)
{
    const size_t whole = digits.size() - metric.m_digits;
    std::string text(digits.substr(0, whole));
    if (decimals > 0) text.append(Localization::Get("TEXT_NiceNumberDecimalPlace")).append(digits.substr(whole, decimals));
    return text + metric.m_letter;
}

std::string Grouped(std::string_view digits)
{
    const std::string separator = Localization::Get("TEXT_NiceNumberSeperator");
    std::string text;
    for (size_t i = 0; i < digits.size(); ++i) {
        if (i > 0 && (digits.size() - i) % 3 == 0) text += separator;
        text += digits[i];
    }
    return text;
}

}

std::string StringUtils::GetNiceNumber(int64_t num, bool allowMetricConversion, bool forceMetricOneDecimalConversion)
{
    const std::string signedDigits = std::to_string(num);
    const std::string_view digits = std::string_view(signedDigits).substr(num < 0);
    const std::string sign = num < 0 ? "-" : "";
    if (forceMetricOneDecimalConversion) {
        const Metric* metric = MetricFor(digits);
        return sign + (metric ? Shortened(digits, *metric, digits[digits.size() - metric->m_digits] != '0') : std::string(digits));
    }
    const Metric* metric = allowMetricConversion && num > 0 ? MetricFor(digits) : nullptr;
    const size_t zeros = digits.size() - 1 - digits.find_last_not_of('0');
    if (metric && zeros >= metric->m_trailingZeros) return Shortened(digits, *metric, metric->m_digits - std::min(zeros, metric->m_digits));
    return sign + Grouped(digits);
}

std::string StringUtils::GetSuffixForNumber(int64_t integer)
{
    const int64_t number = integer % 100;
    if (number >= 4 && number <= 20) return "th";
    switch (number % 10) {
    case 1: return "st";
    case 2: return "nd";
    case 3: return "rd";
    default: return "th";
    }
}

static int64_t Whole(double seconds) { return int64_t(std::min(seconds, 1e15)); }

std::string StringUtils::GetNiceTime(double seconds, std::string_view negativeString)
{
    if (!(seconds >= 0)) return std::string(negativeString);
    const int64_t whole = Whole(seconds);
    return fmt::format("{:02}:{:02}:{:02}", whole / 3600, whole / 60 % 60, whole % 60);
}

std::string StringUtils::GetNiceTimeHoursMinutes(double seconds, std::string_view negativeString)
{
    if (!(seconds > 0)) return std::string(negativeString);
    const int64_t whole = Whole(seconds);
    return fmt::format("{:02}:{:02}", whole / 3600, whole / 60 % 60);
}

std::string StringUtils::GetNiceDateTime(double unixSeconds) { return Locale::GetCultureInfo().ShortDateAndTime(unixSeconds); }

void StringUtils::GetNumberSeperatorsForLanguage(std::string& decimalPlace, std::string& sepearator)
{
    static constexpr std::string_view WITH_COMMA[] = {"de", "fr", "it", "es"};
    const bool hasComma = std::ranges::count(WITH_COMMA, Localization::language()) > 0;
    decimalPlace = hasComma ? "," : ".";
    sepearator = hasComma ? "." : ",";
}

std::vector<std::string> StringUtils::Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

std::string StringUtils::ToHexString(std::span<const uint8_t> bytes, bool lowercase)
{
    std::string text;
    for (const uint8_t byte : bytes) text += lowercase ? fmt::format("{:02x}", byte) : fmt::format("{:02X}", byte);
    return text;
}

std::string StringUtils::Md5Sum(std::string_view input)
{
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_Digest(input.data(), input.size(), digest, &length, EVP_md5(), nullptr)) throw std::runtime_error("MD5 isn't available");
    return ToHexString({digest, length}, true);
}

bool StringUtils::IsValidEmail(std::string_view email)
{
    email = engine::Trimmed(email);
    const size_t at = email.find('@');
    if (email.find(' ') != email.npos || at == 0 || at == email.npos) return false;
    const std::string_view place = email.substr(at);
    const size_t point = place.find('.');
    return point != place.npos && point >= 2 && point < place.size() - 1;
}

std::string StringUtils::FixBadJsonEncodedName(std::string nameToFix)
{
    if (nameToFix.find('\\') == nameToFix.npos) return nameToFix;
    for (int i = 0; i < MOST_REPAIRS; ++i) {
        const std::string json = "{\"n\":\"" + nameToFix + "\"}";
        size_t stoppedAt = 0;
        const engine::Value parsed = engine::ReadJson(json, &stoppedAt);
        if (!parsed["n"].IsText() || stoppedAt != json.size()) return nameToFix;
        std::string repaired(parsed["n"].AsText());
        const bool isDone = repaired.size() == nameToFix.size();
        nameToFix = std::move(repaired);
        if (isDone) break;
    }
    return nameToFix;
}

bool StringUtils::TryGetCurrencyValue(std::string_view currencyString, double& dValue)
{
    const CultureInfo culture = CultureInfo::Current();
    std::string kept;
    for (const char letter : currencyString)
        if (gCurrencyWhitelist.find(letter) != gCurrencyWhitelist.npos) kept += letter;
    std::optional<double> value = culture.ParseAmount(kept);
    static const std::regex NUMBER(R"([-+]?(\d+([.,]\d*)?|[.,]\d+)([eE][-+]?\d+)?)");
    std::smatch match;
    if (!value && std::regex_search(kept, match, NUMBER)) value = culture.ParseAmount(match.str());
    dValue = value.value_or(0);
    return value.has_value();
}

}
