#include "server/cloud/S3Signature.h"
#include "engine/core/Utf8.h"
#include "foundation/codecs/Encryption.h"
#include "foundation/codecs/hmac.h"
#include "foundation/codecs/UrlEncode.h"
#include <fmt/chrono.h>

using ZT::hmac;

static constexpr std::string_view ALGORITHM = "AWS4-HMAC-SHA256", REGION = "us-east-1", SERVICE = "s3", END = "aws4_request";

std::string S3Signature::HashOf(std::string_view bytes) { return hmac::Digest(bytes); }
std::string S3Signature::TimeStamp(std::time_t time) { return fmt::format("{:%Y%m%dT%H%M%SZ}", fmt::gmtime(time)); }
std::string S3Signature::DateText(std::time_t time) { return fmt::format("{:%a, %d %b %Y %H:%M:%S GMT}", fmt::gmtime(time)); }

std::string S3Signature::HostOf(const std::string& url)
{
    const size_t start = url.find("//") + 2;
    return url.substr(start, url.find('/', start) - start);
}

static std::string Sign(std::string_view key, std::string_view message)
{
    const auto digest = Encryption::GetBytes(hmac::SHA256(key, message, true));
    return {digest.begin(), digest.end()};
}

// Without the blanks around it, and one for each run of them within
static std::string Folded(std::string_view value)
{
    std::string folded;
    for (const char letter : engine::Trimmed(value)) {
        const bool isBlank = std::isspace(uint8_t(letter));
        if (!isBlank || !folded.ends_with(' ')) folded += isBlank ? ' ' : letter;
    }
    return folded;
}

std::string S3Signature::Version4(const S3Keys& keys, std::string_view method, std::string_view path, const Headers& headers)
{
    std::string lines, names;
    for (const auto& [name, value] : headers) {
        lines += fmt::format("{}:{}\n", name, Folded(value));
        names += (names.empty() ? "" : ";") + name;
    }
    const std::string uri = path.empty() ? "/" : ZT::UrlEncode(path, "/:");
    const std::string request = fmt::format("{}\n{}\n\n{}\n{}\n{}", method, uri, lines, names, headers.at("x-amz-content-sha256"));

    const std::string& time = headers.at("x-amz-date");
    const std::string day = time.substr(0, 8), scope = fmt::format("{}/{}/{}/{}", day, REGION, SERVICE, END);
    std::string key = "AWS4" + keys.m_secretKey;
    for (const std::string_view part : {std::string_view(day), REGION, SERVICE, END}) key = Sign(key, part);
    const std::string signature = hmac::SHA256(key, fmt::format("{}\n{}\n{}\n{}", ALGORITHM, time, scope, HashOf(request)), false);
    return fmt::format("{} Credential={}/{}, SignedHeaders={}, Signature={}", ALGORITHM, keys.m_accessKeyID, scope, names, signature);
}

std::string S3Signature::Version2(const S3Keys& keys, std::string_view method, std::string_view date, std::string_view resource)
{
    return fmt::format("AWS {}:{}", keys.m_accessKeyID,
                       hmac::SHA1(keys.m_secretKey, fmt::format("{}\n\n\n\nx-amz-date:{}\n{}", method, date, resource)));
}
