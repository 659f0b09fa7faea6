#include "Home.h"
#include "player/roster/RosterData.h"
#include "screens/base/building/SalvageScreen.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

using engine::Pointer;

// Two red cars of one star, a third of them in a team, a fourth that the player likes, and the only yellow one.
TEST(Salvage, KeepsWhatIsNeeded)
{
    Home game;
    std::string yellow;
    for (const auto& car : CarParams::Instance()->m_cars)
        if (car->m_element == eElement::Yellow && car->m_rarity == eRarity::Common) yellow = car->m_id;
    game.Push("setRoster", fmt::format(R"({{"heroes":{{"h1":{{"d":"pepper"}}}},
        "cars":{{"a":{{"d":"pomelozest","l":0}},"b":{{"d":"pomelozest","l":3}},"c":{{"d":"pomelozest","l":0}},"d":{{"d":"pomelozest","l":0}},"e":{{"d":"{}","l":0}}}},
        "teams":{{"1":["h1"],"cars":{{"1":["c"]}}}}}})",
                                       yellow));
    RosterData& roster = *PlayerData::GetRoster();
    roster.ToggleLocked(*roster.GetCar("d"));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_SALVAGE");
    game.Step(20);
    ASSERT_TRUE(game.IsAt("SalvageScreen"));
    const auto& shown = *ZT::FEScreenManager::Instance()->FindScreen("SalvageScreen")->Get<ZT::Variables>();
    std::map<std::string, std::string> states;
    const engine::Value cars = shown.GetVariable("all_cars");
    for (const engine::Value& car : cars.Items()) {
        const auto entry = car.AsRecord<SalvageScreen::Car>();
        states[entry->m_car->m_id] = engine::EnumText(entry->m_state);
    }
    EXPECT_EQ(states, (std::map<std::string, std::string>{
                          {"a", "Available"}, {"b", "Available"}, {"c", "InTeam"}, {"d", "Locked"}, {"e", "Available"}}));

    Pointer().Click(*game.Layer("SalvageLayer").FindBelow("Quick"));
    game.Step(20);
    EXPECT_EQ(shown.GetString("selected_car_string"), "2x1*") << "the best of each colour stays: here the one in the team";
    const auto rows = game.Layer("SalvageLayer").GetAllBelow<SalvageRosterCarWidget>();
    rows.front()->OnClicked();
    EXPECT_EQ(shown.GetString("selected_car_string"), "2x1*") << "a car of a team takes no taps";
    Pointer().Click(*game.Layer("SalvageLayer").FindBelow("Salvage"));
    game.Step(10);
    EXPECT_EQ(shown.GetString("state"), "confirm");
    EXPECT_EQ(shown.GetInt("new_cubes"), 12);
    EXPECT_EQ(shown.GetInt("refunded_cubes"), 10) << "for three levels";
    Pointer().Click(*game.Layer("SalvageLayer").FindBelow("Yes"));
    game.Step(5);
    EXPECT_EQ(roster.GetCarCount(), 3);
    EXPECT_TRUE(roster.GetCar("c") && roster.GetCar("d") && roster.GetCar("e"));
}
