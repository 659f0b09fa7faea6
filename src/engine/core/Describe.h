#pragma once
// Describes a class to the type table. Included by .cpp files only: the description stands at the file's end.
//
//     const bool TopBar::g_described = Describe<TopBar>("TopBar")
//         .Set<&TopBar::m_showGems>("show_gems")                     // a field that content may set
//         .Property<&TopBar::Title, &TopBar::SetTitle>("title")      // the same through operations
//         .On<&TopBar::OnBackButton>("OnBackButton")                 // a message; a handler that returns a Task is started as one
//         .Requires<Canvas>()                                        // a companion that is added with it
//         .Fills<Bar>()                                              // this class is added where that interface is required
//         .Order(-10);                                               // wakes and updates before the usual 0
#include "engine/core/Asset.h"
#include "engine/core/Curve.h"
#include "engine/core/Element.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Words.h"

namespace engine {

// Which object of a copy stands for which of the original.
struct CopyMap {
    struct Pair {
        const Object* m_from;
        Object* m_to;
        const Type* m_type; // of a component
    };
    std::vector<Pair> m_pairs;
    void Add(const Object& from, Object& to, const Type* type)
    {
        Lives::At(from.Id().m_index).m_mark = uint32_t(m_pairs.size());
        m_pairs.push_back({&from, &to, type});
    }
    const Pair* Find(LifeId id) const
    {
        const uint32_t mark = Lives::At(id.m_index).m_mark;
        return mark < m_pairs.size() && m_pairs[mark].m_from->Id() == id ? &m_pairs[mark] : nullptr;
    }
};

// Finds what a path in a content file names: "." is the file's root, "templates/UI/Row" the original of a template.
Object* FindByPath(std::string_view path, const std::type_info& type, const ReadContext& context, void*& target);
std::string PathTo(const std::type_info& type); // in words, for the error about a path that leads nowhere
void RepointFields(const Type& type, void* record, const CopyMap& map);

// How a kind of field is read from text or from an inner element, and what a copy does with the references in it.
template <class T> struct Codec;
template <class T>
concept ReadableText = requires(std::string_view text, T& value) { ReadText(text, value); };

template <ReadableText T> struct Codec<T> {
    static bool Read(std::string_view text, T& value, const ReadContext&) { return ReadText(text, value); }
    static std::string Allowed()
        requires(TEXT_FORM<T> != nullptr)
    {
        return TEXT_FORM<T>;
    }
};
template <class T>
    requires std::is_enum_v<T>
struct Codec<T> {
    static bool Read(std::string_view text, T& value, const ReadContext&)
    {
        const std::optional<T> named = ParseEnum<T>(text);
        value = named.value_or(value);
        return named.has_value();
    }
    static std::string Allowed() { return EnumTable::Of<T>().AllNames(); }
};
template <class T> struct Codec<Ref<T>> {
    static bool Read(std::string_view path, Ref<T>& value, const ReadContext& context)
    {
        value = {};
        if (path.empty()) return true;
        void* target = nullptr;
        const Object* object = FindByPath(path, typeid(T), context, target);
        value = Ref<T>(static_cast<T*>(target), object);
        return object;
    }
    static std::string Allowed() { return PathTo(typeid(T)); }
    static void Repoint(Ref<T>& value, const CopyMap& map)
    {
        if (const CopyMap::Pair* pair = map.Find(value.Id())) value.MoveTo(pair->m_to, pair->m_from);
    }
};
template <std::derived_from<Asset> T> struct Codec<std::shared_ptr<T>> {
    static bool Read(std::string_view path, std::shared_ptr<T>& value, const ReadContext&)
    {
        value = path.empty() ? nullptr : Assets::Load<T>(path);
        return value || path.empty();
    }
    static std::string Allowed() { return "the path of such a file"; }
};
template <class T>
concept Record = std::is_class_v<T> && !ReadableText<T> && std::is_default_constructible_v<T>;
template <Record T> struct Codec<T> {
    static void ReadElement(const Element& element, T& value, const ReadContext& context)
    {
        element.ReadInto(Type::Of<T>(), &value, context);
    }
    static void Repoint(T& value, const CopyMap& map) { RepointFields(Type::Of<T>(), &value, map); }
};
// Words of a text, or an inner element for each.
template <class T> struct Codec<std::vector<T>> {
    static bool Read(std::string_view text, std::vector<T>& value, const ReadContext& context)
        requires requires(T& item) { Codec<T>::Read(text, item, context); }
    {
        value.clear();
        for (std::string_view word; NextWord(text, word);) {
            T item{};
            if (!Codec<T>::Read(word, item, context)) return false;
            value.push_back(std::move(item));
        }
        return true;
    }
    static std::string Allowed()
        requires requires { Codec<T>::Allowed(); }
    {
        return Codec<T>::Allowed();
    }
    static void ReadElement(const Element& element, std::vector<T>& value, const ReadContext& context)
        requires requires(T& item) { Codec<T>::ReadElement(element, item, context); }
    {
        Codec<T>::ReadElement(element, value.emplace_back(), context);
    }
    static void Repoint(std::vector<T>& value, const CopyMap& map)
        requires requires(T& item) { Codec<T>::Repoint(item, map); }
    {
        for (T& item : value) Codec<T>::Repoint(item, map);
    }
};

template <class M> struct MemberOf;
template <class C, class F> struct MemberOf<F C::*> {
    using Type = F;
};
template <class C, class R> struct MemberOf<R (C::*)()> {
    using Argument = void;
    using Result = R;
};
template <class C, class R> struct MemberOf<R (C::*)() const> : MemberOf<R (C::*)()> {};
template <class C, class R, class A> struct MemberOf<R (C::*)(A)> {
    using Argument = std::remove_cvref_t<A>;
    using Result = R;
};

template <class T> constexpr bool IS_REF = false;
template <class T> constexpr bool IS_REF<Ref<T>> = true;

template <class A, class V = Value> A FromValue(const V& value)
{
    if constexpr (IS_REF<A>) {
        const A target = value.template To<A>();
        const auto* object = target ? nullptr : dynamic_cast<SceneObject*>(value.AsReference());
        return object ? object->template Get<std::remove_pointer_t<decltype(target.Get())>>() : target; // its component of that class
    } else if constexpr (std::derived_from<A, std::string> && !std::same_as<A, std::string>)
        return A(value.ToText());
    else if constexpr (std::is_enum_v<A> && !NamedEnum<A>)
        return A(value.AsInt());
    else
        return value.template To<A>();
}
// Kinds of fields that graphs, clips and the debug panel may read and set.
template <class T, class V = Value>
concept HeldByValue = std::is_arithmetic_v<T> || std::same_as<T, std::string> || requires(const V& value, const T& field) {
    V(field);
    value.template As<T>();
};

// Kinds of fields that can move: as numbers, a rotation by its Euler angles.
template <class T>
constexpr int NUMBERS_OF = std::is_arithmetic_v<T>                                                       ? 1
                           : std::same_as<T, Vector2>                                                    ? 2
                           : std::same_as<T, Vector3> || std::same_as<T, Quaternion>                     ? 3
                           : std::same_as<T, Vector4> || std::same_as<T, Color> || std::same_as<T, Rect> ? 4
                                                                                                         : 0;
template <class T> void ToNumbers(const T& value, float* numbers)
{
    if constexpr (std::is_arithmetic_v<T>)
        *numbers = float(value);
    else if constexpr (std::same_as<T, Quaternion>)
        ToNumbers(value.EulerAngles(), numbers);
    else
        std::memcpy(numbers, &value, sizeof value);
}
template <class T> T FromNumbers(const float* numbers)
{
    if constexpr (std::same_as<T, bool>)
        return *numbers >= 0.5f;
    else if constexpr (std::integral<T>)
        return T(std::nearbyint(*numbers));
    else if constexpr (std::floating_point<T>)
        return T(*numbers);
    else if constexpr (std::same_as<T, Quaternion>)
        return Quaternion::Euler({numbers[0], numbers[1], numbers[2]});
    else {
        T value;
        std::memcpy(&value, numbers, sizeof value);
        return value;
    }
}

template <class T> constexpr bool IS_LIST = false;
template <class T> constexpr bool IS_LIST<std::vector<T>> = !std::same_as<T, bool>;
template <class T>
concept WrittenAsElement = !requires(std::string_view text, T& value, const ReadContext& context) { Codec<T>::Read(text, value, context); };

template <class T> FieldItem ItemAt(T& item)
{
    FieldItem result{&item};
    if constexpr (WrittenAsElement<T>) result.m_record = &Type::Of<T>();
    if constexpr (HeldByValue<T>) {
        result.m_get = [](const void* place) { return Value(*static_cast<const T*>(place)); };
        result.m_set = [](void* place, const Value& value) { *static_cast<T*>(place) = FromValue<T>(value); };
    }
    return result;
}

template <class T> class Describe {
public:
    explicit Describe(std::string_view name) : m_type(Type::Of<T>()) { m_type.m_name = name; }
    Describe& Order(int order)
    {
        m_type.m_order = order;
        return *this;
    }
    template <class Companion> Describe& Requires()
    {
        m_type.AddRequired<Companion>();
        return *this;
    }
    template <class Interface> Describe& Fills()
    {
        static_assert(std::derived_from<T, Interface>);
        Type::Of<Interface>().m_filledBy = &m_type;
        return *this;
    }
    template <auto MEMBER> Describe& Set(std::string_view name)
    {
        using F = typename MemberOf<decltype(MEMBER)>::Type;
        Field field{name};
        if constexpr (requires(F& value, std::string_view text, const ReadContext& context) { Codec<F>::Read(text, value, context); })
            field.m_read = [](void* object, std::string_view text, const ReadContext& context) {
                return Codec<F>::Read(text, static_cast<T*>(object)->*MEMBER, context);
            };
        if constexpr (requires(F& value, const Element& element, const ReadContext& context) {
                          Codec<F>::ReadElement(element, value, context);
                      })
            field.m_readElement = [](void* object, const Element& element, const ReadContext& context) {
                Codec<F>::ReadElement(element, static_cast<T*>(object)->*MEMBER, context);
            };
        if constexpr (requires { Codec<F>::Allowed(); }) field.m_allowed = &Codec<F>::Allowed;
        field.m_copy = [](void* to, const void* from, [[maybe_unused]] const CopyMap& map) {
            F& value = static_cast<T*>(to)->*MEMBER;
            if (to != from) value = static_cast<const T*>(from)->*MEMBER;
            if constexpr (requires { Codec<F>::Repoint(value, map); }) Codec<F>::Repoint(value, map);
        };
        if constexpr (HeldByValue<F>) {
            field.m_get = [](const void* object) { return Value(static_cast<const T*>(object)->*MEMBER); };
            field.m_set = [](void* object, const Value& value) { static_cast<T*>(object)->*MEMBER = FromValue<F>(value); };
        }
        if constexpr (NUMBERS_OF<F> > 0) {
            field.m_numbers = NUMBERS_OF<F>;
            field.m_isRotation = std::same_as<F, Quaternion>;
            field.m_getNumbers = [](const void* object, float* numbers) { ToNumbers(static_cast<const T*>(object)->*MEMBER, numbers); };
            field.m_setNumbers = [](void* object, const float* numbers) { static_cast<T*>(object)->*MEMBER = FromNumbers<F>(numbers); };
        }
        field.m_kind = &typeid(F);
        field.m_isPath = IS_REF<F>;
        if constexpr (IS_LIST<F>) {
            field.m_isPath = IS_REF<typename F::value_type>;
            field.m_item = [](void* object, size_t index) {
                F& list = static_cast<T*>(object)->*MEMBER;
                if (index >= list.size()) list.resize(index + 1);
                return ItemAt(list[index]);
            };
        } else if constexpr (Record<F> && WrittenAsElement<F>) {
            field.m_item = [](void* object, size_t) { return ItemAt(static_cast<T*>(object)->*MEMBER); };
        }
        m_type.m_fields.push_back(field);
        return *this;
    }
    template <auto GET, auto SET> Describe& Property(std::string_view name)
    {
        using F = typename MemberOf<decltype(SET)>::Argument;
        Field field{name};
        field.m_read = [](void* object, std::string_view text, const ReadContext& context) {
            F value{};
            if (!Codec<F>::Read(text, value, context)) return false;
            (static_cast<T*>(object)->*SET)(value);
            return true;
        };
        if constexpr (requires { Codec<F>::Allowed(); }) field.m_allowed = &Codec<F>::Allowed;
        field.m_copy = [](void* to, const void* from, [[maybe_unused]] const CopyMap& map) {
            F value = (static_cast<const T*>(from)->*GET)();
            if constexpr (requires { Codec<F>::Repoint(value, map); }) Codec<F>::Repoint(value, map);
            (static_cast<T*>(to)->*SET)(value);
        };
        if constexpr (HeldByValue<F>) {
            field.m_get = [](const void* object) { return Value((static_cast<const T*>(object)->*GET)()); };
            field.m_set = [](void* object, const Value& value) { (static_cast<T*>(object)->*SET)(FromValue<F>(value)); };
        }
        if constexpr (NUMBERS_OF<F> > 0) {
            field.m_numbers = NUMBERS_OF<F>;
            field.m_isRotation = std::same_as<F, Quaternion>;
            field.m_getNumbers = [](const void* object, float* numbers) { ToNumbers<F>((static_cast<const T*>(object)->*GET)(), numbers); };
            field.m_setNumbers = [](void* object, const float* numbers) { (static_cast<T*>(object)->*SET)(FromNumbers<F>(numbers)); };
        }
        m_type.m_fields.push_back(field);
        return *this;
    }
    template <auto METHOD> Describe& On(std::string_view name)
    {
        using M = MemberOf<decltype(METHOD)>;
        m_type.m_messages.push_back({name, [](void* object, [[maybe_unused]] Component& component, [[maybe_unused]] const Value& argument) {
                                         auto call = [&]() -> decltype(auto) {
                                             if constexpr (std::is_void_v<typename M::Argument>)
                                                 return (static_cast<T*>(object)->*METHOD)();
                                             else
                                                 return (static_cast<T*>(object)->*METHOD)(FromValue<typename M::Argument>(argument));
                                         };
                                         if constexpr (std::same_as<typename M::Result, Task>)
                                             component.StartTask(call());
                                         else
                                             call();
                                     }});
        return *this;
    }
    operator bool() const { return true; }

private:
    Type& m_type;
};

}
