/*
 * Checks the board at three levels. FindMatch is tried on bare colour grids without a battle; the
 * Board tests call Match3Controller directly; the Fingers tests reach the same controller through
 * a pointer on a visible board. The battle tests mostly lay known rows, make a move, let time pass
 * and then look at tiles, turns and counters. Because the battle moves on only when a test waits,
 * a check right after a move sees the state before anything has fallen or flown.
 */
#include "Battle.h"
#include "engine/ui/pointer/Pointer.h"
#include <gtest/gtest.h>

using enum Cell::eSpecial;

// The last number is health, high enough that broken tiles don't end the battle in the middle of a
// test.
static const MissionEnemy STRONG{"DocksMob1_R", 10, 100, 1'000'000};

// Rows of letters; a dot is a hole.
static ColourGrid Grid(std::string_view rows)
{
    // The width is the place of the first comma, so a grid needs at least two rows: "rrg,grr,rgg"
    // is 3 wide and 3 high.
    const int width = int(rows.find(','));
    ColourGrid grid(width, int(std::ranges::count(rows, ',')) + 1);
    for (size_t i = 0, y = 0, x = 0; i < rows.size(); ++i) {
        if (rows[i] == ',') {
            ++y, x = 0;
            continue;
        }
        const size_t colour = std::string_view("rgbpy").find(rows[i]);
        // For a dot, find returns npos, which is not below 5, so the cell keeps the value the grid
        // began with.
        if (colour < 5) grid.At({int(x), int(y)}) = eElement(colour);
        ++x;
    }
    return grid;
}

TEST(Matches, LinesOfThreeAndMore)
{
    // A tile shared by two lines counts once in tiles but in both runs. The L has runs of 3 and 3,
    // yet 5 tiles and 1 match; two touching rows of different colours stay 2 matches.
    struct Case {
        const char *what, *rows;
        size_t tiles;
        std::vector<size_t> runs;
        int matches;
    };
    const Case cases[] = {
        {"two don't", "rrg,grr,rgg", 0, {}, 0},
        {"holes don't", "...,rgr,...", 0, {}, 0},
        {"a row", "rrrg,gbgb,bgbg,gbgb", 3, {3}, 1},
        {"a column first, then a row", "rbbb,rgbg,rbgb,ggbg", 6, {3, 3}, 2},
        {"four", "rrrr,gbgb,bgbg,gbgb", 4, {4}, 1},
        {"an L is one match of two lines", "rrr,rgb,rbg", 5, {3, 3}, 1},
        {"two rows of one colour that touch", "rrr,rrr,gbg", 6, {3, 3}, 1},
        {"two rows of two colours", "rrr,ggg,brb", 6, {3, 3}, 2},
    };
    for (const Case& one : cases) {
        MatchRuns runs;
        const MatchSet matches = FindMatch(Grid(one.rows), &runs);
        EXPECT_EQ(matches.Size(), one.tiles) << one.what;
        std::vector<size_t> lengths;
        for (const MatchRun& run : runs) lengths.push_back(run.size());
        EXPECT_EQ(lengths, one.runs) << one.what;
        EXPECT_EQ(matches.CountMatches(), one.matches) << one.what;
    }
}

class Board : public testing::Test {
protected:
    // Begin uses m_battle, so m_battle must stay declared above m_board: members are initialised
    // in the order of their declaration.
    Board() : m_board(Begin()) {}
    MatchItem& At(int x, int y) { return *m_board.FindTile({x, y}); }
    bool Swap(TilePoint a, TilePoint b) { return m_board.OnClickSwap(At(a.x, a.y), At(b.x, b.y), false); }
    int Specials(Cell::eSpecial kind)
    {
        return int(std::ranges::count_if(m_board.Tiles(), [=](const auto& tile) { return tile->m_cell.m_special == kind; }));
    }
    Battle m_battle;
    Match3Controller& m_board;

private:
    Match3Controller& Begin()
    {
        m_battle.Start({STRONG}, "front_1");
        return m_battle.Board();
    }
};

