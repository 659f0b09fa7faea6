#include "engine/core/Json.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

static std::string Repeated(std::string_view text, int times)
{
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

TEST(Json, Reads)
{
    struct Case {
        std::string m_text;
        eKind m_kind;
        std::string m_written;
    };
    const Case cases[] = {
        {" null", eKind::Null, "null"},
        {"true false", eKind::Bool, "true"},
        {"7", eKind::Int64, "7"},
        {"-9223372036854775808", eKind::Int64, "-9223372036854775808"},
        {"9223372036854775807", eKind::Int64, "9223372036854775807"},
        {"1e3", eKind::Int64, "1000"},
        {"25e-1", eKind::Double, "2.5"},
        {"1E-05", eKind::Double, "1E-05"},
        {"9223372036854775808", eKind::Double, "9.2233720368547758E+18"},
        {"7.0", eKind::Double, "7"},
        {"1.0e3", eKind::Double, "1000"},
        {"0.1", eKind::Double, "0.1"},
        {"0.30000000000000004", eKind::Double, "0.30000000000000004"},
        {"123456789012345678.5", eKind::Double, "1.2345678901234568E+17"},
        {"1.0e-400", eKind::Double, "0"},
        {R"("a\"\\\/\b\f\n\r\t\u00e9\ud83d\ude00 \ud83d")", eKind::Text, R"("a\"\\/\b\f\n\r\t\u00e9\ud83d\ude00 \ufffd")"},
        {std::string("[1, 2.5 ,\n\t{ }, []]\0\0", 22), eKind::List, "[1,2.5,{},[]]"},
        {R"({"a":1,"b":2,"a":{"c":3}} and more)", eKind::Object, R"({"a":{"c":3},"b":2})"},
        {Repeated("[", 512) + Repeated("]", 512), eKind::List, Repeated("[", 512) + Repeated("]", 512)},
    };
    for (const Case& test : cases) {
        const Value value = ReadJson(test.m_text);
        EXPECT_EQ(value.Kind(), test.m_kind) << test.m_text;
        EXPECT_EQ(WriteJson(value), test.m_written);
    }
}

TEST(Json, InvalidTextGivesNothing)
{
    const std::string cases[] = {"",
                                 " ",
                                 "nul",
                                 "tru",
                                 "[1,]",
                                 "[1 2]",
                                 "[",
                                 "{\"a\"}",
                                 "{\"a\":}",
                                 "{a:1}",
                                 "{\"a\":1,}",
                                 "\"a",
                                 "\"\\x\"",
                                 "\"\\u12g4\"",
                                 "\"a\nb\"",
                                 "-",
                                 "01",
                                 "1.",
                                 ".5",
                                 "+1",
                                 "1e",
                                 "1e400",
                                 "1.0e400",
                                 "'a'",
                                 "]",
                                 Repeated("[", 513) + Repeated("]", 513),
                                 Repeated("{\"a\":", 100000),
                                 std::string("[\0]", 3)};
    for (const std::string& text : cases) EXPECT_TRUE(ReadJson(text).IsNull()) << text.substr(0, 50);
    size_t fault = 0;
    ReadJson("{\"a\":1,\n\"b\":?}", &fault);
    EXPECT_EQ(fault, 12u);
}

TEST(Json, LastValueOfRepeatedKeysInLargeObjects)
{
    for (const int count : {40, 12000}) {
        std::string text = "{";
        for (int i = 0; i < count; ++i) text += fmt::format("\"key {}\":{},", i % 20, i);
        const Value value = ReadJson(text + "\"end\":0}");
        EXPECT_EQ(value.Size(), 21u);
        EXPECT_EQ(value["key 3"], count - 17);
        EXPECT_EQ(value.Entries()[3].m_key, "key 3");
    }
}

TEST(Json, Writes)
{
    const std::pair<Value, const char*> cases[] = {
        {0.1f, "0.1"},
        {0.00001f, "0.00001"},
        {0.00001, "1E-05"},
        {1.5e-5f, "0.000015"},
        {1e20f, "100000000000000000000"},
        {1.23456789e20f, "123456800000000000000"},
        {16777217.0f, "16777216"},
        {1.1234567f, "1.12345672"},
        {1.00000005e-5f, "0.0000100000000"},
        {-1.5e-5f, "-0.0000150"},
        {0.3f, "0.3"},
        {-0.0, "0"},
        {1.5e20, "1.5E+20"},
        {123456789012345.0, "123456789012345"},
        {1234567890123456.0, "1234567890123456"},
        {0.1 + 0.2, "0.30000000000000004"},
        {100.0, "100"},
        {std::nan(""), "null"},
        {-INFINITY, "null"},
        {uint8_t(255), "255"},
        {"\x7F\x01\xC3\xA9\xE2\x82\xAC\xFF\xC0\x80 /'", R"("\u007f\u0001\u00e9\u20ac\ufffd\ufffd\ufffd /'")"},
        {Color{1, 0.5f, 0, 1}, "[1,0.5,0,1]"},
        {Value::NewObject({{"b", Value()}, {"a", Value::NewList({true})}}), R"({"b":null,"a":[true]})"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(WriteJson(value), text);
}

// The usual short form of a number when it reads back, else the long one, as the C library writes them.
template <class T> static std::string ShortOrLong(T value, const char* shortForm, const char* longForm)
{
    char text[64];
    std::snprintf(text, sizeof text, shortForm, double(value));
    if (T(std::strtod(text, nullptr)) != value) std::snprintf(text, sizeof text, longForm, double(value));
    return text;
}

TEST(Json, NumbersReadBack)
{
    uint64_t bits = 1;
    for (int i = 0; i < 10000; ++i) {
        bits = bits * 6364136223846793005u + 1442695040888963407u;
        const double ratio = double(int64_t(bits >> 40)) / double(1 + (bits >> 20) % 10000);
        for (double value : {std::bit_cast<double>(bits), ratio, double(bits >> 36) / 1000}) {
            if (!std::isnormal(value)) continue;
            const std::string text = WriteJson(value);
            EXPECT_EQ(text, ShortOrLong(value, "%.15G", "%.17G"));
            EXPECT_EQ(ReadJson(text).ToDouble(), value);
            const float small = float(value);
            if (!std::isnormal(small)) continue;
            const std::string smallText = WriteJson(small), form = ShortOrLong(small, "%.7G", "%.9G");
            if (form.find('E') == form.npos) {
                EXPECT_EQ(smallText, form);
                EXPECT_EQ(ReadJson(smallText).ToFloat(), small);
            } else {
                EXPECT_EQ(smallText.find('E'), smallText.npos);
                EXPECT_NEAR(ReadJson(smallText).ToDouble() / double(small), 1, 1e-6);
            }
        }
    }
}

TEST(Json, NoTextForATreeThatHoldsItself)
{
    const Value list = Value::NewList();
    list.Add(list);
    EXPECT_THROW(WriteJson(list), ValueError);
    list.Clear();
}

}
