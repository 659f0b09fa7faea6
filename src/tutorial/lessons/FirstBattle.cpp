// The first evening begins in the middle of a fight. Its boards are dealt tile by tile, and each hit does what the lesson says: they, the
// layouts and the missions only change together.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"

using engine::Task, engine::Until;
using Board = std::vector<std::string>;

// The first five rows are the board from the top, the others come after them.
static const Board CROSSROADS{"PRYGGYR", "GBYBGGR", "BBGPRRG", "RYBBGPB", "BRPGPBR", "xBBBGBB",
                              "xGxBBGB", "xRxxGRG", "xxxxBGx", "xxxxBGx", "xxxxRRx"};
// The reserve rows hold just what the moves use up. Here moving the G at column 6, row 1 to the
// left, counted from 0 at the top, makes three G in column 5, which has B, G and Y in reserve; the
// second move then takes one tile each from columns 1, 2 and 3, refilled by R, B and Y.
static const Board CASH_VAN{"PGPRYBB", "YGGPRYG", "PRBGPGR", "BGRPPGR", "YYBGBYB", "xRBYxBx", "xxxxxGx", "xxxxxYx"};
static const Board BOMB{"GPYGRYG", "GPRPGPB", "BBGBRGP", "YBBYRBR", "RYRBPPG", "PPGBGYx", "xBYRxxx", "xxYBxxx", "xxRxxxx"};
static const Board GEM{"PGRRBPY", "PGBPRRP", "YPPYPPY", "GGRGYYP", "BPPYPGG", "PBGPBBR", "RRYRPPY", "xRxxBxx", "xPxxBxx", "xYxxBxx"};

// By place in the team. Places 2 and 3 fill faster, because theirs are the specials that the
// lesson waits for.
static constexpr float MANA_PER_TILE[] = {0.08f, 0.08f, 0.12f, 0.12f, 0.08f};

static constexpr int NEVER = 99; // moves until an enemy strikes

static bool IsFought() { return MissionController::Instance()->GetState() == eMissionState::Active; }
static void Note(const char* step) { TutorialManager::LogTutorialEvent("Ftue_Substep", step); }

// Firing is seen by the mana no longer being ready. It must be ready when this is called, or the
// wait is over at once; the matches before it have to see to that.
static auto HeroFires(size_t place)
{
    return Until([place] { return !M3Game::Instance()->PlayerActors().at(place)->GetBattleActor()->IsManaReady(); });
}

Task TutorialManager::NextScriptedWave(Board board)
{
    co_await Wave();
    // Either the fight is over or the grid is on its way back; waiting for the grid alone would
    // hang after a defeat.
    co_await Until([] { return !IsFought() || IsWaitingForTransitionTo("Match3GridScreen"); });
    if (!IsFought()) co_return; // lost: the way home is the next lesson's
    // The pattern has to be set before the grid is built from it, and the grid built before it is
    // displayed.
    MissionController::Instance()->OverrideGemPattern(board);
    Match3Controller::Instance()->InitTileGrid();
    Match3Controller::Instance()->DisplayTileGrid();
    co_await Arrival("Match3GridScreen");
    m_waveInProgress = true;
    constexpr double UNTIL_THERE = 1.7; // seconds: the wave is called while it drives up
    CallWave();
    // Holds off taps while the enemies drive up; the next gem action takes over the overlay.
    BlockInput();
    co_await engine::Seconds(UNTIL_THERE);
}

