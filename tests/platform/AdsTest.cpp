#include "engine/core/World.h"
#include "engine/ui/pointer/Pointer.h"
#include "platform/ads/OrvaneAds.h"
#include <gtest/gtest.h>

using engine::World;
using AdType = OrvaneAds::AdType;

TEST(Adverts, EarnTheirRewardBeforeTheCallReturns)
{
    World world({.content = "content", .builtContent = "tests/content"});
    OrvaneAds* ads = OrvaneAds::Create();
    std::string told;
    OrvaneAds::AdAvailabilityChanged->Add([&](AdType type, bool) { told += engine::EnumText(type).substr(2, 1); });
    OrvaneAds::AdClosed->Add([&] { told += " closed"; });
    OrvaneAds::InterstitialClosed->Add([&] { told += " interstitial"; });
    OrvaneAds::IncentivePerformed->Add([&](const std::string& reward, int amount) { told += " " + reward + std::to_string(amount); });
    OrvaneAds::ErrorOccured->Add([&](OrvaneAds::ShowAdResult, const OrvaneAds::ErrorDescription& error) { told += " " + error.ErrorName; });
    const auto take = [&] { return std::exchange(told, {}); };

    ads->Initialize(false);
    EXPECT_EQ(take(), "ribo");
    world.LoadScene("Gallery"); // the dialog outlasts it too
    ASSERT_EQ(ads->AdZones().size(), 1);
    const std::string name = ads->AdZones()[0].Name();
    struct Case {
        AdType m_type;
        std::optional<std::string> m_placement;
        const char* m_told;
    };
    for (const Case& one : {Case{AdType::k_rewardedVideo, name, " closed xp_bonus100"},
                            {AdType::k_rewardedVideo, {}, " closed xp_bonus100"},
                            {AdType::k_interstitial, {}, " closed interstitial"},
                            {AdType::k_banner, {}, " closed"},
                            {AdType::k_interstitial, name, " ZoneNotCorrect"},
                            {AdType::k_rewardedVideo, "", " ZoneNotCorrect"}}) {
        EXPECT_EQ(ads->ShowAd(one.m_type, one.m_placement), !std::string_view(one.m_told).ends_with("Correct"));
        EXPECT_EQ(take(), one.m_told);
    }
    for (const auto& [index, isShown] :
         {std::pair(-1, true), std::pair(-2, true), std::pair(0, true), std::pair(1, false), std::pair(-3, false)})
        EXPECT_EQ(ads->ShowAd(index), isShown) << index;

    EXPECT_TRUE(world.FindObject("MockAd")->IsActive());
    world.Step(0.1);
    engine::Pointer().Click(*world.FindObject("MockAd/Dialog/AccentButton"));
    for (int frame = 0; frame < 5; ++frame) world.Step(0.1);
    EXPECT_FALSE(world.FindObject("MockAd"));
    EXPECT_EQ(ads->GetGDPRConsent(), OrvaneAds::GDPRConsent::Unknown);
    ads->SetGDPRConsent(OrvaneAds::GDPRConsent::Given);
    EXPECT_EQ(ads->GetGDPRConsent(), OrvaneAds::GDPRConsent::Given);
}
