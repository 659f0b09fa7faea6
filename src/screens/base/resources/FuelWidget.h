#pragma once
// Shows how much there is of a fuel. Clicked, it tells when more comes.
#include "engine/ui/pointer/Handlers.h"
#include "gamedata/GameEnums.h"
#include "player/PlayerResources.h"
#include "screens/base/resources/ResourceBars.h"

namespace ZT {
class Variables;
}

class FuelWidget : public ResourceView, public engine::IPointerClickHandler {
public:
    void Refresh() override;
    void Awake() override;
    void OnPointerClick(engine::PointerEventData& data) override;

private:
    engine::Task UpdateTimer(float wait);
    float ShowBonusFuel();
    PlayerResources::eFuelType m_fuelType = PlayerResources::eFuelType::campaign_fuel;
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
