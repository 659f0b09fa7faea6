#include "screens/shop/market/BlackMarketConfirmationDialog.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "player/PlayerSubscriptions.h"
#include "player/shop/BlackMarketData.h"
#include "report/Analytics.h"
#include "requests/ShopRequests.h"
#include "screens/shop/ShopScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

void BlackMarketConfirmationDialog::InitScreen(BlackMarketItem::eStoreType store, BlackMarketItem::ItemPtr item)
{
    BlackMarketConfirmationDialog& dialog = *Instance();
    dialog.m_store = store;
    dialog.m_item = std::move(item);
}

void BlackMarketConfirmationDialog::OnTransitionInStarted()
{
    m_dd->SetVariable("collect", false);
    m_storeExpireTS = BlackMarketItem::FindStore(m_store).ExpireTs();
    Refresh();
    ZT::WhileShown(this, PlayerData::GetSubscriptions()->m_subscriptionsUpdatedEvent, &BlackMarketConfirmationDialog::Refresh);
}

void BlackMarketConfirmationDialog::Refresh()
{
    if (!m_item) return;
    m_canAfford = BlackMarketItem::SetDataDictionary(*m_dd, *m_item);
    Stop(m_refreshTask);
    if (const double end = BlackMarketItem::GetVipEnd(*m_item); end > 0) StartTask(m_refreshTask, WaitForVipEnd(end));
}

engine::Task BlackMarketConfirmationDialog::WaitForVipEnd(double end)
{
    co_await ServerTimeAfter(end);
    Refresh();
}

// What finds no room would be paid for and lost.
bool BlackMarketConfirmationDialog::CanBuy() const
{
    return m_item && m_canAfford && m_dd->GetString("state") == "AVAILABLE" && !m_dd->GetBool("at_capacity");
}

void BlackMarketConfirmationDialog::Buy()
{
    if (!CanBuy() || m_pause.IsRunning()) return;
    if (ServerTime::GetCurrentTimeInSeconds() >= m_storeExpireTS) {
        const auto leave = [](bool) { ZT::SendFlowEvent("ON_BACK"); };
        return ConfirmationDialog::Instance()->Tell("TEXT_BlackMarketExpiredTitle", "TEXT_BlackMarketExpiredMessage", "overlay",
                                                    {this, leave});
    }
    m_pause.Begin();
    const bool isEvent = m_store == BlackMarketItem::eStoreType::EVENT;
    const auto purchase = engine::Value::NewObject({{"event_id", isEvent ? PlayerData::GetBlackMarket()->EventId() : "standard"},
                                                    {"slot_id", m_item->SlotId},
                                                    {"item_id", m_item->ItemId}});
    std::make_shared<BuyBlackMarketItemLogic>(m_item, BlackMarketItem::FindStore(m_store))->Submit([purchase](TransactionLogic& request) {
        if (request.HasSucceded()) Analytics::Log("black_market_purchase", purchase, OrvaneAnalytics::k_eProductAnalytics);
    });
    Refresh();
    m_dd->SetVariable("collect", false);
    m_dd->SetVariable("collect", true);
    TellBought();
}

void BlackMarketConfirmationDialog::TellBought() const
{
    const auto definition = BlackMarketItemParams::Instance()->GetItemDefinition(m_item->ItemId);
    const auto& [type, amount] = definition->m_item.m_items.front();
    const std::string name = ZT::Localization::Get("TEXT_ResourceName_" + engine::EnumText(type));
    engine::Notice::Show(ZT::Localization::Format("TEXT_YouGotX", name, amount));
}

void BlackMarketConfirmationDialog::OpenVIP() { ShopScreen::EnterVip(); }

const bool BlackMarketConfirmationDialog::g_described =
    engine::Describe<BlackMarketConfirmationDialog>("BlackMarketConfirmationDialog")
        .On<&BlackMarketConfirmationDialog::OnTransitionInStarted>("OnTransitionInStarted")
        .On<&BlackMarketConfirmationDialog::Buy>("Buy")
        .On<&BlackMarketConfirmationDialog::OpenVIP>("OpenVIP")
        .Requires<ZT::Variables>();
