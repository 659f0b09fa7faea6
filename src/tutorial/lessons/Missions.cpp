// The first five missions of the campaign.
#include "app/GameManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "mission/MissionController.h"
#include "mission/screens/ResultPopupScreen.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "screens/mission/ResultsScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using engine::Task, engine::Until;
using Board = std::vector<std::string>;

// As in the first battle: the board from the top, then what comes after it.
static const Board TWO_COLOURS{"BRRBYRP", "PRPBPPR", "PYRRYBY", "RBPPBRB", "BYBRRBY", "xBxxxRB", "xYxxxBY", "xPxxxPx"};
static const Board HEALER{"RGGYYPP", "PYRPGGY", "GRYPYPR", "YPGGRBP", "YPRBYPY", "GYBBYPR", "xRYPYBY",
                          "xxYPPYx", "xxBPRRx", "xxRPYGx", "xxxGRPx", "xxxRBRx", "xxxYYxx", "xxxGPxx",
                          "xxxRYxx", "xxxYxxx", "xxxBxxx", "xxxRxxx", "xxxYxxx", "xxxGxxx", "xxxPxxx"};

static MissionController& Mission() { return *MissionController::Instance(); }
static bool IsNext(int mission) { return PlayerData::GetNextCampaignLevel() == mission; }
// Asks the state of the mission, not whether enemies are left, so it stays true between two waves
// while the mission is active.
static bool IsFought() { return Mission().GetState() == eMissionState::Active; }
// Also false when there is no board, so a wait for a busy board ends then too.
static bool IsBoardFree() { return Match3Controller::Instance() && !Match3Controller::Instance()->IsBusy(); }
static void LeaveDistrict() { Mission().DistrictIndex = -1; }

// By place in the team; none when nobody is.
template <class F> static std::optional<size_t> FindHero(F isMeant)
{
    // Empty seats are passed over but keep their number. With an empty seat, a hero who is not
    // meant and one who is, the answer is 2, which fits the PLAYER_2 highlight.
    const auto game = M3Game::Instance();
    for (size_t place = 0; game && place < game->PlayerActors().size(); ++place)
        if (const auto& hero = game->PlayerActors()[place]; hero && isMeant(*hero)) return place;
    return {};
}
static bool IsReady(const PlayerHeroActor& hero) { return hero.GetBattleActor()->IsManaReady(); }
// The place must lie within the team and be occupied, as it is when it comes from FindHero.
// Without a game the answer is false, which lets WaitForSpecial end.
static bool IsReadyAt(size_t place) { return M3Game::Instance() && IsReady(*M3Game::Instance()->PlayerActors().at(place)); }

Task TutorialManager::WaitForSpecial(size_t place, std::string message)
{
    Highlight("Match3GridLayer", fmt::format("PLAYER_{}", place), message);
    // Watches the mana and not the tap: the wait is over when it is no longer ready or the game is
    // gone. Callers should therefore name a hero who is ready, or the highlight goes at once.
    co_await Until([place] { return !IsReadyAt(place); });
    ClearOverlay();
}

Task TutorialManager::GoToTutorialMission(int missionIndex, std::string cutscene)
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon}, std::move(cutscene), true);
    co_await GuideToCampaignMission(missionIndex, true);
    co_await ExitOf<CampaignScreen>();
    constexpr size_t MOST = 5;
    RosterData::Heroes heroes = PlayerData::GetRoster()->GetHeroes();
    // Those who cannot fight go before the list is cut, so they take no seat. Of seven heroes with
    // three unfit, the other four all come along. The minimum below keeps resize from filling a
    // small team up with empty entries.
    std::erase_if(heroes, [](const auto& hero) { return !hero->CanFight(); });
    heroes.resize(std::min(heroes.size(), MOST));
    M3PlayerTeam::Instance()->Init(heroes, RosterData::Cars(MOST));
}

