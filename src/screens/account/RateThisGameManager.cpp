#include "screens/account/RateThisGameManager.h"
#include "engine/core/Describe.h"

const bool RateThisGameManager::g_described = engine::Describe<RateThisGameManager>("RateThisGameManager");
