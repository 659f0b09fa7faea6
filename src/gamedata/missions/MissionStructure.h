#pragma once
// The stages that a mission's own are made from: where each is played, and in which layouts.
#include <string>
#include <utility>
#include <vector>

namespace ZT {
class DictSerialiser;
}

struct StageStructure {
    std::string m_locale;
    std::vector<std::string> m_layouts; // one is chosen; the number at the end of its name is how many enemies it has places for

    void Serialise(ZT::DictSerialiser& serialiser);
};

struct MissionStructure {
    static constexpr const char* TABLE = "mission/structures";
    std::string m_id;
    std::string m_banner; // shown by the screens before and after the battle
    std::vector<StageStructure> m_stages;

    void Serialise(ZT::DictSerialiser& serialiser);
    std::pair<int, int> CountEnemies() const; // the fewest and the most that the mission can have
};