Task TutorialManager::ThirdMission()
{
    if (!IsNext(0)) co_return;
    co_await GoToTutorialMission(0, "third_mission_intro");
    Mission().InitTutorial(2);
    Mission().IntroCutscene = "third_mission_precombat";
    ZT::SendFlowEvent("ON_START_MISSION");
    co_await Arrival("Match3GridScreen");
    if (Highlight("Match3GridLayer", "ENEMY_1_highlightMoves", "ExplainEnemyMoves"))
        TutorialScreen::Instance()->ClickMode = TutorialScreen::eClickMode::NormalDontEndTutorial;
    co_await Dismissal();
    // First the board must become busy, then free again. Without this first wait the next one
    // would be met by the board at rest, before the player has made his move.
    co_await Until([] { return !IsBoardFree(); });
    co_await Until([] { return (IsBoardFree() && !IsWaitingForTransitionTo("Match3GridScreen")) || !IsFought(); });
    if (IsFought()) co_await ShowMessage("ExplainManaCharging");

    bool isReminded = false;
    // The loop only ever sets this flag; a wave counts as over when it has been cleared from
    // outside. The loop ends when the flag is down and the mission is no longer active.
    for (m_waveInProgress = IsFought(); m_waveInProgress;) {
        co_await Until([this] { return IsBoardFree() || !m_waveInProgress; });
        // Said once in the whole mission, and only while the board is at rest and the wave has
        // arrived.
        if (const auto ready = FindHero(IsReady); ready && m_waveInProgress && !isReminded && IsWaveThere()) {
            isReminded = true;
            co_await WaitForSpecial(*ready, "UseSpecialReminder");
        }
        // The wait above may be met already, so this pause makes sure that each turn gives up at
        // least one frame.
        co_await engine::NextFrame();
        // Goes on while the wave lasts. If the wave is over and the mission too, this leads to the
        // loop's condition, which then fails. Only a finished wave in an active mission gets past
        // this line.
        if (m_waveInProgress || !IsFought()) continue;
        LogTutorialEvent("Ftue_Substep", "ThirdMission_Wave1");
        // Waits for the transition to begin before waiting for its end; otherwise the screen that
        // is still shown could pass for the arrival.
        co_await Until([] { return IsWaitingForTransitionTo("Match3GridScreen"); });
        co_await Arrival("Match3GridScreen");
        m_waveInProgress = true;
        CallWave();
    }
    Mission().SendCompleteLevelLogic(0, false, 1, true);
    // The state is read after the result has been sent, and only a won mission is reported to the
    // stage.
    if (Mission().GetState() == eMissionState::Won) M3StageControl::Instance()->LessonWon();
    co_await engine::Seconds(1);
    if (const auto popup = ResultPopupScreen::Instance()) popup->ShowRewards();
    co_await Departure("ResultPopupScreen"); // it celebrates
    ZT::FEScreenManager::Instance()->SetScreenStack({}, "game");
    co_await WaitForCutsceneOverlay("third_mission_outro", false);
    LeaveDistrict();
}

Task TutorialManager::FourthMission()
{
    if (!IsNext(1)) co_return;
    co_await GoToTutorialMission(1, "fourth_mission_intro");
    Mission().InitTutorial(3);
    Mission().OverrideGemPattern(TWO_COLOURS);
    // Set up before the flag is raised, so that whichever way the lesson is left, the player gets
    // his free swaps back.
    const AtEnd swapsAreFree([this] {
        m_isControllingTileSwaps = false;
        AllowAllSwaps();
    });
    m_isControllingTileSwaps = true;
    ZT::SendFlowEvent("ON_START_MISSION");
    co_await Arrival("Match3GridScreen");

    Match3Controller& board = *Match3Controller::Instance();
    board.HintsEnabled = false;
    co_await ShowMessage("IntroElementalDamage");
    // The message runs in a task of its own, because the hit comes while the lesson is still
    // waiting for the swap. The text is kept as a bare pointer, so it has to be a literal or
    // outlive the callback.
    const auto tellAtHit = [this](TilePoint tile, const char* message) {
        Match3Controller::Instance()->AddTileHitCallback(
            tile, {this, [this, message] { StartTask(m_messageTask, PauseTimeForMessage(message)); }});
    };
    // The callback and the damage are prepared before the swap is asked for, since the tiles may
    // hit before WaitForGemAction returns.
    tellAtHit({5, 3}, "ElementalDamageWeak");
    QueueEnemyDamage(2, 3, 0.2f, 0.25f);
    // Counted from 0 at the top, row 3 is RBPPBRB. Swapping columns 5 and 6 puts a B into column
    // 5, between the B of row 2 and the B of row 4. Whoever changes the pattern must change these
    // places with it.
    co_await WaitForGemAction(5, 3, 6, 3, "AttackGreenWithBlue");
    tellAtHit({6, 2}, "ElementalDamageStrong");
    QueueEnemyDamage(2, 3, 0.9f, 1.0f);
    // When the three B have gone and column 5 has taken R, B and P from the rows that follow, an R
    // stands at 5, 2. Moved to column 6 it meets the R of row 1 and the R which the first swap
    // left in row 3.
    co_await WaitForGemAction(5, 2, 6, 2, "AttackGreenWithRed");
    // The message of the last hit may still be open, and the closing one must not run into it.
    co_await m_messageTask;
    if (IsFought()) co_await ShowMessage("OutroElementalDamage");
    // The battle may have ended meanwhile, so the board is looked up again instead of using the
    // reference from above.
    if (Match3Controller::Instance()) Match3Controller::Instance()->HintsEnabled = true;
    AllowAllSwaps();

    co_await Until([] { return !IsFought(); });
    Mission().WinLevel(1, false, true);
    // Made before the buttons are hidden, so they come back even if the lesson is left early.
    const AtEnd buttonsAreBack(&ShowResultButtons);
    ResultsScreen::Instance()->ShowReplay = ResultsScreen::Instance()->ShowNext = false;
    co_await Arrival("ResultsScreen");
    BlockInput();
    constexpr double UNTIL_WINNINGS_LIE = 1.5; // seconds
    // 1.5 and 2 make 3.5 seconds before the reward is pointed at. It then stays highlighted for
    // another 1.5, with clicks blocked.
    co_await engine::Seconds(UNTIL_WINNINGS_LIE + 2);
    Highlight("ResultsLayer", "reward_recruits", "Seen");
    TutorialScreen::Instance()->ClickMode = TutorialScreen::eClickMode::Blocking;
    co_await engine::Seconds(1.5);
    ClearOverlay();
    co_await WaitForCutsceneOverlay("fourth_mission_results", true);
    ResultsScreen::Instance()->OfferNext();
    co_await Departure("ResultsScreen");
    LeaveDistrict();
}

