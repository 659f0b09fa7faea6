#include "screens/campaign/CityMapScreen.h"
#include "engine/core/Describe.h"
#include "screens/campaign/CampaignProgress.h"

void CityMapScreen::GoToRace() { CampaignProgress::StartRace(); }

const bool CityMapScreen::g_described = engine::Describe<CityMapScreen>("CityMapScreen").On<&CityMapScreen::GoToRace>("GoToRace");
