#pragma once
// What whoever runs the game may set without building it: hosts, tokens. The program hands them over when it starts.
#include <string>
#include <string_view>
#include <unordered_map>

namespace engine {

class Settings {
public:
    using Values = std::unordered_map<std::string, std::string>;
    static Settings& Current(); // the world's

    void SetAll(Values values) { m_values = std::move(values); }
    void Set(const std::string& name, std::string value) { m_values[name] = std::move(value); }
    std::string Get(const std::string& name, std::string_view otherwise = {}) const; // an empty value counts as none

private:
    Values m_values;
};

}
