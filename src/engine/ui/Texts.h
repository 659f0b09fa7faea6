#pragma once
// Where labels look up what their keys mean. The game's localisation fills it; without one a key shows as it stands.
#include <functional>
#include <string>

namespace engine {

class Texts {
public:
    using Source = std::function<std::string(const std::string& key)>; // answers the key itself when it has no text for it
    static void SetSource(Source source, std::string language = "en"); // also after each change of language: all labels look again
    static std::string Get(const std::string& key);
    static std::string ToUpper(const std::string& text); // by the rules of the language
};

}
