#include "screens/shop/VIPWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/EconomyParams.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/WhoPlays.h"
#include "requests/ShopRequests.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/shop/ShopScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using eState = SubscriptionData::eState;
using eFuelType = PlayerResources::eFuelType;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void VIPWidget::OnEnable()
{
    if (!PlayerData::Instance()) return;
    Refresh();
    PlayerData::GetSubscriptions()->m_subscriptionsUpdatedEvent.Add(this, &VIPWidget::Refresh);
}

void VIPWidget::OnDisable()
{
    if (PlayerData::Instance()) PlayerData::GetSubscriptions()->m_subscriptionsUpdatedEvent.Remove(this, &VIPWidget::Refresh);
}

void VIPWidget::Refresh()
{
    m_dd = Get<ZT::Variables>();
    Stop(m_timer);
    double nextChange = 0;
    const eState state = PlayerData::GetSubscriptions()->GetSubscription("vip")->GetState(nextChange);
    if (state == eState::BUY) {
        float wait = 0;
        PlayerData::GetResources()->GetFuel(eFuelType::daily_drop, wait);
        m_dd->SetVariable("vip_state", wait > 0 ? "WAITING" : "COLLECT");
        nextChange = wait > 0 ? Now() + double(wait) : 0;
    } else {
        m_dd->SetVariable("vip_state", "VIP_" + engine::EnumText(state));
    }
    m_dd->SetVariable("next_state_time", nextChange > 0 ? nextChange : Now());
    if (nextChange > 0 && IsRunning()) StartTask(m_timer, UpdateVipTimer(nextChange));
}

engine::Task VIPWidget::UpdateVipTimer(double nextChange)
{
    constexpr double LONGEST_WAIT = 60; // seconds
    co_await engine::NextFrame();       // a timer of single precision may end a little late
    co_await ServerTimeAfter(std::min(nextChange, Now() + LONGEST_WAIT));
    Refresh();
}

void VIPWidget::CollectVip()
{
    double nextChange = 0;
    const bool canCollect = PlayerData::GetSubscriptions()->GetSubscription("vip")->GetState(nextChange) == eState::COLLECT;
    if (!canCollect || !m_collecting.expired()) return;
    const auto request = std::make_shared<CollectSubscriptionLogic>("vip");
    m_collecting = request;
    request->Submit({this, [this](TransactionLogic&) { Refresh(); }});
    FlyToTopBar();
    ZT::SendFlowEvent("ON_VIP_RENEW");
}

void VIPWidget::CollectDailyDrop()
{
    if (PlayerData::GetResources()->GetFuel(eFuelType::daily_drop) <= 0) return;
    std::make_shared<CollectDailyDropLogic>()->Submit();
    FlyToTopBar();
    Refresh();
    ZT::SendFlowEvent("ON_DAILY_DROP");
    if (!ZT::FEScreenManager::Instance()->IsScreenOnDirtyStack("DailyDropDialog")) // which tells it too
        engine::Notice::Show(ZT::Localization::Format("TEXT_DropGaveX", EconomyParams::Instance()->m_dailyDropGems));
}

void VIPWidget::FlyToTopBar()
{
    if (const auto base = BaseWidgetManager::Instance()) base->CollectVipClicked(&GetTransform());
}

void VIPWidget::ExtendVip() { ShopScreen::EnterVip(); }

const bool VIPWidget::g_described = engine::Describe<VIPWidget>("VIPWidget")
                                        .On<&VIPWidget::CollectVip>("CollectVip")
                                        .On<&VIPWidget::CollectDailyDrop>("CollectDailyDrop")
                                        .On<&VIPWidget::ExtendVip>("ExtendVip")
                                        .Requires<ZT::Variables>();
