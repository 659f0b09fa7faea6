/*
 * Runs records through a writer and a reader that share one interface, so a record's single
 * Serialise method both fills a JSON object and loads the record from one. The fixture reads a
 * text into a fresh record, writes the record back and hands out one key of the result as text,
 * noting failed checks on the way. Bad input may be converted, may leave or reset the field, or
 * may throw ValueError. Groups are entered and left in pairs, and the reader has to be back at its
 * former level even after a failure.
 */
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/serialiser/SerialisableStringDictionary.h"
#include "foundation/serialiser/SerialiseUtils.h"
#include <gtest/gtest.h>
#include <map>

namespace ZT {

using engine::ReadJson;
using engine::ValueError;
using engine::WriteJson;

// The gap before 9 leaves numbers such as 7 without a name; such a value is written as its number
// in quotes.
enum class eElement { Red, Green, Purple = 9 };
ENUM_NAMES(eElement, Red, Green, Purple);

// A key that is absent leaves the field as it was, so {"level":3} read into a new Rank keeps the
// id "none".
struct Rank : DictSerialiser::SimpleSerializable {
    int32_t m_level = 1;
    std::string m_id = "none";
    void Serialise(DictSerialiser& serialiser) override
    {
        serialiser.Serialise("level", m_level);
        serialiser.Serialise("id", m_id);
    }
};

// Holds fields of many kinds, each with a default that EVERYTHING repeats as text. A changed
// default, a new field or another order of the calls in Serialise needs the same change there,
// since the texts are compared whole.
struct Everything {
    bool m_bool = false;
    int32_t m_int = 1;
    uint32_t m_uint = 2;
    int64_t m_long = 3;
    float m_float = 0.5f;
    double m_double = 1e-5;
    std::string m_text = "old";
    engine::Color m_color{0.5f, 1, 0, 1};
    engine::Vector2 m_vector2{1, 2};
    engine::Vector3 m_vector3{1, 2, 3};
    engine::Quaternion m_rotation;
    eElement m_element = eElement::Green;
    BitField m_flags;
    Value m_raw;
    Rank m_rank;
    std::shared_ptr<Rank> m_shared = std::make_shared<Rank>();
    std::vector<int32_t> m_ints{1, 2};
    std::vector<std::string> m_texts{"a"};
    std::vector<bool> m_bools{true, false};
    std::vector<eElement> m_elements{eElement::Red, eElement(7)};
    // The braces hold a size here, since an int does not convert to Rank: this makes two default
    // ranks.
    std::vector<Rank> m_ranks{2};
    std::vector<std::shared_ptr<const Rank>> m_rows{std::make_shared<Rank>()};
    std::vector<std::shared_ptr<Rank>> m_array{nullptr, std::make_shared<Rank>()};
    std::vector<Value> m_objects{ReadJson(R"({"x":1})")};
    std::map<std::string, int32_t> m_counts{{"gems", 5}};
    std::map<std::string, double> m_doubles{{"a", 0.25}};
    std::map<eElement, int32_t> m_byElement{{eElement::Purple, 4}};
    std::map<int32_t, std::string> m_byNumber{{12, "twelve"}};
    std::map<std::string, std::shared_ptr<Rank>> m_rankMap{{"first", std::make_shared<Rank>()}};