static const std::string QUIET = "rrgrbyp,gbrypgb,bgypbyg,ypbgypb,gbypgby"; // two swaps match, at the top

TEST_F(Board, AWrongSwapSpringsBack)
{
    m_battle.Lay(QUIET);
    MatchItem& first = At(0, 0);
    const int moves = m_battle.Enemy(0).MovesUntilAttack();
    // True means that the swap was accepted, not that it matches: the tiles change places at once
    // and go back later.
    EXPECT_TRUE(Swap({0, 0}, {0, 1}));
    EXPECT_EQ(&At(0, 1), &first);
    EXPECT_FALSE(Swap({5, 0}, {5, 1})) << "one at a time";
    m_battle.Wait(0.25);
    EXPECT_EQ(&At(0, 0), &first);
    EXPECT_FALSE(m_board.IsBusy());
    // Two more seconds give a wrongly started enemy turn time to show in the countdown.
    m_battle.Wait(2);
    EXPECT_EQ(m_battle.Enemy(0).MovesUntilAttack(), moves);
    EXPECT_EQ(m_board.NumMoves(), 1) << "it counts all the same";
}

TEST_F(Board, LongLinesLeaveBombsAndGems)
{
    struct Case {
        const char *what, *rows;
        TilePoint from, to;
        int bombs, gems;
    };
    // Red makes the line in each case. In the second, the red at 2,1 moves up between "rr" and "r"
    // for a line of four, which leaves a bomb; five in a row, or two lines that cross, leave a gem
    // instead.
    const Case cases[] = {
        {"three in a row", "rrgrbyp,gbrypgb,bgypbyg,ypbgypb,gbypgby", {3, 0}, {2, 0}, 0, 0},
        {"four in a row", "rrgrbyp,gbrypgb,bgypbyg,ypbgypb,gbypgby", {2, 1}, {2, 0}, 1, 0},
        {"five in a row", "rrgrryp,gbrypgb,bgypbyg,ypbgypb,gbypgby", {2, 1}, {2, 0}, 0, 1},
        {"a corner", "rrgryyp,gbrgpyb,bgryrgb,ypbgbpy,gbybgyr", {3, 0}, {2, 0}, 0, 1},
        {"four that cross three", "gbrypgb,rrgrbyp,bgrybgy,ybrbypg,gygpbyb", {2, 0}, {2, 1}, 0, 1},
    };
    for (const Case& one : cases) {
        m_battle.Lay(one.rows);
        EXPECT_TRUE(Swap(one.from, one.to)) << one.what;
        m_battle.Wait(0.8); // they are there before the new tiles come
        EXPECT_EQ(Specials(Bomb), one.bombs) << one.what;
        EXPECT_EQ(Specials(Gem), one.gems) << one.what;
        // The special tile stands where the moved red tile arrived, not at the start of the line,
        // and it keeps the colour.
        if (one.bombs + one.gems) {
            EXPECT_NE(At(one.to.x, one.to.y).m_cell.m_special, None) << one.what;
            EXPECT_EQ(At(one.to.x, one.to.y).m_cell.TileColor(), eElement::Red) << one.what;
        }
        ASSERT_TRUE(m_battle.WaitUntilReady());
        EXPECT_TRUE(m_battle.IsBoardPlayable());
    }
}

// Nine gems would come back as nine gems, for ever.
TEST_F(Board, ABlockLeavesFewerGemsThanItHad)
{
    // The red block is already complete when laid: nine tiles in three rows and three columns. The
    // swap far from it just makes the board look for matches, and || stops at the first swap that
    // is accepted.
    m_battle.Lay("rrrgbyp,rrrybgy,rrrgpbg,ypbyggb,gbypbyg");
    EXPECT_TRUE(Swap({5, 3}, {6, 3}) || Swap({5, 3}, {5, 4}) || Swap({6, 3}, {6, 2})) << "anywhere";
    m_battle.Wait(0.8);
    EXPECT_GT(Specials(Gem), 0);
    EXPECT_LE(Specials(Gem), 3);
    EXPECT_TRUE(m_battle.WaitUntilReady());
}

