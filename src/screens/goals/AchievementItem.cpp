#include "screens/goals/AchievementItem.h"
#include "engine/core/Describe.h"
#include "player/goals/Achievement.h"
#include "requests/GoalRequests.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/base/resources/ResourceWidget.h"
#include "screens/goals/AchievementScreen.h"
#include "ui/dd/Variables.h"

using engine::Value;

void AchievementItem::OnInitItem(const Value& achievement)
{
    m_achievement = achievement.AsRecord<Achievement>();
    Refresh();
}

void AchievementItem::Refresh()
{
    if (!m_achievement) return;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("id", m_achievement->GetId());
    dd.SetVariable("name", m_achievement->GetName());
    dd.SetVariable("image", m_achievement->GetImage());
    dd.SetVariable("is_active", m_achievement->IsActive());
    if (!m_achievement->IsActive()) return;
    const auto rewards = std::make_shared<const ResourceCollection>(m_achievement->GetReward());
    dd.SetVariable("progress", m_achievement->GetProgressString());
    dd.SetVariable("progress_percent", m_achievement->GetProgressPercent());
    dd.SetVariable("description", m_achievement->GetDescription());
    dd.SetVariable("rewards", Value(rewards));
    dd.SetVariable("reward_list", ResourceWidget::ListOf(*rewards));
    dd.SetVariable("collect_state", m_achievement->IsComplete() ? "COLLECT" : "NONE");
}

void AchievementItem::Collect() // which can wait until there is room
{
    if (m_achievement && m_achievement->IsComplete()) AcceptLoss(FindLost(m_achievement->GetReward()), {this, &AchievementItem::Take});
}

void AchievementItem::Take()
{
    if (!m_achievement || !m_achievement->IsComplete()) return;
    const auto screen = GetAbove<AchievementScreen>();
    if (screen) screen->ShowCollected(GetTransform(), m_achievement->GetReward());
    std::make_shared<CollectAchievementLogic>(m_achievement->GetId())->Submit();
    Refresh();
    m_collectedEvents();
    if (screen) screen->Refresh(false);
}

const bool AchievementItem::g_described =
    engine::Describe<AchievementItem>("AchievementItem").On<&AchievementItem::Collect>("Collect").Requires<ZT::Variables>();
