#include "mission/hud/EnemyPlinths.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleCamera.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/RectTransform.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/TutorialMaskTarget.h"

using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

static constexpr int COLUMNS = BattleCamera::COLUMNS;
// Widths of plates and how far those at the edges move out, in columns of the board.
static constexpr float NORMAL_WIDTH = 1.4f, WIDE_WIDTH = 4, ONLY_SPECIAL_WIDTH = 1.8f, SPECIAL_WIDTH = 1.6f;
static constexpr float EDGE_NUDGE = 0.3f, MIDDLE_NUDGE = 0.1f;
static constexpr float WIDE_GROWTH = 1.05f;                  // of what is on a wide plate
static constexpr float SEEN_WIDTH = 2.2f, MOST_BEYOND = 100; // in columns, and of the plate's own units
static constexpr float BUFFS = 40;                           // above the plate, in its own units
static constexpr float COVERED = 3;                          // columns on each side, in which it would lie on plates in front
static constexpr float SCREEN_EDGE = 0.012f, GAP = 0.01f;
static constexpr float TAGS_END = 156; // of what the HUD tells in the corner; only wide plates come near it
static constexpr int FAR_ROW = 2;      // from there on plates are smaller, as the cars are
static constexpr float FAR_SCALE = 0.8f;
static constexpr size_t CROWD = 8; // so many enemies need small plates, or they would lie over each other's faces
static constexpr float CROWD_SCALE = 0.7f;
static constexpr float SETTLING = 0.4f; // seconds, when a neighbour has gone

static int Span(const M3EnemyPosition& position) { return position.m_maxColumn - position.m_minColumn; }

// What all plates of a frame share; places and widths are shares of the screen's.
struct EnemyPlinths::Board {
    engine::Matrix4 m_toViewport, m_toWorld;
    const engine::Camera& m_mainCamera;
    bool m_liftsBackRows;
    float m_aspect, m_left, m_columnWidth, m_specialWidth;
    float m_columnTops[COLUMNS] = {}; // of the plates in front
};

Ref<ZT::Variables> EnemyPlinths::Add(ZT::Variables& original, engine::Transform* anchor, EnemyActor& enemy, SceneObject& reticle)
{
    SceneObject& plinth = engine::World::Current().InstantiateAsleep(original.Owner(), reticle.Parent());
    RectTransform& rect = RectTransform::Of(plinth);
    if (Span(enemy.M3Position()) > 2) // else it would grow as high as it is wide
        rect.SetSizeAlong(engine::eAxis::Horizontal, rect.Size().x * WIDE_WIDTH / (NORMAL_WIDTH * WIDE_GROWTH));
    m_plinths.push_back({&rect, anchor, &enemy});
    if (const auto target = plinth.GetBelow<TutorialMaskTarget>(true)) target->m_name = enemy.GetActor()->ActorId() + "_highlightMoves";

    const auto depth = [](const FloatingPlinth& one) { return one.m_enemy ? one.m_enemy->M3Position().m_zDepth : 0; };
    std::ranges::stable_sort(m_plinths, std::less(), depth);
    for (const FloatingPlinth& one : m_plinths)
        if (one.m_plinth) one.m_plinth->Owner().SetSiblingIndex(0); // in the end the last row comes first
    reticle.SetSiblingIndex(int(reticle.Parent()->ChildCount()) - 1);
    return plinth.Get<ZT::Variables>();
}

void EnemyPlinths::SetEnabled(const EnemyActor& enemy, bool enabled)
{
    for (const FloatingPlinth& plinth : m_plinths)
        if (plinth.m_enemy.Get() == &enemy && plinth.m_plinth) plinth.m_plinth->Owner().SetActive(enabled);
}

Ref<EnemyActor> EnemyPlinths::FindAt(Vector2 point) const
{
    const auto isAt = [point](const RectTransform& plate, const char* part) {
        const Ref<SceneObject> seen = plate.Owner().Find(part);
        return seen && seen->IsActive() && RectTransform::Of(*seen).ContainsScreenPoint(point);
    };
    for (const FloatingPlinth& one : m_plinths)
        if (one.m_plinth && one.m_enemy && one.m_enemy->Health().IsAlive() &&
            (isAt(*one.m_plinth, "Body") || isAt(*one.m_plinth, "Body/Face/Buffs")))
            return one.m_enemy;
    return {};
}

