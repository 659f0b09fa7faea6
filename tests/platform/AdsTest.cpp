#include "engine/core/World.h"
#include "engine/ui/pointer/Pointer.h"
#include "platform/ads/MediationAdStrategy.h"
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

struct Mediation : IAdMediation {
    std::string m_told;
    void SetMetaData(const std::string&, const std::string& value) override { m_told += value + " "; }
    void SetConsent(bool isGiven) override { m_told += isGiven ? "yes " : "no "; }
    void Initialise(const std::string&) override { m_told += "start "; }
    void SetPaused(bool) override {}
    bool IsAvailable(eUnit unit) const override { return unit == eUnit::RewardedVideo; }
    bool IsCapped(eUnit, const std::string&) const override { return false; }
    void Load(eUnit) override { m_told += "load "; }
    void Show(eUnit, const std::string&) override { m_told += "show "; }
    void HideBanner() override {}
};

TEST(Adverts, OfTheServiceEarnTheirRewardOnceTheyAreClosed)
{
    World world({.content = "content", .builtContent = "tests/content"});
    const auto service = std::make_shared<Mediation>();
    IAdMediation::Use(service);
    std::string& told = service->m_told;
    OrvaneAds::AdClosed->Add([&] { told += "closed "; });
    OrvaneAds::IncentivePerformed->Add([&](const std::string& reward, int) { told += reward + " "; });
    OrvaneAds::ErrorOccured->Add([&](OrvaneAds::ShowAdResult, const OrvaneAds::ErrorDescription& error) { told += error.ErrorName + " "; });

    const std::vector<OrvaneAds::AdZone> zones = OrvaneAds::Create()->AdZones();
    const std::string place = zones.at(0).PlacementName();
    MediationAdStrategy adverts;
    adverts.Initialize({.AdZones = zones, .OptOutPersonalizedAds = true});
    EXPECT_EQ(std::exchange(told, {}), "True no start load ");
    EXPECT_TRUE(adverts.IsAdZoneAvailable(place));
    EXPECT_EQ(adverts.ShowAd("", AdType::k_rewardedVideo), OrvaneAds::ShowAdResult::ZoneNotSpecified);
    adverts.ShowAd(place, AdType::k_rewardedVideo);
    service->Rewarded({place, "early", 1});
    service->Rewarded({place, "xp", 1});
    service->Closed(IAdMediation::eUnit::RewardedVideo);
    service->Rewarded({place, "late", 1});
    service->Rewarded({"nowhere", "lost", 1});
    service->Failed(520, "");
    service->Failed(999, "");
    EXPECT_EQ(told, "show closed xp late NoInternetConnection 999 ");
}
