// What flow graphs do about the shop.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/PlayerData.h"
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
        ZT::FEFlowController::Instance()->SendFlowEvent(m_expiredEvent, m_expiredEventStack);
    }
    static const bool g_described;
};
const bool CheckForExpiredVip::g_described = Describe<CheckForExpiredVip>("Match3.CheckForExpiredVip")
                                                 .Set<&CheckForExpiredVip::m_expiredEvent>("event")
                                                 .Set<&CheckForExpiredVip::m_expiredEventStack>("stack");
