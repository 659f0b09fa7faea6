#pragma once
// How a language and country write dates and numbers.
#include <optional>
#include <string>
#include <string_view>

namespace ZT {

class CultureInfo {
public:
    static CultureInfo Current(); // of this machine's user
    static bool Exists(const std::string& name);

    explicit CultureInfo(std::string name) : m_name(std::move(name)) {} // "de-DE"
    const std::string& Name() const { return m_name; }
    std::string ShortDateAndTime(double unixSeconds) const;         // in this machine's time zone
    std::optional<double> ParseAmount(std::string_view text) const; // digits, separators, and a sign at either end

private:
    std::string m_name;
};

}
