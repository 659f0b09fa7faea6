#include "battle/board/Match3Controller.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/board/BoardEffects.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/Tween.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/canvas/Canvas.h"
#include "foundation/Debug.h"

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;
using engine::World;

static constexpr int MOST_TRIES = 1000; // to deal a board without a match

void Match3Controller::Start()
{
    CreateTileGrid();
    int tries = 0;
    do {
        InitTileGrid();
    } while (GetColours().HasMatch() && ++tries < MOST_TRIES);
    if (tries == MOST_TRIES) DealPattern();
    DisplayTileGrid();
    ReadyGameTurn();
}

// Between two stages the board is away, and what was still under way then ended there: the last blow may leave no move, for instance.
void Match3Controller::OnEnable()
{
    if (!m_isChainRunning) return;
    DisplayTileGrid();
    m_gridActionCausedMatch = false;
    StartTask(Cascade());
}

void Match3Controller::CreateTileGrid()
{
    if (!m_gridRoot) m_gridRoot = &Owner();
    const engine::EnumTable& specials = engine::EnumTable::Of<Cell::eSpecial>();
    if (const size_t needed = Cell::ALL_COLOURS.size() * specials.Entries().size(); m_matchItem && m_sprites.size() != needed)
        Debug::LogErrorFormat("A board has {} sprites and needs {}: five colours for each of {}", m_sprites.size(), needed,
                              specials.AllNames());
    World& world = World::Current();
    for (int x = 0; x < m_gridWidth; ++x)
        for (int y = 0; y < m_gridHeight; ++y) {
            SceneObject& object = m_matchItem ? world.Instantiate(*m_matchItem, m_gridRoot) : world.Create("Tile", m_gridRoot);
            object.SetActive(true);
            MatchItem& tile = object.GetOrAdd<MatchItem>();
            if (const auto& view = tile.View()) view->Init(Owner(), m_sprites);
            tile.SetPoint({x, y});
            m_tiles.emplace_back(&tile);
        }
    if (m_matchItemChoice) m_matchItemChoice->SetActive(false);
}

void Match3Controller::InitTileGrid()
{
    if (!m_debugStartGrid.empty()) return InitTileGrid(m_debugStartGrid);
    for (const Tile& tile : m_tiles) {
        tile->m_cell = {};
        tile->m_cell.SetTile(BattleMission::Current().GetNextGem(tile->Point().x));
    }
}

static void ReadCell(char letter, Cell& cell)
{
    const char small = char(std::tolower(letter));
    const size_t colour = std::string_view("rgbpy").find(small);
    if (colour != std::string_view::npos) cell.SetTile(Cell::ALL_COLOURS[colour]);
    if (letter == std::toupper(letter)) cell.m_special = Cell::eSpecial::Bomb;
}

void Match3Controller::InitTileGrid(const std::string& layout)
{
    std::string_view left = layout;
    for (int y = 0; y < m_gridHeight; ++y) {
        const std::string_view row = left.substr(0, left.find(','));
        left.remove_prefix(std::min(left.size(), row.size() + 1));
        for (int x = 0; x < m_gridWidth; ++x) {
            Cell& cell = FindTile({x, y})->m_cell = {};
            if (size_t(x) < row.size())
                ReadCell(row[size_t(x)], cell);
            else
                cell.SetTile(BattleMission::Current().GetNextGem(x));
        }
    }
}

void Match3Controller::DisplayTileGrid()
{
    for (const Tile& tile : m_tiles) {
        tile->GetTransform().SetLocalPosition(PlaceOf(tile->Point()));
        if (const auto& view = tile->View()) view->UpdateSprite();
    }
}

void Match3Controller::Put(Tile tile, TilePoint point)
{
    tile->SetPoint(point);
    m_tiles[Index(point)] = std::move(tile);
}

Vector3 Match3Controller::PlaceOf(TilePoint point) const
{
    return {(float(point.x) - float(m_gridWidth - 1) / 2) * float(m_cellWidth),
            (float(m_gridHeight - 1) / 2 - float(point.y)) * float(m_cellHeight)};
}

Vector2 Match3Controller::PlaceOnScreen(TilePoint point) const
{
    const engine::Ref<engine::Canvas> canvas = m_gridRoot->GetAbove<engine::Canvas>();
    if (!canvas) return {(float(point.x) + 0.5f) / float(m_gridWidth), 0.5f - float(point.y) / 12}; // as on a usual screen
    const Vector3 place = m_gridRoot->GetTransform().TransformPoint(PlaceOf(point));
    return engine::RectTransform::WorldToScreen(place, canvas->GetCamera()) / engine::Picture::Instance().Size();
}

