// What follows on a match: tiles break, bombs and gems go off, new tiles come, and what they line up breaks as well.
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/board/BoardEffects.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Scratch.h"
#include "engine/core/World.h"
#include "engine/motion/Tween.h"
#include "foundation/lists/ListExtensions.h"

using engine::Seconds;
using engine::World;
using enum Cell::eSpecial;

void Match3Controller::CheckMatch3(const MatchSet& matches, const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck)
{
    Matched matched, specials;
    for (const MatchSet::Tile& tile : matches) matched.push_back(FindTile(tile.m_point));
    if (BattleMission::Current().CanCreateSpecialGems()) {
        CreateSpecials(runs, a, b, firstCheck);
        specials = TakeSpecials(matched);
    }
    m_currentCombo += matches.CountMatches();
    GameplayTracker::Instance()->OnCombo(m_currentCombo);
    for (MatchItem* special : specials) Detonate(*special);

    int firstColumn = m_gridWidth, lastColumn = -1;
    for (MatchItem* tile : matched) {
        Cell& cell = tile->m_cell;
        firstColumn = std::min(firstColumn, tile->Point().x);
        lastColumn = std::max(lastColumn, tile->Point().x);
        if (cell.IsEmpty()) continue; // a bomb was faster
        TileAttack attack{tile->Point(), PlaceOnScreen(tile->Point()), cell.TileColor(), cell.m_tileBuff};
        cell.SetTileColor(eElement::Empty);
        cell.m_tileBuff = Cell::eTileBuff::None;
        StartTask(DoTileAttack(attack));
    }
    if (m_effects) m_effects->PlayMatch(m_currentCombo);
    if (m_currentCombo > 1) BattleHud::Current().AddTileShake(m_currentCombo);
    if (HighlightMatchColumns && lastColumn >= 0) BattleHud::Current().ShowColumns(firstColumn, lastColumn);
}

// The last first.
Match3Controller::Matched Match3Controller::TakeSpecials(Matched& matched) const
{
    const auto isSpecial = [](const MatchItem* tile) { return tile->m_cell.m_special != None; };
    Matched specials;
    std::copy_if(matched.rbegin(), matched.rend(), std::back_inserter(specials), isSpecial);
    std::erase_if(matched, isSpecial);
    return specials;
}

// Four in a row leave a bomb, five a gem, and so do two lines that cross.
void Match3Controller::CreateSpecials(const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck)
{
    const auto makeGem = [&](MatchItem& tile) {
        tile.m_cell.m_pendingState = Gem;
        if (firstCheck) GameplayTracker::Instance()->OnMatch5();
    };
    for (const MatchRun& run : runs)
        if (run.size() == 4) PlaceForSpecial(run, a, b).m_cell.m_pendingState = Bomb;
    for (const MatchRun& run : runs)
        if (run.size() >= 5) makeGem(PlaceForSpecial(run, a, b));
    // Each line crosses once, or a block of three by three would come back as nine gems of its colour, again and again.
    uint64_t crossed = 0; // a bit for each line; a board has fewer than that
    for (size_t i = 0; i < runs.size(); ++i)
        for (size_t j = i + 1; j < runs.size() && !(crossed >> i & 1); ++j) {
            const auto shared = std::ranges::find_first_of(runs[i], runs[j]);
            if (crossed >> j & 1 || shared == runs[i].end()) continue;
            crossed |= uint64_t(1) << i | uint64_t(1) << j;
            makeGem(*FindTile(*shared));
        }
}

MatchItem& Match3Controller::PlaceForSpecial(const MatchRun& run, const MatchItem* a, const MatchItem* b) const
{
    if (!a || !b) return *FindTile(ZT::ListExtensions::GetRandomElement(run));
    return *FindTile(std::ranges::find(run, a->Point()) != run.end() ? a->Point() : b->Point());
}

void Match3Controller::Detonate(MatchItem& tile)
{
    switch (std::exchange(tile.m_cell.m_special, None)) { // goes off once, however many blasts reach it
    case None: return;
    case Bomb: return DetonateBomb(tile);
    case Gem: return DetonateGem(tile);
    }
}

void Match3Controller::DetonateBomb(MatchItem& tile)
{
    BattleHud::Current().AddBombShake();
    MatchSet area;
    for (const TilePoint step : {TilePoint{0, 0}, TilePoint{-1, 0}, TilePoint{1, 0}, TilePoint{0, -1}, TilePoint{0, 1}})
        if (const Tile hit = FindTile(tile.Point() + step); hit && !hit->m_cell.IsEmpty()) area.Add(hit->Point(), hit->m_cell.TileColor());
    m_effectsEnd = std::max(m_effectsEnd, World::Current().Time() + double(m_bombTime));
    if (m_effects) m_effects->Blast(PlaceOnScreen(tile.Point()), tile.m_cell.TileColor(), m_bombTime);
    CheckMatch3(area, {}, nullptr, nullptr, false);
}

