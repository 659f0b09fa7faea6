#pragma once
// Moves data classes to and from JSON. A class names each of its fields once; the same operation reads when it is handed a DictReader and
// writes when it is handed a DictWriter:
//
//     void HeroDefinition::Serialise(ZT::DictSerialiser& serialiser)
//     {
//         serialiser.Serialise("id", m_id);
//         serialiser.Serialise("element", m_element); // an enumeration with ENUM_NAMES travels by name
//         serialiser.Serialise("ranks", m_ranks);     // a list or a map of simple values, of records, or of std::shared_ptr to records
//         if (serialiser.IsReading()) UpdatePower();
//     }
//
// Reading leaves a field as it was when its key is missing. Data of the wrong kind is reported through Assert; where there is nothing to go
// on with, and where a value can't be converted, a ValueError leaves the whole read.
#include "engine/core/Value.h"
#include "foundation/serialiser/BitField.h"
#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

using engine::Value;
class DictSerialiser;

template <class T>
concept SerialisableRecord = requires(T& record, DictSerialiser& serialiser) { record.Serialise(serialiser); };
template <class T>
concept SerialisableMap = requires { typename T::mapped_type; };

class DictSerialiser {
public:
    // What a class derives from when others hold it without knowing which it is. For everything else, having the operation is enough.
    class SimpleSerializable {
    public:
        virtual ~SimpleSerializable() = default;
        virtual void Serialise(DictSerialiser& serialiser) = 0;
    };

    DictSerialiser(const DictSerialiser&) = delete;
    bool IsReading() const { return !m_isWriting; }
    bool IsWriting() const { return m_isWriting; }

    // Makes the object under the key the current one. A reader answers whether the key was there; Pop follows in every case.
    bool Push(std::string_view id);
    void Pop();
    Value GetHashtable() const { return Current(); } // the current object itself, not a copy
    Value GetHashtable(std::string_view id);

    // Fields
    void Serialise(std::string_view id, bool& field);
    void Serialise(std::string_view id, int32_t& field);
    void Serialise(std::string_view id, uint32_t& field);
    void Serialise(std::string_view id, int64_t& field);
    void Serialise(std::string_view id, float& field);
    void Serialise(std::string_view id, double& field);
    void Serialise(std::string_view id, std::string& field);
    void Serialise(std::string_view id, engine::Color& field);
    void Serialise(std::string_view id, engine::Vector2& field);
    void Serialise(std::string_view id, engine::Vector3& field);
    void Serialise(std::string_view id, engine::Quaternion& field);
    void Serialise(std::string_view id, BitField& field);
    void Serialise(std::string_view id, Value& raw); // whatever it is; the tree's own list or object
    template <engine::NamedEnum E> void Serialise(std::string_view id, E& field) { SerialiseEnum(id, field, true); }
    template <SerialisableRecord T> void Serialise(std::string_view id, T& record); // into the record that is there
    template <SerialisableRecord T> void Serialise(std::string_view id, std::shared_ptr<T>& record);
    template <std::invocable<DictSerialiser&> F> void Serialise(std::string_view id, F&& fields); // inside the object under the key
    template <class T> void Serialise(std::string_view id, std::vector<T>& list);
    template <SerialisableMap M> void Serialise(std::string_view id, M& map);

    // A field that is always read, but left out of what is written unless it is set.
    template <class T> void SerialiseIf(bool isSet, std::string_view id, T& field)
    {
        if (isSet || IsReading()) Serialise(id, field);
    }

    // An enumeration by name. What is no name leaves the field as it was; Serialise logs it, this only when asked to.
    template <engine::NamedEnum E> void SerialiseEnum(std::string_view id, E& field, bool throwParsingErrors = false);
    template <engine::NamedEnum E> void SerialiseEnum(std::string_view id, std::vector<E>& list) { Serialise(id, list); }

    // Lists and maps whose elements are converted by functions: `read` makes an element from a Value, `write` a Value from an element.
    // Where the tree's list holds null, an array's element is left at nothing, 0 or false; a list hands the null to `read`.
    template <class T, class R, class W> void SerialiseList(std::string_view id, std::vector<T>& list, R&& read, W&& write);
    template <class T, class R, class W> void SerialiseArray(std::string_view id, std::vector<T>& array, R&& read, W&& write);
    template <class T> void SerialiseArray(std::string_view id, std::vector<T>& array);
    template <SerialisableMap M, class R, class W> void SerialiseHashtable(std::string_view id, M& map, R&& read, W&& write);

    // A list of records that travels as an object with a key for each. Reading empties the list even when the key is missing. The first
    // form takes the key from what the record writes under `itemIdVariable`; in the second the functions get it from a record and give it
    // to one.
    template <class T> void SerialiseAsDict(std::string_view id, std::string_view itemIdVariable, std::vector<T>& list);
    template <class T, class G, class S> void SerialiseAsDict(std::string_view id, std::vector<T>& list, G&& getId, S&& setId);

