#include "../player/Player.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/LocalizationInit.h"
#include "Home.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/resources/InventoryScreen.h"
#include "screens/base/resources/OwnedCounter.h"
#include "screens/base/resources/ResourceBars.h"
#include "screens/base/resources/ResourceCardScreen.h"
#include "screens/base/resources/UseFuelFlaskDialog.h"
#include "ui/dd/Variables.h"
#include "ui/lists/SimpleUIGridPopulatorItem.h"
#include <gtest/gtest.h>

using engine::SceneObject;

TEST(ResourceBar, ShowsWhatWouldBeLeft)
{
    Player player;
    const int most = PlayerData::GetBase()->GetMaxStorage(eResourceType::cash);
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 900);
    const auto& bar = player.m_world.Create("bar").Add<ResourceBarWidget>();
    const auto& shown = *bar.Get<ZT::Variables>();
    const std::pair<int, int> cases[] = {{0, 900}, {-250, 650}, {-1200, 0}, {most, most}, {INT32_MAX, most}};
    for (const auto& [offset, amount] : cases) {
        bar.Get<ResourceBarWidget>()->RefreshWithOffset(offset);
        EXPECT_EQ(shown.GetInt("amount"), amount) << offset;
        EXPECT_FLOAT_EQ(shown.GetFloat("percent"), float(amount) / float(most));
    }
    PlayerData::GetResources()->_SetResource(eResourceType::cash, 70);
    EXPECT_EQ(shown.GetInt("amount"), 70);
    PlayerData::GetResources()->_SetResource(eResourceType::cash, most + 500); // a gift may be more than it holds
    bar.Get<ResourceBarWidget>()->RefreshWithOffset(-60);
    EXPECT_EQ(shown.GetInt("amount"), most + 440);
    EXPECT_FLOAT_EQ(shown.GetFloat("percent"), 1);
}

TEST(OwnedCounter, CountsFromWhatThereWasOfTheSame)
{
    Player player;
    player.m_world.Create("Texts").Add<ZT::LocalizationInit>();
    SceneObject& screen = player.m_world.Create("screen");
    screen.Add<engine::Canvas>();
    SceneObject& owned = player.m_world.Instantiate("Frontend/Owned", &screen);
    const auto set = [](eResourceType type, int amount) { PlayerData::GetResources()->_SetResource(type, amount); };
    const auto shown = [&] { return std::stoi(owned.Find("Amount")->Get<engine::Label>()->Text()); };
    set(eResourceType::gems, 900);
    set(eResourceType::cash, 50);
    for (int i = 0; i < 30; ++i) player.Wait(0.05);
    ASSERT_EQ(shown(), 900);
    owned.Get<OwnedCounter>()->Collect(screen.GetTransform(), eResourceType::cash, 3);
    set(eResourceType::cash, 80);
    EXPECT_EQ(shown(), 50) << "the new ones are on their way";
    int before = 50;
    for (int i = 0; i < 60; ++i) {
        player.Wait(0.05);
        EXPECT_GE(shown(), before);
        EXPECT_LE(shown(), 80);
        before = shown();
    }
    EXPECT_EQ(before, 80);
}

TEST(ResourceCard, TellsWhatTheTablesKnow)
{
    Player player;
    auto& card = player.m_world.Create("card").Add<ResourceCardScreen>();
    const auto& shown = *card.Get<ZT::Variables>();
    struct Case {
        eResourceType m_type;
        bool m_hasStars;
        const char* m_element;
    };
    for (const auto& [type, hasStars, element] :
         {Case{eResourceType::cash, false, "None"}, Case{eResourceType::a2_1, true, "Red"}, Case{eResourceType::b1_2, true, "None"}}) {
        ASSERT_TRUE(card.Init(type));
        EXPECT_EQ(shown.GetString("name"), "TEXT_ResourceName_" + engine::EnumText(type));
        EXPECT_EQ(shown.GetInt("stars") > 0, hasStars) << shown.GetString("id");
        EXPECT_EQ(shown.GetString("element"), element) << shown.GetString("id");
    }
    EXPECT_FALSE(card.Init(eResourceType::NUM));
    card.InitVip();
    EXPECT_FALSE(shown.GetBool("show_owned"));
    EXPECT_TRUE(card.InitManufacturer("pomelozest")) << "a car";
    EXPECT_FALSE(card.InitManufacturer("nobody"));
}

