#pragma once
// The board of a battle: seven columns of five tiles. A swap that lines up three of a colour, or a tap on a bomb or gem, starts a chain: tiles
// break and attack, others take their places, until nothing lines up any more. Then the enemies have their turn, and the player the next move.
#include "battle/board/Cell.h"
#include "battle/board/Matches.h"
#include "battle/board/MatchItem.h"
#include "battle/board/MatchItemView.h"
#include "engine/core/Event.h"
#include "engine/motion/Tween.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <string_view>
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
    void OnClickAction(engine::Ref<MatchItem> tile);                      // a finger went down or up on it, or was drawn from it

    // How it stands
    bool IsBusy() const { return m_isBusy; }            // no move is taken
    int NumTileSwaps() const { return m_numTileSwaps; } // in this battle
    int NumMoves() const { return m_numMoves; }         // swaps, and bombs and gems that were tapped
    int CurrentCombo() const { return m_currentCombo; } // matches of the running chain
    int Width() const { return m_gridWidth; }
    int Height() const { return m_gridHeight; }
    const Cell& GetCell(TilePoint point) const { return *m_cells.at(Index(point)); }
    const std::vector<Tile>& Tiles() const { return m_tiles; } // column by column, each from the top

    // Finding; none when there is no such tile
    Tile FindTile(TilePoint point) const;
    Tile FindTileWithPosition(engine::Vector3 position) const; // the nearest
    Tile FindSpecialTile() const;                              // the first bomb or gem
    ColourGrid GetColours() const;
    MatchSet FindPotentialMatch(TilePoint a, TilePoint b) const; // what a swap of these would line up
    std::vector<TilePoint> FindHint() const;                     // all swaps that match, in pairs: the tile that lands in the match first
    bool AreMovesAvailable(bool includeSpecialTiles) const;

    // What the rules do to it
    void ReadyGameTurn(); // the player's next move; a board without one is mixed first
    void BuffTile(Cell::eTileBuff tileBuff);
    void ReshuffleAllowMatches(); // what then lines up breaks, without the enemies' turn
    void ResetBoard();            // five random colours in a pattern that holds no match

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
    void DebugEnemyAttack();
    void AddBombs();
    void AddGems();
    void GenBoardNoMoveWithGem();
    void Reshuffle();

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct TileAttack { // of one tile that broke
        TilePoint m_point;
        engine::Rect m_bounds; // on the screen, from 0 to 1
        eElement m_colour;
        Cell::eTileBuff m_buff;
        engine::Ref<engine::SceneObject> m_projectile;
    };
    size_t Index(TilePoint point) const { return size_t(point.x * m_gridHeight + point.y); }
    Cell& At(TilePoint point) { return *m_cells[Index(point)]; }
    bool Has(TilePoint point) const { return point.x >= 0 && point.y >= 0 && point.x < m_gridWidth && point.y < m_gridHeight; }
    engine::Vector3 PlaceOf(TilePoint point) const; // on the grid's root
    engine::Rect BoundsOf(const MatchItem& tile) const;
    template <class F> void ForEachPoint(F visit) const; // column by column, each from the top

    // A chain
    void Select(MatchItem* tile);
    void Deselect();
    void DoSwapTile(MatchItem& a, MatchItem& b);
    void DoSwapMotionAnim(MatchItem& a, MatchItem& b);
    engine::Task CheckMatch3Tile(float delayTime, Tile a, Tile b);
    void CheckMatch3(const MatchSet& matches, const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck);
    void CreateSpecials(const MatchRuns& runs, MatchItem* a, MatchItem* b, bool firstCheck, std::vector<MatchItem*>& matched,
                        std::vector<MatchItem*>& specials);
    void CreateSpecial(const MatchRun& match, MatchItem* a, MatchItem* b);
    void Detonate(MatchItem& tile);
    void DetonateBomb(MatchItem& tile);
    void DetonateGem(MatchItem& tile);
    engine::Task FillEmpty(float delayTime);
    void PlacePendingSpecials();
    void DoEmptyUp();
    void DoEmptyDown();
    void Deal(TilePoint point, int rowsAway);
    void MoveTilesHome();
    void Recheck();
    engine::Task CheckForEnemyAttack();
    engine::Task ResetTileGrid(bool allowMatches);
    void MixCells(bool allowMatches);
    void DrawHint();
    void MoveTile(MatchItem& tile, engine::Vector3 place, float seconds, float (*easing)(float));
    bool AreTilesMoving(); // a finger has to wait for them

    // What breaks attacks
    engine::Task DoTileAttack(TileAttack attack);
    void Fire(const TileAttack& attack);
    engine::Task FireCallback(float delay, engine::Action<> callback);
    bool AreEffectsPlaying() const; // of bombs and gems: tiles break after them
    void WaitForEffect(float seconds);

    // Settings
    std::string m_debugStartGrid; // a layout as above
    bool m_tilesMoveUp = true;    // new ones come from below
    int m_gridWidth = 7, m_gridHeight = 5;
    int m_cellWidth = 130, m_cellHeight = 130;
    engine::Ref<engine::SceneObject> m_gridRoot;
    ZT::SimpleSceneObjectPool m_matchItemPool;
    engine::Ref<engine::SceneObject> m_matchItemChoice; // what marks the chosen tile
    MatchItemView::Sprites m_sprites;                   // see Cell::GetSpriteIndex
    engine::Ref<BoardEffects> m_effects;
    float m_easeTime = 0.4f;
    float m_fillDelay = 0.95f; // from the break to the new tiles
    // The rules' share of the effects, in seconds and in heights of the screen: their pictures take as long.
    float m_tileBreakTime = 0.15f, m_tileAnimPortionToWait = 0.85f;
    float m_tileAttackRampTime = 0.2f, m_tileAttackRampDist = 0.1f, m_tileAttackSpeed = 0.75f;
    float m_bombTime = 0.24f, m_gemTime = 0.3f;

    std::vector<Cell> m_cellStore;
    std::vector<Cell*> m_cells; // by place; cells change places with their tiles
    std::vector<Tile> m_tiles;
    Tile m_curTile; // the chosen one
    std::vector<std::pair<TilePoint, engine::Action<>>> m_tileHitCallbacks;
    TilePoint m_tutorialPointA{-1, -1}, m_tutorialPointB{-1, -1};
    float m_hintTime = HINT_DELAY;
    float m_recheckTime = 0; // until it is looked at again; 0: that isn't due
    bool m_isBusy = false;
    bool m_gridActionCausedMatch = false; // the player began the chain: the enemies' turn follows
    bool m_pauseTileEffects = false;
    std::vector<engine::Action<>> m_delayedTileEffects;
    double m_effectsEnd = 0, m_boltsEnd = 0; // game time
    std::vector<engine::Tween> m_activeTweeners;
    int m_numTileSwaps = 0, m_numMoves = 0, m_currentCombo = 0;
    static const bool g_described;
};
