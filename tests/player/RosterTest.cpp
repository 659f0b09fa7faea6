#include "foundation/serialiser/DictWriter.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "Player.h"
#include "player/roster/RosterData.h"
#include <gtest/gtest.h>

static const HeroDefinition& AnyHero(eRarity rarity)
{
    for (const auto& hero : HeroParams::Instance()->m_heroes)
        if (hero->m_rarity == rarity && !hero->IsTrainer()) return *hero;
    throw std::out_of_range("no such hero");
}

class Roster : public testing::Test {
protected:
    Player m_player;
    RosterData& m_roster = *PlayerData::GetRoster();
};

TEST_F(Roster, LevelsFollowFromExperience)
{
    RosterHero hero;
    hero.m_defId = AnyHero(eRarity::Common).m_id;
    const auto rarity = LevelingParams::Instance()->GetRarityDef(eRarity::Common);
    int sum = 0, level = 0;
    for (const auto& step : rarity->GetXpLevelGraph(0).m_keyFrames) {
        EXPECT_EQ(hero.GetLevelAtXp(sum), level);
        EXPECT_EQ(hero.GetLevelAtXp(sum + int(step.m_value) - 1), level);
        EXPECT_EQ(hero.GetXpSinceLevelUpAtXp(sum + 1), 1);
        EXPECT_EQ(hero.GetXpForLevel(level, 0), sum);
        sum += int(step.m_value), ++level;
    }
    EXPECT_TRUE(hero.GetIsMaxLevelAtXp(sum));
    EXPECT_FALSE(hero.GetIsMaxLevelAtXp(sum - 1));
    EXPECT_EQ(hero.GetXpSinceLevelUpAtXp(sum + 100), int(rarity->GetXpLevelGraph(0).m_keyFrames.back().m_value)) << "a full bar";
    hero.m_xp = sum;
    EXPECT_EQ(hero.GetLevel(), rarity->m_maxLevelPerAscension[0]);
    EXPECT_GT(hero.GetPower(), 0);
}

TEST_F(Roster, KeepsRecordsAndTakesChanges)
{
    m_player.Push("setRoster",
                  R"({"capacity":5,"heroes":{"h1":{"d":"x","x":10},"h2":{"d":"y"}},"cars":{"c1":{"d":"z","l":2,"b":["c1_1","","?"]}},
        "teams":{"1":["h1","",""],"war_attack":["h2"],"2":["h2"],"def":"7","items":{"1":["b1_1","","cash","b1_2","b1_3"]},"cars":{"war_attack":["c1"]}}})");
    const auto h1 = m_roster.GetHero("h1");
    EXPECT_EQ(m_roster.GetCar("c1")->m_buffSlots, (std::vector{eResourceType::c1_1, eResourceType::NUM, eResourceType::NUM}));
    EXPECT_EQ(m_roster.GetTeamIds(), (RosterData::Uids{"1", "2"}));
    EXPECT_EQ(m_roster.GetTeam("1")->m_heroes.size(), 3u);
    EXPECT_EQ(m_roster.GetItemsForTeam("1"),
              (std::vector{eResourceType::b1_1, eResourceType::NUM, eResourceType::cash, eResourceType::b1_2}));
    EXPECT_EQ(m_roster.GetAttackTeamId(RosterData::eAttackTeam::RAID), "1");
    EXPECT_EQ(m_roster.GetFirstTeamIdContaining(*m_roster.GetCar("c1")), "war_attack");
    EXPECT_EQ(m_roster.GetTeamString(*m_roster.GetCar("c1")), "");

    m_player.Push("updateRoster", R"({"heroes":{"h1":{"a":1},"h3":{"d":"n"}},"removed_heroes":["h2"],"cars":{"c1":{"l":5}}})");
    EXPECT_EQ(m_roster.GetHero("h1"), h1) << "in place";
    EXPECT_EQ(h1->m_ascension, 1);
    EXPECT_EQ(h1->m_xp, 10);
    EXPECT_EQ(m_roster.GetHeroCount(), 2);
    EXPECT_EQ(m_roster.GetCar("c1")->m_level, 5);
    EXPECT_TRUE(m_roster.GetCar("c1")->m_buffSlots.empty());
    m_roster.GetCar("c1")->_InstallComponent(3, eResourceType::c1_2);
    EXPECT_EQ(m_roster.GetCar("c1")->m_buffSlots.size(), 4u);
    EXPECT_FALSE(m_roster.GetCar("c1")->GetComponentInSlot(0)) << "gems are no component";

    m_roster.SetItems("1", {eResourceType::b1_1});
    m_player.Push("updateTeams", R"({"teams":{"items":{"1":["","","","b1_2"]}}})");
    EXPECT_EQ(m_roster.GetItemsForTeam("1").back(), eResourceType::b1_2) << "a short list grows";

    m_player.Push("setRoster", "{}");
    EXPECT_FALSE(m_roster.IsInRoster(h1.get()));
    EXPECT_EQ(m_roster.GetTeamIds().size(), 2u) << "teams only come and change";
}

