/*
 * Turns header lines into an ordered list of names and values. Read hands each line to Set, and
 * Set asks Find first, so a repeated name keeps its first place with its last value.
 */
#include "engine/net/HttpHeaders.h"
#include "engine/core/Utf8.h"
#include <strings.h>

namespace engine {

HttpHeaders HttpHeaders::Read(std::string_view lines)
{
    HttpHeaders headers;
    // A last line without its \r\n is left out, so callers must pass it too.
    for (size_t end = 0; (end = lines.find("\r\n")) != lines.npos; lines.remove_prefix(end + 2))
        if (const size_t colon = lines.substr(0, end).find(':'); colon != lines.npos)
            headers.Set(lines.substr(0, colon), Trimmed(lines.substr(colon + 1, end - colon - 1)));
    return headers;
}

const std::string* HttpHeaders::Find(std::string_view name) const
{
    for (const auto& [known, value] : m_headers)
        if (known.size() == name.size() && !strncasecmp(known.data(), name.data(), name.size())) return &value;
    return nullptr;
}

void HttpHeaders::Set(std::string_view name, std::string_view value)
{
    if (const std::string* found = Find(name))
        const_cast<std::string&>(*found) = value;
    else
        m_headers.emplace_back(name, value);
}

}
