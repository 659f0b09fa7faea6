#include "app/ads/AdsController.h"
#include "engine/core/World.h"
#include "engine/storage/Preferences.h"
#include <gtest/gtest.h>

using eType = ZT::AdsNetworkBase::eType;
using eResult = ZT::AdsNetworkBase::eResult;

struct Network : ZT::AdsNetworkBase {
    explicit Network(eResult result) : m_result(result) {}
    void ShowAdvert(const std::string&, eType, bool, const OnVideoShown& callback) override { callback(m_result); }
    bool CanPlayAdvert(eType) override { return true; }
    const eResult m_result;
};

TEST(AdvertNetworks, AreTriedInTheirOrderUntilOneShows)
{
    engine::World world;
    engine::Preferences::Current().SetText("ad_waterfall", " b , a, gone, a");
    auto& adverts = world.Create("adverts").Add<ZT::AdsController>();
    EXPECT_FALSE(adverts.CanPlayAdvert(eType::REWARDED));
    adverts.m_adNetworks = {{"a", std::make_shared<Network>(eResult::SKIPPED)}, {"b", std::make_shared<Network>(eResult::FAILED)}};
    adverts.Init();
    EXPECT_EQ(engine::Preferences::Current().GetText("ad_waterfall"), "b,a");
    std::vector<eResult> results;
    const auto note = [&](eResult result) { results.push_back(result); };
    adverts.ShowAdvert("", eType::INTERSTITUAL, true, note);
    adverts.m_adNetworks.erase("a");
    adverts.SetupWaterfall("a,b");
    adverts.ShowAdvert("", eType::INTERSTITUAL, true, note);
    EXPECT_EQ(results, (std::vector{eResult::SKIPPED, eResult::FAILED}));
    EXPECT_FALSE(adverts.IsShowingAdvert());
}
