#pragma once
// What equipment shows: its tile, in every list that has some, and its way to the next level.
#include "player/items/EquipmentData.h"
#include <map>
#include <string>
#include <string_view>

namespace engine {
class Value;
}

namespace EquipmentTile {

struct Bar {
    Bar(const EquipmentData::Item& item, int xp); // as it would be with that much experience
    int m_level = 1, m_xp = 0, m_max = 0;         // within the level
    float m_fill = 0;                             // 0 to 1
};

void Fill(const engine::Value& tile, const EquipmentData::Item& item);
EquipmentData::Items GetItemsByRarity();         // the player's, the rarest first
std::map<std::string, std::string> GetWearers(); // the names of the heroes, by what they wear
void FillWearer(const engine::Value& tile, std::string_view hero);

}
