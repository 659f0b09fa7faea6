#pragma once
// Tells that a battle needs more fuel than there is, when it will be there, and leads to a flask that fills the tank at once.
#include "player/PlayerResources.h"
#include "ui/screens/SingletonFEScreen.h"

class OutOfFuelDialog : public ZT::SingletonFEScreen<OutOfFuelDialog> {
public:
    void Init(PlayerResources::eFuelType fuelType, int targetCost); // shows itself
    void Next();
    void Back();

private:
    PlayerResources::eFuelType m_fuelType{};
    eResourceType m_flaskType{};
    static const bool g_described;
};
