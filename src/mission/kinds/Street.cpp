#include "mission/kinds/Street.h"
#include "engine/core/Utf8.h"
#include "foundation/lists/ListExtensions.h"
#include "player/WhoPlays.h"

static constexpr const char* OVERRIDE_LAYOUT = "rear_5"; // in a scene of its own

namespace Kinds {

Street::Street(MissionController& controller, const std::string& overrideScene) : MissionKind(controller)
{
    const MissionParams& params = *MissionParams::Instance();
    if (!overrideScene.empty()) {
        const auto isMeant = [&](const auto& locale) { return engine::LowerCase(locale->m_id) == engine::LowerCase(overrideScene); };
        const auto locale = std::ranges::find_if(params.m_locales, isMeant);
        m_place = {.m_locale = locale != params.m_locales.end() ? (*locale)->m_id : overrideScene, .m_layout = OVERRIDE_LAYOUT};
        return;
    }
    const int level = std::max(0, PlayerData::GetLevel()), district = params.GetDistrict(PlayerData::GetNextCampaignLevel());
    auto locations = params.m_raidLocations;
    std::erase_if(locations, [&](const auto& one) { return one->m_minPlayerLevel > level || one->m_minCampaignProgress > district; });
    const auto location = ZT::ListExtensions::GetRandomElement(locations);
    m_place = {.m_locale = location->m_scene, .m_layout = location->m_layout};
}

}
