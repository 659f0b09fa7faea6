#include "engine/core/Value.h"
#include "engine/core/Json.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

namespace engine {

enum class eColour { Red, Blue = 5 };
ENUM_NAMES(eColour, Red, Blue);

static_assert(sizeof(Value) == 16);

// The value that a conversion gives as text, or "error".
template <class T> static std::string Converted(const Value& value)
{
    try {
        return Value(value.To<T>()).ToText();
    } catch (const ValueError&) {
        return "error";
    }
}

TEST(Value, Conversions)
{
    struct Case {
        Value m_value;
        const char *m_bool, *m_int32, *m_uint32, *m_int64, *m_float, *m_double, *m_text;
    };
    const char* error = "error";
    const Case cases[] = {
        {nullptr, "False", "0", "0", "0", "0", "0", ""},
        {true, "True", "1", "1", "1", "1", "1", "True"},
        {uint8_t(200), "True", "200", "200", "200", "200", "200", "200"},
        {-7, "True", "-7", error, "-7", "-7", "-7", "-7"},
        {4000000000u, "True", error, "4000000000", "4000000000", "4E+09", "4000000000", "4000000000"},
        {INT64_MIN, "True", error, error, "-9223372036854775808", "-9.223372E+18", "-9.22337203685478E+18", "-9223372036854775808"},
        {2.5, "True", "2", "2", "2", "2.5", "2.5", "2.5"},
        {-2.5f, "True", "-2", error, "-2", "-2.5", "-2.5", "-2.5"},
        {3.5, "True", "4", "4", "4", "3.5", "3.5", "3.5"},
        {2147483647.4, "True", "2147483647", "2147483647", "2147483647", "2.147484E+09", "2147483647.4", "2147483647.4"},
        {1e300, "True", error, error, error, "Infinity", "1E+300", "1E+300"},
        {std::nan(""), "True", error, error, error, "NaN", "NaN", "NaN"},
        {0.1f, "True", "0", "0", "0", "0.1", "0.100000001490116", "0.1"},
        {" 12 ", error, "12", "12", "12", "12", "12", " 12 "},
        {"+1.5", error, error, error, error, "1.5", "1.5", "+1.5"},
        {"1e-400", error, error, error, error, "0", "0", "1e-400"},
        {"1e400", error, error, error, error, error, error, "1e400"},
        {"1,5", error, error, error, error, error, error, "1,5"},
        {"", error, error, error, error, error, error, ""},
        {" tRUE", "True", error, error, error, error, error, " tRUE"},
        {eColour::Blue, "True", "5", "5", "5", "5", "5", "Blue"},
        {eColour(3), "True", "3", "3", "3", "3", "3", "3"},
        {Value::NewList({1, "a"}), error, error, error, error, error, error, "[1,\"a\"]"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.m_text);
        EXPECT_EQ(Converted<bool>(test.m_value), test.m_bool);
        EXPECT_EQ(Converted<int32_t>(test.m_value), test.m_int32);
        EXPECT_EQ(Converted<uint32_t>(test.m_value), test.m_uint32);
        EXPECT_EQ(Converted<int64_t>(test.m_value), test.m_int64);
        EXPECT_EQ(Converted<float>(test.m_value), test.m_float);
        EXPECT_EQ(Converted<double>(test.m_value), test.m_double);
        EXPECT_EQ(Converted<std::string>(test.m_value), test.m_text);
    }
    EXPECT_EQ(Converted<uint8_t>(256), error);
    EXPECT_EQ(Converted<eColour>("Blue"), "Blue");
    EXPECT_EQ(Converted<eColour>("blue"), error);
}

TEST(Value, VectorsAndColours)
{
    const Color color{0.5f, 1, 0, 1};
    EXPECT_EQ(Value(color).To<Color>(), color);
    EXPECT_EQ(ReadJson("[0.5, 1, \"0\", 1, 9]").To<Color>(), color);
    EXPECT_EQ(Value(Vector3(1, 2, 3)).To<Vector3>(), Vector3(1, 2, 3));
    EXPECT_EQ(Value().To<Quaternion>(), Quaternion());
    EXPECT_THROW(ReadJson("[0.5, 1]").To<Color>(), ValueError);
    EXPECT_THROW(Value("red").To<Color>(), ValueError);
    EXPECT_EQ(Value("red").As<Color>(), Color());
}

TEST(Value, RecordsKnowTheirBases)
{
    struct Base {
        virtual ~Base() = default;
        int m_base = 1;
    };
    struct Other {
        int m_other = 2;
    };
    struct Hero : Other, Base {};
    auto hero = std::make_shared<Hero>();
    const Value value(hero);
    hero->m_base = 5;
    EXPECT_EQ(value.AsRecord<Hero>(), hero);
    EXPECT_EQ(value.AsRecord<const Base>()->m_base, 5);
    EXPECT_FALSE(value.AsRecord<std::string>());
    EXPECT_FALSE(Value(std::shared_ptr<const Hero>(hero)).AsRecord<Hero>());
    EXPECT_EQ(hero.use_count(), 2);
}

TEST(Value, ListsAreShared)
{
    const Value list = Value::NewList({1, 2, 3}), same = list, copy = list.Copy();
    same.Insert(0, "a text that is too long to lie in the value");
    same.RemoveAt(2);
    list[0] = same[0];
    list.Insert(3, list[1]);
    EXPECT_EQ(list, Value::NewList({"a text that is too long to lie in the value", 1, 3, 1}));
    EXPECT_EQ(copy, Value::NewList(std::vector{1, 2, 3}));
    EXPECT_THROW(list[4], ValueError);
    EXPECT_THROW(list.Insert(5, 0), ValueError);
    EXPECT_THROW(Value(3).Add(0), ValueError);
    list.Clear();
    EXPECT_EQ(same.Size(), 0u);
}

// Small objects are searched, large ones have an index: both behave alike.
TEST(Value, ObjectsKeepTheirOrder)
{
    for (int count : {5, 500}) {
        const Value object = Value::NewObject();
        const auto key = [](int i) { return fmt::format("a key {}{}", i, i % 2 ? " that does not lie in the value" : ""); };
        for (int i = 0; i < count; ++i) object.Set(key(i), i);
        object.Set(key(1), "changed");
        EXPECT_TRUE(object.Remove(key(2)));
        EXPECT_FALSE(object.Remove(key(2)));
        object.Set(key(2), "last");
        std::vector<std::string> keys;
        for (auto [name, value] : object.Entries()) {
            EXPECT_EQ(object[name], value);
            keys.emplace_back(name);
        }
        ASSERT_EQ(keys.size(), size_t(count));
        EXPECT_EQ(keys[1], key(1));
        EXPECT_EQ(keys[2], key(3));
        EXPECT_EQ(keys.back(), key(2));
        EXPECT_TRUE(object["none"].IsNull());
        EXPECT_EQ(object.Copy(), object);
    }
}

TEST(Value, SharedEmptyObjectStaysEmpty)
{
    const Value& empty = Value::EmptyObject();
    EXPECT_THROW(empty.Set("a", 1), ValueError);
    EXPECT_TRUE(empty["a"].IsNull());
    const Value copy = empty.Copy();
    copy.Set("a", 1);
    EXPECT_EQ(empty.Size(), 0u);
}

TEST(Value, Equality)
{
    EXPECT_EQ(Value(7), Value(int64_t(7)));
    EXPECT_EQ(Value(0.5f), Value(0.5));
    EXPECT_NE(Value(1), Value(true));
    EXPECT_NE(Value("1"), Value(1));
    EXPECT_NE(Value(int64_t(9007199254740993)), Value(int64_t(9007199254740992)));
    EXPECT_NE(Value(eColour::Red), Value());
    EXPECT_EQ(ReadJson(R"({"a":[1,{"b":null}],"c":2})"), ReadJson(R"({"c":2.0,"a":[1,{"b":null}]})"));
    EXPECT_NE(ReadJson(R"({"a":[1,{"b":null}]})"), ReadJson(R"({"a":[1,{"c":null}]})"));
}

TEST(Value, ManyThreadsMayRead)
{
    const Value tree = ReadJson(R"({"list":[{"name":"a text that is too long to lie in the value"}]})");
    std::vector<std::thread> threads;
    std::atomic<int> found = 0;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int j = 0; j < 1000; ++j) {
                const Value item = tree["list"][0], name = item["name"];
                found += name.AsText().size() == 43;
            }
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(found, 4000);
}

}
