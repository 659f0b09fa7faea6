#pragma once
// The board of a battle: seven columns of five tiles. A swap that lines up three of a colour, or a tap on a bomb or gem, starts a chain: tiles
// break and attack, others take their places, until nothing lines up any more. Then the enemies have their turn, and the player the next
// move.
#include "battle/board/Matches.h"
#include "battle/board/MatchItem.h"
#include "battle/board/MatchItemView.h"
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <utility>
#include <vector>

class BoardEffects;
class EnemyActor;

class Match3Controller : public ZT::SceneSingleton<Match3Controller> {
public:
    using TilePoint = ::TilePoint;
    using Tile = engine::Ref<MatchItem>;

    static constexpr float SWAP_MOTION_DURATION = 0.2f;
    static constexpr float HINT_DELAY = 8; // seconds without a move

    // Moves
    bool OnClickSwap(MatchItem& tile, MatchItem& tile2, bool showChoice); // false when it is refused
    void OnClickSpecial(MatchItem& tile);                                 // sets off what is in it, if anything
    void OnClickAction(Tile tile);                                        // a finger went down or up on it, or was drawn from it

    // How it stands
    bool IsBusy() const { return m_isBusy; }            // no move is taken
    int NumTileSwaps() const { return m_numTileSwaps; } // in this battle
    int NumMoves() const { return m_numMoves; }         // swaps, and bombs and gems that were tapped
    int CurrentCombo() const { return m_currentCombo; } // matches of the running chain
    int Width() const { return m_gridWidth; }
    int Height() const { return m_gridHeight; }
    const std::vector<Tile>& Tiles() const { return m_tiles; } // column by column, each from the top
    const Tile& ChosenTile() const { return m_curTile; }       // by a finger, which may still be on it; mostly none

    // Finding; none when there is no such tile
    Tile FindTile(TilePoint point) const { return Has(point) ? m_tiles.at(Index(point)) : Tile(); }
    Tile FindTileWithPosition(engine::Vector3 position) const; // the nearest to a place on the board
    Tile FindSpecialTile() const;                              // the first bomb or gem
    ColourGrid GetColours() const;
    MatchSet FindPotentialMatch(TilePoint a, TilePoint b) const; // what a swap of these would line up
    engine::Scratch<TilePoint> FindHint() const;                 // all swaps that match, in pairs: the tile that lands in the match first
    bool AreMovesAvailable(bool includeSpecialTiles) const;

    // What the rules do to it
    void ReadyGameTurn(); // the player's next move; a board without one is mixed first
    void BuffTile(Cell::eTileBuff tileBuff);
    void ReshuffleAllowMatches() { StartTask(ResetTileGrid(true)); } // what then lines up breaks, without the enemies' turn
    void ResetBoard() { StartTask(DealPatternAtRest()); }            // five random colours in a pattern that holds no match

    // The board as a whole
    void CreateTileGrid();
    void InitTileGrid();                          // new tiles, as the mission deals them
    void InitTileGrid(const std::string& layout); // rows like "rgbypRG", with commas between: capitals are bombs, what is missing is dealt
    void DisplayTileGrid();

    // The tutorial's hold over it
    bool HintsEnabled = true;
    bool HighlightMatchColumns = false;
    void SetTutorialGemSwap(int x1, int y1, int x2, int y2); // the only swap that is taken, once
    bool IsWaitingForTutorialGemSwap() const { return m_tutorialPointA.x != -1; }
    bool CheckTileSwapAllowed(TilePoint a, TilePoint b); // allowing the forced swap frees the others
    void SetTileEffectsPaused(bool paused);              // tiles break, but fire only when this ends
    bool HasDelayedTileEffects() const { return !m_delayedTileEffects.empty(); }
    void AddTileHitCallback(TilePoint tile, engine::Action<> callback); // once, when its attack lands

    // For tools
    void DebugHit(EnemyActor& enemy, eElement color);
    void DebugEnemyAttack() { StartTask(CheckForEnemyAttack()); }
    void AddBombs() { AddSpecials(Cell::eSpecial::Bomb, 0.8f); }
    void AddGems() { AddSpecials(Cell::eSpecial::Gem, 0.9f); }
    void GenBoardNoMoveWithGem();
    void Reshuffle() { StartTask(ResetTileGrid(false)); }

    void Start() override;
    void OnEnable() override;
    void Update() override;

private:
    struct TileAttack { // of one tile that broke
        TilePoint m_point;
        engine::Vector2 m_from; // on the screen, from 0 to 1
        eElement m_colour;
        Cell::eTileBuff m_buff;
        engine::Ref<engine::SceneObject> m_projectile;
    };
    using Matched = engine::Scratch<MatchItem*>;