    // Conversions of single elements
    static int32_t StaticCastInt(const Value& value) { return value.ToInt32(); }
    static float StaticCastFloat(const Value& value) { return value.ToFloat(); }
    static bool StaticCastBool(const Value& value) { return value.ToBool(); }
    static std::string StaticCastString(const Value& value) { return value.ToText(); }
    template <engine::NamedEnum E> static E StaticCastEnum(const Value& text); // nothing but text
    template <class T> static T ConvertType(const Value& value);               // keys and values of maps; null is no number
    template <class T> static T GenericRead(const Value& value);               // a record, or a std::shared_ptr to a new one
    template <class T> static Value GenericWrite(const T& record);

protected:
    DictSerialiser(bool isWriting, Value root);
    ~DictSerialiser() = default;

    // Makes an object the current one for as long as it lives; anything else counts as an empty object.
    class Level {
    public:
        Level(DictSerialiser& serialiser, const Value& object);
        ~Level();
        Level(const Level&) = delete;

    private:
        DictSerialiser& m_serialiser;
        const size_t m_depth;
    };

    const Value& Current() const;
    void SetRoot(Value root);
    const Value* FindList(std::string_view id) const; // none when the key is missing; anything but a list is reported and thrown

private:
    template <class T> void SerialiseSimple(std::string_view id, T& field);
    template <class T> void SerialiseNumbers(std::string_view id, T& field);
    int32_t SerialiseEnum(std::string_view id, const engine::EnumTable& type, int32_t number, bool throwParsingErrors);
    const Value* FindObject(std::string_view id) const; // none when the key is missing; anything but an object is reported
    static int32_t ParseName(const engine::EnumTable& type, std::string_view name);
    [[noreturn]] static void Fail(std::string_view id, std::string_view what);

    template <class T> static constexpr bool IS_SHARED = false;
    template <class T> static constexpr bool IS_SHARED<std::shared_ptr<T>> = true;
    template <class T> static auto& RecordOf(const T& item);
    template <class T, class F> static T NewRecord(F&& fill);
    template <class T> T ReadElement(const Value& value);
    template <class T> Value WriteElement(const T& element);
    template <class T> static std::string KeyText(const T& key);

    const Value* Find(std::string_view id) const { return Current().Find(id, m_guess); }

    std::vector<Value> m_stack; // the last one is current
    mutable size_t m_guess = 0; // where the next field probably lies: they are mostly read in the order of writing
    const bool m_isWriting;
};

template <SerialisableRecord T> void DictSerialiser::Serialise(std::string_view id, T& record)
{
    Serialise(id, [&record](DictSerialiser& serialiser) { record.Serialise(serialiser); });
}

template <SerialisableRecord T> void DictSerialiser::Serialise(std::string_view id, std::shared_ptr<T>& record)
{
    if (m_isWriting || Current().Contains(id)) Serialise(id, RecordOf(record));
}

template <std::invocable<DictSerialiser&> F> void DictSerialiser::Serialise(std::string_view id, F&& fields)
{
    const Value* object = m_isWriting ? &Current().Set(id, Value::NewObject()) : FindObject(id);
    if (!object) return;
    Level level(*this, *object);
    fields(*this);
}

template <class T> void DictSerialiser::Serialise(std::string_view id, std::vector<T>& list)
{
    SerialiseList(
        id, list, [this](const Value& value) { return ReadElement<T>(value); }, [this](const T& element) { return WriteElement(element); });
}

template <SerialisableMap M> void DictSerialiser::Serialise(std::string_view id, M& map)
{
    using T = typename M::mapped_type;
    const auto read = [&](const Value& value) {
        constexpr bool isSimple = std::is_arithmetic_v<T> || std::same_as<T, std::string> || std::is_enum_v<T>;
        constexpr bool isCount = std::same_as<typename M::key_type, std::string> && std::same_as<T, int32_t>; // null is 0
        if constexpr (isSimple && !isCount)
            return ConvertType<T>(value);
        else
            return ReadElement<T>(value);
    };
    SerialiseHashtable(id, map, read, [this](const T& element) { return WriteElement(element); });
}

template <engine::NamedEnum E> void DictSerialiser::SerialiseEnum(std::string_view id, E& field, bool throwParsingErrors)
{
    field = E(SerialiseEnum(id, engine::EnumTable::Of<E>(), int32_t(field), throwParsingErrors));
}

template <class T, class R, class W> void DictSerialiser::SerialiseList(std::string_view id, std::vector<T>& list, R&& read, W&& write)
{
    if (m_isWriting) {
        const Value values = Value::NewListFor(list.size());
        for (const T& element : list) values.Add(write(element));
        Current().Set(id, values);
    } else if (const Value* found = FindList(id)) {
        const Value values = *found;
        std::vector<T> all; // an element that can't be read leaves the list as it was
        all.reserve(values.Size());
        for (const Value& value : values.Items()) all.push_back(read(value));
        list = std::move(all);
    }
}

template <class T, class R, class W> void DictSerialiser::SerialiseArray(std::string_view id, std::vector<T>& array, R&& read, W&& write)
{
    SerialiseList(
        id, array, [&](const Value& value) { return value.IsNull() ? T() : T(read(value)); },
        [&](const T& element) {
            if constexpr (IS_SHARED<T>)
                if (!element) return Value();
            return Value(write(element));
        });
}

