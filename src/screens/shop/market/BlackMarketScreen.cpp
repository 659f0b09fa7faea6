#include "screens/shop/market/BlackMarketScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "requests/ShopRequests.h"
#include "screens/shop/market/BlackMarketItem.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"

using engine::Value;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
static int Owned(eResourceType type) { return PlayerData::GetResources()->GetResource(type); }

void BlackMarketScreen::OnTransitionInStarted()
{
    m_dd = Get<ZT::Variables>();
    m_refreshCost.Clear();
    m_refreshCost.SetResource(eResourceType::gems, BlackMarketItemParams::Instance()->m_refreshGems);
    Select(PlayerData::GetBlackMarket()->IsEventActive() ? eStoreType::EVENT : eStoreType::BLACKMARKET);
    m_refreshing = false;
    m_dd->SetVariable("is_busy", false);
    Analytics::Log("black_market_view", Value::NewObject(), OrvaneAnalytics::k_eProductAnalytics);
}

void BlackMarketScreen::OnTransitionOutStarted()
{
    m_selectedStore.reset();
    Stop(m_updateTask);
    Stop(m_expireEventTask);
}

void BlackMarketScreen::OnFocus()
{
    if (m_selectedStore) RefreshItems();
}

void BlackMarketScreen::OnEventClicked() { Select(eStoreType::EVENT); }
void BlackMarketScreen::OnBlackMarketClicked() { Select(eStoreType::BLACKMARKET); }

void BlackMarketScreen::Select(eStoreType store)
{
    if (!m_dd || m_selectedStore == store) return;
    m_selectedStore = store;
    m_dd->SetVariable("tab", store);
    RefreshItems();
}

void BlackMarketScreen::RefreshItems()
{
    if (!m_selectedStore) return;
    BlackMarketData::StoreData& store = BlackMarketItem::FindStore(*m_selectedStore);
    store.RecordSeen();
    m_dd->SetVariable("refresh_gems", BlackMarketItemParams::Instance()->m_refreshGems);
    m_dd->SetVariable("gems", Owned(eResourceType::gems));
    m_dd->SetVariable("keys_owned", Owned(eResourceType::keys));
    BlackMarketItem::InitScreen(*m_selectedStore);
    m_dd->SetVariable("items", Value::NewList(store.GetItems()));
    m_dd->SetVariable("expire_ts", store.ExpireTs());
    m_dd->SetVariable("has_unseen_blackmarket", PlayerData::GetBlackMarket()->BlackMarketStore.IsNew());
    Stop(m_updateTask);
    StartTask(m_updateTask, WaitForNewItems());
    RefreshEvent();
}

void BlackMarketScreen::RefreshEvent()
{
    constexpr double REMEMBERED = 86400; // seconds after its end
    Stop(m_expireEventTask);
    const BlackMarketData& market = *PlayerData::GetBlackMarket();
    const double end = market.EventStore.ExpireTs();
    const auto event = BlackMarketItemParams::Instance()->GetEventDefinition(market.EventId());
    const bool isShown = event && Now() < end + REMEMBERED;
    m_dd->SetVariable("is_event_active", isShown);
    m_dd->SetVariable("has_event_expired", !isShown || Now() > end);
    m_dd->SetVariable("event_name", isShown ? event->m_name : "");
    m_dd->SetVariable("event_message", isShown ? event->m_message : "");
    m_dd->SetVariable("event_theme", isShown ? event->m_theme : "");
    m_dd->SetVariable("has_theme", isShown && !event->m_theme.empty());
    m_dd->SetVariable("has_unseen_event", isShown && market.EventStore.IsNew());
    if (isShown && Now() <= end) StartTask(m_expireEventTask, WaitForEventEnd(end));
}

engine::Task BlackMarketScreen::WaitForEventEnd(double end)
{
    co_await ServerTimeAfter(end);
    m_dd->SetVariable("has_event_expired", true);
}

// New things

engine::Task BlackMarketScreen::WaitForNewItems()
{
    co_await engine::NextFrame();
    const double due = PlayerData::GetBlackMarket()->BlackMarketStore.ExpireTs() + BlackMarketData::REFRESH_DELAY;
    co_await ServerTimeAfter(std::max(due, m_nextRefreshTS));
    m_nextRefreshTS = Now() + REFRESH_PAUSE;
    StartTask(Refresh(false));
}

void BlackMarketScreen::OnRefreshClicked()
{
    if (m_refreshing || m_pause.IsRunning()) return;
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::BLACKMARKET_REFRESH, m_refreshCost,
                               {this, &BlackMarketScreen::OnCanAffordRefresh}, true);
}

void BlackMarketScreen::OnCanAffordRefresh(bool canAfford)
{
    if (!canAfford || m_refreshing) return;
    const ResourceCollection::Item& cost = m_refreshCost.m_items.front();
    Analytics::Log("black_market_refresh",
                   Value::NewObject({{"currency_type", engine::EnumText(cost.m_resourceType)}, {"amount", cost.m_amount}}),
                   OrvaneAnalytics::k_eProductAnalytics);
    m_pause.Begin();
    StartTask(Refresh(true));
}

engine::Task BlackMarketScreen::Refresh(bool isForced)
{
    m_refreshing = true;
    m_dd->SetVariable("is_busy", true);
    const auto request = std::make_shared<RefreshBlackMarketLogic>(isForced, m_refreshCost);
    request->Submit();
    m_dd->SetVariable("gems", Owned(eResourceType::gems));
    do co_await engine::NextFrame();
    while (!request->IsFinished());
    m_refreshing = false;
    m_dd->SetVariable("is_busy", false);
    RefreshItems();
}

const bool BlackMarketScreen::g_described = engine::Describe<BlackMarketScreen>("BlackMarketScreen")
                                                .On<&BlackMarketScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&BlackMarketScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                                .On<&BlackMarketScreen::OnFocus>("OnFocus")
                                                .On<&BlackMarketScreen::OnEventClicked>("OnEventClicked")
                                                .On<&BlackMarketScreen::OnBlackMarketClicked>("OnBlackMarketClicked")
                                                .On<&BlackMarketScreen::OnBlackMarketUpdated>("OnBlackMarketUpdated")
                                                .On<&BlackMarketScreen::OnRefreshClicked>("OnRefreshClicked")
                                                .Requires<ZT::Variables>();
