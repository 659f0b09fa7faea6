#pragma once
// The headers of an HTTP message in their order. Names are compared without regard to case.
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class HttpHeaders {
public:
    using Header = std::pair<std::string, std::string>;
    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Header> headers)
    {
        for (const Header& header : headers) Set(header.first, header.second);
    }
    static HttpHeaders Read(std::string_view lines);         // "Name: value", each with its line break; others are left out
    void Set(std::string_view name, std::string_view value); // takes the place of an earlier one
    const std::string* Find(std::string_view name) const;
    bool IsEmpty() const { return m_headers.empty(); }
    void Clear() { m_headers.clear(); }
    auto begin() const { return m_headers.begin(); }
    auto end() const { return m_headers.end(); }

private:
    std::vector<Header> m_headers;
};

}
