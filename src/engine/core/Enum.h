#pragma once
// Names of enumerations that travel as text: in JSON, preferences, templates, graphs and texts.
//
//     NAMED_ENUM(eElement, Red, Green, Blue)      the enumeration with its names
//
//     enum class eElement { Red, Green, Blue = 600 };
//     ENUM_NAMES(eElement, Red, Green, Blue)      the names alone, where there are numbers, or a class around it
//
// The second line stands behind the enumeration in its namespace. For one inside a class it stands behind the class and says
// ENUM_NAMES(M3Game::eState, Idle, Busy), or, when it is private, behind the enumeration as friend ENUM_NAMES(eState, Idle, Busy).
// Numbers without a name are legal everywhere; as text they are decimal digits.
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace engine {

class EnumTable {
public:
    struct Entry {
        std::string_view m_name;
        int32_t m_number;
    };

    template <class E> static const EnumTable& Of() { return EnumTableOf(E()); }
    template <class E> EnumTable(std::string_view type, std::string_view names, std::initializer_list<E> values) : m_type(type)
    {
        static_assert(sizeof(E) <= 4);
        for (E value : values) Add(names, int32_t(value));
        Index();
    }

    std::string_view Type() const { return m_type; }
    std::span<const Entry> Entries() const { return m_entries; }       // in the order in which they were listed
    std::string AllNames() const;                                      // "Red, Green, Blue"
    std::string_view Name(int32_t number) const;                       // empty when it has none
    std::string Text(int32_t number) const;                            // its name, else its digits
    std::optional<int32_t> Number(std::string_view name) const;        // letter case counts
    std::optional<int32_t> Parse(std::string_view nameOrDigits) const; // what Text gives, read back

private:
    void Add(std::string_view& names, int32_t number); // takes the first of the names
    void Index();
    std::string_view m_type;
    std::vector<Entry> m_entries, m_byNumber;
    std::unordered_map<std::string_view, int32_t> m_byName;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
    { EnumTableOf(value) } -> std::same_as<const EnumTable&>;
};

template <NamedEnum E> std::string EnumText(E value) { return EnumTable::Of<E>().Text(int32_t(value)); }

template <NamedEnum E> std::optional<E> ParseEnum(std::string_view nameOrDigits)
{
    const std::optional<int32_t> number = EnumTable::Of<E>().Parse(nameOrDigits);
    return number ? std::optional(E(*number)) : std::nullopt;
}

}

#define ENUM_NAMES(E, ...)                                                                                                                 \
    inline const engine::EnumTable& EnumTableOf(E)                                                                                         \
    {                                                                                                                                      \
        using enum E;                                                                                                                      \
        static const engine::EnumTable g_table(#E, #__VA_ARGS__, {__VA_ARGS__});                                                           \
        return g_table;                                                                                                                    \
    }

#define NAMED_ENUM(E, ...)                                                                                                                 \
    enum class E { __VA_ARGS__ };                                                                                                          \
    ENUM_NAMES(E, __VA_ARGS__)
