// What requests send, change at once, and read in their answers.
#include "../player/Player.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "requests/BaseRequests.h"
#include "requests/RosterRequests.h"
#include "requests/SessionRequests.h"
#include "Shown.h"
#include <gtest/gtest.h>

using engine::Value;

class Requests : public testing::Test {
protected:
    Player m_player;
    RosterData& m_roster = *PlayerData::GetRoster();
    BaseData& m_base = *PlayerData::GetBase();
    PlayerResources& m_resources = *PlayerData::GetResources();

    void SetUp() override
    {
        m_player.Push("setRoster", R"({"heroes":{"h1":{"d":"clutch","a":1,"x":50},"h2":{"d":"pepper"}}})");
        m_player.Push("setPlayerResources", R"({"gems":10000,"cash":1000000,"metal":1000000})");
        m_player.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":0}],"cash_farm":[{"plot":1,"level":0}],
            "training_camp":[{"plot":3,"level":0}],"forge":[{"plot":4,"level":0}]})");
    }
};

TEST_F(Requests, OnlyGemsAreSpentForSummonsAtOnce)
{
    using Summon = Shown<SummonHeroLogic>;
    using enum SummonHeroLogic::eCostType;
    const struct {
        int count;
        SummonHeroLogic::eCostType type;
        int gems;
    } cases[] = {{1, PAID, 300}, {10, PAID, 2700}, {30, PAID, 7500}, {1, FREE_DAILY, 0}, {1, EPIC_HERO_TOKEN, 0}, {10, ALT_COST, 0}};
    for (const auto& one : cases) {
        m_resources._SetResource(eResourceType::gems, 10000);
        Summon summon("summon_epic_hero", one.count, one.type, "event");
        EXPECT_EQ(m_resources.GetResource(eResourceType::gems), 10000 - one.gems);
        const Value body = summon.Body();
        EXPECT_EQ(body["cost_type"].ToText(), engine::EnumText(one.type));
        EXPECT_EQ(body["num_summons"], Value(one.count));
        EXPECT_EQ(body["client_cost"]["gems"], one.gems ? Value(one.gems) : Value());
        EXPECT_EQ(body["exclude_duplicate_rarity"].ToText(), "Rare") << "a second one like it would be a pity";
    }
    m_player.Push("updateRoster", R"({"heroes":{"h3":{"d":"gasket"}}})");
    Summon summon("summon_epic_hero", 1, FREE_DAILY, "");
    EXPECT_FALSE(summon.Body().Contains("exclude_duplicate_rarity")) << "there are two already";
    EXPECT_TRUE(
        summon.Respond(R"({"new_heroes":{"n1":{"d":"reef","draw_type":"hotm"},"n2":{"d":"moss"}},"new_cars":{"c1":{"d":"x","l":2}}})"));
    ASSERT_EQ(summon.GetNewHeroes().size(), 2u);
    EXPECT_EQ(summon.GetNewHeroes()[0]->m_defId, "reef");
    EXPECT_TRUE(summon.IsHeroOfTheMonth("n1"));
    EXPECT_FALSE(summon.IsHeroOfTheMonth("n2"));
    EXPECT_EQ(summon.GetNewCars().at(0)->m_level, 2);
    EXPECT_EQ(m_roster.GetHeroCount(), 3) << "these come by push";
}

TEST_F(Requests, AnAscendedHeroBeginsAnew)
{
    const auto hero = m_roster.GetHero("h1");
    const ResourceCollection cost = hero->GetAscensionCost();
    ASSERT_FALSE(cost.m_items.empty());
    for (const auto& item : cost.m_items) m_resources._SetResource(item.m_resourceType, item.m_amount + 1);
    Shown<AscendHeroLogic> request(hero);
    EXPECT_EQ(hero->m_ascension, 2);
    EXPECT_EQ(hero->m_xp, 0);
    for (const auto& item : cost.m_items) {
        EXPECT_EQ(m_resources.GetResource(item.m_resourceType), 1);
        EXPECT_EQ(request.Body()["client_cost"][engine::EnumText(item.m_resourceType)], Value(item.m_amount));
    }
    EXPECT_TRUE(request.Respond("{}"));
}

TEST_F(Requests, TheBaseWorksAtOnce)
{
    m_player.Wait(0.4);
    const auto farm = m_base.GetBuilding(eBuildingType::cash_farm, 0);
    const BuildingDefinition::Upgrade upgrade = farm->GetUpgradeDefinition();
    const int cash = m_resources.GetResource(eResourceType::cash);
    Shown<StartBuildingUpgradeLogic> build(farm);
    EXPECT_EQ(build.Body()["upgrade_ts"].AsDouble(), Player::START + upgrade.m_upgradeTime) << "to the whole second";
    EXPECT_TRUE(m_base.IsUpgrading(*farm));
    EXPECT_EQ(m_resources.GetResource(eResourceType::cash), cash - upgrade.m_cost.GetResourceCost(eResourceType::cash));

    const struct {
        eBuildingType type;
        const char *train, *research;
    } cases[] = {{eBuildingType::training_camp, "startTraining", "startResearch"},
                 {eBuildingType::forge, "startCrafting", "startCraftingResearch"}};
    for (const auto& one : cases) {
        const auto building = m_base.GetBuilding<ResearchCraftingBuildingData>(one.type, 0);
        const auto level = building->GetLevelDefinition(1);
        const auto train = std::make_shared<Shown<StartTrainingLogic>>(building, level, 3, level->m_trainingCost, Player::START);
        EXPECT_EQ(train->GetHandlerID(), one.train);
        EXPECT_EQ(train->Body()["train_num"], Value(3));
        EXPECT_FALSE(building->IsTraining()) << "not before it is sent";
        train->Submit();
        EXPECT_TRUE(building->IsTraining());

        Shown<StartResearchLogic> research(*building, *level);
        EXPECT_EQ(research.GetHandlerID(), one.research);
        EXPECT_TRUE(building->IsResearching(1));
        EXPECT_NEAR(building->ResearchFinishTime(), Player::START + level->m_researchTime, 1);
    }
}

TEST_F(Requests, TheSessionGoesOn)
{
    PlayerData::Instance()->_SetName("Ann");
    ResumeGameLogic resume(60, "home");
    resume.Respond("{}");
    EXPECT_EQ(PlayerData::Instance()->GetPlayerName(), "Ann") << "no name is no new one";
    resume.Respond(R"({"name":"Bo"})");
    EXPECT_EQ(PlayerData::Instance()->GetPlayerName(), "Bo");

    const struct {
        const char* reply;
        RestoreSocialAccountLogic::eResult result;
        const char* key;
    } cases[] = {{R"({"secret_key":"k"})", RestoreSocialAccountLogic::eResult::SUCCESS, "k"},
                 {R"({"status":"FAILED_AUTH","secret_key":"k"})", RestoreSocialAccountLogic::eResult::FAILED_AUTH, ""},
                 {R"({"status":"TIRED","secret_key":"k"})", RestoreSocialAccountLogic::eResult::INVALID, ""}};
    for (const auto& one : cases) {
        RestoreSocialAccountLogic restore("user", "code", "token");
        restore.Respond(one.reply);
        EXPECT_EQ(restore.GetResult(), one.result) << one.reply;
        EXPECT_EQ(restore.SecretKey(), one.key) << one.reply;
    }
}
