#pragma once
// Stands where an advert would: a dialog that names what would show.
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
    engine::Ref<engine::Label> m_adType, m_placementName;
    static const bool g_described;
};
