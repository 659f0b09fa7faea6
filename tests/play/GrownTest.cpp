// What a player comes to after some weeks: cars and things to wear that grow, a second turn of the wheel, missions that are won by a ticket.
#include "Agreement.h"
#include "engine/core/Json.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/ui/widgets/Notice.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionParams.h"
#include "PlayedGame.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include <gtest/gtest.h>

using engine::Value;

class Grown : public testing::Test {
protected:
    void SetUp() override
    {
        {
            PlayedGame game(m_kept.m_folder, engine::ePicture::None);
            ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        }
        const std::string path = m_kept.m_folder + "/server/account-1.json";
        const Value account = engine::ReadJson(engine::ReadFile(path));
        for (const char* resource : {"gems", "cash", "cubes", "loot_tickets", "campaign_flasks", "c1_1", "c1_2"})
            account["resources"].Set(resource, 5'000);
        account["base"].Set("scrapyard", Value::NewList({Value::NewObject({{"plot", -2}, {"level", 5}, {"farm_ts", 0}})}));
        account["roster"]["cars"].Set("c91", Value::NewObject({{"d", "pomelozest"}, {"l", 0}, {"b", Value::NewList()}}));
        account["resources"].Set("campaign_fuel", account["created"].ToDouble() + 60); // the tank is empty
        account.Set("level", 5);
        account.Set("campaign", 1);
        account["progress"].Set("campaign_stars", Value::NewList({0b11000000}));
        engine::WriteFile(path, engine::WriteJson(account));

        m_game = std::make_unique<PlayedGame>(m_kept.m_folder);
        engine::Picture::Instance().DrawOnlyWhenCaptured();
        ASSERT_TRUE(m_game->PlayUntil(&GameRun::IsAtHome)) << m_game->Where();
        ASSERT_TRUE(m_game->PlayUntil([] { return engine::Notice::IsShown(); })) << "a new level is celebrated";
        ASSERT_TRUE(m_game->PlayUntil([] { return !engine::Notice::IsShown(); }));
    }
    void Press(std::initializer_list<const char*> way)
    {
        for (const char* path : way) ASSERT_TRUE(m_game->Press(path)) << path << ": " << m_game->Where();
    }
    void TearDown() override
    {
        if (HasFatalFailure()) return;
        EXPECT_TRUE(m_game->Settle()) << m_game->Where();
        EXPECT_EQ(WhereTheyDiffer(), "");
        EXPECT_EQ(m_game->Errors(), 0);
    }
    static int Held(eResourceType type) { return PlayerData::GetResources()->GetResource(type); }

    const KeptPlayer m_kept;
    std::unique_ptr<PlayedGame> m_game;
};

TEST_F(Grown, CarsAndThingsToWearGetBetter)
{
    Press({"Crew", "Tabs/Row/Cars", "Cars/List/Tiles/0", "Buttons/level_up"});
    m_game->Save("grown-1-car");
    Press({"CarLevelUpLayer/level_up"});
    EXPECT_EQ(PlayerData::GetRoster()->GetCar("c91")->m_level, 1);
    m_game->Save("grown-2-car-better");
    Press({"CarLevelUpLayer/Bar/Back", "HeroCardLayer/Bar/Back", "Tabs/Row/Items", "Items/List/Tiles/0", "EquipmentCardLayer/LevelUp",
           "EquipmentLevelUpLayer/Tiles/0"});
    m_game->Save("grown-3-equipment");
    Press({"EquipmentLevelUpLayer/LevelUp"});
    const auto items = PlayerData::GetHeroEquipment()->GetAllItems();
    ASSERT_EQ(items.size(), 1u);
    EXPECT_GT(items[0]->m_xp, 0);
}

TEST_F(Grown, TheWheelTurnsOnceMoreForGems)
{
    Press({"Crew", "Heroes/List/Tiles/1", "level_up", "Lower/List/Tiles/1", "Go/level_up", "Before/Confirm"});
    const int gems = Held(eResourceType::gems), price = EconomyParams::Instance()->m_bonusXpRerollCost;
    // Rarely the first turn gives all that there is.
    if (m_game->Press("Choice/Buttons/Again")) EXPECT_EQ(Held(eResourceType::gems), gems - price);
    m_game->Play(3);
    m_game->Save("grown-4-wheel");
    Press({"Choice/Buttons/Take"});
}

TEST_F(Grown, AFlaskFillsTheTankAndTicketsWin)
{
    static constexpr auto FUEL = PlayerResources::eFuelType::campaign_fuel;
    EXPECT_EQ(PlayerData::GetResources()->GetFuel(FUEL), 0);
    Press({"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamLayer/AutoWin", "AutoWinLayer/More",
           "AutoWinLayer/Confirm", "OutOfFuelLayer/Next", "UseFuelFlaskLayer/Use"});
    const int fuel = PlayerData::GetResources()->GetFuel(FUEL);
    EXPECT_EQ(fuel, LevelingParams::Instance()->GetMaxCampaignFuel(PlayerData::GetLevel()));
    Press({"AutoWinLayer/Confirm"});
    ASSERT_TRUE(m_game->WaitFor("ResultsScreen")) << m_game->Where();
    EXPECT_EQ(PlayerData::GetResources()->GetFuel(FUEL), fuel - 2 * MissionParams::Instance()->m_missions[0]->m_fuelCost);
    EXPECT_EQ(Held(eResourceType::campaign_flasks), 4'999);
    EXPECT_EQ(Held(eResourceType::loot_tickets), 4'998);
    m_game->Save("grown-5-tickets");
}