    void Serialise(DictSerialiser& serialiser)
    {
        serialiser.Serialise("bool", m_bool);
        serialiser.Serialise("int", m_int);
        serialiser.Serialise("uint", m_uint);
        serialiser.Serialise("long", m_long);
        serialiser.Serialise("float", m_float);
        serialiser.Serialise("double", m_double);
        serialiser.Serialise("text", m_text);
        serialiser.Serialise("color", m_color);
        serialiser.Serialise("vector2", m_vector2);
        serialiser.Serialise("vector3", m_vector3);
        serialiser.Serialise("rotation", m_rotation);
        serialiser.Serialise("element", m_element);
        serialiser.Serialise("flags", m_flags);
        serialiser.Serialise("raw", m_raw);
        serialiser.Serialise("rank", m_rank);
        serialiser.Serialise("shared", m_shared);
        serialiser.Serialise("ints", m_ints);
        serialiser.Serialise("texts", m_texts);
        serialiser.Serialise("bools", m_bools);
        serialiser.SerialiseEnum("elements", m_elements);
        serialiser.Serialise("ranks", m_ranks);
        serialiser.Serialise("rows", m_rows);
        serialiser.SerialiseArray("array", m_array);
        serialiser.Serialise("objects", m_objects);
        serialiser.Serialise("counts", m_counts);
        serialiser.Serialise("doubles", m_doubles);
        serialiser.Serialise("by_element", m_byElement);
        serialiser.Serialise("by_number", m_byNumber);
        serialiser.Serialise("rank_map", m_rankMap);
    }
};

// Notes failed checks and error lines.
class Serialiser : public testing::Test {
protected:
    // m_log is declared before m_outer and so exists by the time Use receives its address. Use
    // hands back the log that was in force, for the destructor to restore.
    Serialiser() : m_outer(engine::Log::Use(&m_log))
    {
        Assert::SetReporter([this](Assert::Parameters parameters) { m_reports.push_back(parameters[1].second); });
        m_log.RemoveSinks();
    }
    // Runs before the members are destroyed, so m_log is still alive when it is replaced as the
    // current log.
    ~Serialiser() { engine::Log::Use(m_outer); }

    // What a record holds under the key after it has read the text; "error" when the read fails.
    std::string Read(const std::string& json, std::string_view key)
    {
        m_reports.clear();
        Everything everything;
        try {
            DictReader reader(json);
            everything.Serialise(reader);
        } catch (const ValueError&) {
            return "error";
        }
        // The whole record is written back, so the result shows the value after conversion: -2.5
        // read into an int comes out as -2.
        DictWriter writer;
        everything.Serialise(writer);
        return WriteJson(writer.GetHashtable()[key]);
    }

