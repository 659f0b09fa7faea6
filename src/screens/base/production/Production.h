#pragma once
// Takes what a training camp or a forge has made, and shows it: new heroes one after the other, items in a dialog.
#include "gamedata/ResourceCollection.h"
#include "player/roster/RosterData.h"

class ResearchCraftingBuildingData;

namespace Production {

void Collect(const std::shared_ptr<ResearchCraftingBuildingData>& building);                // tells when the roster is full
void SkipQueue(const std::shared_ptr<ResearchCraftingBuildingData>& building, bool isFree); // for gems: all that is in it comes at once

}
