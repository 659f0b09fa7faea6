#pragma once
// Shows who waits in the chosen mission, what its stars are given for, and a hint. It leads on to the team, or back to the map.
#include "ui/screens/SingletonFEScreen.h"
#include <string>
#include <vector>

class EnemyWidget;
struct CampaignMissionDefinition;
struct EnemyDefinition;
struct MissionDefinition;

class CampaignEnemiesScreen : public ZT::SingletonFEScreen<CampaignEnemiesScreen> {
public:
    // Bosses in the middle, enemies of their colours beside them, other colours in blocks, as many on the left as on the right.
    static std::vector<std::string> OrderEnemies(const MissionDefinition& mission);

    void ZoomOnNextTransition(); // grows out of the map, or back into it
    void OnExitScreen();
    void OnBack();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ShowPlace(const MissionDefinition& mission);
    void ShowEnemies(const MissionDefinition& mission);
    void ShowLeader(const MissionDefinition& mission, const EnemyDefinition& leader);
    int ShowCampaignMission(const CampaignMissionDefinition& mission); // this and the next return the number that chooses the hint
    int ShowQuestMission();
    void ShowHint(const std::string& missionId, int seed);
    std::vector<engine::Ref<EnemyWidget>> m_enemyWidgets;
    static const bool g_described;
};