void TutorialManager::ShowResultButtons()
{
    // Runs when a lesson is left, perhaps long after the results have closed, so having no screen
    // is a normal case and leaves nothing to do.
    const auto results = ResultsScreen::Loaded();
    if (!results) return;
    results->ShowReplay = results->ShowGiveUp = true;
    results->OfferNext();
}

static bool IsHomeAgain() // at home or on the map
{
    // Counts only when nothing is loading or in transition, so a screen passed on the way does not
    // look like turning back.
    const auto screens = ZT::FEScreenManager::Instance();
    return !GameManager::Instance()->IsLoading() && !screens->IsTransitioning() &&
           (screens->IsAtScreen("CampaignScreen") || screens->IsAtScreen("HomeScreen"));
}

// Over the map and the enemies' page. Whoever turns back is shown the way once more.
Task TutorialManager::GoToTeam(int mission, bool isAtHome)
{
    // A round ends either at the team or back at home or on the map. In the second case the next
    // round needs to know which of the two it was, so isAtHome is set anew; only in the first
    // round is it the caller's word.
    do {
        co_await GuideToCampaignMission(mission, isAtHome);
        co_await Arrival("CampaignEnemiesScreen");
        const WayMark hand("CampaignEnemiesLayer", "next");
        co_await Until([] { return !IsWaitingForTransitionTo("EditTeamScreen") || IsHomeAgain(); });
        isAtHome = ZT::FEScreenManager::Instance()->IsAtScreen("HomeScreen");
    } while (IsHomeAgain());
}

// Whoever loses comes back to his team and tries again. Whoever went to another mission first is shown the way once more.
Task TutorialManager::FightUntilWon(int mission, Board board, bool hasHealer)
{
    const AtEnd buttonsAreBack(&ShowResultButtons);
    // Ends when this mission is no longer the next one of the campaign, so a lost battle or a
    // detour simply brings another round.
    while (IsNext(mission)) {
        co_await Until([] { return !IsWaitingForTransitionTo("EditTeamScreen") || IsHomeAgain(); });
        if (IsHomeAgain()) co_await GoToTeam(mission, ZT::FEScreenManager::Instance()->IsAtScreen("HomeScreen"));
        // Set in every round, after any detour, so that the coming battle gets this board and not
        // one from a mission played in between.
        Mission().OverrideGemPattern(board);
        ClearOverlay();
        {
            // The braces end the hand's life before the battle is followed any further.
            const WayMark hand("EditTeamLayer", "attack");
            co_await Until([] { return !IsWaitingForTransitionTo("Match3GridScreen") || IsHomeAgain(); });
        }
        // Turning back here leaves hasHealer as it was, so the healing lesson is still to come in
        // a later round.
        if (IsHomeAgain()) continue;
        // Takes the old value and leaves false behind: the first battle entered gets the lesson, a
        // second try does not.
        if (std::exchange(hasHealer, false)) co_await UseHealer();
        ResultsScreen::Instance()->ShowReplay = ResultsScreen::Instance()->ShowGiveUp = false;
        co_await Arrival("ResultsScreen");
        co_await Departure("ResultsScreen");
    }
}

