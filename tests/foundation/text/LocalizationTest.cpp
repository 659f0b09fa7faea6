#include "foundation/text/Localization.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/Assert.h"
#include "foundation/spare/Localize.h"
#include "foundation/text/ByteReader.h"
#include "foundation/text/Locale.h"
#include "foundation/text/LocalizationInit.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::World;

TEST(ByteReader, ReadsAStringTable)
{
    for (const std::string end : {"\n", "\r\n"}) {
        std::string table;
        for (const char* line :
             {"a=1", "", "//x=2", "b = two\\nlines", "\tc==3", "d=", "e = ", "=5", "f = a = b", " a = last", " // g=1", "h"})
            table += line + end;
        const Localization::Texts expected{{"a", "last"}, {"b", "two\nlines"}, {"c", "3"}, {"e", ""}, {"f", "a = b"}, {"// g", "1"}};
        EXPECT_EQ(ByteReader(table).ReadDictionary(), expected);
    }
}

TEST(ByteReader, ReadsRecords)
{
    ByteReader reader("a,\"b,\"\"c\"\"\n\nd\",e\\nf,\n\n1,,2");
    using Fields = std::vector<std::string>;
    EXPECT_EQ(*reader.ReadCSV(), (Fields{"a", "b,\"c\"\n\nd", "e\nf"}));
    EXPECT_EQ(*reader.ReadCSV(), (Fields{"1", "", "2"}));
    EXPECT_FALSE(reader.ReadCSV());
}

TEST(Localization, FindsTextsByKey)
{
    World world;
    EXPECT_EQ(Localization::Get(" title "), "title");
    Localization::Set("en", "title=Seven\nlanes={0} of {1}\n", false);
    Localization::Set("en", Localization::Texts{{"title", "Lanes"}, {"new", "New"}}, true);
    EXPECT_EQ(Localization::Get(" title "), "Lanes");
    EXPECT_EQ(Localization::Get(""), "");
    EXPECT_TRUE(Localization::Exists("new"));
    EXPECT_FALSE(Localization::Exists(" new"));
    EXPECT_EQ(Localization::Format("lanes", 3, "7"), "3 of 7");
    EXPECT_EQ(Localization::Format("{0} missing", 3), "3 missing");
}

TEST(Localization, FormatsWhatItCan)
{
    const std::tuple<std::string, engine::Value, std::string> cases[] = {
        {"{0:00}:{0:0000}", 7, "07:0007"},
        {"{0:0.00}GB", 1.005f, "1.00GB"},
        {"{0:0,0}", 1234567, "1,234,567"},
        {"{0:0,0}", 5, "05"},
        {"{0:0.0#}", 2.5, "2.5"},
        {"{0:0.000}", -0.0001, "0.000"},
        {"{0:D2}{0:X2}", 10, "100A"},
        {"{0:N1}", -1234.56, "-1,234.6"},
        {"{0,4}|{0,-4}|", 12, "  12|12  |"},
        {"{{0}} {0}", true, "{0} True"},
        {"{0} {1}", "a", "a {1}"},
        {"{0", 1, "{0"},
        {"}{x}{}{0:", 1, "}{x}{}{0:"},
        {"{99999999999999999999}", 1, "{99999999999999999999}"},
        {"{0:zz}", 1.5, "1.5"},
    };
    World world;
    for (const auto& [format, value, expected] : cases) EXPECT_EQ(Localization::Format(format, value), expected) << format;
}

static std::string Loaded(const std::string& cached)
{
    World outer;
    const std::string player = engine::PlayerFolder();
    engine::MakeFolder(player + "/Localisation");
    engine::WriteFile(player + "/Localisation/en.txt", cached);
    World world({.content = "tests/foundation/content", .playerFolder = player});
    Locale::SetLanguage("fr"); // has no table of its own
    const std::string shown = [&] {
        engine::Label& label = world.Create("label").Add<engine::Label>();
        label.SetKey("title");
        label.Owner().Add<Localize>();
        world.Create("texts").Add<LocalizationInit>();
        world.Step(0.1);
        return label.Text();
    }();
    EXPECT_TRUE(LocalizationInit::ready());
    EXPECT_EQ(Localization::language(), "en");
    return shown;
}

TEST(LocalizationInit, PrefersALongerCachedTable)
{
    const std::string builtIn = engine::ReadFile("tests/foundation/content/texts/en.txt"), other = "title=Cached\n";
    EXPECT_EQ(Loaded(other + std::string(builtIn.size() - other.size(), '\n')), "Built in");
    EXPECT_EQ(Loaded(other + std::string(builtIn.size() - other.size() + 1, '\n')), "Cached");
}

TEST(Locale, SpeaksASupportedLanguage)
{
    World world;
    int reports = 0;
    Assert::SetReporter([&](auto) { ++reports; });
    EXPECT_EQ(Locale::GetLanguage(), "en");
    Locale::SetLanguage("zs");
    EXPECT_EQ(Locale::GetLanguage(), "zs");
    EXPECT_EQ(Locale::GetLanguageName(), "Simplified Chinese");
    Locale::SetLanguage("xx");
    EXPECT_EQ(Locale::GetLanguage(), "en");
    EXPECT_EQ(Locale::GetLanguageRaw(), "xx");
    EXPECT_EQ(reports, 0);
    Locale::SetSupportedLanguages({"en", "xx", "fr"}, {"English"});
    EXPECT_EQ(reports, 1);
    EXPECT_EQ(Locale::GetLanguage(), "xx");
    EXPECT_EQ(Locale::GetLanguageName(), "xx") << "a language without a name";
    Locale::SetSupportedLanguages({"fr"}, {"French"});
    EXPECT_EQ(Locale::GetLanguageName(), "fr");
}

}
