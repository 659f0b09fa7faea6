#pragma once
// Stands where an advert would: a plate that names what would show, and goes by itself.
#include "platform/ads/OrvaneAds.h"

namespace engine {
class Label;
}

class MockAd : public engine::Component {
public:
    void SetAdType(OrvaneAds::AdType type);
    void SetPlacementName(const std::string& placementName);
    void Show(OrvaneAds::AdType type, const std::string& placement, const engine::Action<>& onClosed); // which is called at once
    void Hide();

private:
    engine::Task HideSoon();

    engine::Ref<engine::Label> m_adType, m_placementName;
    engine::TaskHandle m_hiding;
    static const bool g_described;
};
