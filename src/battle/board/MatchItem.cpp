#include "battle/board/MatchItem.h"
#include "battle/board/MatchItemView.h"
#include "engine/core/Describe.h"
#include <fmt/core.h>

void MatchItem::Awake() { m_view = Get<MatchItemView>(); }

void MatchItem::SetPoint(TilePoint point)
{
    m_point = point;
    Owner().SetName(fmt::format("{}-{}", point.x, point.y));
}

const bool MatchItem::g_described = engine::Describe<MatchItem>("MatchItem").Order(-1);
