#pragma once
// What reads as a static variable but is one value for each world, made when it is first used there:
//     static const WorldLocal<std::vector<Ref<Lamp>>> g_lamps;
//     g_lamps->push_back(this);
#include <cstdint>
#include <vector>

namespace engine {

class WorldLocals {
public:
    struct Slot {
        void* m_value = nullptr;
        void (*m_destroy)(void*) = nullptr;
    };
    ~WorldLocals(); // in reverse order of creation; a value that a destructor makes anew goes as well
    void* Find(uint32_t index) const { return index < m_slots.size() ? m_slots[index].m_value : nullptr; }
    void Add(uint32_t index, Slot slot);

private:
    std::vector<Slot> m_slots;
    std::vector<uint32_t> m_created;
};
extern constinit thread_local WorldLocals* t_locals; // of the thread's current world
uint32_t NextWorldLocal();

template <class T> class WorldLocal {
public:
    T& Get() const
    {
        WorldLocals& locals = *t_locals;
        if (void* value = locals.Find(m_index)) [[likely]]
            return *static_cast<T*>(value);
        T* value = new T();
        locals.Add(m_index, {value, [](void* held) { delete static_cast<T*>(held); }});
        return *value;
    }
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }

private:
    const uint32_t m_index = NextWorldLocal();
};

}