TEST_F(Board, WhoFallsAtTheVeryEndOfATurnCounts)
{
    M3Game& game = m_battle.Game();
    m_battle.Lay(QUIET);
    EXPECT_TRUE(Swap({3, 0}, {2, 0}));
    game.AddEndOfTurnAction(engine::Action<>([&] { game.AddEndOfTurnAction(engine::Action<>([] {})); })); // so that it takes a second more
    // Stops as soon as the turn is counted, after ten seconds at most. The board must still be
    // busy then, or the blow below would not fall inside the end of the turn.
    for (int i = 0; i < 100 && game.TotalTurns() == 0; ++i) m_battle.Wait(0.1);
    EXPECT_TRUE(m_board.IsBusy());
    // Two million is more than the enemy's million of health, so this blow kills.
    game.InstantDamage(*m_battle.Enemy(0).GetBattleActor(), nullptr, 2'000'000, eHitType::TILE, eAttackStrength::NORMAL, false);
    m_battle.Wait(2);
    EXPECT_EQ(m_battle.m_mission->m_ends, (std::vector{std::pair(eMissionState::Won, 1)}));
}

TEST_F(Board, BombsSetOffEachOther)
{
    m_battle.Lay("rgbypgr,gBYprbg,bypgryb,yprbgpy,prgybrp");
    m_board.OnClickSpecial(At(1, 1));
    // The clicked bomb is counted; the one that it sets off is not.
    EXPECT_EQ(GameplayTracker::Instance()->BombsTriggered(), 1);
    int broken = 0;
    for (const auto& tile : m_board.Tiles()) broken += tile->m_cell.IsEmpty();
    // Each cross has 5 tiles, and the neighbouring bombs at 1,1 and 2,1 lie in both crosses, so 5
    // + 5 - 2 = 8. No time has passed, so no new tile has filled a gap.
    EXPECT_EQ(broken, 8) << "two crosses that share two tiles";
    EXPECT_EQ(Specials(Bomb), 0);
    ASSERT_TRUE(m_battle.WaitUntilReady());
    EXPECT_TRUE(m_battle.IsBoardPlayable());
    EXPECT_EQ(m_battle.Game().TotalTurns(), 1) << "the enemies had their turn";
}

TEST_F(Board, AGemTakesItsColour)
{
    m_battle.Lay(QUIET);
    At(0, 0).m_cell.m_special = Gem;
    // The colours must be taken before the click, which empties the tiles. QUIET has four red
    // ones, the gem among them, and no others may break.
    const ColourGrid colours = m_board.GetColours();
    m_board.OnClickSpecial(At(0, 0));
    for (const auto& tile : m_board.Tiles())
        EXPECT_EQ(tile->m_cell.IsEmpty(), colours.At(tile->Point()) == eElement::Red) << tile->Point().ToText();
    ASSERT_TRUE(m_battle.WaitUntilReady());
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Board, MixedTilesAreNowWhereTheyWere)
{
    m_battle.Lay(QUIET);
    const std::vector<Match3Controller::Tile> before = m_board.Tiles();
    m_board.Reshuffle();
    // This compares the tiles themselves and not their colours, so a red tile that trades places
    // with another red one counts as moved.
    for (size_t i = 0; i < before.size(); ++i) EXPECT_NE(before[i], m_board.Tiles()[i]);
    ASSERT_TRUE(m_battle.WaitUntilReady());
    EXPECT_TRUE(m_battle.IsBoardPlayable());

    for (int i = 0; i < 20; ++i) { // by an enemy's or a hero's special: what lines up breaks, but brings no turn and leaves nothing
        m_board.ReshuffleAllowMatches();
        m_battle.Wait(0.1);
        ASSERT_TRUE(m_battle.WaitUntilReady());
        EXPECT_TRUE(m_battle.IsBoardPlayable());
    }
    // No swap was made in this test, so any turn here would come from the mixing.
    EXPECT_EQ(m_battle.Game().TotalTurns(), 0);
    EXPECT_EQ(Specials(Bomb) + Specials(Gem), 0);

    // With 35 red tiles every order has matches, so the board can become playable only by changing
    // colours.
    m_battle.Lay("rrrrrrr,rrrrrrr,rrrrrrr,rrrrrrr,rrrrrrr"); // no order of these tiles will do
    m_board.Reshuffle();
    ASSERT_TRUE(m_battle.WaitUntilReady());
    EXPECT_TRUE(m_battle.IsBoardPlayable());
    // The list of tiles and the lookup by point must still agree after the mixing.
    for (const auto& tile : m_board.Tiles()) EXPECT_EQ(m_board.FindTile(tile->Point()), tile);
    m_board.ResetBoard();
    m_battle.Wait(0.1);
    EXPECT_TRUE(m_battle.IsBoardPlayable());
}

