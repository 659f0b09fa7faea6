#pragma once
// The type table: which life-cycle calls, fields and messages a class has. It serves components, graph actions and plain records alike.
// Complete before the first world, read-only from then on.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <typeinfo>

namespace engine {

struct CopyMap;
struct ReadContext;
class Element;

enum eCall : uint32_t {
    CALL_AWAKE = 1,
    CALL_ENABLE = 2,
    CALL_START = 4,
    CALL_UPDATE = 8,
    CALL_LATE = 16,
    CALL_FIXED = 32,
    CALL_DISABLE = 64,
    CALL_DESTROY = 128,
    CALL_PAUSE = 256,
    CALL_QUIT = 512
};

// True unless the name is provably still Component's own: an override may be private or have overloads.
#define ENGINE_OVERRIDES(T, name, ...) (!requires { requires std::same_as<decltype(&T::name), void (Component::*)(__VA_ARGS__)>; })
template <class T> constexpr uint32_t CallsOf()
{
    if constexpr (std::derived_from<T, Component>)
        return CALL_AWAKE * ENGINE_OVERRIDES(T, Awake) | CALL_ENABLE * ENGINE_OVERRIDES(T, OnEnable) |
               CALL_START * ENGINE_OVERRIDES(T, Start) | CALL_UPDATE * ENGINE_OVERRIDES(T, Update) |
               CALL_LATE * ENGINE_OVERRIDES(T, LateUpdate) | CALL_FIXED * ENGINE_OVERRIDES(T, FixedUpdate) |
               CALL_DISABLE * ENGINE_OVERRIDES(T, OnDisable) | CALL_DESTROY * ENGINE_OVERRIDES(T, OnDestroy) |
               CALL_PAUSE * ENGINE_OVERRIDES(T, OnApplicationPause, bool) | CALL_QUIT * ENGINE_OVERRIDES(T, OnApplicationQuit);
    else
        return 0;
}

// One item of a field that is a list, or the record that a field is.
struct FieldItem {
    void* m_place;
    const Type* m_record = nullptr;              // none for simple kinds
    Value (*m_get)(const void* place) = nullptr; // none for kinds that a value can't hold
    void (*m_set)(void* place, const Value& value) = nullptr;
};

// What can be done with one field. The functions take the class that describes it, which lies at m_offset in the whole object.
struct Field {
    std::string_view m_name;
    bool (*m_read)(void* object, std::string_view text, const ReadContext& context) = nullptr;
    void (*m_readElement)(void* object, const Element& element, const ReadContext& context) = nullptr;
    void (*m_copy)(void* to, const void* from, const CopyMap& map) = nullptr;
    Value (*m_get)(const void* object) = nullptr; // none for kinds that a value can't hold
    void (*m_set)(void* object, const Value& value) = nullptr;
    // For what moves each frame: the value as up to four numbers, a rotation as its Euler angles.
    int m_numbers = 0;
    bool m_isRotation = false;
    void (*m_getNumbers)(const void* object, float* numbers) = nullptr;
    void (*m_setNumbers)(void* object, const float* numbers) = nullptr;
    FieldItem (*m_item)(void* object, size_t index) = nullptr; // of lists and records; a list grows up to the index
    const std::type_info* m_kind = nullptr;
    bool m_isPath = false;                // names objects, so it can only be read where they exist
    std::string (*m_allowed)() = nullptr; // which texts it takes, for whoever wrote another one
    ptrdiff_t m_offset = 0;

    Value Get(const void* object) const { return m_get(static_cast<const char*>(object) + m_offset); }
    void Set(void* object, const Value& value) const { m_set(static_cast<char*>(object) + m_offset, value); }
    void GetNumbers(const void* object, float* numbers) const { m_getNumbers(static_cast<const char*>(object) + m_offset, numbers); }
    void SetNumbers(void* object, const float* numbers) const { m_setNumbers(static_cast<char*>(object) + m_offset, numbers); }
};

struct Message {
    std::string_view m_name;
    void (*m_call)(void* object, Component& component, const Value& argument);
    ptrdiff_t m_offset = 0;
};

class Type {
public:
    // The class itself, its bases and interfaces. Places are counted from the Component in a component, else from the whole object.
    struct Base {
        const std::type_info* m_info;
        ptrdiff_t m_offset;
    };

    template <class T> static Type& Of()
    {
        static Type& g_type = Add(typeid(T), CallsOf<T>(), Maker<T>());
        return g_type;
    }
    static const Type* Find(std::string_view name);
    static const Type* Find(const std::type_info& info); // none for a class that nothing describes
    static void Seal();                                  // once, by the first world: gives every class what its bases describe
    static std::vector<const Type*> All();
    // For the error about a name that no class has: " (there is ZT.TopBar)" for "TopBar".
    static std::string Meant(std::string_view name, const std::type_info& base);

    const std::string& Name() const { return m_name; } // with its namespace: "Match3.LoadFrontend"
    const Field* FindField(std::string_view name) const;
    const Message* FindMessage(std::string_view name) const;
    bool Is(const std::type_info& wanted) const;
    template <class T> bool Is() const { return Is(typeid(T)); }
    void* Cast(void* object, const std::type_info& wanted) const
    {
        for (const Base& base : m_bases)
            if (base.m_info == &wanted) return static_cast<char*>(object) + base.m_offset;
        return nullptr;
    }
    // A new object of this class, owned as one of its bases.
    template <class B> std::unique_ptr<B> Make() const
    {
        if (!m_make || !Is(typeid(B))) ThrowCannotMake();
        return std::unique_ptr<B>(static_cast<B*>(Cast(m_make(), typeid(B))));
    }
    template <class T> void AddRequired() { m_required.push_back(&Type::Of<T>()); }

    std::string m_name;
    const std::type_info* m_info = nullptr;
    uint32_t m_calls = 0;
    int m_order = 0;
    std::vector<Base> m_bases;
    std::vector<Field> m_fields;
    std::vector<Message> m_messages;
    std::vector<const Type*> m_required; // companions on the same object
    const Type* m_filledBy = nullptr;    // of an interface: the class that is added where it is asked for

private:
    using Maker_t = void* (*)(); // gives the place that m_bases counts from
    template <class T> static constexpr Maker_t Maker()
    {
        if constexpr (std::is_abstract_v<T> || !std::is_default_constructible_v<T>)
            return nullptr;
        else if constexpr (std::derived_from<T, Component>)
            return []() -> void* { return static_cast<Component*>(new T()); };
        else
            return []() -> void* { return new T(); };
    }
    static Type& Add(const std::type_info& info, uint32_t calls, Maker_t make);
    [[noreturn]] void ThrowCannotMake() const;
    Maker_t m_make = nullptr;
};

}
