#pragma once
// The type table: which life-cycle calls, fields and messages a class has. Complete before the first world, read-only from then on.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <memory>
#include <span>
#include <typeinfo>

namespace engine {

struct CopyMap;
struct ReadContext;

enum eCall : uint32_t {
    CALL_AWAKE = 1,
    CALL_ENABLE = 2,
    CALL_START = 4,
    CALL_UPDATE = 8,
    CALL_LATE = 16,
    CALL_FIXED = 32,
    CALL_DISABLE = 64,
    CALL_DESTROY = 128
};

// True unless the name is provably still Component's own: an override may be private or have overloads.
#define ENGINE_OVERRIDES(T, name) (!requires { requires std::same_as<decltype(&T::name), void (Component::*)()>; })
template <class T> constexpr uint32_t CallsOf()
{
    return CALL_AWAKE * ENGINE_OVERRIDES(T, Awake) | CALL_ENABLE * ENGINE_OVERRIDES(T, OnEnable) | CALL_START * ENGINE_OVERRIDES(T, Start) |
           CALL_UPDATE * ENGINE_OVERRIDES(T, Update) | CALL_LATE * ENGINE_OVERRIDES(T, LateUpdate) |
           CALL_FIXED * ENGINE_OVERRIDES(T, FixedUpdate) | CALL_DISABLE * ENGINE_OVERRIDES(T, OnDisable) |
           CALL_DESTROY * ENGINE_OVERRIDES(T, OnDestroy);
}

struct Field {
    std::string_view m_name;
    bool (*m_read)(Component&, std::string_view, const ReadContext&);
    void (*m_copy)(Component&, const Component&, const CopyMap&);
};
struct Message {
    std::string_view m_name;
    void (*m_call)(Component&, const Value&);
};

class Type {
public:
    struct Base {
        const std::type_info* m_info;
        ptrdiff_t m_offset;
    }; // the class itself, its bases and interfaces

    template <class T> static Type& Of()
    {
        static Type& g_type = Add(typeid(T), CallsOf<T>(), Maker<T>());
        return g_type;
    }
    static const Type* Find(std::string_view name);
    static void Seal(); // once, by the first world: gives every class what its bases describe
    void AddField(const Field& field);
    void AddMessage(const Message& message);
    const Field* FindField(std::string_view name) const;
    std::unique_ptr<Component> Make() const;
    void* Cast(Component* component, const std::type_info& wanted) const
    {
        for (const Base& base : m_bases)
            if (base.m_info == &wanted) return reinterpret_cast<char*>(component) + base.m_offset;
        return nullptr;
    }

    std::string_view m_name;
    const std::type_info* m_info = nullptr;
    uint32_t m_calls = 0;
    int m_order = 0;
    std::unique_ptr<Component> (*m_make)() = nullptr;
    std::vector<Base> m_bases;
    std::vector<Field> m_fields;
    std::vector<Message> m_messages;

private:
    using Make_t = std::unique_ptr<Component> (*)();
    template <class T> static constexpr Make_t Maker()
    {
        if constexpr (std::is_abstract_v<T> || !std::is_default_constructible_v<T>)
            return nullptr;
        else
            return []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    }
    static Type& Add(const std::type_info& info, uint32_t calls, Make_t make);
};

}
