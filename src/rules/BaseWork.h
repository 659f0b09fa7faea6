#pragma once
// What the buildings of the base hold and make.
#include "gamedata/base/FarmDefinition.h"
#include "gamedata/base/StoreDefinition.h"
#include <vector>

namespace BaseWork {

// Levels are those of the buildings that stand; one that is still being built is at -1. Beyond a table's end its last level goes on.
eBuildingType GetStore(eResourceType resource); // NUM for what needs no room
int GetStorage(eResourceType resource, const std::vector<int>& storeLevels);
int GetRoom(const StoreDefinition& store, const std::vector<int>& levels); // in such stores alone

int GetFarmed(const FarmDefinition::Level& level, double seconds); // until it is full
int GetMade(int timeForOne, double seconds);                       // by a workshop; as many as were asked for when they take no time
int GetBuilders(bool isVip);

}
