#pragma once
// Before a mission: where it is, who waits there, and a hint. Leads on to the team.
#include "ui/screens/SingletonFEScreen.h"
#include <string>
#include <vector>

namespace ZT {
class UIDataDictionary;
}
class EnemyWidget;
struct MissionDefinition;

class EnemiesScreen : public ZT::SingletonFEScreen<EnemiesScreen> {
public:
    void ZoomOnNextTransition();
    void OnExitScreen();
    void OnBack();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnTransitionFinished();
    void ShowEnemies(const MissionDefinition& mission);
    void ShowHint(const std::string& missionId, int number);
    engine::Ref<ZT::UIDataDictionary> m_dd;
    std::vector<engine::Ref<EnemyWidget>> m_enemyWidgets; // in the order in which they stand
    static const bool g_described;
};
