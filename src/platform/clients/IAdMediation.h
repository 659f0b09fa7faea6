#pragma once
// The service that chooses between advert networks. The desktop has no adverts of it; it only hears what may be done with data.
#include "engine/core/Event.h"
#include "platform/clients/OutsideService.h"
#include <string>

class IAdMediation : public OutsideService<IAdMediation> {
public:
    enum class eUnit { RewardedVideo, Interstitial, OfferWall, Banner };
    struct Placement {
        std::string m_name, m_rewardName;
        int m_rewardAmount = 0;
    };
    static std::shared_ptr<IAdMediation> MakeForDesktop();

    virtual void SetMetaData(const std::string& key, const std::string& value) = 0;
    virtual void SetConsent(bool isGiven) = 0;
    virtual void Initialise(const std::string& appKey) = 0; // all units, with an eye on the network
    virtual void SetPaused(bool isPaused) = 0;
    virtual bool IsAvailable(eUnit unit) const = 0;
    virtual bool IsCapped(eUnit unit, const std::string& placement) const = 0; // shown often enough for now
    virtual void Load(eUnit unit) = 0;                                         // interstitials and banners
    virtual void Show(eUnit unit, const std::string& placement) = 0;           // any place when it is empty
    virtual void HideBanner() = 0;

    engine::Event<eUnit, bool> AvailabilityChanged;
    engine::Event<eUnit> Opened, Closed;
    engine::Event<const Placement&> Rewarded;      // may come before the video is closed
    engine::Event<int, const std::string&> Failed; // a code of the service and what it says
};
