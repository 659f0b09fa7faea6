#pragma once
// Adverts between two screens: a graph asks at named moments whether one may show now. There is a pause after the login and after each
// advert, and the advert networks are tried one after the other, in an order that this device keeps. The desktop has no network, so every
// question is answered with no.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class AdsNetworkBase {
public:
    enum class eType { INTERSTITUAL, REWARDED, OFFERWALL, NUM_TYPES };
    enum class eResult { SUCCESS, FAILED, SKIPPED };
    using OnVideoShown = engine::Action<eResult>;
    virtual ~AdsNetworkBase() = default;
    virtual void ShowAdvert(const std::string& uid, eType advertType, bool pauseGame, const OnVideoShown& callback) = 0; // answers once
    virtual bool CanPlayAdvert(eType advertType) = 0;
};
ENUM_NAMES(AdsNetworkBase::eType, INTERSTITUAL, REWARDED, OFFERWALL, NUM_TYPES)
ENUM_NAMES(AdsNetworkBase::eResult, SUCCESS, FAILED, SKIPPED)

class AdsNetworkEngine : public AdsNetworkBase { // has no adverts
public:
    void ShowAdvert(const std::string&, eType, bool, const OnVideoShown& callback) override { callback(eResult::FAILED); }
    bool CanPlayAdvert(eType) override { return false; }
};

class AdsController : public engine::Component {
public:
    using eType = AdsNetworkBase::eType;
    static engine::Ref<AdsController> Instance();

    void Init();
    void SetupWaterfall(std::string_view waterfall); // the networks' ids with commas between them; those that it lacks follow
    bool CanPlayAdvert(eType advertType) const;
    bool CheckAdvertTrigger(const std::string& trigger, eType adType) const;
    void Prefetch(eType advertType) const { CanPlayAdvert(advertType); }
    void DelayNextAdvert();
    void ShowAdvert(const std::string& uid, eType advertType, bool pauseGame, const AdsNetworkBase::OnVideoShown& callback);
    bool IsShowingAdvert() const { return m_isShowingAdvert; }

    std::map<std::string, std::shared_ptr<AdsNetworkBase>> m_adNetworks; // by their ids

    void Awake() override;

private:
    engine::Task DoShowAdvert(std::string uid, eType advertType, bool pauseGame, AdsNetworkBase::OnVideoShown callback);
    std::vector<std::string> m_adTriggers, m_waterfall;
    float m_advertDelay = 0, m_advertDelayRewardBonus = 0, m_minTimeAfterLoginForAds = 0; // seconds
    double m_minTimeForNextAd = 0;                                                        // real time
    bool m_isShowingAdvert = false;
    static const bool g_described;
};

}

class KibAdsController : public ZT::AdsController {
public:
    void Start() override { Init(); }

private:
    static const bool g_described;
};
