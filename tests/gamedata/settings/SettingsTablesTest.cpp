/*
 * Checks settings whose effect lies outside their own table: reading tweaks changes what the
 * device says of itself, a texture table starts the texture manager, a quality profile is copied
 * into the engine's settings, and texts from the server are laid over the built-in ones. Most
 * tests read more than one copy in turn, since a later copy must replace some values and keep
 * others. The order of reads and world steps is therefore part of what is tested.
 */
#include "device/Device.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"
#include "foundation/text/Locale.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/settings/LocalisationParams.h"
#include "gamedata/settings/QualityParams.h"
#include "gamedata/settings/TextureParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::World, ZT::Locale, ZT::Localization;

TEST(Tweaks, TellTheDeviceWhatIsMuchMemory)
{
    World world;
    ClientTweakParams& tweaks = world.Create("tables").Add<ClientTweakParams>();
    // The mark is set so high that the device stays below it; the second copy lowers it to 1, and
    // the device answers anew without a restart.
    tweaks.ReadGameData(ReadJson(R"({"high_mem_watermark": 1000000000, "hint_arrow": {"campaign": 7}})"));
    EXPECT_FALSE(Device::Instance().IsHighMemoryDevice());
    tweaks.ReadGameData(ReadJson(R"({"high_mem_watermark": 1})"));
    EXPECT_TRUE(Device::Instance().IsHighMemoryDevice());
    // The 7 comes from the first copy and outlives the second, which does not name it. The next
    // two values were never given and are the defaults.
    EXPECT_EQ(tweaks.m_showCampaignHintArrow, 7);
    EXPECT_EQ(tweaks.m_showLevelUpHintArrowPromotions, 2);
    EXPECT_EQ(tweaks.m_clanLanguages.size(), 5u);
}

TEST(Textures, TheManagerStartsWithTheNewestTable)
{
    World world;
    int reports = 0;
    ZT::Assert::SetReporter([&](auto) { ++reports; });
    TextureParams& textures = world.Create("tables").Add<TextureParams>();
    textures.ReadGameData(ReadJson(R"({"url": "first", "critical_textures": ["a"]})"));
    world.Step(0.1);
    // Replaces the address before the manager has started. The list of critical textures is not
    // named here, so "a" from the first copy remains.
    textures.ReadGameData(ReadJson(R"({"url": "second"})"));
    std::string urls;
    // Takes the place of the manager: it notes the address and answers at once whether the
    // critical textures were found, which here is so only when none are asked for.
    TableHooks::Current().m_initTextures = [&](const std::string& url, const auto& critical, TableHooks::TexturesFound found) {
        urls += url;
        found(critical.empty());
    };
    // Several frames pass, yet the address is noted once: the manager is started a single time,
    // with the newest table.
    for (int frame = 0; frame < 3; ++frame) world.Step(0.1);
    EXPECT_EQ(urls, "second");
    EXPECT_EQ(reports, 1) << "the critical one is missing";
    // Once the manager runs, a new table reaches it within the read itself, with no step in
    // between. The empty list clears "a", so nothing more is reported.
    textures.ReadGameData(ReadJson(R"({"url": "third", "critical_textures": []})"));
    EXPECT_EQ(urls, "secondthird");
    EXPECT_EQ(reports, 1);
}