void Match3Controller::DetonateGem(MatchItem& tile)
{
    BattleHud::Current().AddGemShake();
    const double now = World::Current().Time();
    const bool drawsBolts = now >= m_boltsEnd;
    const eElement colour = tile.m_cell.TileColor();
    MatchSet ofColour;
    for (const Tile& other : m_tiles) {
        if (other->m_cell.TileColor() != colour) continue;
        ofColour.Add(other->Point(), colour);
        if (drawsBolts && m_effects && other != &tile)
            m_effects->Bolt(PlaceOnScreen(tile.Point()), PlaceOnScreen(other->Point()), m_gemTime);
    }
    if (drawsBolts) m_boltsEnd = now + double(m_gemTime);
    m_effectsEnd = std::max(m_effectsEnd, m_boltsEnd);
    CheckMatch3(ofColour, {}, nullptr, nullptr, false);
}

engine::Task Match3Controller::EffectsToEnd()
{
    while (World::Current().Time() < m_effectsEnd) co_await Seconds(m_effectsEnd - World::Current().Time());
}

static bool IsLastEnemyBeaten()
{
    const M3Game& game = *M3Game::Instance();
    return !game.AreEnemiesRemaining() && !game.IsAnybodyWaiting() && BattleMission::Current().IsFinalStage();
}

engine::Task Match3Controller::Cascade()
{
    for (;;) {
        co_await FillEmpty();
        co_await Seconds(double(m_easeTime));
        MatchRuns runs;
        const MatchSet matches = FindMatch(GetColours(), &runs);
        if (matches.IsEmpty() || IsLastEnemyBeaten()) break; // nobody waits for more
        if (!m_gridActionCausedMatch) runs.clear();          // only the player's chains leave bombs and gems
        CheckMatch3(matches, runs, nullptr, nullptr, false);
    }
    FinishChain(m_gridActionCausedMatch);
}

engine::Task Match3Controller::FillEmpty()
{
    co_await EffectsToEnd();
    co_await Seconds(double(m_fillDelay / 2));
    co_await engine::Until([this] { return !m_pauseTileEffects; });
    PlacePendingSpecials();
    co_await Seconds(double(m_fillDelay / 2));
    for (int x = 0; x < m_gridWidth; ++x) FillColumn(x);
    Sound("pop");
}

void Match3Controller::PlacePendingSpecials()
{
    for (const Tile& tile : m_tiles) {
        Cell& cell = tile->m_cell;
        if (cell.m_pendingState == None) continue;
        if (cell.IsEmpty()) cell.SetTile(cell.LastTileColor());
        cell.m_special = std::exchange(cell.m_pendingState, None);
        if (!tile->View()) continue;
        tile->View()->UpdateSprite();
        tile->View()->Play("Born");
        Sound("gem");
    }
}

// The tiles that are left close up; as many new ones follow them.
void Match3Controller::FillColumn(int x)
{
    const auto first = m_tiles.begin() + x * m_gridHeight;
    engine::Scratch<Tile> column;
    column.assign(first, first + m_gridHeight);
    const auto isLeft = [](const Tile& tile) { return !tile->m_cell.IsEmpty(); };
    const int missing = m_gridHeight - int(std::ranges::count_if(column, isLeft));
    if (missing == 0) return;
    engine::SortInPlace(column, [&](const Tile& tile) { return isLeft(tile) != m_tilesMoveUp; });
    int newTiles = 0;
    for (int y = 0; y < m_gridHeight; ++y) {
        const Tile& tile = column[size_t(y)];
        Put(tile, {x, y});
        if (tile->m_cell.IsEmpty()) {
            tile->m_cell.SetTile(BattleMission::Current().GetNextGem(x));
            tile->GetTransform().SetLocalPosition(PlaceOf({x, m_tilesMoveUp ? y + missing : y - missing}));
            if (tile->View()) {
                tile->View()->UpdateSprite();
                tile->View()->Play("Rise", 0.02f * float(newTiles++));
            }
        }
        MoveHome(*tile, m_easeTime, &engine::OutSine);
    }
}

void Match3Controller::FinishChain(bool enemiesFollow)
{
    m_isChainRunning = false;
    if (enemiesFollow) {
        StartTask(CheckForEnemyAttack());
    } else if (!m_isEnemyTurn) { // else the player waits for its end
        HandBack();
    }
}

// Tiles of a board that was mixed may have struck the last blow.
void Match3Controller::HandBack()
{
    ReadyGameTurn();
    if (m_isBusy) return;
    M3Game::Instance()->CheckForLoss();
    M3Game::Instance()->CheckForWin();
}

engine::Task Match3Controller::CheckForEnemyAttack()
{
    m_isEnemyTurn = true;
    co_await engine::Until([] { return !M3Game::Instance()->IsAttackInProgress(); });
    M3Game::Instance()->CheckForEnemyAttack({this, &Match3Controller::OnEnemiesDone});
}

void Match3Controller::OnEnemiesDone()
{
    m_isEnemyTurn = false;
    if (!m_isChainRunning) HandBack(); // else an enemy has mixed the board, and what lines up still breaks
}

void Match3Controller::ReadyGameTurn()
{
    m_isBusy = false;
    m_hintTime = HINT_DELAY;
    m_currentCombo = 0;
    if (AreMovesAvailable(false)) return BattleHud::Current().ReadyGameTurn();
    BattleHud::Current().TellNoMoveIsLeft();
    StartTask(ResetTileGrid(false));
}
