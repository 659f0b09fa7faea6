#pragma once
// Callbacks. An Action is one: a target and its method. An Event calls many, in the order in which they were added.
#include "engine/core/Blocks.h"
#include "engine/core/Object.h"
#include "engine/core/Scratch.h"
#include <cstring>
#include <memory>
#include <vector>

namespace engine {

template <class... Args> class Action {
public:
    Action() = default;
    Action(std::nullptr_t) {}
    // Two of these are equal when target and method are.
    template <class T, class M> Action(T* target, void (M::*method)(Args...)) : m_target(static_cast<M*>(target))
    {
        static_assert(sizeof method <= sizeof m_method);
        std::memcpy(m_method, &method, sizeof method);
        TieTo(target);
        m_call = [](const Action& action, Args... args) {
            void (M::*called)(Args...);
            std::memcpy(&called, action.m_method, sizeof called);
            (static_cast<M*>(action.m_target)->*called)(static_cast<Args>(args)...);
        };
    }
    // Copies of one of these are equal.
    template <class F>
        requires(std::invocable<F&, Args...> && !std::same_as<std::remove_cvref_t<F>, Action>)
    Action(F function) : m_function(std::allocate_shared<F>(FromBlocks<F>(), std::move(function)))
    {
        m_target = m_function.get();
        m_call = [](const Action& action, Args... args) { (*static_cast<F*>(action.m_target))(static_cast<Args>(args)...); };
    }
    // As above, and does nothing once the owner has ended.
    template <class F>
        requires std::invocable<F&, Args...>
    Action(const Object* owner, F function) : Action(std::move(function))
    {
        TieTo(owner);
    }

    explicit operator bool() const { return m_call && (!m_isTied || Lives::Find(m_owner)); }
    void operator()(Args... args) const
    {
        if (!*this) return;
        const std::shared_ptr<void> held = m_function; // it may replace itself
        m_call(*this, static_cast<Args>(args)...);
    }
    bool operator==(const Action& other) const
    {
        return m_call == other.m_call && m_target == other.m_target && m_owner == other.m_owner &&
               !std::memcmp(m_method, other.m_method, sizeof m_method);
    }

private:
    template <class T> void TieTo(const T* target)
    {
        if constexpr (std::convertible_to<const T*, const Object*>) {
            m_isTied = true;
            if (target) m_owner = static_cast<const Object*>(target)->Id();
        }
    }
    void (*m_call)(const Action&, Args...) = nullptr;
    void* m_target = nullptr;
    char m_method[16] = {};
    LifeId m_owner;
    bool m_isTied = false;
    std::shared_ptr<void> m_function;
};

// Handlers may add and remove handlers, themselves too, while it runs: an added one is called from the next time on. What one throws
// reaches whoever raised the event, and those behind it aren't called.
template <class... Args> class Event {
public:
    using Handler = Action<Args...>;
    void Add(Handler handler)
    {
        if (m_handlers.size() == m_handlers.capacity()) DropEnded(); // many events are heard for hours and never raised
        m_handlers.push_back(std::allocate_shared<Handler>(FromBlocks<Handler>(), std::move(handler)));
    }
    template <class T, class M> void Add(T* target, void (M::*method)(Args...)) { Add(Handler(target, method)); }
    template <class F>
    void Add(const Object* owner, F function)
        requires std::invocable<F&, Args...>
    {
        Add(Handler(owner, std::move(function)));
    }
    void Remove(const Handler& handler) // the one added last
    {
        for (size_t i = m_handlers.size(); i-- > 0;) {
            if (!(*m_handlers[i] == handler)) continue;
            *m_handlers[i] = {};
            m_handlers.erase(m_handlers.begin() + ptrdiff_t(i));
            return;
        }
    }
    template <class T, class M> void Remove(T* target, void (M::*method)(Args...)) { Remove(Handler(target, method)); }
    void Clear()
    {
        for (auto& handler : m_handlers) *handler = {};
        m_handlers.clear();
    }
    bool IsEmpty() const
    {
        for (auto& handler : m_handlers)
            if (*handler) return false;
        return true;
    }
    void operator()(Args... args)
    {
        DropEnded();
        const Scratch<std::shared_ptr<Handler>> called(m_handlers); // the event itself may end meanwhile
        for (auto& handler : called) {
            const Handler held = *handler; // none when it was removed meanwhile
            held(args...);
        }
    }

private:
    void DropEnded()
    {
        std::erase_if(m_handlers, [](auto& handler) { return !*handler; });
    }
    std::vector<std::shared_ptr<Handler>, FromBlocks<std::shared_ptr<Handler>>> m_handlers;
};

}