TEST_F(Roster, CarsHelpTheirDrivers)
{
    for (const auto& definition : CarParams::Instance()->m_cars) {
        RosterCar car(definition->m_id);
        int attack = 0, defence = 0, health = 0;
        car.GetBaseStatsAtLevel(0, attack, defence, health);
        EXPECT_EQ(attack, definition->m_attackStatScaleMin);
        EXPECT_EQ(car.GetBuffedAttackStat(200, false), attack + 200);
        while (!car.IsMaxLevel()) {
            EXPECT_TRUE(car.GetUpgradeCost()) << definition->m_id;
            ++car.m_level;
        }
        EXPECT_FALSE(car.GetUpgradeCost());
        car.GetBaseStatsAtLevel(car.m_level, attack, defence, health);
        EXPECT_EQ(attack, definition->m_attackStatScaleMax);
        EXPECT_EQ(car.GetBuffedAttackStat(200, true), attack + int(std::ceil((1 + car.GetBuffFactor(eCarBuffType::Attack)) * 200)));
    }
}

TEST_F(Roster, TellsHowATeamWas)
{
    const std::string red = AnyHero(eRarity::Epic).m_id, other = AnyHero(eRarity::Common).m_id;
    m_player.Push("setRoster",
                  fmt::format(R"({{"heroes":{{"h1":{{"d":"{}"}},"h2":{{"d":"{}"}}}},"teams":{{"1":["h1","","h2","",""]}}}})", red, other));
    ZT::DictWriter writer;
    m_roster.AddTeamServerLogicStats("attack_team", "1", writer);
    const engine::Value record = writer.GetHashtable()["attack_team"];
    EXPECT_EQ(record["team_uid"].ToText(), "h1.-1.h2.-1.-1");
    const engine::Value dict = engine::Value::NewObject();
    m_roster.AddTeamAnalytics(dict, "1", "team");
    EXPECT_EQ(dict["team_crew_rarity"].ToText(), "14");
    EXPECT_EQ(dict["team_car_power_contribution"].ToDouble(), 0);
    const auto heroes = m_roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT);
    EXPECT_EQ(heroes.size(), 5u);
    EXPECT_EQ(dict["team_total_power"].ToInt32(), RosterData::GetTeamPower(heroes, {}));
}

TEST_F(Roster, ListsTeamsFirst)
{
    const std::string rare = AnyHero(eRarity::Epic).m_id, common = AnyHero(eRarity::Common).m_id;
    m_player.Push("setRoster", fmt::format(R"({{"heroes":{{"a":{{"d":"{1}"}},"b":{{"d":"{0}"}},"c":{{"d":"{1}"}},"d":{{"d":"{1}"}}}},
        "teams":{{"2":["d"],"10":["c"]}}}})",
                                           rare, common));
    std::string order;
    for (const auto& hero : m_roster.GetAllHeroes(RosterData::eSortOrder::RARITY)) order += hero->m_id;
    EXPECT_EQ(order, "cdba") << "team 10 before 2, as texts are";
}

TEST_F(Roster, WhoHasGoneIsNotNew)
{
    const auto [car, other] = std::pair(std::make_shared<RosterCar>(), std::make_shared<RosterCar>());
    car->m_id = "c1", other->m_id = "c2";
    m_roster.AddNewCars({car, other});
    m_roster.RemoveCar(car);
    EXPECT_EQ(m_roster.GetNewCars(), RosterData::Uids{"c2"});
    m_player.Push("setRoster", "{}");
    m_roster.Login();
    EXPECT_TRUE(m_roster.GetNewCars().empty()) << "what was remembered is gone as well";
}