TEST(Inventory, MarksWhatIsNewSinceTheLastVisit)
{
    Player player;
    ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
    player.m_world.Create("Texts").Add<ZT::LocalizationInit>();
    SceneObject& screen = player.m_world.Instantiate("Frontend/Screens/InventoryScreen");
    const auto& shown = *screen.Get<ZT::Variables>();
    PlayerResources& resources = *PlayerData::GetResources();
    const auto visit = [&](int battleItems, int flasks) {
        resources._SetResource(eResourceType::b1_1, battleItems);
        resources._SetResource(eResourceType::campaign_flasks, flasks);
        screen.Send("OnTransitionInStarted");
        screen.Send("OnTransitionOutStarted");
        return std::pair(shown.GetInt("num_new_battle"), shown.GetInt("num_new_general"));
    };
    EXPECT_EQ(visit(3, 1), std::pair(1, 1));
    EXPECT_EQ(visit(9, 0), std::pair(0, 0));
    EXPECT_EQ(visit(9, 1), std::pair(0, 1)) << "it was gone in between";
    InventoryScreen& inventory = *InventoryScreen::Instance();
    inventory.OnTabSelected("general");
    EXPECT_FALSE(shown.GetBool("state_general_empty"));
    EXPECT_TRUE(shown.GetBool("can_use"));

    resources._SetResource(eResourceType::keys, 2);
    inventory.ResourcesUpdate();
    const auto items = screen.GetAllBelow<ZT::SimpleUIGridPopulatorItem>();
    ASSERT_EQ(items.size(), 2);
    inventory.ChooseItem(items.back()->Get<ZT::Variables>());
    resources._SetResource(eResourceType::campaign_flasks, 0);
    inventory.ResourcesUpdate();
    EXPECT_EQ(shown.GetString("type"), "keys") << "it stays chosen while another one is used up";
    EXPECT_EQ(shown.GetString("way"), "Shop");
    resources._SetResource(eResourceType::keys, 0);
    inventory.ResourcesUpdate();
    EXPECT_TRUE(shown.GetBool("state_general_empty"));
    EXPECT_EQ(shown.GetString("way"), "Map") << "to more of such things";
}

TEST(Rewards, ShowWhateverCanBeWon)
{
    Player player;
    const engine::Value won = engine::Value::NewObject({{"cash", 500}, {"pepper", 2}, {"gloves_common", 1}, {"vip", 3}, {"a_cake", 1}});
    SceneObject& screen = player.m_world.Instantiate("Frontend/Screens/CampaignRewardsScreen");
    screen.Get<ZT::Variables>()->SetVariable("rewards", won);
    screen.Get<ZT::Variables>()->SetVariable("reward_type", "RESOURCE");
    for (int i = 0; i < 100; ++i) player.m_world.Step(1 / 30.0);
    std::vector<std::string> shown;
    for (const auto& item : screen.GetAllBelow<ZT::SimpleUIGridPopulatorItem>()) shown.push_back(item->Name());
    EXPECT_EQ(shown, (std::vector<std::string>{"Resource", "Hero", "Hero", "Equipment", "Resource"}));
}

TEST(FuelCan, IsNotWastedOnAFullTank)
{
    Home game;
    const auto hasRoom = [] {
        UseFuelFlaskDialog::Instance()->Init(PlayerResources::eFuelType::raid_fuel);
        return UseFuelFlaskDialog::Instance()->Get<ZT::Variables>()->GetBool("has_room");
    };
    PlayerData::GetResources()->_FillFuel(PlayerResources::eFuelType::raid_fuel);
    EXPECT_FALSE(hasRoom());
    PlayerData::GetResources()->_EmptyFuel(PlayerResources::eFuelType::raid_fuel);
    EXPECT_TRUE(hasRoom());
}
