// The screens on which heroes are dressed, and what they wear gets better.
#include "battle/actors/BattleActorData.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "GameScreens.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "screens/crew/heroes/equipment/EquipmentAscendScreen.h"
#include "screens/crew/heroes/equipment/EquipmentAssignScreen.h"
#include "screens/crew/heroes/equipment/EquipmentLevelUpScreen.h"
#include "ui/shared/ConfirmationDialog.h"
#include <gtest/gtest.h>

namespace {

// Two red legends of one team; "w" wears the epic gloves.
struct Lockers : GameScreens {
    Lockers()
    {
        const auto hero = std::ranges::find_if(HeroParams::Instance()->m_heroes, [](const auto& one) {
            return one->m_element == eElement::Red && one->m_rarity == eRarity::Legendary && !one->IsTrainer();
        });
        Push("setPlayerLevel", R"({"level":30})");
        Push("setPlayerResources", R"({"cash":50000})");
        const std::string both = fmt::format(R"("h":{{"d":"{0}","a":1}},"w":{{"d":"{0}"}})", (*hero)->m_id);
        Push("setRoster", fmt::format(R"({{"capacity":50,"heroes":{{{}}},"cars":{{}},"teams":{{"1":["h","w"],"def":"1"}}}})", both));
        Push("setHeroEquipment", OWNED);
    }
    void Show(const char* screen)
    {
        ZT::FEScreenManager::Instance()->SetScreenStack({screen});
        Step();
    }
    static EquipmentData& Owned() { return *PlayerData::GetHeroEquipment(); }
    static constexpr const char* OWNED = R"({"items":{"epic":{"d":"gloves_epic"},"rare":{"d":"gloves_rare"},"boots":{"d":"boots_rare"},
        "common":{"d":"gloves_common"}},"slots":{"w":["epic"]}})";
};

}

TEST(EquipmentScreens, DressAHeroOrSwapWithATeamMate)
{
    Lockers game;
    EquipmentAssignScreen& screen = *EquipmentAssignScreen::Instance();
    screen.Init("h", "1");
    game.Show("EquipmentAssignScreen");
    const auto item = [&](int place) { game.Press(game.Find("EquipmentAssignLayer", "Lower/Choice/List/Tiles").Child(size_t(place))); };
    game.Press("EquipmentAssignLayer", "Free/Slots/3"); // is locked
    EXPECT_FALSE(game.Shown("EquipmentAssignScreen").GetBool("edit_mode"));
    game.Press("EquipmentAssignLayer", "Free/Slots/2");
    EXPECT_EQ(game.Shown("EquipmentAssignScreen").GetInt("num_items"), 3) << "of the hero's colour";
    item(1);
    EXPECT_EQ(game.Owned().GetSlots("h"), EquipmentData::Uids{}) << "until it is applied";
    item(0); // which the other one wears
    game.Step();
    ASSERT_TRUE(game.IsAt("ConfirmationDialog"));
    ConfirmationDialog::Instance()->OnYesClicked();
    game.Step();
    EXPECT_EQ(game.Owned().GetSlots("h"), (EquipmentData::Uids{"", "epic"}));
    EXPECT_EQ(game.Owned().GetSlots("w"), (EquipmentData::Uids{"rare"})) << "gets what was chosen before";
    EXPECT_FALSE(screen.HasSlotsChanged());
    const RosterData::HeroPtr hero = PlayerData::GetRoster()->GetHero("h");
    const BattleHeroData fighter(hero, nullptr, eActorVisual::HERO_CARD, 1, 1);
    EXPECT_EQ(fighter.AttackStat(), hero->GetAttackStat() + int(game.Owned().GetItem("epic")->GetEffectStat()))
        << "the next battle shows it";
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(EquipmentScreens, SewOldPiecesIntoABetterOne)
{
    Lockers game;
    const EquipmentData::ItemPtr epic = game.Owned().GetItem("epic");
    EquipmentLevelUpScreen::Instance()->Init(epic);
    game.Show("EquipmentLevelUpScreen");
    game.Push("setHeroEquipment", Lockers::OWNED); // the server tells again what is known
    auto& tiles = game.Find("EquipmentLevelUpLayer", "Lower/List/Tiles");
    for (size_t place : {0, 1, 2, 2}) game.Press(tiles.Child(place)); // the last one is let go again
    const int cost = 2 * epic->GetCashCostPerFeeder(), cash = PlayerData::GetResources()->GetResource(eResourceType::cash);
    int xp = 0;
    for (const char* fed : {"rare", "boots"}) xp += game.Owned().GetItem(fed)->GetFeederXpPower(eElement::Red);
    game.Press("EquipmentLevelUpLayer", "Bottom/Buttons/Go/LevelUp");
    EXPECT_EQ(epic->m_xp, xp);
    EXPECT_EQ(game.Owned().GetItem("epic"), epic);
    EXPECT_EQ(game.Owned().GetAllItems().size(), 2);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::cash), cash - cost);
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(EquipmentScreens, AscendFromTheTopAlone)
{
    Lockers game;
    const EquipmentData::ItemPtr rare = game.Owned().GetItem("rare");
    const auto ascend = [&] {
        EquipmentAscendScreen::Instance()->Init(rare);
        EquipmentAscendScreen::Instance()->OnAscend();
        return rare->m_ascension;
    };
    game.Push("setHeroEquipment",
              R"({"items":{"rare":{"d":"gloves_rare"},"1":{"d":"gloves_common"},"2":{"d":"gloves_uncommon"},"3":{"d":"gloves_rare"}}})");
    EXPECT_EQ(ascend(), 0) << "has more to learn";
    rare->m_xp = 1'000'000;
    EXPECT_EQ(ascend(), 1);
    EXPECT_EQ(rare->GetLevel(), 1);
    EXPECT_EQ(game.Owned().GetAllItems().size(), 1) << "the others are used up";
    rare->m_xp = 1'000'000;
    EXPECT_EQ(ascend(), 1) << "there is nothing left to pay with";
}
