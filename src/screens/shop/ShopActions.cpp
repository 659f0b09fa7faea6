// What flow graphs do about the shop.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/shop/IapParams.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "screens/shop/ShopScreen.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"

using engine::Describe, engine::GraphAction;

// <Match3.SetShopMode mode="VIP"/>, before the shop shows
class SetShopMode : public GraphAction {
    enum class eShopMode : int32_t { NORMAL, VIP };
    friend ENUM_NAMES(eShopMode, NORMAL, VIP);
    eShopMode m_mode = eShopMode::NORMAL;
    void OnEnter() override
    {
        ShopScreen::Init(m_mode == eShopMode::VIP);
        Finish();
    }
    static const bool g_described;
};
const bool SetShopMode::g_described = Describe<SetShopMode>("Match3.SetShopMode").Set<&SetShopMode::m_mode>("mode");

// Goes on with an event when the player could pay for VIP, doesn't have it, and hasn't been told of it for a week.
class CheckForVipSuggestion : public GraphAction {
    engine::GraphEvent m_event;
    void OnEnter() override
    {
        if (IsDue()) SendEvent(m_event);
        Finish();
    }
    static bool IsDue()
    {
        constexpr const char* LAST_TIME = "lastVipSuggestion";
        constexpr double PAUSE = 7 * 86400; // seconds
        const IapParams& iaps = *IapParams::Instance();
        const auto vip = iaps.GetIap(ShopScreen::VIP_PRODUCT);
        const double now = ServerTime::GetCurrentTimeInSeconds();
        if (!iaps.m_enableVIP || !vip || PlayerData::GetSubscriptions()->HasActiveSub("vip") ||
            PlayerData::GetResources()->GetResource(eResourceType::keys) < vip->m_realPrice ||
            now < ZT::PerPlayerPrefs::GetDouble(LAST_TIME) + PAUSE)
            return false;
        ZT::PerPlayerPrefs::SetDouble(LAST_TIME, now);
        return true;
    }
    static const bool g_described;
};
const bool CheckForVipSuggestion::g_described =
    Describe<CheckForVipSuggestion>("Match3.CheckForVipSuggestion").Set<&CheckForVipSuggestion::m_event>("event");

// Tells once of each time that VIP has ended.
class CheckForExpiredVip : public GraphAction {
    std::string m_expiredEvent, m_expiredEventStack;
    void OnEnter() override
    {
        Finish();
        constexpr const char* LAST_FINISH = "lastVipFinish";
        const auto vip = PlayerData::GetSubscriptions()->GetSubscription("vip");
        const double finish = vip->GetFinishTime();
        if (finish == 0 || vip->GetDaysToCollect() != 0 || ServerTime::GetCurrentTimeInSeconds() <= finish) return;
        if (int(finish) == ZT::PerPlayerPrefs::GetInt(LAST_FINISH)) return;
        ZT::PerPlayerPrefs::SetInt(LAST_FINISH, int(finish));
        ShopScreen::LogVipShown("EXPIRED");
        ZT::SendFlowEvent(m_expiredEvent, m_expiredEventStack);
    }
    static const bool g_described;
};
const bool CheckForExpiredVip::g_described = Describe<CheckForExpiredVip>("Match3.CheckForExpiredVip")
                                                 .Set<&CheckForExpiredVip::m_expiredEvent>("event")
                                                 .Set<&CheckForExpiredVip::m_expiredEventStack>("stack");
