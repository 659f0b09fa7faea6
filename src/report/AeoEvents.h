#pragma once
// Milestones of a new player that adverts are measured by. Each is told once, and only while the account is young enough for it.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>

class AeoEvents : public ZT::SceneSingleton<AeoEvents> {
public:
    enum class eEvent {
        second_recruit_aeo,
        second_hero_level_aeo,
        power_gems_aeo,
        Engage30Beat5_aeo,
        second_raid_aeo,
        show_vip_aeo,
        hero_promote_aeo
    };
    void OnResourceSpend(const std::string& type);
    void OnHeroLevelUp();
    void OnHeroPromote() { OnEventCompleted(eEvent::hero_promote_aeo); }
    void OnShowVipStore() { OnEventCompleted(eEvent::show_vip_aeo); }
    void OnFinishLevel(int numMatch5, bool won, const std::string& missionId);
    void OnEventCompleted(eEvent event);
    bool IsEventComplete(eEvent event) const { return m_eventFlags >> int(event) & 1; }
    static bool HasEventExpired(eEvent event);
    static float GetEventExpiryInHours(eEvent event); // 0 for never

    void Start() override;

private:
    engine::Task Load();
    void CountUp(int& counter, const char* key, eEvent event); // the second time is the milestone
    int m_eventFlags = 0, m_recruitSpends = 0, m_heroLevelUps = 0, m_numRaids = 0;
    static const bool g_described;
};
ENUM_NAMES(AeoEvents::eEvent, second_recruit_aeo, second_hero_level_aeo, power_gems_aeo, Engage30Beat5_aeo, second_raid_aeo, show_vip_aeo,
           hero_promote_aeo)
