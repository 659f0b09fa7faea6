#include "mission/hud/BoardLanes.h"
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleCamera.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "ui/dd/Variables.h"

static constexpr int COLUMNS = BattleCamera::COLUMNS;

static const EnemyActor* FrontEnemy(int column)
{
    const EnemyActor* front = nullptr;
    for (const auto& enemy : M3Game::Instance()->GetEnemies())
        if (enemy && enemy->IsActive() && enemy->Health().IsAlive() && enemy->M3Position().Covers(column) &&
            (!front || enemy->M3Position().m_zDepth < front->M3Position().m_zDepth))
            front = enemy;
    return front;
}

void BoardLanes::LateUpdate()
{
    if (!M3Game::Instance() || !Match3Controller::Instance()) return;
    m_lanes.resize(Owner().ChildCount());
    const Match3Controller::Tile& chosen = Match3Controller::Instance()->ChosenTile();
    size_t next = 0;
    for (int column = 0; column < COLUMNS && next < m_lanes.size();) {
        const EnemyActor* enemy = FrontEnemy(column);
        Lane lane{column, column, enemy ? enemy->Color() : eElement::Empty};
        while (lane.m_last + 1 < COLUMNS && FrontEnemy(lane.m_last + 1) == enemy) ++lane.m_last;
        column = lane.m_last + 1;
        if (!enemy) continue;
        if (chosen && chosen->Point().x >= lane.m_first && chosen->Point().x <= lane.m_last)
            lane.m_chosenColour = chosen->m_cell.TileColor();
        Show(next++, lane);
    }
    while (next < m_lanes.size()) Show(next++, {});
}

void BoardLanes::Show(size_t index, const Lane& lane)
{
    if (std::exchange(m_lanes[index], lane) == lane) return;
    engine::SceneObject& object = Owner().Child(index);
    object.SetActive(lane.m_last >= lane.m_first);
    if (!object.IsActiveSelf()) return;
    engine::RectTransform& rect = engine::RectTransform::Of(object);
    rect.SetAnchors({float(lane.m_first) / COLUMNS, 0}, {float(lane.m_last + 1) / COLUMNS, 1});
    ZT::Variables& values = *object.Get<ZT::Variables>();
    values.SetVariable("color", lane.m_colour);
    values.SetVariable("chosen_color", lane.m_chosenColour);
    values.SetVariable("is_aimed", lane.m_chosenColour != eElement::Empty);
}

const bool BoardLanes::g_described = engine::Describe<BoardLanes>("BoardLanes");
