/*
 * Keeps flags in a growing list and turns them into bytes and back. Bytes are always whole, so 3
 * flags come back as 8, the added ones false.
 */
#include "foundation/serialiser/BitField.h"

namespace ZT {

static size_t Checked(int index)
{
    if (index < 0) throw std::out_of_range("a flag below 0");
    return size_t(index);
}

// Checked runs first, so an index below 0 throws instead of counting as beyond the end.
bool BitField::Get(int index) const { return Checked(index) < m_bits.size() && m_bits[size_t(index)]; }

void BitField::Set(int index, bool set)
{
    if (Checked(index) >= m_bits.size()) m_bits.resize(size_t(index) + 1);
    m_bits[size_t(index)] = set;
}

engine::Value BitField::Write() const
{
    const engine::Value bytes = engine::Value::NewList();
    for (size_t first = 0; first < std::max<size_t>(m_bits.size(), 1); first += 8) { // an empty field is one byte too
        uint8_t byte = 0;
        // Flags 0 and 2 give 0x80 and 0x20, together 0xA0. Places past the end stay 0.
        for (size_t i = 0; i < 8; ++i)
            if (first + i < m_bits.size() && m_bits[first + i]) byte |= uint8_t(0x80 >> i);
        bytes.Add(byte);
    }
    return bytes;
}

void BitField::Read(const engine::Value& bytes)
{
    std::vector<bool> bits;
    bits.reserve(bytes.Size() * 8);
    for (const engine::Value& item : bytes.Items()) {
        const uint8_t byte = item.To<uint8_t>();
        for (int i = 0; i < 8; ++i) bits.push_back(byte & (0x80 >> i));
    }
    // Replaced only after all items are converted, so a conversion that throws leaves the old
    // flags.
    m_bits = std::move(bits);
}

}
