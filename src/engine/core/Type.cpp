#include "engine/core/Type.h"
#include <cxxabi.h>
#include <deque>
#include <mutex>

namespace engine {

struct TypeTable {
    std::mutex m_lock;
    std::deque<Type> m_types;
    std::unordered_map<std::string_view, Type*> m_byName; // read-only once sealed
    std::unordered_map<const std::type_info*, Type*> m_byClass;
    bool m_isSealed = false;
};
static TypeTable& GetTable()
{
    static TypeTable g_table;
    return g_table;
}

static std::string ReadableName(const std::type_info& info)
{
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(info.name(), nullptr, nullptr, &status), std::free);
    std::string name = text ? text.get() : info.name();
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
}

// The compiler's own record of a class knows its bases and interfaces.
static void CollectBases(const std::type_info& info, ptrdiff_t offset, std::vector<Type::Base>& bases)
{
    bases.push_back({&info, offset});
    if (auto* single = dynamic_cast<const abi::__si_class_type_info*>(&info)) CollectBases(*single->__base_type, offset, bases);
    if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&info))
        for (unsigned i = 0; i < several->__base_count; ++i)
            if (!several->__base_info[i].__is_virtual_p())
                CollectBases(*several->__base_info[i].__base_type, offset + several->__base_info[i].__offset(), bases);
}

static void Inherit(Type& type, const TypeTable& table)
{
    for (const Type::Base& base : type.m_bases) {
        const auto found = table.m_byClass.find(base.m_info);
        if (found == table.m_byClass.end() || found->second == &type) continue;
        const Type& from = *found->second;
        // A base may have inherited already: only what it describes itself lies at its own start.
        for (Field field : from.m_fields)
            if (!type.FindField(field.m_name)) {
                field.m_offset += base.m_offset - from.m_bases[0].m_offset;
                type.m_fields.push_back(field);
            }
        for (Message message : from.m_messages)
            if (!type.FindMessage(message.m_name)) {
                message.m_offset += base.m_offset - from.m_bases[0].m_offset;
                type.m_messages.push_back(message);
            }
        for (const Type* required : from.m_required)
            if (std::ranges::find(type.m_required, required) == type.m_required.end()) type.m_required.push_back(required);
        if (!type.m_order) type.m_order = from.m_order;
    }
}

Type& Type::Add(const std::type_info& info, uint32_t calls, Maker_t make)
{
    TypeTable& table = GetTable();
    std::lock_guard lock(table.m_lock);
    Type& type = table.m_types.emplace_back();
    type.m_info = &info;
    type.m_name = ReadableName(info);
    type.m_calls = calls;
    type.m_make = make;
    CollectBases(info, 0, type.m_bases);
    const auto component = std::ranges::find(type.m_bases, &typeid(Component), &Base::m_info);
    if (component != type.m_bases.end()) {
        const ptrdiff_t place = component->m_offset;
        for (Base& base : type.m_bases) base.m_offset -= place;
    }
    if (table.m_isSealed) Inherit(type, table); // a class without a description, met late
    return type;
}

void Type::Seal()
{
    TypeTable& table = GetTable();
    std::lock_guard lock(table.m_lock);
    if (table.m_isSealed) return;
    for (Type& type : table.m_types) {
        table.m_byClass[type.m_info] = &type;
        for (Field& field : type.m_fields) field.m_offset = type.m_bases[0].m_offset;
        for (Message& message : type.m_messages) message.m_offset = type.m_bases[0].m_offset;
        if (!table.m_byName.emplace(type.m_name, &type).second) throw std::logic_error("two classes are described as " + type.m_name);
    }
    for (Type& type : table.m_types) Inherit(type, table);
    table.m_isSealed = true;
}

const Type* Type::Find(std::string_view name)
{
    const TypeTable& table = GetTable();
    const auto found = table.m_byName.find(name);
    return found == table.m_byName.end() ? nullptr : found->second;
}

const Type* Type::Find(const std::type_info& info)
{
    const TypeTable& table = GetTable();
    const auto found = table.m_byClass.find(&info);
    return found == table.m_byClass.end() ? nullptr : found->second;
}

std::vector<const Type*> Type::All()
{
    std::vector<const Type*> all;
    for (const auto& [name, type] : GetTable().m_byName) all.push_back(type);
    return all;
}

std::string Type::Meant(std::string_view name, const std::type_info& base)
{
    const auto last = [](std::string_view path) { return path.substr(path.rfind('.') + 1); };
    for (const Type* type : All())
        if (last(type->m_name) == last(name) && type->Is(base)) return fmt::format(" (there is {})", type->m_name);
    return {};
}

const Field* Type::FindField(std::string_view name) const
{
    const auto found = std::ranges::find(m_fields, name, &Field::m_name);
    return found == m_fields.end() ? nullptr : &*found;
}

const Message* Type::FindMessage(std::string_view name) const
{
    const auto found = std::ranges::find(m_messages, name, &Message::m_name);
    return found == m_messages.end() ? nullptr : &*found;
}

bool Type::Is(const std::type_info& wanted) const { return std::ranges::find(m_bases, &wanted, &Base::m_info) != m_bases.end(); }

void Type::ThrowCannotMake() const { throw std::logic_error("cannot be made: " + m_name); }

}