    engine::World m_world;
    engine::Log m_log;
    engine::Log* m_outer;
    std::vector<std::string> m_reports;
};

static const char* const EVERYTHING =
    R"({"bool":false,"int":1,"uint":2,"long":3,"float":0.5,"double":1E-05,"text":"old","color":[0.5,1,0,1],"vector2":[1,2],"vector3":[1,2,3],)"
    R"("rotation":[0,0,0,1],"element":"Green","flags":[0],"raw":null,"rank":{"level":1,"id":"none"},"shared":{"level":1,"id":"none"},)"
    R"("ints":[1,2],"texts":["a"],"bools":[true,false],"elements":["Red","7"],"ranks":[{"level":1,"id":"none"},{"level":1,"id":"none"}],)"
    R"("rows":[{"level":1,"id":"none"}],"array":[null,{"level":1,"id":"none"}],"objects":[{"x":1}],"counts":{"gems":5},"doubles":{"a":0.25},)"
    R"("by_element":{"Purple":4},"by_number":{"12":"twelve"},"rank_map":{"first":{"level":1,"id":"none"}}})";

TEST_F(Serialiser, WritesEveryKindAndReadsItBack)
{
    Everything original;
    DictWriter writer;
    original.Serialise(writer);
    EXPECT_EQ(writer.ToJSON(), EVERYTHING);

    Everything copy;
    // These fields are moved away from their defaults first, so that the copy can only match if
    // the reader sets them again.
    copy.m_double = 0;
    copy.m_ints = {9};
    copy.m_elements.clear();
    copy.m_rankMap.clear();
    for (const Value& tree : {writer.GetHashtable(), ReadJson(EVERYTHING)}) { // without passing through text, and with it
        DictReader reader(tree);
        copy.Serialise(reader);
        DictWriter again;
        copy.Serialise(again);
        EXPECT_EQ(again.ToJSON(), EVERYTHING);
    }
}

TEST_F(Serialiser, ReadingFields)
{
    struct Case {
        const char *m_json, *m_key, *m_result, *m_report = "";
    };
    // Whole numbers are rounded with halves going to the even side: -2.5 gives -2 and 3.5 gives 4,
    // while 2147483648 is one too many for an int32_t and throws. An explicit null differs from a
    // missing key: it turns an int into 0, whereas a missing one stays at 1. A null in a list of
    // ranks becomes a default Rank but stays null in an array of pointers. Enumerations are read
    // by exact name or by number in quotes, so the key "9" gives Purple and the key "red" throws.
    // A text that holds no object leaves the defaults.
    const Case cases[] = {
        {R"({"b":7})", "int", "1"},
        {R"({"int":7})", "int", "7"},
        {R"({"int":"12"})", "int", "12"},
        {R"({"int":"x"})", "int", "error"},
        {R"({"int":-2.5})", "int", "-2"},
        {R"({"int":3.5})", "int", "4"},
        {R"({"int":1e3})", "int", "1000"},
        {R"({"int":2147483648})", "int", "error"},
        {R"({"int":null})", "int", "0"},
        {R"({"uint":-1})", "uint", "error"},
        {R"({"bool":null})", "bool", "false"},
        {R"({"double":1E-05})", "double", "1E-05"},
        {R"({"text":null})", "text", "\"\""},
        {R"({"text":5})", "text", "\"\"", "text is not a string"},
        {R"({"color":[0.5,1,0,1,9]})", "color", "[0.5,1,0,1]"},
        {R"({"color":[0.5,1]})", "color", "error"},
        {R"({"color":null})", "color", "error"},
        {R"({"element":"Purple"})", "element", "\"Purple\""},
        {R"({"element":"7"})", "element", "\"7\""},
        {R"({"element":"purple"})", "element", "\"Green\""},
        {R"({"element":9})", "element", "\"Green\""},
        {R"({"flags":[128,64]})", "flags", "[128,64]"},
        {R"({"flags":[256]})", "flags", "error"},
        {R"({"flags":null})", "flags", "error", "flags is not an array"},
        {R"({"raw":[1,{"a":2}]})", "raw", R"([1,{"a":2}])"},
        {R"({"raw":3})", "raw", "3"},
        {R"({"rank":{"level":3}})", "rank", R"({"level":3,"id":"none"})"},
        {R"({"rank":[1]})", "rank", R"({"level":1,"id":"none"})", "rank is not a Dictionary<string, object>"},
        {R"({"rank":null})", "rank", R"({"level":1,"id":"none"})", "rank is not a Dictionary<string, object>"},
        {R"({"ints":[3,null,5]})", "ints", "[3,0,5]"},
        {R"({"ints":{}})", "ints", "error", "ints is not an array"},
        {R"({"texts":[5,true,null,"x"]})", "texts", R"(["5","True","","x"])"},
        {R"({"elements":["Red","Purple"]})", "elements", R"(["Red","Purple"])"},
        {R"({"elements":[2]})", "elements", "error"},
        {R"({"ranks":[{"level":2},null]})", "ranks", R"([{"level":2,"id":"none"},{"level":1,"id":"none"}])"},
        {R"({"array":[{"level":2},null]})", "array", R"([{"level":2,"id":"none"},null])"},
        {R"({"objects":[{"a":1},5]})", "objects", R"([{"a":1},5])"},
        {R"({"counts":{"a":null,"b":2.5}})", "counts", R"({"a":0,"b":2})"},
        {R"({"counts":5})", "counts", "{}"},
        {R"({"doubles":{"a":null}})", "doubles", "error"},
        {R"({"by_element":{"Red":1,"9":2}})", "by_element", R"({"Red":1,"Purple":2})"},
        {R"({"by_element":{"red":1}})", "by_element", "error"},
        {R"([1,2])", "int", "1"},
        {"", "int", "1"},
        {"no JSON", "int", "1"},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(Read(test.m_json, test.m_key), test.m_result) << test.m_json;
        EXPECT_EQ(m_reports, *test.m_report ? std::vector<std::string>{test.m_report} : std::vector<std::string>()) << test.m_json;
    }
    EXPECT_EQ(m_log.Count(engine::eLog::Error), 2); // two names that the enumeration lacks
}

TEST_F(Serialiser, GroupsAndRawAccess)
{
    DictReader reader(R"({"a":1,"group":{"b":2},"list":[1]})");
    int32_t value = 0;
    // A missing group still opens a level, so it needs its Pop like any other. The object seen
    // there refuses to be written to.
    EXPECT_FALSE(reader.Push("missing"));
    EXPECT_THROW(reader.GetHashtable().Set("poison", 1), ValueError);
    reader.Pop();
    EXPECT_TRUE(reader.Push("group"));
    reader.Serialise("b", value);
    reader.Pop();
    EXPECT_EQ(value, 2);
    reader.Serialise("a", value);
    EXPECT_EQ(value, 1);
    reader.Pop();
    EXPECT_THROW(reader.Pop(), std::logic_error);

    // The writer can start from an existing object: untouched keys stay, and "a" gets its new
    // value in its old place.
    DictWriter writer(R"({"kept":1,"a":2})");
    writer.Serialise("a", 5);
    writer.Serialise("group", "replaced");
    // The text stored under this key gives way to an empty object, which then takes the raw value.
    writer.GetHashtable("group").Set("time", 2.5);
    writer.Serialise("name", std::string("x"));
    EXPECT_EQ(writer.ToJSON(), R"({"kept":1,"a":5,"group":{"time":2.5},"name":"x"})");
}

TEST_F(Serialiser, WritesWhatIsAtHand)
{
    // Writing needs neither a changeable object nor a named one: constants, pointers to constants
    // and temporaries are accepted, although Rank's Serialise is not const.
    const std::vector<int32_t> numbers = {1, 2};
    const std::map<std::string, int32_t> counts = {{"a", 1}};
    const Rank rank;
    const auto shared = std::make_shared<const Rank>();
    DictWriter writer;
    writer.Serialise("size", numbers.size());
    writer.Serialise("element", eElement::Purple);
    writer.Serialise("list", numbers);
    writer.Serialise("map", counts);
    writer.Serialise("made", std::vector<std::string>{"x"});
    writer.Serialise("rank", rank);
    writer.Serialise("shared", shared);
    writer.Serialise("raw", Value::NewObject());
    EXPECT_EQ(writer.ToJSON(), R"({"size":2,"element":"Purple","list":[1,2],"map":{"a":1},"made":["x"],"rank":{"level":1,"id":"none"},)"
                               R"("shared":{"level":1,"id":"none"},"raw":{}})");
}

TEST_F(Serialiser, ReadsTextHoweverItComes)
{
    const Value reply = engine::ReadJson(R"({"ID":"login","data":"{\"int\":7}"})");
    const std::string_view view = reply["data"].AsText();
    // The reply carries JSON inside a string, so that string is parsed in turn. A Value, a view
    // and a string must all lead to the same object.
    DictReader fromValue(reply["data"]), fromView(view), fromText{std::string(view)};
    for (DictReader* reader : {&fromValue, &fromView, &fromText}) {
        int32_t value = 0;
        reader->Serialise("int", value);
        EXPECT_EQ(value, 7);
    }
}

TEST_F(Serialiser, FailedRecordLeavesTheReaderUsable)
{
    DictReader reader(R"({"rank":{"level":"x"},"int":4})");
    Rank rank;
    EXPECT_THROW(reader.Serialise("rank", rank), ValueError);
    int32_t value = 0;
    // The exception left from inside "rank". Finding "int" shows that the reader returned to the
    // outer level on the way out.
    reader.Serialise("int", value);
    EXPECT_EQ(value, 4);
}

TEST_F(Serialiser, ListsAsObjects)
{
    std::vector<Rank> ranks(2);
    ranks[0].m_id = "b";
    ranks[1].m_id = "a";
    DictWriter writer;
    writer.SerialiseAsDict("by_field", "id", ranks);
    // The key may also come from a function, here "b!" for the id "b". The second function hands a
    // key back to the item when reading and has nothing to do here.
    writer.SerialiseAsDict("by_function", ranks, [](const Rank& rank) { return rank.m_id + "!"; }, [](Rank&, const std::string&) {});
    EXPECT_EQ(writer.ToJSON(), R"({"by_field":{"b":{"level":1,"id":"b"},"a":{"level":1,"id":"a"}},)"
                               R"("by_function":{"b!":{"level":1,"id":"b"},"a!":{"level":1,"id":"a"}}})");
    ranks[1].m_id = "b";
    // Two items with the same key cannot share an object, so this throws.
    EXPECT_THROW(writer.SerialiseAsDict("twice", "id", ranks), ValueError);

    DictReader reader(R"({"ranks":{"x":{"level":7},"y":null}})");
    std::vector<std::shared_ptr<Rank>> read;
    // Neither entry has an id of its own, so the second function fills it in from the key. The
    // null under "y" still makes an item.
    reader.SerialiseAsDict("ranks", read, [](Rank& rank) { return rank.m_id; }, [](Rank& rank, const std::string& id) { rank.m_id = id; });
    ASSERT_EQ(read.size(), 2u);
    EXPECT_EQ(read[0]->m_id, "x");
    EXPECT_EQ(read[0]->m_level, 7);
    EXPECT_EQ(read[1]->m_id, "y");
    // A missing key empties the list, unlike a missing plain field, which keeps its value.
    reader.SerialiseAsDict("missing", "id", read);
    EXPECT_TRUE(read.empty());
}

TEST_F(Serialiser, Iterating)
{
    DictReader reader(R"({"list":[{"a":1},null,5],"map":{"x":1,"y":{"z":2}},"numbers":{"Red":"3"}})");
    std::string seen;
    // A null entry arrives as a null reader, shown as "-", while the 5, which is no object,
    // arrives as an empty one.
    reader.IterateArray(
        "list", [&](int index, DictReader* item) { seen += std::to_string(index) + (item ? WriteJson(item->GetHashtable()) : "-"); });
    EXPECT_EQ(seen, R"(0{"a":1}1-2{})");
    seen.clear();
    // The reader itself stands inside the entry during the call, so GetHashtable gives {"z":2} for
    // y, and an empty object for x, whose value is a number.
    EXPECT_TRUE(reader.IterateHashtable("map", [&](const std::string& key) { seen += key + WriteJson(reader.GetHashtable()); }));
    EXPECT_EQ(seen, R"(x{}y{"z":2})");
    EXPECT_FALSE(reader.IterateHashtable("missing", [&](const std::string&) { FAIL(); }));
    reader.IterateHashtable<eElement, int32_t>("numbers", [&](eElement element, int32_t number) {
        EXPECT_EQ(element, eElement::Red);
        EXPECT_EQ(number, 3);
    });
}

TEST_F(Serialiser, FreeTextsAreOnlyRead)
{
    SerialisableStringDictionary texts;
    DictReader reader(R"({"data":{"k":5,"t":"x","n":null},"wrong":{"l":[]}})");
    reader.Serialise("data", texts);
    EXPECT_EQ(texts.m_dictionary, (std::map<std::string, std::string>{{"k", "5"}, {"t", "x"}, {"n", ""}}));
    DictWriter writer;
    texts.Serialise(writer);
    EXPECT_EQ(writer.ToJSON(), "{}");
    EXPECT_EQ(m_reports.size(), 1u);
    EXPECT_EQ(m_log.Count(engine::eLog::Error), 1);
    EXPECT_THROW(reader.Serialise("wrong", texts), ValueError);
}

TEST_F(Serialiser, ListsWithConversionsOfTheirOwn)
{
    std::vector<engine::Vector3> places{{1, 2, 3}};
    DictWriter writer;
    // The two functions decide the form of an item: an object with x, y and z here, where a plain
    // Serialise writes a Vector3 as [1,2,3].
    writer.SerialiseList("places", places, SerialiseUtils::ReadVector3, SerialiseUtils::WriteVector3);
    EXPECT_EQ(writer.ToJSON(), R"({"places":[{"x":1,"y":2,"z":3}]})");
    DictReader reader(R"({"places":[{"y":5},7]})");
    reader.SerialiseList("places", places, SerialiseUtils::ReadVector3, SerialiseUtils::WriteVector3);
    // The old item is replaced. Parts that are missing become 0, and the 7, which is no object,
    // gives a default vector.
    EXPECT_EQ(places, (std::vector<engine::Vector3>{{0, 5, 0}, {}}));
}

}