float EnemyPlinths::SpecialWidth() const
{
    const BattleMission& mission = BattleMission::Current();
    if (!mission.IsSequentialMission(true) || !mission.IsFinalStage()) return NORMAL_WIDTH;
    const auto hasSpecial = [](const FloatingPlinth& plinth) { return plinth.m_enemy->GetBattleActor()->HasSpecial(); };
    return std::ranges::count_if(m_plinths, hasSpecial) > 1 ? SPECIAL_WIDTH : ONLY_SPECIAL_WIDTH;
}

void EnemyPlinths::Place(bool preventBarsOverlappingY)
{
    const auto isGone = [](const FloatingPlinth& plinth) {
        if (plinth.m_enemy && plinth.m_plinth) return false;
        if (plinth.m_plinth) engine::World::Current().Destroy(plinth.m_plinth->Owner());
        return true;
    };
    std::erase_if(m_plinths, isGone);
    const Ref<engine::Camera> camera = engine::Camera::Main();
    if (m_plinths.empty() || !M3Game::Instance() || !camera) return;

    const BattleCamera& stage = M3Game::Instance()->ActiveCamera();
    const engine::Matrix4 toViewport = stage.GetWorldtoViewportMatrix();
    const float width = stage.BoardWidth(), columnWidth = width / COLUMNS;
    Board board{toViewport,     toViewport.Inverse(), *camera,     preventBarsOverlappingY,
                stage.Aspect(), (1 - width) / 2,      columnWidth, SpecialWidth() * columnWidth};
    m_seenPlates.clear();
    for (FloatingPlinth& plinth : m_plinths)
        if (plinth.m_enemy->Health().IsAlive() && plinth.m_anchor) Place(plinth, board);
    KeepApart(preventBarsOverlappingY);
}

void EnemyPlinths::Place(FloatingPlinth& plinth, Board& board)
{
    const M3EnemyPosition& position = plinth.m_enemy->M3Position();
    const int first = std::clamp(position.m_minColumn, 0, COLUMNS - 1), last = std::clamp(position.m_maxColumn, first, COLUMNS - 1);
    const float column = board.m_columnWidth;
    const Vector3 point = board.m_toViewport.Project(plinth.m_anchor->Position());
    const float columnCentre = board.m_left + column * (position.AverageColumn() + 0.5f);
    float x = ((point.x + 1) / 2 + columnCentre) / 2, y = (point.y + 1) / 2;

    const int span = last - first;
    float width = plinth.m_enemy->GetBattleActor()->HasSpecial() ? board.m_specialWidth : NORMAL_WIDTH * column;
    if (span > 2) width = WIDE_WIDTH * column;
    if (span <= 1) {
        if (first == 0)
            x -= EDGE_NUDGE * column;
        else if (last == COLUMNS - 1)
            x += EDGE_NUDGE * column;
        else if (span == 1 && last == 3)
            x -= MIDDLE_NUDGE * column;
        else if (span == 1 && first == 3)
            x += MIDDLE_NUDGE * column;
    }

    const Vector2 size = plinth.m_plinth->Size();
    const RectTransform* layer = plinth.m_plinth->ParentRect();
    if (size.x <= 0 || !layer) return;
    if (board.m_liftsBackRows && position.m_zDepth >= 1)
        for (int i = first; i <= last; ++i) y = std::max(y, board.m_aspect * width * size.y / size.x + board.m_columnTops[i]);
    x = std::clamp(x, board.m_left + width / 2, 1 - (board.m_left + width / 2));
    const float scale = width * layer->Size().x / size.x;
    if (span > 2) y = std::min(y, 1 - (TAGS_END + size.y * scale / 2) / layer->Size().y);

    // From the stage at rest to what the camera sees now.
    const Vector3 place = board.m_mainCamera.WorldToViewport(board.m_toWorld.Project({2 * x - 1, 2 * y - 1, point.z}));
    plinth.m_plinth->SetAnchors(Vector2(place), Vector2(place));
    plinth.m_plinth->SetAnchoredPosition({});
    plinth.m_plinth->SetLocalScale({scale, scale, scale});
    for (int i = first; i <= last; ++i) board.m_columnTops[i] = place.y;

    // What is seen of it is wider where there is room.
    const bool isCrowded = M3Game::Instance()->GetEnemies().size() >= CROWD;
    const float share = scale * (isCrowded ? CROWD_SCALE : position.m_zDepth >= FAR_ROW ? FAR_SCALE : 1) / layer->Size().x;
    const float beyond = std::clamp((SEEN_WIDTH * column / width - 1) * size.x, 0.0f, MOST_BEYOND);
    const Vector2 seen{(size.x + beyond) * share, size.y * share * layer->Size().x / layer->Size().y};
    const float buffs = plinth.m_enemy->GetBattleActor()->Buffs().GetBuffs().empty() ? 0 : seen.y * BUFFS / size.y;
    m_seenPlates.push_back({&plinth, {place.x - seen.x / 2, place.y - seen.y / 2, seen.x, seen.y}, share, buffs});
}

