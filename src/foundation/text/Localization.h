#pragma once
// The texts of the current language by key. The built-in ones are there from the start; the server's are merged on top of them.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <unordered_map>

namespace ZT {

class Localization : public engine::Component {
public:
    using Texts = std::unordered_map<std::string, std::string>;

    static std::string Get(std::string_view key);         // the key itself, without blanks around it, when there is no text for it
    static const std::string* Find(std::string_view key); // exactly as it is written; none when there is no text for it
    static bool Exists(std::string_view key) { return Find(key); }
    static std::string Newest(std::string key); // a text "KEY_V2" takes the place of "KEY", "KEY_V3" that of both, up to "KEY_V9"
    // With values in the places "{0}", "{1}" and so on.
    template <class... A> static std::string Format(std::string_view key, const A&... values)
    {
        return Format(key, std::vector<engine::Value>{engine::Value(values)...});
    }
    static std::string Format(std::string_view key, const std::vector<engine::Value>& values);

    // Makes it the current language. Additive texts join those that are there and take the place of equal keys.
    static void Set(const std::string& languageName, std::string bytes, bool additive);
    static void Set(const std::string& languageName, Texts texts, bool additive);
    static const std::string& language();

    static engine::Ref<Localization> Instance(); // the one placed in a scene, if any
    void Awake() override;

private:
    static const bool g_described;
};

}