    size_t Index(TilePoint point) const { return size_t(point.x * m_gridHeight + point.y); }
    bool Has(TilePoint point) const { return point.x >= 0 && point.y >= 0 && point.x < m_gridWidth && point.y < m_gridHeight; }
    void Put(Tile tile, TilePoint point);
    engine::Vector3 PlaceOf(TilePoint point) const;       // on the grid's root
    engine::Vector2 PlaceOnScreen(TilePoint point) const; // from 0 to 1
    template <class F> bool AnySwap(F visit) const;       // of neighbours, until one gives true

    // A move
    bool TakesFingers() const;
    void Select(MatchItem& tile);
    void Deselect();
    void SwapTiles(MatchItem& a, MatchItem& b);
    engine::Task CheckMatch3Tile(Tile a, Tile b);

    // A chain
    void CheckMatch3(const MatchSet& matches, const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck);
    Matched TakeSpecials(Matched& matched) const;
    void CreateSpecials(const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck);
    MatchItem& PlaceForSpecial(const MatchRun& run, const MatchItem* a, const MatchItem* b) const;
    void Detonate(MatchItem& tile);
    void DetonateBomb(MatchItem& tile);
    void DetonateGem(MatchItem& tile);
    engine::Task Cascade(); // refills the board and breaks what lines up then, until nothing does
    engine::Task FillEmpty();
    void PlacePendingSpecials();
    void FillColumn(int x);
    void FinishChain(bool enemiesFollow);
    void HandBack(); // to the player
    engine::Task CheckForEnemyAttack();
    void OnEnemiesDone();

    // Mixing and hints
    engine::Task ResetTileGrid(bool allowMatches);
    engine::Task DealPatternAtRest();
    void DealPattern();
    void MixTiles(bool allowMatches);
    void AddSpecials(Cell::eSpecial special, float from);
    void DrawHint() const;
    void Sound(std::string_view id) const;
    void MoveHome(MatchItem& tile, float seconds, float (*easing)(float));

    // What breaks attacks
    engine::Task DoTileAttack(TileAttack attack);
    void Fire(TileAttack attack);
    engine::Task HitAlone(engine::Ref<EnemyActor> enemy, eElement colour);
    engine::Task FireCallback(float delay, engine::Action<> callback);
    engine::Task EffectsToEnd(); // of bombs and gems: tiles break after them

    // Settings
    std::string m_debugStartGrid; // a layout as above
    bool m_tilesMoveUp = true;    // new ones come from below
    int m_gridWidth = 7, m_gridHeight = 5;
    int m_cellWidth = 130, m_cellHeight = 130;
    engine::Ref<engine::SceneObject> m_gridRoot;
    engine::Ref<engine::SceneObject> m_matchItem;       // what tiles are made from; without it they can't be seen
    engine::Ref<engine::SceneObject> m_matchItemChoice; // marks the chosen one
    MatchItemView::Sprites m_sprites;                   // see Cell::GetSpriteIndex
    engine::Ref<BoardEffects> m_effects;
    float m_easeTime = 0.4f;   // in which new tiles come
    float m_fillDelay = 0.95f; // from the break until then
    // The rules' share of what is seen, in seconds and in heights of the screen: its pictures take as long.
    float m_tileBreakTime = 0.15f, m_tileAnimPortionToWait = 0.85f;
    float m_tileAttackRampTime = 0.2f, m_tileAttackRampDist = 0.1f, m_tileAttackSpeed = 0.75f;
    float m_bombTime = 0.24f, m_gemTime = 0.3f;

    std::vector<Tile> m_tiles; // by place
    Tile m_curTile;            // the chosen one
    std::vector<std::pair<TilePoint, engine::Action<>>> m_tileHitCallbacks;
    TilePoint m_tutorialPointA{-1, -1}, m_tutorialPointB{-1, -1};
    float m_hintTime = HINT_DELAY;
    bool m_isBusy = false, m_isChainRunning = false, m_isEnemyTurn = false;
    bool m_gridActionCausedMatch = false; // the player began the chain: the enemies' turn follows
    bool m_pauseTileEffects = false;
    std::vector<engine::Action<>> m_delayedTileEffects;
    double m_effectsEnd = 0, m_boltsEnd = 0, m_movesEnd = 0; // game time
    int m_numTileSwaps = 0, m_numMoves = 0, m_currentCombo = 0;
    static const bool g_described;
};
