// The first evening and what is learned later, played by somebody who does what he is shown.
#include "battle/actors/ActorHealth.h"
#include "battle/actors/BattleActor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "engine/input/Input.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Notice.h"
#include "localserver/Account.h"
#include "localserver/Documents.h"
#include "Newcomer.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "screens/account/AvatarManager.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/home/HomeScreen.h"
#include "tutorial/TutorialScreen.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
#include <filesystem>
#include <gtest/gtest.h>

using engine::Value, ZT::FEScreenManager;
using eLesson = PlayerTutorial::eLesson;
static constexpr auto& CHAIN = PlayerTutorial::COMPULSORY_LESSONS;

#define EXPECT_LEARNED(game, lesson)                                                                                                       \
    ASSERT_TRUE(game.Learn([&] { return Newcomer::IsDone(lesson); })) << engine::EnumText(lesson) << ": " << game.Where() << game.Told()

TEST(Lessons, FillTheFirstEvening)
{
    Newcomer game;
    for (const eLesson lesson : CHAIN) EXPECT_LEARNED(game, lesson);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::epic_hero_tokens), 0) << "the first golden call has used it up";
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, DoNotTalkIntoWhatIsCelebrated)
{
    Newcomer game;
    EXPECT_LEARNED(game, eLesson::BuildTrainingCamp);
    int celebrated = 0, talkedInto = 0, toldAgain = 0;
    const auto isActive = [&](const char* path) {
        const auto object = game.GetWorld().FindObject(path);
        return object && object->IsActive();
    };
    ASSERT_TRUE(game.Learn([&] {
        const bool isTalk = FEScreenManager::Instance()->IsAtScreen("CutSceneScreen");
        if (isTalk && engine::Notice::IsShown()) {
            game.Play(0.1);
            ++celebrated;
            talkedInto += engine::Notice::IsShown() && isActive("CutSceneLayer/TalkBox");
        }
        if (Newcomer::IsDone(eLesson::FourthMission)) toldAgain += isActive("City/Finished");
        return Newcomer::IsDone(eLesson::TrainHero);
    })) << game.Told();
    EXPECT_GT(celebrated, 0) << "the player's new level";
    EXPECT_EQ(talkedInto, 0);
    EXPECT_EQ(toldAgain, 0) << "the camp was finished long ago";
}

TEST(Lessons, LeadToTheStrongholdAlsoWhoOpensSomethingElse)
{
    Newcomer game;
    bool hasStrayed = false;
    ASSERT_TRUE(game.Learn([&] {
        const bool isLed = Newcomer::IsDone(eLesson::ThirdMission) && PlayerData::GetBase()->ForcePlayerToSkipBuildingTime;
        if (isLed && TutorialScreen::IsShown() && !std::exchange(hasStrayed, true)) BaseWidgetManager::Instance()->OnBuildingSelected(1);
        return Newcomer::IsDone(eLesson::UpgradeStronghold);
    })) << game.Told();
    EXPECT_TRUE(hasStrayed);
    EXPECT_EQ(PlayerData::GetBase()->StrongholdLevel(), 1);
}

