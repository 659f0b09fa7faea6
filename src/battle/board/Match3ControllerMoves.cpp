// What the player does to the board, and what it can do.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/BoardEffects.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "engine/motion/Tween.h"
#include "foundation/lists/ListExtensions.h"

using engine::Vector2;

static constexpr float CHOICE_STAYS = 0.5f; // seconds after a swap

bool Match3Controller::TakesFingers() const
{
    const M3Game& game = *M3Game::Instance();
    return !m_isBusy && !game.IsStageFinished() && !M3Autoplay::Instance()->IsActive() && engine::World::Current().Time() >= m_movesEnd &&
           !game.ShouldBlockPlayerActions();
}

static TilePoint DragStep(Vector2 delta)
{
    if (std::abs(delta.x) > std::abs(delta.y)) return {delta.x > 0 ? 1 : -1, 0};
    return {0, delta.y > 0 ? -1 : 1}; // up the screen is towards the first row
}

// A tap chooses a tile, or sets off what is in it; a tap on a neighbour of the chosen one swaps the two, and so does a drag towards it.
void Match3Controller::OnClickAction(Tile tile)
{
    if (!tile || !TakesFingers()) return;
    const MatchItemView& view = *tile->View();
    const bool isDrag = view.Delta() != Vector2();
    if (isDrag) Select(*tile);
    if (!m_curTile) {
        if (!view.IsUp()) Select(*tile);
    } else if (m_curTile != tile) {
        const TilePoint a = m_curTile->Point(), b = tile->Point();
        if (std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1)
            OnClickSwap(*m_curTile, *tile, true);
        else
            Deselect();
    } else if (isDrag) {
        if (const Tile neighbour = FindTile(tile->Point() + DragStep(view.Delta())))
            OnClickSwap(*tile, *neighbour, true);
        else
            Deselect();
    } else if (view.IsUp()) {
        OnClickSpecial(*tile);
    } else {
        Deselect();
    }
}

void Match3Controller::Select(MatchItem& tile)
{
    if (m_curTile == &tile) return;
    if (m_curTile) Deselect();
    m_curTile = &tile;
    tile.View()->SetChoice(true, m_matchItemChoice);
    tile.View()->Play("Pick");
    Sound("select");
}

void Match3Controller::Deselect()
{
    if (const auto& view = m_curTile->View()) {
        view->SetChoice(false, nullptr);
        view->Play("Drop");
    }
    m_curTile = {};
}

bool Match3Controller::OnClickSwap(MatchItem& tile, MatchItem& tile2, bool showChoice)
{
    if (m_isBusy || !CheckTileSwapAllowed(tile.Point(), tile2.Point())) return false;
    if (showChoice) tile2.View()->SetChoice(true, m_matchItemChoice);
    ++m_numTileSwaps;
    ++m_numMoves;
    m_isBusy = m_isChainRunning = true;
    SwapTiles(tile, tile2);
    if (tile.View() && tile2.View()) {
        Sound("swap");
        tile.Owner().SetSiblingIndex(int(m_tiles.size()) - 1); // it passes over the other
        tile.View()->Play("SwapOver");
        tile2.View()->Play("SwapUnder");
        tile.View()->HideChoice(CHOICE_STAYS);
        tile2.View()->HideChoice(CHOICE_STAYS);
    }
    m_curTile = {};
    StartTask(CheckMatch3Tile(&tile, &tile2));
    return true;
}

void Match3Controller::SwapTiles(MatchItem& a, MatchItem& b)
{
    const TilePoint placeOfA = a.Point();
    Put(&a, b.Point());
    Put(&b, placeOfA);
    MoveHome(a, SWAP_MOTION_DURATION, &engine::OutQuad);
    MoveHome(b, SWAP_MOTION_DURATION, &engine::OutQuad);
}

engine::Task Match3Controller::CheckMatch3Tile(Tile a, Tile b)
{
    co_await engine::Seconds(double(SWAP_MOTION_DURATION));
    MatchRuns runs;
    const MatchSet matches = FindMatch(GetColours(), &runs);
    if (matches.IsEmpty()) {
        SwapTiles(*a, *b);
        if (a->View() && b->View()) {
            Sound("swap_wrong");
            a->View()->Play("Refuse");
            b->View()->Play("Refuse", 0.03f);
        }
        m_isChainRunning = false;
        ReadyGameTurn();
        co_return;
    }
    m_gridActionCausedMatch = true;
    CheckMatch3(matches, runs, a, b, true);
    co_await Cascade();
}

void Match3Controller::OnClickSpecial(MatchItem& tile)
{
    const Cell::eSpecial special = tile.m_cell.m_special;
    if (special == Cell::eSpecial::None) return;
    m_isBusy = m_isChainRunning = true;
    m_currentCombo = 1;
    ++m_numMoves;
    m_gridActionCausedMatch = true;
    Detonate(tile);
    switch (special) {
    case Cell::eSpecial::None: break;
    case Cell::eSpecial::Bomb: GameplayTracker::Instance()->OnTriggerBomb(); break;
    case Cell::eSpecial::Gem: GameplayTracker::Instance()->OnTriggerGem(); break;
    }
    if (m_curTile) Deselect();
    StartTask(Cascade());
}

template <class F> bool Match3Controller::AnySwap(F visit) const
{
    ColourGrid grid = GetColours();
    for (const TilePoint step : {TilePoint{1, 0}, TilePoint{0, 1}})
        for (const Tile& tile : m_tiles) {
            const TilePoint a = tile->Point(), b = a + step;
            if (!Has(b)) continue;
            std::swap(grid.At(a), grid.At(b));
            const bool matchesA = grid.IsInMatch(a), matches = matchesA || grid.IsInMatch(b);
            std::swap(grid.At(a), grid.At(b));
            if (matches && (matchesA ? visit(a, b) : visit(b, a))) return true;
        }
    return false;
}

