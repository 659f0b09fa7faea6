#include "server/Secrets.h"

static constexpr const char* SECRETS[] = {"secretkey", "secret_key", "authtoken", "access_token", "server_auth_code"};
static constexpr std::string_view MASK = "***", BETWEEN = ": ";

// The quotes of a text within another text are escaped, as often as it lies within one. The one behind a key ends its value too.
static std::string_view QuoteAt(std::string_view json, size_t at)
{
    const size_t end = json.find_first_not_of('\\', at);
    return end != json.npos && json[end] == '"' ? json.substr(at, end + 1 - at) : std::string_view();
}

std::string WithoutSecrets(std::string json)
{
    for (const std::string_view secret : SECRETS)
        for (size_t at = 0; (at = json.find(secret, at)) != json.npos;) {
            at += secret.size();
            const std::string quote(QuoteAt(json, at));
            const size_t value = json.find_first_not_of(BETWEEN, at + quote.size());
            if (quote.empty() || value == json.npos || QuoteAt(json, value) != quote) continue;
            at = value + quote.size();
            const size_t end = std::min(json.find(quote, at), json.size());
            json.replace(at, end - at, MASK);
        }
    return json;
}
