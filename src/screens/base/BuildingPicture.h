#pragma once
// How a building is seen, as a picture in "Textures/Buildings/". The stronghold grows twice.
#include "engine/core/Enum.h"
#include "gamedata/GameEnums.h"

inline std::string BuildingPicture(eBuildingType type, int level)
{
    const std::string name = engine::EnumText(type);
    if (type != eBuildingType::stronghold || level < 3) return name;
    return name + (level < 6 ? "_2" : "_3");
}
