#include "engine/net/HttpHeaders.h"
#include <strings.h>

namespace engine {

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