Match3Controller::Tile Match3Controller::FindTileWithPosition(Vector3 position) const
{
    const Vector3 place = position - m_gridRoot->GetTransform().LocalPosition();
    const auto distance = [&](const Tile& tile) { return (tile->GetTransform().LocalPosition() - place).Length(); };
    return *std::ranges::min_element(m_tiles, {}, distance);
}

Match3Controller::Tile Match3Controller::FindSpecialTile() const
{
    const auto found = std::ranges::find_if(m_tiles, [](const Tile& tile) { return tile->m_cell.m_special != Cell::eSpecial::None; });
    return found == m_tiles.end() ? Tile() : *found;
}

ColourGrid Match3Controller::GetColours() const
{
    ColourGrid grid(m_gridWidth, m_gridHeight);
    for (const Tile& tile : m_tiles) grid.At(tile->Point()) = tile->m_cell.TileColor();
    return grid;
}

void Match3Controller::MoveHome(MatchItem& tile, float seconds, float (*easing)(float))
{
    m_movesEnd = World::Current().Time() + double(seconds);
    if (tile.View()) engine::Tween::Move(tile.GetTransform(), PlaceOf(tile.Point()), seconds, easing);
}

void Match3Controller::Sound(std::string_view id) const
{
    if (m_effects) m_effects->PlaySound(id);
}

void Match3Controller::Update()
{
    if (m_isBusy || !HintsEnabled || !BattleHud::Current().IsHudReady()) return;
    m_hintTime -= World::Current().DeltaTime();
    if (m_hintTime >= 0) return;
    DrawHint();
    m_hintTime = HINT_DELAY;
}

void Match3Controller::SetTutorialGemSwap(int x1, int y1, int x2, int y2)
{
    m_tutorialPointA = {x1, y1};
    m_tutorialPointB = {x2, y2};
}

bool Match3Controller::CheckTileSwapAllowed(TilePoint a, TilePoint b)
{
    if (!IsWaitingForTutorialGemSwap()) return true;
    const bool isForced = (a == m_tutorialPointA && b == m_tutorialPointB) || (a == m_tutorialPointB && b == m_tutorialPointA);
    if (isForced) m_tutorialPointA.x = -1;
    return isForced;
}

void Match3Controller::SetTileEffectsPaused(bool paused)
{
    m_pauseTileEffects = paused;
    if (paused) return;
    for (const engine::Action<>& fire : std::exchange(m_delayedTileEffects, {})) fire();
}

void Match3Controller::AddTileHitCallback(TilePoint tile, engine::Action<> callback)
{
    std::erase_if(m_tileHitCallbacks, [&](const auto& entry) { return entry.first == tile; });
    m_tileHitCallbacks.emplace_back(tile, std::move(callback));
}

const bool Match3Controller::g_described = engine::Describe<Match3Controller>("Match3Controller")
                                               .Set<&Match3Controller::m_debugStartGrid>("start_grid")
                                               .Set<&Match3Controller::m_tilesMoveUp>("tiles_move_up")
                                               .Set<&Match3Controller::m_gridWidth>("columns")
                                               .Set<&Match3Controller::m_gridHeight>("rows")
                                               .Set<&Match3Controller::m_cellWidth>("cell_width")
                                               .Set<&Match3Controller::m_cellHeight>("cell_height")
                                               .Set<&Match3Controller::m_gridRoot>("root")
                                               .Set<&Match3Controller::m_matchItem>("tile")
                                               .Set<&Match3Controller::m_matchItemChoice>("choice")
                                               .Set<&Match3Controller::m_sprites>("sprites")
                                               .Set<&Match3Controller::m_effects>("effects")
                                               .Set<&Match3Controller::m_easeTime>("ease_time")
                                               .Set<&Match3Controller::m_fillDelay>("fill_delay")
                                               .Set<&Match3Controller::m_tileBreakTime>("break_time")
                                               .Set<&Match3Controller::m_tileAnimPortionToWait>("break_portion")
                                               .Set<&Match3Controller::m_tileAttackRampTime>("ramp_time")
                                               .Set<&Match3Controller::m_tileAttackRampDist>("ramp_distance")
                                               .Set<&Match3Controller::m_tileAttackSpeed>("attack_speed")
                                               .Set<&Match3Controller::m_bombTime>("bomb_time")
                                               .Set<&Match3Controller::m_gemTime>("gem_time")
                                               .On<&Match3Controller::OnClickAction>("OnClickAction");
