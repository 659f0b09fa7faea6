#pragma once
// Draws what chests, missions and scrap hold.
#include "engine/core/Value.h"
#include "gamedata/missions/LootParams.h"
#include <functional>
#include <string>

class Loot {
public:
    using Filter = std::function<int(const std::string& item)>; // how much more often it comes than its score says; 0 for not at all
    explicit Loot(const engine::Value& table);
    // {"b1_1": 2}: resources, heroes, cars and equipment by name. Nothing for a definition that the file lacks, which is logged.
    engine::Value Draw(std::string_view definition, const Filter& filter = {}) const;

private:
    LootParams m_params;
};
