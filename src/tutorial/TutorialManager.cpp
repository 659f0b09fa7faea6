#include "tutorial/TutorialManager.h"
#include "engine/core/Describe.h"

const bool TutorialManager::g_described = engine::Describe<TutorialManager>("TutorialManager");
