// Single heroes: in the lists of anybody, and on the way up.
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/ScrollView.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "GameScreens.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "screens/crew/heroes/AscendScreen.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "screens/crew/heroes/HeroListWidgets.h"
#include "screens/crew/heroes/RosterScreen.h"
#include <gtest/gtest.h>

TEST(HeroScreens, ShowAnyHeroAndItsCard)
{
    GameScreens game;
    const auto definition = HeroParams::Instance()->m_heroes[0];
    game.Push("setPlayerLevel", R"({"level":30})");
    game.Push("setRoster",
              fmt::format(R"({{"capacity":50,"heroes":{{"h":{{"d":"{}","x":60}}}},"cars":{{}},"teams":{{"2":["h"]}}}})", definition->m_id));
    ZT::FEFlowController::Instance()->SetState("Roster");
    game.Step();
    engine::SceneObject& tile = game.m_world.Instantiate("Frontend/Heroes/AnyHero", &game.Find("RosterLayer", "Bar"));
    const auto show = [&](const engine::Value& data) {
        tile.Get<HeroCardWidget>()->OnInitItem(data);
        const ZT::Variables& dd = *tile.Get<ZT::Variables>();
        return fmt::format("{} {} {}", dd.GetString("id"), dd.GetString("level"), dd.GetString("team_name"));
    };
    const auto own = PlayerData::GetRoster()->GetHero("h");
    EXPECT_EQ(show(own), definition->m_id + " " + own->GetLevelString() + " Team 2");
    EXPECT_EQ(show(engine::Value::NewObject({{"d", definition->m_id}, {"x", 0}})), definition->m_id + " 1 ");
    game.Press(tile);
    game.Step();
    ASSERT_TRUE(game.IsAt("HeroCardScreen"));
    EXPECT_TRUE(game.Shown("HeroCardScreen").GetBool("view_only_mode"));
    HeroCardScreen::Instance()->OnExitScreen();
    game.Step();
    EXPECT_TRUE(game.IsAt("RosterScreen"));
    show({});
    EXPECT_FALSE(tile.Get<ZT::Variables>()->GetBool("is_set"));
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(HeroScreens, TheCrewIsSeenFromItsFirstHeroOn)
{
    GameScreens game;
    const std::string hero = HeroParams::Instance()->m_heroes[0]->m_id;
    game.Push("setRoster", fmt::format(R"({{"capacity":80,"heroes":{{"h":{{"d":"{}"}}}},"cars":{{}},"teams":{{}}}})", hero));
    const auto enter = [&] {
        ZT::FEFlowController::Instance()->SetState("EnterCrew");
        game.Step(20);
        return game.Find("RosterLayer", "Heroes/List").Get<engine::ScrollView>();
    };
    const auto list = enter();
    list->SetNormalisedPosition({0, 0});
    HeroCardScreen::Open(PlayerData::GetRoster()->GetHero("h"));
    game.Step(20);
    HeroCardScreen::Instance()->OnExitScreen();
    game.Step(20);
    EXPECT_NEAR(list->NormalisedPosition().y, 0, 0.01) << "who looked at a card finds his place";
    RosterScreen::Instance()->OnExitScreen();
    game.Step(20);
    enter();
    EXPECT_NEAR(list->NormalisedPosition().y, 1, 0.01);
}

TEST(HeroScreens, EachPupilSeesHisTeachersFromTheFirstOn)
{
    GameScreens game;
    std::string heroes;
    for (int i = 0; i < 40; ++i)
        heroes += fmt::format(R"({}"h{}":{{"d":"{}"}})", i ? "," : "", i, HeroParams::Instance()->m_heroes[0]->m_id);
    game.Push("setRoster", R"({"capacity":80,"heroes":{)" + heroes + R"(},"cars":{},"teams":{}})");
    ZT::FEFlowController::Instance()->SetState("Roster");
    game.Step();
    const auto open = [&](const char* hero) {
        HeroLevelUpScreen::Open(PlayerData::GetRoster()->GetHero(hero));
        game.Step();
        return game.Find("HeroLevelUpLayer", "Lower/List").Get<engine::ScrollView>();
    };
    const auto list = open("h1");
    list->SetNormalisedPosition({0, 0});
    HeroLevelUpScreen::Instance()->Init(PlayerData::GetRoster()->GetHero("h1"));
    game.Step();
    EXPECT_NEAR(list->NormalisedPosition().y, 0, 0.01) << "he goes on learning";
    HeroLevelUpScreen::Instance()->OnExitScreen();
    game.Step();
    open("h2");
    EXPECT_NEAR(list->NormalisedPosition().y, 1, 0.01);
}

TEST(HeroScreens, TheCardTellsWhereACarIsAndWhatASecondHeroIsFor)
{
    GameScreens game;
    const std::string hero = HeroParams::Instance()->m_heroes[0]->m_id, car = CarParams::Instance()->m_cars[0]->m_id;
    game.Push("setRoster",
              fmt::format(R"({{"heroes":{{"h1":{{"d":"{0}","x":90}},"h2":{{"d":"{0}"}}}},"cars":{{"c1":{{"d":"{1}"}},"c2":{{"d":"{1}"}}}},
        "teams":{{"1":["h1"],"cars":{{"1":["c1"]}}}}}})",
                          hero, car));
    const RosterData& roster = *PlayerData::GetRoster();
    const auto place = [&](const char* shownHero, const char* shownCar) {
        HeroCardScreen::Open(roster.GetHero(shownHero), roster.GetCar(shownCar), HeroCardScreen::eMode::NORMAL);
        return game.Shown("HeroCardScreen").GetString("place");
    };
    EXPECT_EQ(place("", "c1"), "DRIVEN");
    EXPECT_EQ(place("", "c2"), "PARKED");
    EXPECT_EQ(place("h2", ""), "SECOND");
}

