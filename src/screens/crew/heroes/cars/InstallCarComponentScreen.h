#pragma once
// Puts a component into a slot of a car.
#include "gamedata/ResourceCollection.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

class InstallCarComponentScreen : public ZT::SingletonFEScreen<InstallCarComponentScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_CAR_SLOT";
    bool IsFree = false; // the next one: a lesson's present

    void Init(RosterData::CarPtr car, int slot);
    void Refresh();
    void InstallComponent();
    void StartInstall();
    void OnBack();

private:
    void ShowSlot(const BuffSlotDefinition& slot);
    void OnCanAfford(bool canAfford);
    RosterData::CarPtr m_car;
    int m_slot = 0;
    eResourceType m_component = eResourceType::NUM;
    ResourceCollection m_cost;
    static const bool g_described;
};
