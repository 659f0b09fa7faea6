// What lessons do within a battle: the one swap that is taken, and what each hit does.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/missions/MissionParams.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/screens/FEScreenManager.h"
#include <numeric>

using engine::Task, engine::Until;

// Moves

void TutorialManager::AllowAllSwaps()
{
    // A first coordinate of -1 lifts the limit on swaps, whereas the four zeros passed by
    // WaitForGemAction admit none. Without a board there is nothing to lift.
    if (const auto board = Match3Controller::Instance()) board->SetTutorialGemSwap(-1, 0, 0, 0);
}

// WaitForGemAction hands this to a guard that can run when its task is dropped, and the board may
// be gone by then, hence the check.
static void LetTilesFire()
{
    if (const auto board = Match3Controller::Instance()) board->SetTileEffectsPaused(false);
}

// Whether the board was dealt as the lesson has it in mind: a swap has to line something up, and a single tile is a bomb or a gem.
static bool IsMove(const Match3Controller& board, TilePoint a, TilePoint b)
{
    // Two equal points stand for a tap, which needs a special tile there.
    return a == b ? board.FindTile(a)->m_cell.m_special != Cell::eSpecial::None : !board.FindPotentialMatch(a, b).IsEmpty();
}

static bool IsBoardFree() { return !Match3Controller::Instance()->IsBusy(); }
static bool IsBattleOver() { return !M3Game::Instance()->AreEnemiesRemaining(); }

// The strings are taken by value because the task outlives the call and reads them after it has
// been suspended. The limit on swaps outlasts the task: a completed move leaves it in place, and
// Wave lifts it later.
Task TutorialManager::WaitForGemAction(int x1, int y1, int x2, int y2, std::string tutorialState, std::string midmatchTutorialState)
{
    co_await Until([] { return IsBoardFree() || IsBattleOver(); });
    const TilePoint a{x1, y1}, b{x2, y2};
    const auto nameOf = [](TilePoint point) { return fmt::format("{}-{}", point.x, point.y); };
    // A swap from 3,4 to 4,4 lights the tiles "3-4" and "4-4"; a tap on 3,4 lights just "3-4".
    const auto names = a == b ? std::vector{nameOf(a)} : std::vector{nameOf(a), nameOf(b)};
    // Highlight stands last because it already shows the overlay. If any of this fails, all swaps
    // are allowed, or the player would be left with a board that takes none.
    if (IsBattleOver() || !IsMove(*Match3Controller::Instance(), a, b) || !Highlight("Match3GridLayer", names, tutorialState)) {
        AllowAllSwaps();
        co_return;
    }
    // Made before the pause, so that the tiles fire again on whatever way the task ends.
    const AtEnd tilesFire(&LetTilesFire);
    Match3Controller::Instance()->SetTileEffectsPaused(!midmatchTutorialState.empty());
    if (a == b) {
        Match3Controller::Instance()->SetTutorialGemSwap(0, 0, 0, 0); // none
    } else {
        Match3Controller::Instance()->SetTutorialGemSwap(x1, y1, x2, y2);
        // A swap is a drag, which the overlay keeps to itself by default. Highlight resets this
        // flag, so it has to be set afterwards.
        TutorialScreen::Instance()->DragsForwarded = true;
    }
    // A busy board is the sign that the move was made.
    co_await Until([] { return !IsBoardFree(); });
    ClearOverlay();
    if (!midmatchTutorialState.empty()) {
        // A move may leave no delayed effects; then the board comes free, and without the second
        // condition this would wait forever.
        co_await Until([] { return Match3Controller::Instance()->HasDelayedTileEffects() || IsBoardFree(); });
        co_await Dismissal();
        co_await ShowMessage(midmatchTutorialState);
        // The guard would release the tiles only at the end of the task, which is after the wait
        // below.
        LetTilesFire();
    }
    co_await Until([] { return IsBoardFree() || IsBattleOver(); });
}

Task TutorialManager::Wave()
{
    AllowAllSwaps();
    co_await Until([this] { return !m_waveInProgress; });
}

void TutorialManager::CallWave() { ZT::FEScreenManager::Instance()->PushScreen("WavesPopUpScreen", "game"); }

