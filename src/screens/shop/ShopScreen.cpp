#include "screens/shop/ShopScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/IapParams.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "player/PlayerSubscriptions.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreen.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;

// VIP

SubscriptionDefinition ShopScreen::GetVipTerms()
{
    const auto terms = IapParams::Instance()->GetSubscriptionByID(VIP_PRODUCT);
    return terms ? *terms : SubscriptionDefinition();
}

bool ShopScreen::CanBuyVip() { return IapParams::Instance()->m_enableVIPStacking || !PlayerData::GetSubscriptions()->HasActiveSub("vip"); }

void ShopScreen::EnterVip()
{
    if (IapParams::Instance()->m_enableIAPs)
        ZT::SendFlowEvent("ON_ENTER_VIP_SHOP", "overlay");
    else
        ConfirmationDialog::Instance()->Tell("TEXT_Store", "TEXT_StoreInactive");
}

void ShopScreen::LogVipShown(const char* source)
{
    constexpr int PROVIDERS = OrvaneAnalytics::k_eProductAnalytics | OrvaneAnalytics::k_eAttribution;
    Analytics::Log("show_vip_purchase", Value::NewObject({{"source", source}}), PROVIDERS);
}

void ShopScreen::ShowVip(bool showDialog)
{
    const IapParams& iaps = *IapParams::Instance();
    const bool isForSale = iaps.m_enableVIP && iaps.m_enableIAPs;
    m_dd->SetVariable("enable_vip", isForSale);
    if (isForSale) {
        constexpr double REMEMBERED = 2 * 86400; // seconds after its end
        const auto vip = PlayerData::GetSubscriptions()->GetSubscription("vip");
        const bool isRecent = ServerTime::GetCurrentTimeInSeconds() < vip->GetFinishTime() + REMEMBERED;
        m_dd->SetVariable("vip_state", vip->IsActive() ? "Active" : isRecent ? "Expired" : "Inactive");
        m_dd->SetVariable("show_vip_dialog", showDialog);
        m_dd->SetVariable("vip_timer", vip->GetFinishTime());
        m_dd->SetVariable("can_buy_vip", CanBuyVip());
    }
    const SubscriptionDefinition terms = GetVipTerms();
    m_dd->SetVariable("vip_gems", terms.m_gems);
    m_dd->SetVariable("vip_summon_tokens", terms.m_summonTokens);
    m_dd->SetVariable("vip_loot_tickets", terms.m_lootTickets);
}

void ShopScreen::OnVipMoreButton()
{
    LogVipShown("STORE");
    if (const auto milestones = AeoEvents::Instance()) milestones->OnShowVipStore();
    m_dd->SetVariable("show_vip_dialog", true);
}

void ShopScreen::OnVipHideDialog()
{
    if (m_vipDialogOnly)
        ZT::SendFlowEvent("ON_BACK", m_screen->StackName());
    else
        m_dd->SetVariable("show_vip_dialog", false);
}

void ShopScreen::OnVipBought()
{
    if (!m_vipDialogOnly) ShowVip(false);
    OnVipHideDialog();
}

// The screen

void ShopScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_screen = Get<ZT::FEScreen>();
}

void ShopScreen::OnTransitionInStarted()
{
    m_vipDialogOnly = std::exchange(m_willShowVipDialog, false);
    ShowVip(m_vipDialogOnly);
    m_dd->SetVariable("vip_dialog_only", m_vipDialogOnly);
    m_dd->SetVariable("iaps_enabled", IapParams::Instance()->m_enableIAPs);
    ShowPacks();
    SetTab("GEMS");
}

// What a pack gives more for each key than the smallest one.
void ShopScreen::ShowPacks()
{
    constexpr int PICTURES = 6;
    const Value packs = Value::NewList();
    double usual = 0;
    for (const auto& product : IapParams::Instance()->m_iaps) {
        if (product->m_purchaseType != ePurchaseType::RESOURCE_PACK || !product->m_available || product->m_realPrice <= 0) continue;
        const double perKey = double(product->m_gems) / product->m_realPrice;
        if (usual == 0) usual = perKey;
        packs.Add(Value::NewObject({{"id", product->m_id},
                                    {"place", std::min(int(packs.Size()) + 1, PICTURES)},
                                    {"gems", product->m_gems},
                                    {"price", int(product->m_realPrice)},
                                    {"gain", int(std::nearbyint((perKey / usual - 1) * 100))},
                                    {"popular", product->m_id == ClientTweakParams::Instance()->m_mostPopularGemsIap},
                                    {"chosen", packs.Size() == 0}}));
    }
    m_dd->SetVariable("packs", packs);
    if (packs.Size() == 0) return;
    m_dd->SetVariable("pack_gems", packs[0]["gems"]);
    m_dd->SetVariable("pack", packs[0]["id"]);
}

void ShopScreen::OnPackChosen(engine::Ref<ZT::Variables> pack)
{
    m_dd->SetVariable("pack_gems", pack->GetInt("gems"));
    m_dd->SetVariable("pack", pack->GetString("id"));
}

void ShopScreen::SetTab(const std::string& tab) { m_dd->SetVariable("tab", tab); }

void ShopScreen::OnBackButton()
{
    if (m_dd->GetBool("show_vip_dialog", false))
        OnVipHideDialog();
    else
        ZT::SendFlowEvent("ON_BACK", m_screen->StackName());
}

const bool ShopScreen::g_described = engine::Describe<ShopScreen>("ShopScreen")
                                         .On<&ShopScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                         .On<&ShopScreen::OnVipMoreButton>("OnVipMoreButton")
                                         .On<&ShopScreen::OnVipHideDialog>("OnVipHideDialog")
                                         .On<&ShopScreen::OnVipBought>("OnVipBought")
                                         .On<&ShopScreen::OnPackChosen>("OnPackChosen")
                                         .On<&ShopScreen::SetTab>("SetTab")
                                         .On<&ShopScreen::OnBackButton>("OnBackButton")
                                         .Requires<ZT::Variables>();
