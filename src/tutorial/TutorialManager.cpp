#include "tutorial/TutorialManager.h"
#include "engine/core/Describe.h"

void TutorialManager::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

const bool TutorialManager::g_described = engine::Describe<TutorialManager>("TutorialManager");
