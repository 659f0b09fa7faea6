/*
 * Turns moments of play, such as a recruit bought, a hero levelled or a level finished, into
 * milestone events that go to four outside services through Analytics::Log. Load() restores the
 * flags and counters from the player's prefs once the tracker has a login. The "second time"
 * milestones pass through CountUp(), the others go straight to OnEventCompleted(), which holds the
 * rule of one report per milestone.
 */
#include "report/AeoEvents.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "report/Analytics.h"
#include "report/AnalyticsTracker.h"

using ZT::PerPlayerPrefs;

static constexpr const char *FLAGS = "aeo_flags", *RECRUITS = "aeo_recruits", *HERO_LEVELS = "aeo_hero_levels", *RAIDS = "aeo_raids";

void AeoEvents::Start() { StartTask(Load()); }

engine::Task AeoEvents::Load()
{
    co_await engine::Until([] { return AnalyticsTracker::Instance() && AnalyticsTracker::Instance()->HasAuth(); });
    m_eventFlags = PerPlayerPrefs::GetInt(FLAGS);
    m_recruitSpends = PerPlayerPrefs::GetInt(RECRUITS);
    m_heroLevelUps = PerPlayerPrefs::GetInt(HERO_LEVELS);
    m_numRaids = PerPlayerPrefs::GetInt(RAIDS);
}

float AeoEvents::GetEventExpiryInHours(eEvent event)
{
    const auto& hours = ClientTweakParams::Instance()->m_aeoEventExpiry;
    // An event past the end of the list gets 0, which HasEventExpired() takes as no limit.
    return size_t(event) < hours.size() ? hours[size_t(event)] : 0;
}

bool AeoEvents::HasEventExpired(eEvent event)
{
    constexpr double HOUR = 3600;
    const float hours = GetEventExpiryInHours(event);
    // With a limit of 48 hours, 172,800 seconds since install already count as expired.
    return hours > 0 && TableHooks::Current().m_timeSinceInstall() / HOUR >= hours;
}

void AeoEvents::OnEventCompleted(eEvent event)
{
    if (IsEventComplete(event)) return;
    // The enum's order fixes the stored bits: hero_promote_aeo is 6, so its bit is 64. The flag is
    // saved before the expiry test, so a milestone reached too late is used up as well, even if
    // the limit later grows.
    m_eventFlags |= 1 << int(event);
    PerPlayerPrefs::SetInt(FLAGS, m_eventFlags);
    if (HasEventExpired(event)) return;
    constexpr int SERVICES = OrvaneAnalytics::k_eProductAnalytics | OrvaneAnalytics::k_eSocialNetwork | OrvaneAnalytics::k_eAttribution |
                             OrvaneAnalytics::k_eCloudSuite;
    Analytics::Log(engine::EnumText(event), engine::Value::NewObject({{"expiry", GetEventExpiryInHours(event)}}), SERVICES);
}

void AeoEvents::CountUp(int& counter, const char* key, eEvent event)
{
    if (IsEventComplete(event)) return;
    if (++counter > 1) OnEventCompleted(event);
    PerPlayerPrefs::SetInt(key, counter);
}

void AeoEvents::OnResourceSpend(const std::string& type)
{
    if (type == "recruits") CountUp(m_recruitSpends, RECRUITS, eEvent::second_recruit_aeo);
}

void AeoEvents::OnHeroLevelUp() { CountUp(m_heroLevelUps, HERO_LEVELS, eEvent::second_hero_level_aeo); }

void AeoEvents::OnFinishLevel(int numMatch5, bool won, const std::string& missionId)
{
    constexpr int MANY = 2;
    constexpr size_t FIFTH = 4; // of the first district
    const auto& campaign = MissionParams::Instance()->m_missions;
    // Three or more are needed, as 2 is not above MANY.
    if (numMatch5 > MANY) OnEventCompleted(eEvent::power_gems_aeo);
    if (won && FIFTH < campaign.size() && campaign[FIFTH]->m_id == missionId) OnEventCompleted(eEvent::Engage30Beat5_aeo);
    // A raid counts whether it was won or lost.
    if (missionId == "raid") CountUp(m_numRaids, RAIDS, eEvent::second_raid_aeo);
}

const bool AeoEvents::g_described = engine::Describe<AeoEvents>("AeoEvents");