TEST(Lessons, LeaveTimeForWhatWaitsOnTheWay)
{
    Newcomer game;
    EXPECT_LEARNED(game, eLesson::EpicSummon);
    const auto isFreeAt = [](const char* screen) {
        const auto screens = FEScreenManager::Instance();
        return screens->IsAtScreen(screen) && !screens->IsTransitioning() && !TutorialScreen::IsShown();
    };
    ASSERT_TRUE(game.Learn([&] { return isFreeAt("HomeScreen"); })) << game.Where() << game.Told();
    ASSERT_TRUE(game.Press("Navigation/Campaign")) << game.Where();
    ASSERT_TRUE(game.Learn([&] { return isFreeAt("CampaignScreen") && CampaignScreen::Instance()->IsInDistrictView(); })) << game.Told();
    ASSERT_TRUE(game.Press("Content/Chest")) << game.Where();
    ASSERT_TRUE(game.WaitFor("MailboxScreen")) << game.Where();
    ASSERT_TRUE(game.Learn([&] { return isFreeAt("CampaignScreen"); })) << game.Told();
    ASSERT_TRUE(game.Press("Content/mission_0")) << game.Where(); // which was won long ago
    EXPECT_LEARNED(game, eLesson::EquipNewHero);
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, GoOnAfterTheGameWasClosedInTheMiddleOfEach)
{
    const KeptPlayer kept;
    long heard = 0;
    const auto listen = [&](const Newcomer& game) { heard += std::ranges::count(game.m_told, "equip_hero_intro"); };
    for (const eLesson lesson : CHAIN) {
        {
            Newcomer game(kept.m_folder);
            const size_t before = game.m_told.size();
            game.Learn([&] { return game.m_told.size() >= before + 3 || Newcomer::IsDone(lesson); });
            listen(game);
        }
        Newcomer game(kept.m_folder);
        EXPECT_LEARNED(game, lesson);
        listen(game);
    }
    EXPECT_EQ(heard, 1) << "it isn't told again";
}

TEST(Lessons, TakeANewHeroAlongOnce)
{
    const KeptPlayer kept;
    long taken = 0;
    for (int i = 0; i < 2; ++i) { // the first time the game is closed on the way
        Newcomer game(kept.m_folder);
        ASSERT_TRUE(game.Learn([] {
            return Newcomer::IsDone(eLesson::EpicSummon) && M3Game::Instance() && M3Game::Instance()->AreEnemiesRemaining();
        })) << game.Where()
            << game.Told();
        taken += std::ranges::count(game.m_told, "SelectHeroToEquip");
    }
    EXPECT_EQ(taken, 1);
}

TEST(Lessons, GoOnAfterTheServerWasLostInTheMiddleOfEach)
{
    Newcomer game;
    for (const eLesson lesson : CHAIN) {
        const size_t before = game.m_told.size();
        game.Learn([&] { return game.m_told.size() >= before + 2 || Newcomer::IsDone(lesson); });
        game.StopServer();
        game.Learn([] { return false; }, 40);
        game.StartServer();
        EXPECT_LEARNED(game, lesson);
    }
}

TEST(Lessons, AreGivenUpWhenWhatTheyShowIsMissing)
{
    Newcomer game;
    EXPECT_LEARNED(game, eLesson::PlayerName);
    for (const auto& target : HomeScreen::Instance()->Owner().GetAllBelow<TutorialMaskTarget>(true))
        if (target->m_name == "summon_free") target->m_name.clear();
    const auto isOver = [] { return Newcomer::IsDone(eLesson::Summon); };
    for (int i = 0; i < 5 && !isOver(); ++i) {
        ASSERT_TRUE(game.Learn(&GameRun::IsAtHome)) << game.Where();
        game.PlayUntil(isOver, 6); // he waits for somebody to tell him more
    }
    EXPECT_LEARNED(game, eLesson::ThirdMission);
}