Task TutorialManager::FirstMission()
{
    if (ClientTweakParams::Instance()->m_showFirstCutscene) co_await WaitForCutscene("first_mission_intro");
    Note("FirstCutscene_Finished");

    M3PlayerTeam& team = *M3PlayerTeam::Instance();
    team.Init(TutorialHeroes(), TutorialCars());
    // Bounded by both, since the team may be smaller or larger than the table.
    for (size_t i = 0; i < std::min(team.Heroes.size(), std::size(MANA_PER_TILE)); ++i) team.Heroes[i]->ManaPerTile = MANA_PER_TILE[i];
    MissionController& mission = *MissionController::Instance();
    mission.InitTutorial(0);
    mission.OverrideGemPattern(CROSSROADS);
    mission.IntroCutscene = "first_mission_start";
    // Swaps stay in the lesson's hands through all waves, and this gives them back even when a
    // defeat ends the lesson early.
    const AtEnd swapsAreFree([this] { m_isControllingTileSwaps = false; });
    m_isControllingTileSwaps = true;
    ZT::SendFlowEvent("ON_LOAD_MISSION");
    co_await Arrival("Match3GridScreen");

    Note("FirstMission_Loaded");
    Match3Controller::Instance()->HighlightMatchColumns = true;
    Match3Controller::Instance()->HintsEnabled = false;
    // The first wave comes with the mission and not through NextScriptedWave, so it is marked as
    // running by hand.
    m_waveInProgress = true;
    // Hits are queued before the move is asked for, because the match sets them off as soon as the
    // player makes it.
    QueueEnemyDamage(0, 3, 1.3f, 1.4f);
    // The numbers are column and row of the tile and of where it goes. The Y at 1, 3 changes
    // places with the B at 2, 3, and column 1 then has B in rows 1 to 3.
    co_await WaitForGemAction(1, 3, 2, 3, "LeftMatchFirst", "ExplainVerticalMatch");
    Note("ExplainVerticalMatch");
    QueueEnemyDamage(1, 3, 1.3f, 1.4f);
    QueueEnemyDamage(2, 3, 1.3f, 1.4f);
    co_await WaitForGemAction(3, 0, 3, 1, "DownMatchFirst", "ExplainHorizontalMatch");
    Note("ExplainHorizontalMatch");

    co_await NextScriptedWave(CASH_VAN);
    // The early return in NextScriptedWave ends only that step, so a defeat has to be asked for
    // again here, after each wave.
    if (!IsFought()) co_return;
    // Enemy 0 gets 0.65 to 0.75 from here and 0.5 to 0.6 from the special below, 1.15 to 1.35
    // together. Neither reaches 1 alone, so change them only as a pair.
    QueueEnemyDamage(0, 6, 0.65f, 0.75f);
    co_await WaitForGemAction(6, 1, 5, 1, "LeftMatch");
    Note("CashVanMatch1");
    co_await WaitForGemAction(3, 2, 3, 1, "UpMatch");
    Note("CashVanMatch2");
    Highlight("Match3GridLayer", "PLAYER_2", "FirstSpecialAvailable");
    QueueEnemyDamage(0, 1, 0.5f, 0.6f, false);
    co_await HeroFires(2);
    Note("ExplainSpecial");
    ClearOverlay();

    co_await NextScriptedWave(BOMB);
    if (!IsFought()) co_return;
    for (const int enemy : {0, 1}) QueueEnemyDamage(enemy, 2, 0.7f, 0.8f);
    // Sends the G at 2, 2 down and the B up: row 2 then begins with four B, and the bomb is
    // expected at 2, 2.
    co_await WaitForGemAction(2, 2, 2, 3, "MakeBomb");
    Note("MakeBomb");
    QueueEnemyDamage(0, 1, 0.4f, 0.5f);
    QueueEnemyDamage(1, 4, 1.6f, 1.7f);
    constexpr int RED_VAN = 2; // is left over and strikes back: then there is somebody to heal
    M3Game::Instance()->GetEnemy(RED_VAN)->InitMoves(1, NEVER);
    for (int hero = 0; hero < int(M3Game::Instance()->PlayerActors().size()); ++hero) QueueHeroDamage(hero, 0.4f, 0.5f);
    // The same place twice is no swap but a press on the tile itself.
    co_await WaitForGemAction(2, 2, 2, 2, "ActivateBomb");
    Note("ActivateBomb");
    Highlight("Match3GridLayer", "PLAYER_3", "SecondSpecialAvailable");
    QueueEnemyDamage(2, 1, 1.4f, 1.5f, false);
    co_await HeroFires(3);
    Note("SecondSpecial");
    ClearOverlay();

    co_await NextScriptedWave(GEM);
    if (!IsFought()) co_return;
    Note("ClearRemainingEnemies");
    // Ten enemies in two salvoes: 0 to 4 are queued for making the gem, 5 to 9 for setting it off,
    // each of them once.
    for (const int enemy : {0, 2, 3}) QueueEnemyDamage(enemy, 3, 3.3f, 3.6f);
    QueueEnemyDamage(1, 1, 1.1f, 1.2f);
    QueueEnemyDamage(4, 2, 2.2f, 2.4f);
    // The P from 3, 1 goes down between two pairs, which makes five in row 2, columns 1 to 5.
    co_await WaitForGemAction(3, 1, 3, 2, "MakeGem");
    Note("MakeGem");
    for (const int enemy : {5, 6, 8, 9}) QueueEnemyDamage(enemy, 2, 2.1f, 2.2f);
    QueueEnemyDamage(7, 4, 4.2f, 4.8f);
    co_await WaitForGemAction(3, 2, 3, 2, "ActivateGem");
    Note("ActivateGem");

    co_await Wave();
    co_await Until([] { return !IsFought(); });
    M3StageControl::Instance()->StageFinished();
    const auto isFarewell = [] {
        const auto cutscene = CutSceneScreen::Instance();
        return cutscene->IsPlaying() && cutscene->CurrentCutScene() == "second_mission_end";
    };
    // Waits first for the farewell to begin and then for its end: asked only whether it is over,
    // the lesson would be done before it had started. The name tells it from the mission's other
    // cutscenes.
    co_await Until(isFarewell);
    co_await Until([=] { return !isFarewell(); });
}

Task TutorialManager::SecondMission() { co_return; } // was a part of the first
