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
    Packed(T* place, size_t capacity) : m_data(place), m_capacity(uint32_t(capacity)), m_isLent(1) {} // until it grows beyond the place
    Packed(const Packed&) = delete;
    ~Packed()
    {
        Clear();
        if (!m_isLent) std::free(m_data);
    }
    T* begin() const { return m_data; }
    T* end() const { return m_data + m_size; }
    T& operator[](size_t i) const { return m_data[i]; }
    uint32_t Size() const { return m_size; }

    void Reserve(size_t capacity)
    {
        if (capacity <= m_capacity) return;
        if (capacity >= 1u << 31) throw std::bad_alloc();
        void* grown = std::realloc(m_isLent ? nullptr : static_cast<void*>(m_data), capacity * sizeof(T));
        if (!grown) throw std::bad_alloc();
        if (m_isLent && m_size) std::memcpy(grown, static_cast<const void*>(m_data), m_size * sizeof(T));
        m_data = static_cast<T*>(grown);
        m_capacity = uint32_t(capacity);
        m_isLent = 0;
    }
    template <class... A> T& Add(A&&... arguments)
    {
        if (m_size == m_capacity) [[unlikely]] {
            T item(std::forward<A>(arguments)...); // it may lie in this very array
            Reserve(m_capacity ? size_t(m_capacity) * 2 : 8);
            return *new (m_data + m_size++) T(std::move(item));
        }
        return *new (m_data + m_size++) T(std::forward<A>(arguments)...);
    }
    T& Insert(size_t i, T item)
    {
        Add();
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

    // Moves the last elements of another array to the end of this one. Without room of its own it takes over the memory of them all.
    void TakeLast(Packed& from, size_t count)
    {
        if (!count) return;
        if (!m_capacity && count == from.m_size && !from.m_isLent) {
            m_data = std::exchange(from.m_data, nullptr);
            m_size = std::exchange(from.m_size, 0);
            m_capacity = from.m_capacity;
            m_isLent = from.m_capacity = 0;
            return;
        }
        Reserve(m_size + count);
        from.m_size -= uint32_t(count);
        std::memcpy(static_cast<void*>(m_data + m_size), from.m_data + from.m_size, count * sizeof(T));
        m_size += uint32_t(count);
    }

private:
    T* m_data = nullptr;
    uint32_t m_size = 0;
    uint32_t m_capacity : 31 = 0;
    uint32_t m_isLent : 1 = 0;
};

}