TEST(Lessons, LetThePlayerTryAgainWhoHasLost)
{
    Newcomer game;
    const auto isInThirdMission = [] {
        return Newcomer::IsDone(eLesson::EpicSummon) && FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen");
    };
    ASSERT_TRUE(game.Learn(isInThirdMission)) << game.Where() << game.Told();
    for (const auto& hero : M3Game::Instance()->PlayerActors())
        M3Game::Instance()->InstantDamage(*hero->GetBattleActor(), nullptr, 100'000, eHitType::SPECIAL, eAttackStrength::NORMAL, false);
    EXPECT_LEARNED(game, eLesson::EquipNewHero);
    EXPECT_EQ(std::ranges::count(game.m_told, "ResultsScreen"), 3) << game.Told();
}

TEST(Lessons, StepAsideForWhatComesInBetween)
{
    Newcomer game;
    ASSERT_TRUE(game.Learn([&] { return Newcomer::IsDone(eLesson::BaseBuilding) && TutorialScreen::IsShown(); })) << game.Told();
    ConfirmationDialog::Instance()->Tell("Wait", "The phone rings.");
    EXPECT_LEARNED(game, eLesson::Summon);
    EXPECT_EQ(std::ranges::count(game.m_told, "ConfirmationScreen"), 1) << game.Told();
}

// Between two lessons he may have done what the next one is about.
TEST(Lessons, TeachNoTeachingToWhoKnowsIt)
{
    const KeptPlayer kept;
    {
        Newcomer game(kept.m_folder);
        EXPECT_LEARNED(game, eLesson::EquipNewHero);
    }
    for (const bool isAlone : {false, true}) { // else somebody of the team has learned something
        const KeptPlayer again;
        std::filesystem::copy(kept.m_folder, again.m_folder, std::filesystem::copy_options::recursive);
        {
            Documents documents(again.m_folder + "/server");
            const Value roster = documents.Get("account-1")["roster"], heroes = Value::NewObject();
            const auto team = roster["teams"]["1"].Items();
            for (const auto [id, hero] : roster["heroes"].Entries()) {
                const bool isInTeam = std::ranges::count(team, Value(id)) > 0;
                if (isInTeam && !isAlone) hero.Set("x", 1000);
                if (isInTeam || !isAlone) heroes.Set(id, hero);
            }
            roster.Set("heroes", heroes);
            documents.Keep();
        }
        Newcomer game(again.m_folder);
        EXPECT_LEARNED(game, eLesson::LevelUpHero);
        EXPECT_EQ(std::ranges::count(game.m_told, "level_hero_intro"), 0) << game.Told();
    }
}

// A letter that lies over what a lesson points at shows its prize, and can be closed.
TEST(Lessons, WaitForAPrizeToBeTaken)
{
    Newcomer game;
    const auto hasPrize = [] { return FEScreenManager::Instance()->IsScreenOnStack("CampaignRewardsPopupScreen"); };
    ASSERT_TRUE(game.Learn(hasPrize)) << game.Where() << game.Told();
    ASSERT_TRUE(game.Press("Popup/Prize")) << game.Where();
    EXPECT_LEARNED(game, eLesson::CampaignFive);
}

// Somebody who knows all but these, and has what they are about.
static void MakeOldHand(const std::string& folder, int level, std::initializer_list<eLesson> unknown, const char* name = "Rearview")
{
    {
        PlayedGame game(folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    }
    Documents documents(folder + "/server");
    const Value state = documents.Get("account-1");
    for (const eLesson lesson : unknown) Account::SetBit(state["tutorial"], int(lesson), false);
    state.Set("name", name);
    state.Set("level", level);
    state.Set("campaign", 6);
    state["resources"].Set("b1_1", 5);
    state["resources"].Set("metal", 3000);
    state["base"]["stronghold"][0].Set("level", level);
    state["roster"]["teams"]["1"][4] = ""; // nobody drives for the yellow ones
    state["roster"]["cars"].Set("c90", Value::NewObject({{"d", "wainwrightduchess"}, {"l", 6}, {"b", Value::NewList()}}));
    documents.Keep();
}

TEST(Lessons, ShowEachDoorWhenItOpens)
{
    const KeptPlayer kept;
    MakeOldHand(kept.m_folder, 4, {eLesson::ClansUnlocked, eLesson::ForgeUnlocked, eLesson::ScrapyardUnlocked});
    Newcomer game(kept.m_folder);
    EXPECT_LEARNED(game, eLesson::ClansUnlocked);
    game.Play(1);
    engine::Pointer::PressKey(engine::eKey::Escape);
    EXPECT_LEARNED(game, eLesson::ForgeUnlocked);
    EXPECT_LEARNED(game, eLesson::ScrapyardUnlocked);
    EXPECT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, AskForANameBeforeTheFirstRaid)
{
    const KeptPlayer kept;
    MakeOldHand(kept.m_folder, 4, {eLesson::RaidsUnlocked}, "");
    Newcomer game(kept.m_folder);
    EXPECT_LEARNED(game, eLesson::RaidsUnlocked);
    EXPECT_TRUE(PlayerData::Instance()->HasSetPlayerName());
    EXPECT_EQ(PlayerData::Instance()->GetPlayerName(), "Rook") << game.Told();
    EXPECT_NE(PlayerData::GetAvatarId(), AvatarManager::NO_AVATAR) << "he has the photo that was suggested";
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, GiveTheFirstPartOfACar)
{
    const KeptPlayer kept;
    MakeOldHand(kept.m_folder, 0, {eLesson::InstallCarBuff});
    Newcomer game(kept.m_folder);
    for (const char* button : {"DailyRewardScreen/Back", "Crew", "Tabs/Row/Cars", "Cars/List/Tiles/0", "Buttons/level_up"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    EXPECT_LEARNED(game, eLesson::InstallCarBuff);
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, ComeWhenTheyAreNeededOnTheRoad)
{
    const KeptPlayer kept;
    MakeOldHand(
        kept.m_folder, 0,
        {eLesson::EquipBattleItem, eLesson::EquipCar, eLesson::AimSpecial, eLesson::UseBattleItem, eLesson::ExplainMissingHeroColour});
    Newcomer game(kept.m_folder);
    ASSERT_TRUE(game.Press("DailyRewardScreen/Back")) << game.Where();
    ASSERT_TRUE(game.Press("Campaign") && game.Press("district_1") && game.Press("mission_1")) << game.Where();
    for (const eLesson lesson : {eLesson::EquipBattleItem, eLesson::EquipCar}) {
        ASSERT_TRUE(game.Press("CampaignEnemiesScreen/next")) << game.Where();
        EXPECT_LEARNED(game, lesson);
        ASSERT_TRUE(game.Press("EditTeamScreen/Back") && game.Learn([&] { return game.WaitFor("CampaignEnemiesScreen", 1); }))
            << game.Where();
    }
    ASSERT_TRUE(game.Press("CampaignEnemiesScreen/next") && game.Press("EditTeamScreen/Start")) << game.Where();
    EXPECT_LEARNED(game, eLesson::ExplainMissingHeroColour);
    const auto hasAimed = [] {
        const auto battle = M3Game::Instance(); // Pepper strikes one at a time, as soon as he can
        if (battle && battle->PlayerActors().front()) battle->PlayerActors().front()->GetBattleActor()->AddMana(1);
        return Newcomer::IsDone(eLesson::AimSpecial);
    };
    ASSERT_TRUE(game.Learn(hasAimed)) << game.Where() << game.Told();
    EXPECT_LEARNED(game, eLesson::UseBattleItem);
    EXPECT_EQ(game.Errors(), 0) << game.Told();
}

TEST(Lessons, PointAtWhoHasArrived)
{
    const KeptPlayer kept;
    MakeOldHand(kept.m_folder, 0, {eLesson::AimSpecial});
    Newcomer game(kept.m_folder);
    for (const char* button :
         {"DailyRewardScreen/Back", "Campaign", "district_1", "mission_1", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    const auto isFought = [] { return M3Game::Instance() && M3Game::Instance()->AreEnemiesRemaining(); };
    const auto pepper = [] { return M3Game::Instance()->PlayerActors().front()->GetBattleActor(); };
    ASSERT_TRUE(game.PlayUntil(isFought)) << game.Where();
    for (int i = 0; i < 300 && isFought(); ++i) {
        for (const auto& enemy : M3Game::Instance()->GetEnemies())
            if (enemy->Health().IsAlive()) enemy->Health().SetHealth(1);
        PlayedGame::MakeMove();
        game.Play(1);
    }
    const auto isPointing = [&] {
        if (M3Game::Instance()) pepper()->AddMana(1);
        return TutorialScreen::IsShown();
    };
    ASSERT_TRUE(game.PlayUntil(isPointing)) << game.Where();
    for (const auto& enemy : M3Game::Instance()->GetEnemies()) EXPECT_FALSE(enemy->IsDoingRoadTransition());
}