template <class T> void DictSerialiser::SerialiseArray(std::string_view id, std::vector<T>& array)
{
    SerialiseArray(
        id, array, [this](const Value& value) { return ReadElement<T>(value); },
        [this](const T& element) { return WriteElement(element); });
}

template <SerialisableMap M, class R, class W> void DictSerialiser::SerialiseHashtable(std::string_view id, M& map, R&& read, W&& write)
{
    if (m_isWriting) {
        const Value object = Value::NewObject();
        for (const auto& [key, element] : map) object.Set(KeyText(key), write(element));
        Current().Set(id, object);
    } else if (const Value* found = Current().Find(id)) {
        const Value object = *found;
        M all;
        for (const auto& [key, value] : object.Entries()) all[ConvertType<typename M::key_type>(key)] = read(value);
        map = std::move(all);
    }
}

template <class T> void DictSerialiser::SerialiseAsDict(std::string_view id, std::string_view itemIdVariable, std::vector<T>& list)
{
    if (m_isWriting) {
        const Value object = Value::NewObject();
        for (const T& item : list) {
            const Value written = WriteElement(item);
            const Value& key = written[itemIdVariable];
            if (!key.IsText() || object.Contains(key.AsText())) Fail(id, "an item has no key of its own");
            object.Set(key.AsText(), written);
        }
        Current().Set(id, object);
    } else {
        list.clear();
        const Value object = Current()[id];
        for (const auto& [key, value] : object.Entries()) list.push_back(ReadElement<T>(value));
    }
}

template <class T, class G, class S> void DictSerialiser::SerialiseAsDict(std::string_view id, std::vector<T>& list, G&& getId, S&& setId)
{
    if (m_isWriting) {
        const Value object = Value::NewObject();
        for (const T& item : list) object.Set(KeyText(getId(RecordOf(item))), WriteElement(item));
        Current().Set(id, object);
    } else {
        list.clear();
        const Value object = Current()[id];
        for (const auto& [key, value] : object.Entries())
            list.push_back(NewRecord<T>([&](auto& record) {
                setId(record, std::string(key));
                Level level(*this, value);
                record.Serialise(*this);
            }));
    }
}

template <engine::NamedEnum E> E DictSerialiser::StaticCastEnum(const Value& text)
{
    if (!text.IsText()) throw engine::ValueError("the name of an enumeration was expected");
    return E(ParseName(engine::EnumTable::Of<E>(), text.AsText()));
}

template <class T> T DictSerialiser::ConvertType(const Value& value)
{
    if constexpr (std::same_as<T, std::string>) {
        if (value.IsList() || value.IsObject()) throw engine::ValueError("a text was expected");
        return value.ToText();
    } else {
        if (value.IsNull()) throw engine::ValueError("a value was expected, not null");
        if constexpr (engine::NamedEnum<T>)
            return T(ParseName(engine::EnumTable::Of<T>(), value.ToText()));
        else
            return value.To<T>();
    }
}

template <class T> T DictSerialiser::GenericRead(const Value& value)
{
    DictSerialiser reader(false, value);
    return reader.ReadElement<T>(value);
}

template <class T> Value DictSerialiser::GenericWrite(const T& record)
{
    DictSerialiser writer(true, Value());
    return writer.WriteElement(record);
}

// The record itself, also of a std::shared_ptr. Records that are only written may be const.
template <class T> auto& DictSerialiser::RecordOf(const T& item)
{
    if constexpr (IS_SHARED<T>) {
        if (!item) throw engine::ValueError("there is no record");
        return const_cast<std::remove_const_t<typename T::element_type>&>(*item);
    } else
        return const_cast<T&>(item);
}

template <class T, class F> T DictSerialiser::NewRecord(F&& fill)
{
    if constexpr (IS_SHARED<T>) {
        auto record = std::make_shared<std::remove_const_t<typename T::element_type>>();
        fill(*record);
        return record;
    } else {
        T record{};
        fill(record);
        return record;
    }
}

template <class T> T DictSerialiser::ReadElement(const Value& value)
{
    if constexpr (SerialisableRecord<T> || IS_SHARED<T>)
        return NewRecord<T>([&](auto& record) {
            Level level(*this, value);
            record.Serialise(*this);
        });
    else if constexpr (engine::NamedEnum<T>)
        return StaticCastEnum<T>(value);
    else if constexpr (std::same_as<T, Value>)
        return value;
    else
        return value.To<T>();
}

template <class T> Value DictSerialiser::WriteElement(const T& element)
{
    if constexpr (SerialisableRecord<T> || IS_SHARED<T>) {
        const Value object = Value::NewObject();
        Level level(*this, object);
        RecordOf(element).Serialise(*this);
        return object;
    } else if constexpr (engine::NamedEnum<T>)
        return engine::EnumText(element);
    else
        return Value(element);
}

template <class T> std::string DictSerialiser::KeyText(const T& key) { return Value(key).ToText(); }

}
