#pragma once
// What it takes to repair the scrapyard, which has a plot of its own. Whoever opens it says which.
#include "gamedata/base/BuildingDefinition.h"
#include "ui/screens/SingletonFEScreen.h"

class RepairScrapyardScreen : public ZT::SingletonFEScreen<RepairScrapyardScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_REPAIR_SCRAPYARD";
    void InitScreen(int plotIndex) { m_plotIndex = plotIndex; }
    void OnRepairClicked();

private:
    static const BuildingDefinition::Upgrade& Repair();
    void OnTransitionInStarted();
    int m_plotIndex = 0;
    static const bool g_described;
};
