#pragma once
// Included by the .cpp file of a component only: its description stands at the file's end.
#include "engine/core/World.h"
#include <algorithm>
#include <array>
#include <charconv>

namespace engine {

struct CopyMap {
    struct Pair {
        const Object* m_from;
        Object* m_to;
        const Type* m_type;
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

struct ReadContext {
    SceneObject& m_root;
}; // paths start at the root of the file they stand in

// How a kind of field is read from text, and what a copy does with it. What a template must not repeat in every file stands in
// Describe.cpp.
template <class T> struct Codec;
bool ReadText(std::string_view text, bool& value);
bool ReadText(std::string_view text, int& value);
bool ReadText(std::string_view text, int64_t& value);
bool ReadText(std::string_view text, float& value);
bool ReadText(std::string_view text, double& value);
bool ReadText(std::string_view text, std::string& value);
Object* ReadPath(std::string_view path, const std::type_info& type, const ReadContext& context, void*& target);
bool NextWord(std::string_view& text, std::string_view& word);

template <class T>
    requires requires(std::string_view text, T& value) { ReadText(text, value); }
struct Codec<T> {
    static bool Read(std::string_view text, T& value, const ReadContext&) { return ReadText(text, value); }
};
template <class T> struct Codec<Ref<T>> {
    static bool Read(std::string_view path, Ref<T>& value, const ReadContext& context)
    {
        void* target = nullptr;
        Object* object = ReadPath(path, typeid(T), context, target);
        value = Ref<T>(static_cast<T*>(target), object);
        return object;
    }
    static void Repoint(Ref<T>& value, const CopyMap& map)
    {
        if (auto* pair = map.Find(value.Id())) value.MoveTo(pair->m_to, pair->m_from);
    }
};
template <class T> struct Codec<std::vector<T>> { // words
    static bool Read(std::string_view text, std::vector<T>& value, const ReadContext& context)
    {
        value.clear();
        for (std::string_view word; NextWord(text, word);)
            if (!Codec<T>::Read(word, value.emplace_back(), context)) return false;
        return true;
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
template <class C, class R, class A> struct MemberOf<R (C::*)(A)> {
    using Argument = std::remove_cvref_t<A>;
    using Result = R;
};

template <class A> A FromValue(const Value& value)
{
    if constexpr (std::same_as<A, Value>)
        return value;
    else if constexpr (std::same_as<A, std::string> || std::same_as<A, std::string_view>)
        return A(value.AsText());
    else if constexpr (std::is_pointer_v<A>)
        return dynamic_cast<A>(value.AsReference());
    else if constexpr (std::floating_point<A>)
        return A(value.AsDouble());
    else
        return A(value.AsInt());
}

template <class T> class Describe {
public:
    explicit Describe(std::string_view name) : m_type(Type::Of<T>()) { m_type.m_name = name; }
    Describe& Order(int order)
    {
        m_type.m_order = order;
        return *this;
    }
    template <auto MEMBER> Describe& Set(std::string_view name)
    {
        using F = typename MemberOf<decltype(MEMBER)>::Type;
        m_type.AddField({name,
                         [](Component& object, std::string_view text, const ReadContext& context) {
                             return Codec<F>::Read(text, static_cast<T&>(object).*MEMBER, context);
                         },
                         [](Component& to, const Component& from, [[maybe_unused]] const CopyMap& map) {
                             F& value = static_cast<T&>(to).*MEMBER;
                             value = static_cast<const T&>(from).*MEMBER;
                             if constexpr (requires { Codec<F>::Repoint(value, map); }) Codec<F>::Repoint(value, map);
                         }});
        return *this;
    }
    template <auto METHOD> Describe& On(std::string_view name)
    {
        using M = MemberOf<decltype(METHOD)>;
        m_type.AddMessage({name, [](Component& object, [[maybe_unused]] const Value& argument) {
                               auto call = [&]() -> decltype(auto) {
                                   if constexpr (std::is_void_v<typename M::Argument>)
                                       return (static_cast<T&>(object).*METHOD)();
                                   else
                                       return (static_cast<T&>(object).*METHOD)(FromValue<typename M::Argument>(argument));
                               };
                               if constexpr (std::same_as<typename M::Result, Task>)
                                   object.StartTask(call());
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
