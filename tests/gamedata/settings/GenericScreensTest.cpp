/*
 * Follows a screen from its table entry to the data the game works with. The first test writes a
 * screen as compact JSON, reads that back as GenericScreenData and compares the two. The second
 * checks how such data waits for its pictures, with a set of names standing for the loaded
 * textures behind the hooks.
 */
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "gamedata/settings/GenericScreenParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::World, engine::WriteJson, ZT::GenericScreenData;

TEST(GenericScreens, ComeBackAsTheyWereWritten)
{
    World world;
    ZT::GenericScreenParams& table = world.Create("tables").Add<ZT::GenericScreenParams>();
    table.m_colors = {{"gold", {1, 0.5f, 0, 1}}};
    ZT::GenericScreenDefinition& screen = table.m_screens.emplace_back();
    screen.ID = "gift";
    screen.m_screenName = "GiftScreen";
    screen.m_missingTextureBehaviour = GenericScreenData::eMissingTextureBehaviour::SKIP;
    screen.m_notes = "for the birthday";
    screen.m_strings = {{"title", "TEXT_Gift"}};
    // A reference to a named colour, resolved on writing: "rim" comes out as the four numbers of
    // "gold". "back" brings its numbers itself.
    screen.m_colorRefs = {{"rim", "gold"}};
    screen.m_colors = {{"back", {0, 0, 0, 1}}};
    screen.m_requiredVariables = {"amount"};
    screen.m_requiredImages = {"Gift"};
    screen.m_requiredDataBuckets = {"birthday"};

    const Value written = table.WriteGameData();
    EXPECT_EQ(WriteJson(written["colors"]), R"({"gold":[1,0.5,0,1]})");
    // The screen is stored as text, JSON within JSON, and has to be parsed once more to be read.
    // The notes are not part of it.
    EXPECT_EQ(written["screens"]["gift"].AsText(),
              R"({"_ID":"gift","_screen":"GiftScreen","_buckets":["birthday"],"_mtb":"SKIP","title":"TEXT_Gift","rim":[1,0.5,0,1],)"
              R"("back":[0,0,0,1],"_required":["amount"],"_images":["Gift"]})");

    const GenericScreenData data = GenericScreenData::Read(ReadJson(written["screens"]["gift"].ToText()));
    EXPECT_EQ(data.m_screenName, "GiftScreen");
    EXPECT_EQ(data.m_buckets, screen.m_requiredDataBuckets);
    EXPECT_EQ(data.m_requiredImages, screen.m_requiredImages);
    EXPECT_EQ(data.m_missingTextureBehaviour, GenericScreenData::eMissingTextureBehaviour::SKIP);
    // All nine keys of the text count as variables, the ones with an underscore included.
    EXPECT_EQ(data.m_variables.Size(), 9u);

    // A colour that the table does not know stops the writing with an exception, so the reference
    // must be right before a table is written.
    screen.m_colorRefs[0].m_val = "silver";
    EXPECT_THROW(table.WriteGameData(), std::exception);
    // Reading only logs an error and leaves the screens as they are, so the one added by hand is
    // still there.
    table.ReadGameData(written);
    EXPECT_EQ(world.GetLog().Count(engine::eLog::Error), 1) << "nobody reads it";
    EXPECT_EQ(table.m_screens.size(), 1u);
}

TEST(GenericScreens, WaitForTheirPictures)
{
    World world;
    std::set<std::string> loaded;
    std::string reports;
    ZT::Assert::SetReporter([&](ZT::Assert::Parameters parameters) { reports += parameters[1].second + "; "; });
    // The set plays the part of the texture store: what is asked for counts as loaded at once.
    TableHooks::Current().m_isTextureLoaded = [&](const std::string& name) { return loaded.contains(name); };
    TableHooks::Current().m_loadTexture = [&](const std::string& name) { loaded.insert(name); };

    // Data without a list of pictures has nothing to wait for.
    EXPECT_TRUE(GenericScreenData::Read(ReadJson(R"({"rewards": {"cash": 5}})")).HasRequiredImages());
    const GenericScreenData data = GenericScreenData::Read(ReadJson(R"({"_screen": "Gift", "_images": ["a", "", "b"]})"));
    // WAIT is what holds when the data does not say how to treat missing pictures.
    EXPECT_EQ(data.m_missingTextureBehaviour, GenericScreenData::eMissingTextureBehaviour::WAIT);
    EXPECT_FALSE(data.HasRequiredImages());
    // Reports each picture that is not loaded, the nameless one too, and still returns true.
    EXPECT_TRUE(data.AssertImagesReady());
    EXPECT_EQ(reports, "Mail image not loaded Gift a; Mail image not loaded Gift ; Mail image not loaded Gift b; ");

    reports.clear();
    // Asks for "a" and "b" through the hook; the empty name is reported and not asked for.
    data.PreLoadImages();
    EXPECT_EQ(reports, "Null image name in Gift; ");
    EXPECT_TRUE(data.HasRequiredImages()) << "a picture without a name is waited for by nobody";
}