// Side by side between the screen's edges, all shorter when there are too many.
void EnemyPlinths::Spread(std::span<SeenPlate> row)
{
    std::ranges::sort(
        row, {}, [](const SeenPlate& plate) { return std::pair(plate.m_plinth->m_enemy->M3Position().AverageColumn(), plate.m_plinth); });
    float whole = 0;
    for (const SeenPlate& plate : row) whole += plate.m_place.width;
    const float shorter = std::min(1.0f, (1 - 2 * SCREEN_EDGE - GAP * float(row.size() - 1)) / whole);
    float from = SCREEN_EDGE, to = 1 - SCREEN_EDGE;
    for (SeenPlate& plate : row) {
        engine::Rect& place = plate.m_place;
        place.x = std::max(place.x + place.width * (1 - shorter) / 2, from);
        place.width *= shorter;
        from = place.XMax() + GAP;
    }
    for (SeenPlate& plate : std::views::reverse(row)) {
        plate.m_place.x = std::min(plate.m_place.x, to - plate.m_place.width);
        to = plate.m_place.x - GAP;
    }
}

// Also while the camera turns. Each plate keeps its place for the battle; only what is seen of it steps aside.
void EnemyPlinths::KeepApart(bool liftsBackRows)
{
    std::vector<SeenPlate>& plates = m_seenPlates;
    const auto depth = [](const SeenPlate& plate) { return plate.m_plinth->m_enemy->M3Position().m_zDepth; };
    float buffs = 0; // of all
    // Above those in front of it, and below what the HUD tells in the corners if there is room.
    const auto rise = [&](SeenPlate& plate, std::span<SeenPlate> inFront) {
        const engine::Rect& place = plate.m_place;
        const auto column = [](const SeenPlate& one) { return one.m_plinth->m_enemy->M3Position().AverageColumn(); };
        float free = 0; // the same all the time, also while the camera turns
        for (const SeenPlate& other : inFront)
            if (std::abs(column(other) - column(plate)) < COVERED) free = std::max(free, other.m_place.YMax() + other.m_buffs);
        const float highest = 1 - TAGS_END / plate.m_plinth->m_plinth->ParentRect()->Size().y - place.height - plate.m_buffs;
        plate.m_place.y = std::max(free, std::min(place.y, highest));
    };
    for (auto row = plates.begin(); row != plates.end();) {
        const auto next = std::find_if(row, plates.end(), [&](const SeenPlate& plate) { return depth(plate) != depth(*row); });
        Spread({row, next});
        for (SeenPlate& plate : std::span(row, next)) {
            if (liftsBackRows) rise(plate, {plates.begin(), row});
            buffs += plate.m_buffs;
        }
        row = next;
    }
    const float time = engine::World::Current().DeltaTime();
    const bool haveBuffsChanged = std::abs(std::exchange(m_buffsSeen, buffs) - buffs) > 0.001f;
    if (std::exchange(m_numSeen, plates.size()) > plates.size() || haveBuffsChanged) m_settling = SETTLING;
    const float settling = m_settling > time ? time / m_settling : 1;
    m_settling = std::max(0.0f, m_settling - time);
    for (const SeenPlate& plate : plates) {
        FloatingPlinth& plinth = *plate.m_plinth;
        RectTransform& rect = *plinth.m_plinth;
        RectTransform& seen = RectTransform::Of(rect.Owner().Child(0));
        const Vector2 layer = rect.ParentRect()->Size();
        const Vector2 aside = (plate.m_place.Centre() - rect.AnchorMin()) * layer * (1 / rect.LocalScale().x);
        const Vector3 wanted{aside.x, aside.y, plate.m_place.width / plate.m_scale - rect.Size().x};
        plinth.m_aside = plinth.m_isSeen ? engine::Lerp(plinth.m_aside, wanted, settling) : wanted;
        plinth.m_isSeen = rect.Owner().IsActive();
        const float scale = plate.m_scale * layer.x / rect.LocalScale().x;
        if (std::abs(seen.SizeDelta().x - plinth.m_aside.z) > 0.5f) seen.SetSizeDelta({plinth.m_aside.z, 0});
        seen.SetLocalScale({scale, scale, 1});
        seen.SetAnchoredPosition(Vector2(plinth.m_aside));
    }
}
