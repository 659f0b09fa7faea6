#pragma once
// Shows the heroes and cars that a prize of the campaign brings; the server's mail opens it.
#include "engine/core/Component.h"

namespace ZT {
class GenericScreenData;
class Variables;
}

class CampaignRewardsScreen : public engine::Component {
public:
    void Awake() override;

private:
    void OnGenericScreenInit(std::shared_ptr<const ZT::GenericScreenData> data);
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
