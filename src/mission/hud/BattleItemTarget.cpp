#include "mission/hud/BattleItemTarget.h"
#include "battle/actors/BattleActor.h"
#include "engine/core/Describe.h"
#include "mission/hud/Match3HUD.h"
#include "ui/pointer/TutorialMaskTarget.h"

void BattleItemTarget::Init(BattleActor& target, int index)
{
    m_target = &target;
    if (const auto mask = GetBelow<TutorialMaskTarget>(true)) mask->m_name = fmt::format("item_target_{}", index);
}

void BattleItemTarget::OnClick()
{
    if (m_target) Match3HUD::Instance()->BattleItemTargetClicked(*m_target);
}

const bool BattleItemTarget::g_described = engine::Describe<BattleItemTarget>("BattleItemTarget").On<&BattleItemTarget::OnClick>("OnClick");
