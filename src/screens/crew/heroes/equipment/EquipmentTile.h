#pragma once
// What the tiles of equipment show, in every list that has some.
#include "player/items/EquipmentData.h"
#include <map>
#include <string>
#include <string_view>

namespace engine {
class Value;
}

namespace EquipmentTile {

void Fill(const engine::Value& tile, const EquipmentData::Item& item);
EquipmentData::Items GetItemsByRarity();         // the player's, the rarest first
std::map<std::string, std::string> GetWearers(); // the names of the heroes, by what they wear
void FillWearer(const engine::Value& tile, std::string_view hero);

}
