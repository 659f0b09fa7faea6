#pragma once
// What a mission gives when it is won for the first time. Tapping it shows the card of the reward, and once it has been won the mail with it.
#include "engine/core/Component.h"
#include <memory>

struct CampaignMissionDefinition;

namespace ZT {
class Variables;
}

class CampaignRewardWidget : public engine::Component {
public:
    void Init(std::shared_ptr<const CampaignMissionDefinition> mission);
    void OnShowDetails();

private:
    bool ShowReward(ZT::Variables& dd) const; // false when nobody knows that reward
    void OpenMail();
    void OpenCard() const;
    std::shared_ptr<const CampaignMissionDefinition> m_mission;
    bool m_readyToCollect = false;
    static const bool g_described;
};
