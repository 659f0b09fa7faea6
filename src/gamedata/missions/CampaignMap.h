#pragma once
// What the map of the campaign shows: chapters of districts, with their paths, pictures and star chests.
#include "engine/core/Vectors.h"
#include "gamedata/Rows.h"
#include <string>

namespace ZT {
class DictSerialiser;
}

struct DistrictPanel {
    int m_missionIndex = 0; // its first mission, counted within the district
    std::string m_image;
    std::string m_character; // who tells its story

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct DistrictDecoration {
    std::string m_image;
    engine::Vector2 m_pos{};
    bool m_flip = false;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct District {
    engine::Vector2 m_missionPathStart{1, 1};
    std::vector<DistrictPanel> m_panels;
    std::vector<DistrictDecoration> m_decorations;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct Chapter {
    Rows<District> m_districts;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct StarChest {
    int m_stars = 0; // of the district, to open it
    std::string m_lootBucket;

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct DistrictStarChests {
    engine::Vector2 m_mapPos{};
    std::vector<StarChest> m_chests; // in the order in which they are opened

    void Serialise(ZT::DictSerialiser& serialiser);
};