TEST_F(Board, GoesOnWhenItComesBack)
{
    for (const bool breaks : {false, true}) {
        m_battle.Lay(QUIET);
        if (breaks) {
            At(0, 0).m_cell.m_special = Bomb;
            m_board.OnClickSpecial(At(0, 0));
        } else {
            m_board.Reshuffle();
        }
        // The board has to be switched off while the mixing or the breaking is still going on; at
        // rest there would be nothing to take up again.
        m_battle.Wait(0.1);
        m_board.Owner().SetActive(false); // as between two stages
        m_battle.Wait(3);
        m_board.Owner().SetActive(true);
        ASSERT_TRUE(m_battle.WaitUntilReady());
        EXPECT_TRUE(m_battle.IsBoardPlayable());
    }
    EXPECT_EQ(m_battle.Errors(), 0);
}

class Fingers : public testing::Test {
protected:
    Fingers()
    {
        // This must come before Start, which would otherwise make a board that has no tiles to
        // touch.
        m_battle.ShowBoard();
        m_battle.Start({STRONG}, "front_1");
        m_battle.Lay(QUIET);
        m_battle.Wait(0.1);
    }
    // The place is asked for at each touch, because the tile at a point can be another one after a
    // swap or a fall.
    engine::Vector2 At(int x, int y) { return engine::Pointer::PlaceOf(m_battle.Board().FindTile({x, y})->Owner()); }
    void Tap(int x, int y)
    {
        m_pointer.Click(At(x, y));
        m_battle.Wait(0.2);
    }
    std::string Chosen() // where the mark is
    {
        // The mark sits below the chosen tile, whose name is its column and row, such as "5-0".
        // Without a mark the answer is empty.
        const auto mark = m_battle.m_world.FindObject("Choice");
        return mark ? mark->GetAbove<MatchItem>()->Name() : "";
    }
    int Swaps() { return m_battle.Board().NumTileSwaps(); }

    Battle m_battle;
    engine::Pointer m_pointer;
};

