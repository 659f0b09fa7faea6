/*
 * Checks three tables that shape what the player is shown: the effects of attacks, the scripts of
 * cut scenes and the schedule with its inbox messages. Each test makes a world with one table,
 * fills it from JSON or directly, and compares lookups or the written JSON with the expected text.
 * The comparisons of text are exact, so the order of the keys and the leaving out of usual values
 * are part of what is checked.
 */
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/missions/AttackVisualsParams.h"
#include "gamedata/missions/CutSceneParams.h"
#include "gamedata/missions/ScheduleParams.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::WriteJson, engine::World;

TEST(AttackVisuals, DependOnHowAnActorIsShown)
{
    World world;
    AttackVisualsParams& table = world.Create("table").Add<AttackVisualsParams>();
    table.ReadGameData(
        ReadJson(R"({"visuals": [{"id": "blast", "visuals": [{"card_fire": "cf", "character_fire": "pf", "vehicle_fire": "vf",
        "card_land": "cl", "character_land": "pl", "vehicle_land": "vl", "is_offensive": true}]}]})"));
    EXPECT_EQ(table.FindDefinition("none"), nullptr);
    // A reference into the definition that the table keeps; the table must not be read again while
    // it is in use.
    const auto& visual = table.FindDefinition("blast")->m_visuals.at(0);
    EXPECT_TRUE(visual.m_isOffensive);
    // Without an actor the effect for a card is given.
    EXPECT_EQ(visual.GetFireEffect(), "cf");
    // Each kind of actor has its own pair of effects. The value 7 lies outside the named kinds and
    // gets empty names, not an exception.
    for (const auto& [actor, fire, land] : {std::tuple(eActorVisual::HERO_CARD, "cf", "cl"),
                                            {eActorVisual::ENEMY_CHARACTER, "pf", "pl"},
                                            {eActorVisual::ENEMY_VEHICLE, "vf", "vl"},
                                            {eActorVisual(7), "", ""}}) {
        EXPECT_EQ(visual.GetFireEffect(actor), fire);
        EXPECT_EQ(visual.GetLandEffect(actor), land);
    }
}

TEST(CutScenes, LinesLeaveOutWhatIsUsual)
{
    World world;
    CutSceneParams& table = world.Create("table").Add<CutSceneParams>();
    // The same text is input and expected output, so it has to be in the writer's own form. The
    // first line has no visual, delay or button text, and none may appear on writing, while an
    // empty background and a false "fullscreen" are still written out.
    const std::string scripts =
        R"([{"name":"a_intro","fullscreen":false,"lines":[{"character":"kimi","background":"","dialogue":"TEXT_1"},)"
        R"({"character":"kimi","background":"","dialogue":"TEXT_2","character_visual":"kimi_angry","delay":0.5,)"
        R"("alt_next_button":"TEXT_Go"}]}])";
    table.ReadGameData(ReadJson(R"({"scripts": )" + scripts + "}"));
    // Unknown names and the empty name are simply not there; neither is an error.
    for (const auto& [name, isThere] : {std::pair("a_intro", true), {"a_outro", false}, {"", false}})
        EXPECT_EQ(table.HasCutScene(name), isThere) << name;
    // A line without a visual of its own falls back to the character's name.
    EXPECT_EQ(table.m_scripts[0]->m_lines[0].CharacterVisual(), "kimi");
    EXPECT_EQ(table.m_scripts[0]->m_lines[1].CharacterVisual(), "kimi_angry");
    EXPECT_EQ(WriteJson(table.WriteGameData()["scripts"]), scripts);
}

TEST(Schedule, MessagesSayWhatTheyAskAndBring)
{
    struct Case {
        const char* type;
        ResourceCollection rewards;
        const char* reason;
        const char* rewardsWritten;
        int reports;
    };
    const ResourceCollection some{{{eResourceType::gems, 50}, {eResourceType::cash, 10}}};
    // The rewards come first in their given order, then the reason. In the last case there is a
    // reason but nothing to give: the reason is dropped from the output and reported once.
    for (const Case& one : {Case{"inbox_survey", some, "thanks", R"({"gems":50,"cash":10,"reason":"thanks"})", 0},
                            {"inbox_message", {}, "", "{}", 0},
                            {"inbox_message", {}, "thanks", "{}", 1}}) {
        World world;
        int reports = 0;
        // The reporter holds this round's counter by reference, so each round puts in a new one
        // before the table is used.
        ZT::Assert::SetReporter([&](auto) { ++reports; });
        ScheduleParams& table = world.Create("table").Add<ScheduleParams>();
        // The job is put straight into the table, because jobs that come in through ReadGameData
        // are not kept, as the test below shows.
        InboxJobScheduledJobDefinition& message = table.m_inboxJobs.emplace_back();
        message.m_type = one.type;
        message.m_rewards = one.rewards;
        message.m_rewardReason = one.reason;
        // Set for all cases, although only a survey writes its options; for a plain message they
        // must be left out.
        message.m_surveyOptions = {"yes", "no"};
        const Value data = table.WriteGameData()["jobs"][size_t(0)]["data"];
        EXPECT_EQ(WriteJson(data["rewards"]), one.rewardsWritten);
        EXPECT_EQ(data["data"].Contains("options"), std::string(one.type) == "inbox_survey");
        EXPECT_EQ(reports, one.reports);
    }
}

TEST(Schedule, TheGameKeepsNoJobs)
{
    World world;
    ScheduleParams& table = world.Create("table").Add<ScheduleParams>();
    // The second read has no season times, so those of the first must stay. Its job is passed
    // over, and writing gives an empty list.
    table.ReadGameData(ReadJson(R"({"raid_season_end_times": [100, 200]})"));
    table.ReadGameData(ReadJson(R"({"jobs": [{"id": "a", "cmd": "b"}]})"));
    EXPECT_EQ(table.m_raidSeasonEndTimes, (std::vector{100, 200}));
    EXPECT_EQ(WriteJson(table.WriteGameData()["jobs"]), "[]");
}
