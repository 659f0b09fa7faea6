#include "app/ads/AdsController.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/storage/Preferences.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/StringUtils.h"
#include "report/AnalyticsTracker.h"
#include <fmt/ranges.h>

namespace ZT {

using eResult = AdsNetworkBase::eResult;

static constexpr const char* WATERFALL = "ad_waterfall";
static const engine::WorldLocal<engine::Ref<AdsController>> g_instance;

static double Now() { return engine::World::Current().GetClock().RealTime(); }

engine::Ref<AdsController> AdsController::Instance() { return *g_instance; }
void AdsController::Awake() { *g_instance = this; }

void AdsController::Init()
{
    SetupWaterfall(engine::Preferences::Current().GetText(WATERFALL));
    m_minTimeForNextAd = Now() + m_minTimeAfterLoginForAds;
}

void AdsController::SetupWaterfall(std::string_view waterfall)
{
    std::vector<std::string> ids, others;
    for (const std::string& part : StringUtils::Split(waterfall, ',')) ids.emplace_back(engine::Trimmed(part));
    for (const auto& [id, network] : m_adNetworks) others.push_back(id);
    ListExtensions::Reshuffle(others);
    ids.insert(ids.end(), others.begin(), others.end());
    m_waterfall.clear();
    for (const std::string& id : ids)
        if (m_adNetworks.contains(id) && !std::ranges::count(m_waterfall, id)) m_waterfall.push_back(id);
    engine::Preferences::Current().SetText(WATERFALL, fmt::format("{}", fmt::join(m_waterfall, ",")));
}

bool AdsController::CanPlayAdvert(eType advertType) const
{
    if (advertType == eType::INTERSTITUAL && Now() < m_minTimeForNextAd) return false;
    return std::ranges::any_of(m_adNetworks, [&](const auto& one) { return one.second->CanPlayAdvert(advertType); });
}

bool AdsController::CheckAdvertTrigger(const std::string& trigger, eType adType) const
{
    return CanPlayAdvert(adType) && std::ranges::count(m_adTriggers, trigger);
}

void AdsController::DelayNextAdvert() { m_minTimeForNextAd = std::max(m_minTimeForNextAd, Now() + m_advertDelay); }

void AdsController::ShowAdvert(const std::string& uid, eType advertType, bool pauseGame, const AdsNetworkBase::OnVideoShown& callback)
{
    StartTask(DoShowAdvert(uid, advertType, pauseGame, callback));
}

engine::Task AdsController::DoShowAdvert(std::string uid, eType advertType, bool pauseGame, AdsNetworkBase::OnVideoShown callback)
{
    m_isShowingAdvert = true;
    eResult result = eResult::FAILED;
    const std::vector<std::string> waterfall = m_waterfall;
    for (const std::string& id : waterfall) {
        const auto answer = std::make_shared<std::optional<eResult>>();
        m_adNetworks.at(id)->ShowAdvert(uid, advertType, pauseGame, [answer](eResult shown) { *answer = shown; });
        co_await engine::Until([&] { return answer->has_value(); });
        result = **answer;
        if (const auto tracker = AnalyticsTracker::Instance()) {
            const engine::Value facts = tracker->GetParamsDictionary();
            facts.Set("network", id);
            facts.Set("uid", uid);
            facts.Set("ad_type", engine::EnumText(advertType));
            facts.Set("result", engine::EnumText(result));
            tracker->LogEvent("advert_watched", facts);
        }
        if (result != eResult::FAILED) break;
    }
    if (result != eResult::FAILED && advertType == eType::REWARDED)
        m_minTimeForNextAd = std::max(Now(), m_minTimeForNextAd) + m_advertDelayRewardBonus;
    else if (result != eResult::FAILED)
        DelayNextAdvert();
    m_isShowingAdvert = false;
    callback(result);
}

const bool AdsController::g_described = engine::Describe<AdsController>("ZT.AdsController")
                                            .Set<&AdsController::m_adTriggers>("triggers")
                                            .Set<&AdsController::m_advertDelay>("delay")
                                            .Set<&AdsController::m_advertDelayRewardBonus>("delay_after_reward")
                                            .Set<&AdsController::m_minTimeAfterLoginForAds>("delay_after_login");

}

const bool KibAdsController::g_described = engine::Describe<KibAdsController>("KibAdsController");

namespace ZTAdverts {

// Shows an advert if this is a moment for one, and goes on.
class CheckForAdvert : public engine::GraphAction {
    std::string m_trigger;
    void OnEnter() override
    {
        using eType = ZT::AdsController::eType;
        const auto adverts = ZT::AdsController::Instance();
        if (m_trigger.empty() || !adverts || !adverts->CheckAdvertTrigger(m_trigger, eType::INTERSTITUAL)) return GoOn();
        adverts->ShowAdvert("", eType::INTERSTITUAL, true, {this, [this](ZT::AdsNetworkBase::eResult) { GoOn(); }});
    }
    void GoOn()
    {
        SendEvent("ON_DONE");
        Finish();
    }
    static const bool g_described;
};
const bool CheckForAdvert::g_described =
    engine::Describe<CheckForAdvert>("ZTAdverts.CheckForAdvert").Set<&CheckForAdvert::m_trigger>("trigger");

}
