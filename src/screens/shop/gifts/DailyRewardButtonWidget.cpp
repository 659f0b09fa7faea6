#include "screens/shop/gifts/DailyRewardButtonWidget.h"
#include "engine/core/Describe.h"
#include "player/shop/PlayerOffers.h"
#include "player/WhoPlays.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void DailyRewardButtonWidget::Awake() { m_dd = Get<ZT::Variables>(); }

void DailyRewardButtonWidget::OnEnable()
{
    if (PlayerData::Instance()) Refresh();
}

void DailyRewardButtonWidget::Refresh()
{
    Stop(m_wait);
    const PlayerOffers& offers = *PlayerData::GetOffers();
    const bool isActive = offers.IsDailyRewardActive();
    m_dd->SetVariable("is_active", isActive);
    if (!isActive) return;
    int index = 0;
    double collectTime = 0;
    offers.GetDailyRewardData(index, collectTime);
    const bool canCollect = offers.HasDailyRewardToCollect();
    m_dd->SetVariable("can_collect", canCollect);
    if (canCollect) return;
    m_dd->SetVariable("collect_ts", collectTime);
    StartTask(m_wait, WaitForReward(collectTime));
}

engine::Task DailyRewardButtonWidget::WaitForReward(double collectTime)
{
    co_await ServerTimeAfter(collectTime);
    Refresh();
}

void DailyRewardButtonWidget::OnClicked() { ZT::SendFlowEvent("ON_DAILY_REWARD"); }

const bool DailyRewardButtonWidget::g_described = engine::Describe<DailyRewardButtonWidget>("DailyRewardButtonWidget")
                                                      .On<&DailyRewardButtonWidget::OnClicked>("OnClicked")
                                                      .Requires<ZT::Variables>();