Task TutorialManager::UseHealer()
{
    // The first purple hero with a healing effect among his specials. If the player took none
    // along, there is no lesson and the battle goes on without it.
    const auto healer = FindHero([](const PlayerHeroActor& hero) {
        const auto heals = [](const auto& effect) { return effect->m_effect == ActorSpecial::eSpecialEffect::Heal; };
        return hero.Color() == eElement::Purple && std::ranges::any_of(hero.GetBattleActor()->GetSpecialEffects(), heals);
    });
    if (!healer) co_return;
    const auto isHurt = [](const PlayerHeroActor& hero) {
        return hero.Health().IsAlive() && hero.Health().CurrentHealth() < hero.Health().StartHealth();
    };
    // All three must hold at the same moment: his mana is ready, the board is at rest and someone
    // alive has lost health. FindHero gives an optional, so a hurt hero in seat 0 counts as found.
    co_await Until([=] { return !IsFought() || (IsReadyAt(*healer) && IsBoardFree() && FindHero(isHurt)); });
    if (IsFought()) co_await WaitForSpecial(*healer, "UseHealSpecial");
}

Task TutorialManager::EquipNewHero()
{
    if (!IsNext(2)) co_return;
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon}, "equip_hero_intro", true);
    co_await GoToTeam(2, true);
    co_await TakeNewHeroAlong();
    co_await FightUntilWon(2, HEALER, true);
    LeaveDistrict();
}

// In the seat of the one who has his colour
Task TutorialManager::TakeNewHeroAlong()
{
    const auto seat = [](int index) { return EditTeamScreen::Instance()->GetHeroInCurrentTeam(index); };
    const auto isIn = [=](const RosterData::HeroPtr& hero) {
        for (int i = 0; i < RosterData::MAX_TEAM_SIZE; ++i)
            if (seat(i) == hero->m_id) return true;
        return false;
    };
    const RosterData& roster = *PlayerData::GetRoster();
    const RosterData::Heroes heroes = roster.GetAllHeroes(RosterData::eSortOrder::NONE);
    // Chosen among those who can fight and sit in no seat. Of several equally rare ones the first
    // is kept.
    RosterData::HeroPtr newcomer; // the rarest
    for (const auto& hero : heroes)
        if (hero->CanFight() && !isIn(hero) && (!newcomer || hero->GetRarity() > newcomer->GetRarity())) newcomer = hero;
    if (!newcomer) co_return;
    // A team that already holds someone at least as rare needs no lesson. With a newcomer of
    // rarity 3, a team of 2, 3 and 1 ends it here, one of 2, 2 and 1 goes on.
    const auto isAsRare = [&](const RosterData::HeroPtr& hero) { return isIn(hero) && hero->GetRarity() >= newcomer->GetRarity(); };
    if (std::ranges::any_of(heroes, isAsRare)) co_return; // he has learned it before the game was closed
    const std::string id = newcomer->m_id;
    for (int i = 0; i < RosterData::MAX_TEAM_SIZE; ++i) {
        const auto before = roster.GetHero(seat(i));
        // Passes over empty seats and other colours. The first seat that fits is the only one
        // exchanged; if none does, the lesson ends without a hint.
        if (!before || before->GetElement() != newcomer->GetElement()) continue;
        Highlight("EditTeamLayer", fmt::format("hero_{}", i), "SelectHeroToUnequip");
        co_await Until([] { return EditTeamScreen::Instance()->IsInEditMode(); });
        Highlight("EditTeamLayer", "roster_" + id, "SelectHeroToEquip");
        // Done only when the newcomer sits in this very seat; putting him into another one does
        // not end the wait.
        co_await Until([=] { return seat(i) == id; });
        Highlight("EditTeamLayer", "done");
        co_await Until([] { return !EditTeamScreen::Instance()->IsInEditMode(); });
        co_return;
    }
}

// From the login the way begins at home.
Task TutorialManager::ComeHome()
{
    Lead("ON_LOAD_FRONTEND");
    co_await Until(&IsFrontendThere);
    co_await Arrival("HomeScreen");
}

// Levels that come before the login count as well.
static bool IsAfterLogin() { return GameManager::Instance()->CurrentLevel() <= GameManager::eLevel::LOGIN; }

Task TutorialManager::CampaignFour()
{
    if (!IsNext(3)) co_return;
    if (IsAfterLogin()) co_await ComeHome();
    // True in both cases, whether ComeHome has just run or not. DistrictIndex is left as it is at
    // the end, unlike in the other lessons here.
    co_await GoToTeam(3, true);
    co_await FightUntilWon(3, {}, false);
}

Task TutorialManager::CampaignFive()
{
    if (!IsNext(4)) co_return;
    // Kept before ComeHome, since loading the frontend may change the level this is read from.
    // Without a login the way is not taken to begin at home.
    const bool isFromHome = IsAfterLogin();
    if (isFromHome) co_await ComeHome();
    co_await GoToTeam(4, isFromHome);
    co_await FightUntilWon(4, {}, false);
    LeaveDistrict();
}
