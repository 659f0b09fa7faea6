#pragma once
// What can be referred to weakly, and the reference itself.
#include <concepts>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>

namespace engine {

// One entry of the table that references look into. Entries are never given back to the system, so a reference may outlive its world.
struct Life {
    void* m_target = nullptr;
    uint32_t m_generation = 1;
    uint32_t m_mark = 0; // scratch of a copy that is being made
};

struct LifeId {
    uint32_t m_index = 0, m_generation = 0;
    bool operator==(const LifeId&) const = default;
};

class Lives {
public:
    static constexpr uint32_t CHUNK = 4096;
    static Life& At(uint32_t index) { return g_chunks[index / CHUNK][index % CHUNK]; }
    static void* Find(LifeId id)
    {
        Life& life = At(id.m_index);
        return life.m_generation == id.m_generation ? life.m_target : nullptr;
    }
    static LifeId Take(void* target); // from the current world's share
    static void End(LifeId id);
    static uint32_t TakeChunk(); // any thread
    static void GiveBackChunk(uint32_t chunk);

private:
    static Life* g_chunks[CHUNK];
};

class Object {
public:
    Object() : m_id(Lives::Take(this)) {}
    Object(const Object&) = delete;
    virtual ~Object() { End(); }
    LifeId Id() const { return m_id; }
    bool HasEnded() const { return !Lives::Find(m_id); }

protected:
    void End()
    {
        if (Lives::Find(m_id)) Lives::End(m_id);
    } // references are empty from here on; the memory may go later
private:
    friend class World;
    LifeId m_id;
};

[[noreturn]] void ThrowEmptyReference(std::string_view function);

// What one object keeps of another, also as an interface: a pointer that becomes empty once its target has ended. Using an empty one, with
// -> or *, throws.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* target) : m_target(target)
    {
        if (!target) return;
        if constexpr (std::convertible_to<U*, const Object*>)
            m_id = static_cast<const Object*>(target)->Id();
        else
            m_id = dynamic_cast<const Object*>(target)->Id(); // an interface of a component
    }
    Ref(T* target, const Object* owner) : m_target(target)
    {
        if (target) m_id = owner->Id();
    }
    T* Get() const { return Lives::At(m_id.m_index).m_generation == m_id.m_generation ? m_target : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const
    {
        T* target = Get();
        if (!target) [[unlikely]]
            ThrowEmptyReference(__PRETTY_FUNCTION__);
        return target;
    }
    T& operator*() const { return *operator->(); }
    LifeId Id() const { return m_id; }
    // The same place in another object of the same class.
    void MoveTo(Object* copy, const Object* original)
    {
        m_target = reinterpret_cast<T*>(reinterpret_cast<char*>(copy) +
                                        (reinterpret_cast<const char*>(m_target) - reinterpret_cast<const char*>(original)));
        m_id = copy->Id();
    }

private:
    T* m_target = nullptr;
    LifeId m_id;
};

}
