/*
 * Gives a tile its place: column 3, row 0 renames the object to "3-0". The lesson target takes the
 * same name, but only once Awake has found it.
 */
#include "battle/board/MatchItem.h"
#include "battle/board/MatchItemView.h"
#include "engine/core/Describe.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include <fmt/core.h>

void MatchItem::Awake()
{
    m_view = Get<MatchItemView>();
    m_tutorialTarget = Get<TutorialMaskTarget>();
}

void MatchItem::SetPoint(TilePoint point)
{
    m_point = point;
    Owner().SetName(fmt::format("{}-{}", point.x, point.y));
    if (m_tutorialTarget) m_tutorialTarget->m_name = Owner().Name();
}

const bool MatchItem::g_described = engine::Describe<MatchItem>("MatchItem").Order(-1);
