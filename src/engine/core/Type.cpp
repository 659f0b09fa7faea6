#include "engine/core/Type.h"
#include <algorithm>
#include <cxxabi.h>
#include <deque>
#include <mutex>
#include <stdexcept>
#include <unordered_map>

namespace engine {

struct Table {
    std::mutex m_lock;
    std::deque<Type> m_types;
    std::unordered_map<std::string_view, Type*> m_byName; // read-only once sealed
    std::unordered_map<const std::type_info*, Type*> m_byClass;
    bool m_sealed = false;
};
static Table& GetTable()
{
    static Table g_table;
    return g_table;
}

// The compiler's own record of a class knows its bases and interfaces.
static void CollectBases(const std::type_info& info, ptrdiff_t offset, std::vector<Type::Base>& bases)
{
    bases.push_back({&info, offset});
    if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&info))
        CollectBases(*single->__base_type, offset, bases);
    else if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&info))
        for (unsigned i = 0; i < several->__base_count; ++i)
            if (!several->__base_info[i].__is_virtual_p())
                CollectBases(*several->__base_info[i].__base_type, offset + several->__base_info[i].__offset(), bases);
}

static void Inherit(Type& type, const Table& table)
{
    for (const Type::Base& base : type.m_bases) {
        auto found = table.m_byClass.find(base.m_info);
        if (found == table.m_byClass.end() || found->second == &type) continue;
        for (const Field& field : found->second->m_fields)
            if (!type.FindField(field.m_name)) type.m_fields.push_back(field);
        for (const Message& message : found->second->m_messages)
            if (std::ranges::find(type.m_messages, message.m_name, &Message::m_name) == type.m_messages.end())
                type.m_messages.push_back(message);
        if (!type.m_order) type.m_order = found->second->m_order;
    }
}

Type& Type::Add(const std::type_info& info, uint32_t calls, Make_t make)
{
    Table& table = GetTable();
    std::lock_guard lock(table.m_lock);
    Type& type = table.m_types.emplace_back();
    type.m_info = &info;
    type.m_name = info.name();
    type.m_calls = calls;
    type.m_make = make;
    CollectBases(info, 0, type.m_bases);
    const ptrdiff_t component = std::ranges::find(type.m_bases, &typeid(Component), &Base::m_info)->m_offset;
    for (Base& base : type.m_bases) base.m_offset -= component;
    if (table.m_sealed) Inherit(type, table); // a class without a description, met late
    return type;
}

void Type::Seal()
{
    Table& table = GetTable();
    std::lock_guard lock(table.m_lock);
    if (table.m_sealed) return;
    for (Type& type : table.m_types) {
        table.m_byClass[type.m_info] = &type;
        if (!table.m_byName.emplace(type.m_name, &type).second)
            throw std::logic_error("two classes are described as " + std::string(type.m_name));
    }
    for (Type& type : table.m_types) Inherit(type, table); // a base that has inherited already only adds what is found anyway
    table.m_sealed = true;
}

const Type* Type::Find(std::string_view name)
{
    const Table& table = GetTable();
    auto found = table.m_byName.find(name);
    return found == table.m_byName.end() ? nullptr : found->second;
}

const Field* Type::FindField(std::string_view name) const
{
    auto found = std::ranges::find(m_fields, name, &Field::m_name);
    return found == m_fields.end() ? nullptr : &*found;
}

std::unique_ptr<Component> Type::Make() const
{
    if (!m_make) throw std::logic_error("cannot be made: " + std::string(m_name));
    return m_make();
}

}