TEST(Quality, ProfilesSetThePicture)
{
    World world;
    QualityParams& table = world.Create("tables").Add<QualityParams>();
    EXPECT_FALSE(table.IsReady());
    EXPECT_EQ(table.GetProfile(eDevicePerformance::LOW), nullptr);
    // LOW names nothing but its quality and so shows the defaults. HIGH appears twice, and the 9
    // pixel lights would give away the second one.
    table.ReadGameData(
        ReadJson(R"({"profiles": [{"quality": "LOW"}, {"quality": "HIGH", "msaa": "MSAA_4X", "half_tex": true, "env_lod": "MED",
        "shadow_qual": "All", "skin_weights": "Unlimited", "dis_gos": ["Fog"]}, {"quality": "HIGH", "pixel_lights": 9}]})"));
    EXPECT_TRUE(table.IsReady());
    EXPECT_EQ(table.GetProfile(eDevicePerformance::BEST), nullptr);

    // Both profiles are applied to the same object in turn, so HIGH must also overwrite what LOW
    // has left there.
    engine::Quality quality;
    table.GetProfile(eDevicePerformance::LOW)->ApplyTo(quality);
    EXPECT_EQ(quality.m_pixelLightCount, 1);
    EXPECT_EQ(quality.m_antiAliasing, 0);
    EXPECT_EQ(quality.m_maximumShaderLod, 600);
    EXPECT_EQ(quality.m_shadowQuality, engine::eShadowQuality::HardOnly);
    EXPECT_EQ(quality.m_shadowDistance, 20);

    const auto high = table.GetProfile(eDevicePerformance::HIGH);
    high->ApplyTo(quality);
    EXPECT_EQ(quality.m_pixelLightCount, 1) << "the first of two counts";
    // "MSAA_4X" becomes the sample count 4, "half_tex" a texture limit of 1, and the level "MED"
    // lowers the shader limit from the default 600 to 400.
    EXPECT_EQ(quality.m_antiAliasing, 4);
    EXPECT_EQ(quality.m_textureLimit, 1);
    EXPECT_EQ(quality.m_maximumShaderLod, 400);
    EXPECT_EQ(quality.m_skinWeights, engine::eSkinWeights::Unlimited);
    EXPECT_TRUE(high->IsDisabledSceneObject("Fog"));
    EXPECT_FALSE(high->IsDisabledSceneObject("Rain"));
}

TEST(Localisation, TheServersTextsJoinTheBuiltInOnes)
{
    World world;
    LocalisationParams& table = world.Create("tables").Add<LocalisationParams>();
    Localization::Set("de", std::string("A=alt\nB=bleibt\nC=weg\n"), false);
    Locale::SetLanguage("de");
    // "A" is replaced, "B" is not named for German and keeps its built-in text, and "C" has a
    // number where a text belongs and becomes empty. The English "B" has no effect while German is
    // spoken.
    table.ReadGameData(ReadJson(R"({"de": {"A": "neu", "C": 5}, "en": {"B": "no"}})"));
    EXPECT_EQ(Localization::Get("A"), "neu");
    EXPECT_EQ(Localization::Get("B"), "bleibt");
    EXPECT_EQ(Localization::Get("C"), "");
    EXPECT_EQ(Locale::SUPPORTED_LANGUAGES().size(), 11u);

    // German is no longer in the list, so the language changes during the read, and the English
    // texts of the same copy apply at once.
    table.ReadGameData(ReadJson(R"({"supported_languages": ["en"], "language_names": ["English"], "en": {"B": "yes"}})"));
    EXPECT_EQ(Localization::language(), "en") << "the player's is no longer spoken";
    EXPECT_EQ(Localization::Get("B"), "yes");
    table.ClearEmptyIds();
    // The copy above named a single language; after ClearEmptyIds the list reaches index 10 again,
    // in step with the eleven supported languages.
    EXPECT_EQ(table.m_languageNames.at(10), "Simplified Chinese");
}

// Notes each language it is handed and whether "TEXT_OK" was among the texts, so that a test can
// compare all calls as one string, such as "en true ".
struct CheckingTable : engine::Component, LocalisationParams::ICheckLocalisation {
    std::string m_checked;
    void CheckLocalisation(const std::string& language, const Localization::Texts& strings) override
    {
        m_checked += fmt::format("{} {} ", language, strings.contains("TEXT_OK"));
    }
};

TEST(Localisation, WritesAllBuiltInTextsAndHasThemChecked)
{
    // The built-in texts come from the content folder, so this world needs it, unlike those above.
    World world({.content = "content"});
    LocalisationParams& table = world.Create("tables").Add<LocalisationParams>();
    // Sitting on the same object as the table is enough to be asked; it is not registered
    // anywhere.
    const CheckingTable& checking = table.Owner().Add<CheckingTable>();
    EXPECT_EQ(table.WriteGameData()["en"]["TEXT_OK"].AsText(), "OK");
    EXPECT_EQ(checking.m_checked, "en true ");
    // With one name fewer than there are languages the two lists no longer match, and writing
    // refuses with an exception.
    table.m_languageNames.pop_back();
    EXPECT_THROW(table.WriteGameData(), std::exception);
}