MatchSet Match3Controller::FindPotentialMatch(TilePoint a, TilePoint b) const
{
    ColourGrid grid = GetColours();
    std::swap(grid.At(a), grid.At(b));
    return FindMatch(grid);
}

engine::Scratch<TilePoint> Match3Controller::FindHint() const
{
    engine::Scratch<TilePoint> pairs;
    AnySwap([&](TilePoint a, TilePoint b) {
        pairs.insert(pairs.end(), {a, b});
        return false;
    });
    return pairs;
}

bool Match3Controller::AreMovesAvailable(bool includeSpecialTiles) const
{
    return AnySwap([](TilePoint, TilePoint) { return true; }) || (includeSpecialTiles && FindSpecialTile());
}

// Some of its colour still drive, and somebody stands over it.
static bool Hurts(const MatchSet::Tile& tile)
{
    const M3Game& game = *M3Game::Instance();
    const auto shoots = [&](const auto& hero) { return hero && hero->Health().IsAlive() && hero->Color() == tile.m_colour; };
    return std::ranges::any_of(game.PlayerActors(), shoots) && !game.GetEnemiesHit(tile.m_point).empty();
}

// The first swap that hurts somebody, or the first at all.
void Match3Controller::DrawHint() const
{
    const engine::Scratch<TilePoint> pairs = FindHint();
    size_t shown = 0;
    while (shown < pairs.size() && std::ranges::none_of(FindPotentialMatch(pairs[shown], pairs[shown + 1]), Hurts)) shown += 2;
    if (shown == pairs.size()) shown = 0;
    for (size_t i = shown; i < std::min(pairs.size(), shown + 2); ++i)
        if (const auto& view = FindTile(pairs[i])->View()) view->DrawHint();
}

void Match3Controller::BuffTile(Cell::eTileBuff tileBuff)
{
    std::vector<Tile> plain;
    std::ranges::copy_if(m_tiles, std::back_inserter(plain), [](const Tile& tile) {
        return tile->m_cell.m_tileBuff == Cell::eTileBuff::None && tile->m_cell.m_special == Cell::eSpecial::None;
    });
    if (plain.empty()) return;
    const Tile tile = ZT::ListExtensions::GetRandomElement(plain);
    tile->m_cell.m_tileBuff = tileBuff;
    if (const auto& view = tile->View()) view->UpdateSprite();
}

void Match3Controller::AddSpecials(Cell::eSpecial special, float from)
{
    for (const Tile& tile : m_tiles)
        if (ZT::ListExtensions::DrawRandom() >= from) tile->m_cell.m_special = special;
    DisplayTileGrid();
}

// Mixing the tiles

static constexpr int MOST_TRIES = 1000;
static constexpr std::array<std::string_view, 5> PATTERN{"0303131", "4013012", "1240240", "2321434", "4403122"}; // has moves, but no match

void Match3Controller::DealPattern()
{
    std::vector<eElement> colours(Cell::ALL_COLOURS.begin(), Cell::ALL_COLOURS.end());
    ZT::ListExtensions::Reshuffle(colours);
    for (const Tile& tile : m_tiles) {
        const TilePoint point = tile->Point();
        tile->m_cell = {};
        tile->m_cell.SetTile(colours[size_t(PATTERN[size_t(point.y) % 5][size_t(point.x) % 7] - '0')]);
    }
}

engine::Task Match3Controller::DealPatternAtRest()
{
    co_await engine::Until([this] { return !m_isChainRunning; });
    DealPattern();
    DisplayTileGrid();
}

// Until no tile is where it was, there is a move, and no match unless one is allowed.
void Match3Controller::MixTiles(bool allowMatches)
{
    const std::vector<Tile> old = m_tiles;
    const auto isSomebodyBack = [&] { return !std::ranges::equal(m_tiles, old, std::not_equal_to()); };
    for (int tries = 0; tries < MOST_TRIES; ++tries) {
        do {
            for (size_t i = m_tiles.size() - 1; i > 0; --i)
                std::swap(m_tiles[i], m_tiles[size_t(engine::World::Current().GetRandom().Range(0, int(i) + 1))]);
        } while (isSomebodyBack());
        for (size_t i = 0; i < m_tiles.size(); ++i) m_tiles[i]->SetPoint({int(i) / m_gridHeight, int(i) % m_gridHeight});
        if ((allowMatches || !GetColours().HasMatch()) && AreMovesAvailable(false)) return;
    }
    DealPattern(); // these colours allow no such board
    DisplayTileGrid();
}

engine::Task Match3Controller::ResetTileGrid(bool allowMatches)
{
    co_await engine::Until([this] { return !m_isChainRunning; });
    m_isBusy = m_isChainRunning = true;
    MixTiles(allowMatches);
    for (const Tile& tile : m_tiles) MoveHome(*tile, 2 * m_easeTime, &engine::OutSine);
    co_await engine::Seconds(double(2 * m_easeTime));
    m_gridActionCausedMatch = false;
    const MatchSet matches = FindMatch(GetColours());
    if (!matches.IsEmpty()) {
        CheckMatch3(matches, {}, nullptr, nullptr, false);
        co_await Cascade();
    } else {
        FinishChain(false);
    }
}

void Match3Controller::GenBoardNoMoveWithGem()
{
    for (int tries = 0; tries < MOST_TRIES * 100; ++tries) {
        InitTileGrid();
        if (!GetColours().HasMatch() && !AreMovesAvailable(false)) break;
    }
    FindTile({3, 0})->m_cell.m_special = Cell::eSpecial::Gem;
    DisplayTileGrid();
    ReadyGameTurn();
}