TEST(HeroScreens, TheCardOfADummySpeaksOfNoSpecialAndNoCar)
{
    GameScreens game;
    game.Push("setRoster", R"({"capacity":50,"heroes":{"h":{"d":"dummy_red"}},"cars":{},"teams":{}})");
    ZT::FEFlowController::Instance()->SetState("Roster");
    game.Step();
    HeroCardScreen::Open(PlayerData::GetRoster()->GetHero("h"));
    HeroCardScreen::Instance()->Greet(2);
    game.Step();
    ASSERT_TRUE(game.IsAt("HeroCardScreen"));
    for (const auto& label : ZT::FEScreenManager::Instance()->FindLayer("HeroCardLayer")->Owner().GetAllBelow<engine::Label>())
        EXPECT_FALSE(label->Text().starts_with("TEXT_")) << label->Text();
}

// The server may change somebody while the player looks at his card, or is one screen further on.
TEST(HeroScreens, TheCardFollowsTheRoster)
{
    GameScreens game;
    game.Push("setPlayerLevel", R"({"level":30})");
    const std::string heroes = fmt::format(R"("heroes":{{"h":{{"d":"{}","x":)", HeroParams::Instance()->m_heroes[0]->m_id);
    const std::string car = fmt::format(R"("cars":{{"c":{{"d":"{}"}}}})", CarParams::Instance()->m_cars[0]->m_id);
    game.Push("setRoster", R"({"capacity":50,)" + heroes + R"(0}},)" + car + R"(,"teams":{}})");
    const RosterData& roster = *PlayerData::GetRoster();
    ZT::FEFlowController::Instance()->SetState("Roster");
    game.Step();
    HeroCardScreen::Open(roster.GetHero("h"), roster.GetCar("c"), HeroCardScreen::eMode::NORMAL);
    game.Step();
    ASSERT_TRUE(game.IsAt("HeroCardScreen"));
    const ZT::Variables& card = game.Shown("HeroCardScreen");
    HeroCardScreen::Instance()->SetCardState("HERO");
    const auto learn = [&](int xp) {
        game.Push("updateRoster", "{" + heroes + std::to_string(xp) + "}}}");
        return card.GetString("level") == roster.GetHero("h")->GetLevelString();
    };
    EXPECT_EQ(card.GetString("level"), "1");
    EXPECT_TRUE(learn(500));
    EXPECT_NE(card.GetString("level"), "1");
    EXPECT_EQ(card.GetString("card_state"), "HERO"); // the same side of it

    HeroCardScreen::Instance()->OnLevelUp();
    game.Step();
    ASSERT_TRUE(game.IsAt("HeroLevelUpScreen"));
    learn(2000);
    HeroLevelUpScreen::Instance()->OnExitScreen();
    game.Step();
    ASSERT_TRUE(game.IsAt("HeroCardScreen"));
    EXPECT_EQ(card.GetString("level"), roster.GetHero("h")->GetLevelString());

    HeroCardScreen::Open(roster.GetHero("h")); // as he came
    learn(3000);
    EXPECT_TRUE(card.GetBool("view_only_mode"));
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(HeroScreens, TakeTheLiftFromTheTopAlone)
{
    GameScreens game;
    game.Push("setPlayerLevel", R"({"level":30})");
    game.Push("setRoster", fmt::format(R"({{"capacity":50,"heroes":{{"h":{{"d":"{}"}}}},"cars":{{}},"teams":{{}}}})",
                                       HeroParams::Instance()->m_heroes[0]->m_id));
    const auto hero = PlayerData::GetRoster()->GetHero("h");
    const ResourceCollection cost = hero->GetAscensionCost();
    const auto press = [&] {
        AscendScreen::Instance()->Init(hero);
        ZT::FEScreenManager::Instance()->SetScreenStack({"AscendScreen"});
        game.Step();
        game.Press("AscendLayer", "Facts/Ascend");
        return hero->m_ascension;
    };
    std::string owned;
    for (const auto& item : cost.m_items)
        owned += fmt::format(R"({}"{}":{})", owned.empty() ? "" : ",", engine::EnumText(item.m_resourceType), item.m_amount);
    game.Push("setPlayerResources", "{" + owned + "}");
    EXPECT_EQ(press(), 0) << "has more to learn";
    hero->m_xp = 1'000'000;
    EXPECT_EQ(press(), 1);
    EXPECT_EQ(hero->GetLevel(), 0);
    for (const auto& item : cost.m_items) EXPECT_EQ(PlayerData::GetResources()->GetResource(item.m_resourceType), 0);
    hero->m_xp = 1'000'000;
    EXPECT_EQ(press(), 1) << "nothing is left to pay with";
}
