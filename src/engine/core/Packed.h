#pragma once
// An array that moves its elements as bytes, which values allow: growing it or taking over a row of values touches no counts.
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace engine {

template <class T> class Packed {
public:
    Packed() = default;
    Packed(const Packed&) = delete;
    ~Packed()
    {
        Clear();
        std::free(m_data);
    }
    T* begin() const { return m_data; }
    T* end() const { return m_data + m_size; }
    T& operator[](size_t i) const { return m_data[i]; }
    uint32_t Size() const { return m_size; }

    void Reserve(size_t capacity)
    {
        if (capacity <= m_capacity) return;
        void* grown = std::realloc(static_cast<void*>(m_data), capacity * sizeof(T));
        if (!grown) throw std::bad_alloc();
        m_data = static_cast<T*>(grown);
        m_capacity = uint32_t(capacity);
    }
    T& Add(T item)
    {
        if (m_size == m_capacity) [[unlikely]]
            Reserve(m_capacity ? size_t(m_capacity) * 2 : 8);
        return *new (m_data + m_size++) T(std::move(item));
    }
    T& Insert(size_t i, T item)
    {
        Add(T());
        std::memmove(static_cast<void*>(m_data + i + 1), m_data + i, (m_size - 1 - i) * sizeof(T));
        return *new (m_data + i) T(std::move(item));
    }
    void Remove(size_t i, size_t count = 1)
    {
        for (size_t at = i; at < i + count; ++at) m_data[at].~T();
        m_size -= uint32_t(count);
        std::memmove(static_cast<void*>(m_data + i), m_data + i + count, (m_size - i) * sizeof(T));
    }
    void Clear()
    {
        while (m_size) m_data[--m_size].~T();
    }

    // Moves the last elements of another array to the end of this one.
    void TakeLast(Packed& from, size_t count)
    {
        if (!count) return;
        Reserve(m_size + count);
        from.m_size -= uint32_t(count);
        std::memcpy(static_cast<void*>(m_data + m_size), from.m_data + from.m_size, count * sizeof(T));
        m_size += uint32_t(count);
    }

private:
    T* m_data = nullptr;
    uint32_t m_size = 0, m_capacity = 0;
};

}
