// Graph actions that change the level. Each is finished once the level is there.
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"

namespace Match3 {

template <void (GameManager::*LOAD)()> class LoadLevel : public engine::GraphAction {
    void OnEnter() override { ((*GameManager::Instance()).*LOAD)(); }
    void OnUpdate() override
    {
        if (!GameManager::Instance()->IsLoading()) Finish();
    }
    static const bool g_described;
};
template <>
const bool LoadLevel<&GameManager::LoadAccountCreation>::g_described =
    engine::Describe<LoadLevel<&GameManager::LoadAccountCreation>>("Match3.LoadLogin");
template <>
const bool LoadLevel<&GameManager::LoadFrontend>::g_described =
    engine::Describe<LoadLevel<&GameManager::LoadFrontend>>("Match3.LoadFrontend");
template <>
const bool LoadLevel<&GameManager::LoadMission>::g_described = engine::Describe<LoadLevel<&GameManager::LoadMission>>("Match3.LoadMission");
template <>
const bool LoadLevel<&GameManager::LoadCutScene>::g_described =
    engine::Describe<LoadLevel<&GameManager::LoadCutScene>>("Match3.LoadCutscene");

}