bool TutorialManager::IsWaveThere()
{
    // An announcement that can still be found means the wave is yet to come, and so does an enemy
    // still on the road. An empty list of enemies counts as there.
    const auto isSeen = [](const char* call) { return bool(engine::World::Current().FindObject(call)); };
    if (isSeen("WavesPopUpLayer/Call/Wave") || isSeen("WavesPopUpLayer/Call/Boss")) return false;
    return std::ranges::none_of(M3Game::Instance()->GetEnemies(), [](const auto& enemy) { return enemy->IsDoingRoadTransition(); });
}

// Hits

static void MoveALittle(std::vector<int>& hits)
{
    // Indices are drawn in pairs and not put back, so a hit takes part in one exchange at most,
    // and with an odd number one stays as it was.
    std::vector<size_t> pool(hits.size());
    std::iota(pool.begin(), pool.end(), 0);
    while (pool.size() > 1) {
        const size_t from = ZT::ListExtensions::PopRandomElement(pool), to = ZT::ListExtensions::PopRandomElement(pool);
        // What one hit loses the other gains, so the sum is kept. A hit of 1000 gives away about
        // 10 to 50; one of 15 gives nothing, as the fraction is cut off.
        const int part = int(engine::World::Current().GetRandom().Range(0.01f, 0.05f) * float(hits[from]));
        hits[from] -= part;
        hits[to] += part;
    }
}

static int PartOf(const BattleActor& actor, float minPercent, float maxPercent)
{
    // The bounds are fractions, not hundredths: with 0.25 for both, a start health of 800 yields
    // 200. Health already lost makes no difference.
    return int(actor.Health().StartHealth() * engine::World::Current().GetRandom().Range(minPercent, maxPercent));
}

void TutorialManager::QueueEnemyDamage(int enemyIndex, int numHits, float minPercent, float maxPercent, bool tile)
{
    const int total = PartOf(*M3Game::Instance()->GetEnemy(enemyIndex)->GetBattleActor(), minPercent, maxPercent);
    // Needs at least one hit. A total of 103 in 4 hits becomes 25 each, and the remainder of 3
    // makes the first one 28.
    std::vector<int> hits(size_t(numHits), total / numHits);
    hits.front() += total % numHits;
    MoveALittle(hits);
    const std::string id = fmt::format("ENEMY_{}", enemyIndex);
    if (tile)
        M3Game::Instance()->QueueTileDamage(id, hits);
    else
        M3Game::Instance()->QueueStandardDamage(id, hits);
}

void TutorialManager::QueueHeroDamage(int playerIndex, float minPercent, float maxPercent)
{
    const BattleActor& hero = *M3Game::Instance()->PlayerActors().at(size_t(playerIndex))->GetBattleActor();
    M3Game::Instance()->QueueStandardDamage(fmt::format("PLAYER_{}", playerIndex), {PartOf(hero, minPercent, maxPercent)});
}

// Who fights the first battle

RosterData::Heroes TutorialManager::TutorialHeroes()
{
    RosterData::Heroes heroes;
    for (const std::string& id : MissionParams::Instance()->m_tutorialHeros) {
        // An unknown id is left out, so the result can be shorter than the list and positions may
        // shift.
        if (!HeroParams::Instance()->GetHeroDef(id)) {
            Debug::LogErrorCat("Nobody is called ", id);
            continue;
        }
        heroes.push_back(std::make_shared<RosterData::Hero>());
        heroes.back()->m_id = heroes.back()->m_defId = id;
    }
    return heroes;
}

RosterData::Cars TutorialManager::TutorialCars()
{
    RosterData::Cars cars;
    for (const std::string& id : MissionParams::Instance()->m_tutorialCars) {
        const bool isKnown = !id.empty() && CarParams::Instance()->GetCarDef(id);
        // Unlike the heroes, an unknown or empty id keeps its place as a null, so that positions
        // match m_tutorialCars. Whoever reads the list has to expect nulls.
        cars.push_back(isKnown ? std::make_shared<RosterData::Car>(id) : nullptr);
        if (isKnown) cars.back()->m_id = id;
    }
    return cars;
}
