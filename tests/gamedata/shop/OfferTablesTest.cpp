#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "gamedata/shop/OfferParams.h"
#include "gamedata/shop/OfferTreeParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::WriteJson, engine::World;

TEST(Offers, AreShownOnceTheirTexturesAreThere)
{
    World world;
    OfferParams& table = world.Create("table").Add<OfferParams>();
    table.ReadGameData(ReadJson(R"({
        "offers": {
            "full": {"def_id": "full", "items": [{"image": "gems"}, {"image": "car"}], "textures": ["frame"]},
            "plain": {"def_id": "plain"}},
        "hotm": {"leaf": {"def_id": "leaf", "theme": "leaf"}, "none": {"def_id": "none"}},
        "contextual_events": {
            "race": {"def_id": "race", "theme": "drop", "bg_image": "harbour"},
            "bare": {"def_id": "bare", "bg_image": "harbour"},
            "blank": {"def_id": "blank", "theme": "drop"}},
        "summon_events": {"night": {"def_id": "night", "widget_icon": "moon", "banner_bg_image": "lanterns"}}})"));
    struct {
        std::shared_ptr<const ShownDefinition> row;
        const char* local;
        bool isReady;
        const char* fetched;
    } cases[] = {
        {table.GetDefinition("full"), " gems car frame ", true, " gems car frame "},
        {table.GetDefinition("full"), " gems car ", false, " gems car frame "},
        {table.GetDefinition("plain"), " ", true, " "},
        {table.GetHOTMDefinition("leaf"), " HOTMThemes/leaf ", true, " HOTMThemes/leaf "},
        {table.GetHOTMDefinition("leaf"), " leaf ", false, " HOTMThemes/leaf "},
        {table.GetHOTMDefinition("none"), " ", true, " "},
        {table.GetContextualEventDefinition("race"), " ContextualEventThemes/harbour ", false,
         " ContextualEventThemes/drop ContextualEventThemes/harbour "},
        {table.GetContextualEventDefinition("bare"), " ContextualEventThemes/harbour ", true, " ContextualEventThemes/harbour "},
        {table.GetContextualEventDefinition("blank"), " ContextualEventThemes/drop ", false, " ContextualEventThemes/drop "},
        {table.GetSummonEventDefinition("night"), " ", true, " "},
    };
    for (const auto& [row, local, isReady, fetched] : cases) {
        ASSERT_TRUE(row);
        SCOPED_TRACE(row->m_defId);
        std::string names = " ";
        TableHooks::Current().m_isTextureLocal = [&](auto& name) { return std::string(local).find(" " + name + " ") != std::string::npos; };
        TableHooks::Current().m_prefetchTexture = [&](auto& name) { names += name + " "; };
        EXPECT_EQ(row->HasRequiredTextures(), isReady);
        row->PreloadTextures();
        EXPECT_EQ(names, fetched);
    }
    EXPECT_EQ(table.GetDefinition("leaf"), nullptr);
}

TEST(Offers, TravelWithoutWhatIsNotSet)
{
    World world;
    OfferParams& table = world.Create("table").Add<OfferParams>();
    const std::string items = R"([{"text":"T","type":"gems","amount":5,"image":"gems"},)"
                              R"({"text":"H","type":"vesper","amount":1,"image":"v","level":0,"ascension":2,"special":3}])";
    table.ReadGameData(ReadJson(R"({"offers": {"a": {"def_id": "a", "type": "LATER", "items": )" + items + R"(},
        "b": {"def_id": "b", "type": "SCHEDULED", "auto_equip": true, "screen_data": {"title": "T", "count": 5}}}})"));
    EXPECT_EQ(table.GetDefinition("a")->m_type, eOfferType::PLAYER) << "no type that we know";
    EXPECT_EQ(table.GetDefinition("b")->m_screenData.m_dictionary.at("count"), "5");
    EXPECT_EQ(world.GetLog().Count(engine::eLog::Error), 1);

    const engine::Value offers = table.WriteGameData()["offers"];
    EXPECT_EQ(WriteJson(offers["a"]["items"]), items);
    EXPECT_FALSE(offers["a"].Contains("auto_equip"));
    EXPECT_EQ(offers["b"]["type"].AsText(), "SCHEDULED");
    EXPECT_TRUE(offers["b"]["auto_equip"].ToBool());
}

TEST(OfferTree, IsOnlyWritten)
{
    World world;
    OfferTreeParams& table = world.Create("table").Add<OfferTreeParams>();
    table.ReadGameData(ReadJson(R"({"latest_version": 3, "versions": {"3": {"version": 3}}})"));
    EXPECT_EQ(WriteJson(table.WriteGameData()), R"({"latest_version":0,"versions":{}})");
    table.m_latestVersion = 12;
    table.m_versions = {{12, "first", {{.m_nodeId = "first", .m_defId = "starter", .m_delay = 60, .m_playerLevel = 5, .m_campaign = 9}}}};
    EXPECT_EQ(WriteJson(table.WriteGameData()),
              R"({"latest_version":12,"versions":{"12":{"version":12,"start_node":"first","nodes":{"first":{"node":"first",)"
              R"("def_id":"starter","delay":60,"duration":0,"next":"","next_upsell":"","blocks":{"player_level":5,"campaign":9},)"
              R"("filter_low_value_offers":false}}}}})");
}