TEST_F(Fingers, ChooseTilesAndSwapThem)
{
    Tap(5, 0);
    EXPECT_EQ(Chosen(), "5-0") << "it stays chosen";
    Tap(5, 0);
    EXPECT_EQ(Chosen(), "");
    Tap(5, 0);
    Tap(2, 3);
    EXPECT_EQ(Chosen(), "") << "no neighbour";
    EXPECT_EQ(Swaps(), 0);
    Tap(5, 0);
    // This swap lines nothing up and springs back, but it still counts as a swap.
    Tap(5, 1);
    EXPECT_EQ(Swaps(), 1);
    m_battle.Wait(1);
    EXPECT_EQ(Chosen(), "") << "the mark goes after the swap";

    // Column 6 is the last, so a drag to the right from there has no tile to swap with.
    m_pointer.Drag(At(6, 0), At(6, 0) + engine::Vector2(60, 5));
    m_battle.Wait(0.5);
    EXPECT_EQ(Swaps(), 1) << "there is nothing beyond the edge";
    // The red tile goes up into the top row and makes a line of four, which keeps the board busy
    // for the next tap.
    m_pointer.Drag(At(2, 1), At(2, 0));
    m_battle.Wait(0.3);
    EXPECT_EQ(Swaps(), 2);
    EXPECT_TRUE(m_battle.Board().IsBusy());
    Tap(5, 0);
    EXPECT_NE(Chosen(), "5-0") << "not now";
    ASSERT_TRUE(m_battle.WaitUntilReady());

    m_battle.Lay("rrgrbyp,gBrypgb,bgypbyg,ypbgypb,gbypgby");
    m_battle.Wait(1);
    Tap(1, 1);
    // Three moves: the swap that sprang back, the drag that matched and the tap on the bomb.
    EXPECT_EQ(m_battle.Board().NumMoves(), 3);
    EXPECT_EQ(GameplayTracker::Instance()->BombsTriggered(), 1);
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Fingers, AreLedToWhatHurts)
{
    // A hint makes its tiles larger, so a scale above 1.05 tells them from tiles at rest.
    const auto isShown = [&](int x, int y) { return m_battle.Board().FindTile({x, y})->GetTransform().LocalScale().x > 1.05f; };
    const auto waitForHint = [&] {
        // Looks every 0.05 seconds, for 50 seconds at most, and stops at either hint, so the
        // checks after it decide which one came.
        for (int i = 0; i < 1000 && !isShown(2, 0) && !isShown(2, 4); ++i) m_battle.Wait(0.05);
    };
    m_battle.Lay("rrgrbyp,gbrypgb,bgypbyg,ypbgypb,bbybgyp"); // red at the top, blue at the bottom
    waitForHint();
    EXPECT_TRUE(isShown(2, 0) && isShown(3, 0));
    // The first hint needs time to go, or the next wait would stop at it.
    m_battle.Wait(2);
    for (const auto& hero : m_battle.Game().PlayerActors())
        if (hero->Color() == eElement::Red) hero->Health().SetHealth(0);
    waitForHint();
    EXPECT_TRUE(isShown(2, 4) && isShown(3, 4)) << "nobody shoots red tiles any more";
}

TEST_F(Board, LessonsHoldIt)
{
    m_battle.Lay("rrgrbyp,gbrypgb,bgypbyg,ypbgypb,gbypgby");
    // From here on the board takes no swap but the one between these two tiles.
    m_board.SetTutorialGemSwap(2, 0, 2, 1);
    EXPECT_FALSE(Swap({0, 0}, {0, 1}));
    m_board.SetTileEffectsPaused(true);
    int hits = 0;
    m_board.AddTileHitCallback({0, 0}, engine::Action<>([&] { ++hits; }));
    EXPECT_TRUE(Swap({2, 1}, {2, 0})) << "in either order";
    m_battle.Wait(3);
    EXPECT_TRUE(m_board.HasDelayedTileEffects());
    // The line of four has broken, but its hits are held back, and the refill waits with them.
    EXPECT_EQ(m_battle.Game().TotalTileHits(), 0);
    EXPECT_TRUE(At(0, 0).m_cell.IsEmpty()) << "no new tiles either";
    m_board.SetTileEffectsPaused(false);
    // Letting go counts all four hits at once, while the callback for 0,0 waits until its hit
    // arrives.
    EXPECT_EQ(m_battle.Game().TotalTileHits(), 4);
    EXPECT_EQ(hits, 0) << "it flies";
    ASSERT_TRUE(m_battle.WaitUntilReady());
    EXPECT_EQ(hits, 1);
    EXPECT_FALSE(m_board.IsWaitingForTutorialGemSwap());
}
