// What follows a gift from the sky: how long VIP still runs, and what it would give to those who have none.
#include "engine/core/Describe.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/IapParams.h"
#include "player/PlayerSubscriptions.h"
#include "screens/shop/ShopScreen.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"

using engine::Describe;

static constexpr double HOUR = 3600, DAY = 24 * HOUR; // seconds

static void SetTerms(ZT::Variables& dd, const std::string& prefix)
{
    const SubscriptionDefinition terms = ShopScreen::GetVipTerms();
    dd.SetVariable(prefix + "gems", terms.m_gems);
    dd.SetVariable(prefix + "summon_tokens", terms.m_summonTokens);
    dd.SetVariable(prefix + "loot_tickets", terms.m_lootTickets);
}

class VIPRenewalDialog : public engine::Component {
    void OnTransitionInStarted()
    {
        Refresh();
        ZT::WhileShown(this, PlayerData::GetSubscriptions()->m_subscriptionsUpdatedEvent, &VIPRenewalDialog::Refresh);
        SetTerms(*Get<ZT::Variables>(), "");
    }
    void Refresh()
    {
        const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
        const double finish = PlayerData::GetSubscriptions()->GetSubscription("vip")->GetFinishTime();
        const double remaining = finish - ServerTime::GetCurrentTimeInSeconds();
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("vip_timer", finish);
        dd.SetVariable("has_vip", remaining > 0);
        dd.SetVariable("days_remaining", int(std::clamp(std::ceil(remaining / DAY), -1e9, 1e9)));
        const std::string state = remaining <= 0                                          ? "EXPIRED"
                                  : remaining <= tweaks.m_vipSuggestExtendTimeSoon * HOUR ? "EXTEND"
                                  : remaining <= tweaks.m_vipSuggestExtendTimeFar * HOUR  ? "EXTEND2"
                                                                                          : "ACTIVE";
        dd.SetVariable("renewal_state", state);
        dd.SetVariable("can_extend", state != "ACTIVE" && ShopScreen::CanBuyVip());
    }
    void ExtendVip() { ShopScreen::EnterVip(); }
    static const bool g_described;
};
const bool VIPRenewalDialog::g_described = Describe<VIPRenewalDialog>("VIPRenewalDialog")
                                               .On<&VIPRenewalDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                               .On<&VIPRenewalDialog::Refresh>("OnTransitionOutStarted")
                                               .On<&VIPRenewalDialog::ExtendVip>("ExtendVip")
                                               .Requires<ZT::Variables>();

class DailyDropDialog : public engine::Component {
    void OnTransitionInStarted()
    {
        m_isCollectState = true;
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("state", "Collect");
        dd.SetVariable("gems", EconomyParams::Instance()->m_dailyDropGems);
        SetTerms(dd, "vip_");
    }
    void OnCollect()
    {
        m_isCollectState = false;
        if (!IapParams::Instance()->m_enableIAPs) return OnBackButton();
        Get<ZT::Variables>()->SetVariable("state", "Upsell");
        ShopScreen::LogVipShown("DAILY_DROP");
    }
    void OnBackButton()
    {
        if (m_isCollectState)
            OnCollect();
        else
            ZT::SendFlowEvent("ON_BACK");
    }
    void ExtendVip()
    {
        OnBackButton();
        ShopScreen::EnterVip();
    }
    bool m_isCollectState = false;
    static const bool g_described;
};
const bool DailyDropDialog::g_described = Describe<DailyDropDialog>("DailyDropDialog")
                                              .On<&DailyDropDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                              .On<&DailyDropDialog::OnCollect>("OnCollect")
                                              .On<&DailyDropDialog::ExtendVip>("ExtendVip")
                                              .On<&DailyDropDialog::OnBackButton>("OnBackButton")
                                              .Requires<ZT::Variables>();
