#pragma once
// The titan that the clan fights together, a tab of the clan's home: what is left of it and of the gangs that guard it, who has hit it
// lately, and the way into a battle against each of them.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include "player/versus/TitanData.h"
#include "screens/clan/home/ClanHomeScreen.h"

struct TitanDefinition;

class ClanHomeTitanPanel : public engine::Component, public IClanHomePanel {
public:
    void UpdateTitanData();
    void OnFightTitanClicked(int stage); // 0 is the titan itself

    std::string_view Tab() const override { return "Titan"; }
    void OnTabSelected() override { UpdateTitanData(); }
    void RefreshIfActive() override;
    std::string GetPip() const override;

    void OnEnable() override;
    void OnDisable() override;

private:
    bool ShowState(const TitanData& titan); // true when it can be fought
    engine::Value DescribeStages(const TitanData& titan, const TitanDefinition& definition, bool canFight);
    void UpdateTitanHistory();
    void ReportOnce(const std::string& fault);
    engine::Task RefreshTitan(double finishTime);
    engine::Task RenewHistory();
    static void DoTitanAttack(const std::string& titanId, double finishTime, int stage);

    std::vector<TitanData::History> m_cachedTitanHistory; // the newest first
    engine::TaskHandle m_expiryWait, m_historyTask;
    std::string m_lastFault;
    static const bool g_described;
};
