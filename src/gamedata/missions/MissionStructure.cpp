#include "gamedata/missions/MissionStructure.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/MissionParams.h"
#include <algorithm>

void StageStructure::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("scene", m_locale);
    serialiser.Serialise("layouts", m_layouts);
}

void MissionStructure::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("banner", m_banner);
    serialiser.Serialise("stages", m_stages);
}

std::pair<int, int> MissionStructure::CountEnemies() const
{
    int fewest = 0, most = 0;
    for (const StageStructure& stage : m_stages) {
        if (stage.m_layouts.empty()) continue;
        const auto [min, max] = std::ranges::minmax(stage.m_layouts | std::views::transform(MissionParams::GetNumEnemiesFromLayoutPrefix));
        fewest += min;
        most += max;
    }
    return {fewest, most};
}
