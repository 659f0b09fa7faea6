#pragma once
// Draws what chests, missions and scrap hold.
#include "gamedata/missions/LootParams.h"
#include "gamedata/ResourceCollection.h"
#include <functional>
#include <string>

class Loot {
public:
    using Filter = std::function<int(const std::string& item)>; // how much more often it comes than its score says; 0 for not at all
    explicit Loot(const std::string& file);
    // Nothing for a name that the file lacks, which is logged. Only resources.
    ResourceCollection Draw(std::string_view definition, const Filter& filter = {});

private:
    LootParams m_params;
};
