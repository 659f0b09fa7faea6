#pragma once
// The lift to the next ascension: what it changes, what it takes, and why a hero can't go up yet.
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

class AscendScreen : public ZT::SingletonFEScreen<AscendScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_ASCEND";
    void Init(RosterData::HeroPtr hero);
    void OnAscend();
    void OnExitScreen();

private:
    int ShowChange(const char* name, int before, int after);
    void OnCanAfford(bool canAfford);
    RosterData::HeroPtr m_heroData;
    int m_attackDelta = 0, m_defenceDelta = 0, m_healthDelta = 0;
    bool m_canAfford = false; // all but the cash, which gems can buy
    static const bool g_described;
};
