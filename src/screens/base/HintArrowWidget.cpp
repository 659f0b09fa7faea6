/*
 * Tests a fixed series of conditions and puts the name of the first that holds into the variable
 * "state", or "NONE". This happens when the component is enabled and on "OnFocus", so a change in
 * between shows only at the next of these.
 */
#include "screens/base/HintArrowWidget.h"
#include "engine/core/Describe.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/goals/Achievement.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "ui/dd/Variables.h"

void HintArrowWidget::OnEnable()
{
    // FindHint uses the player's data unchecked, so it has to wait until there is a player.
    if (PlayerData::Instance()) Refresh();
}

void HintArrowWidget::Refresh() { Get<ZT::Variables>()->SetVariable("state", FindHint()); }

std::string HintArrowWidget::FindHint()
{
    using eChest = PlayerStats::MissionChest::eState;
    const PlayerStats& stats = *PlayerData::GetStats();
    // The order of the tests is their priority: a single token of one of these types hides a
    // finished chest or goal.
    for (const eResourceType token : {eResourceType::epic_hero_tokens, eResourceType::epic_car_tokens, eResourceType::summon_tokens})
        if (PlayerData::GetResources()->GetResource(token) > 0) return "SUMMON";
    if (stats.m_enemyChest.State == eChest::COMPLETE) return "ENEMY_CHEST";
    if (stats.m_heroChest.State == eChest::COMPLETE) return "RAID_CHEST";
    if (const auto goal = stats.GetNextGoal(); goal && goal->IsComplete()) return "GOAL";

    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    if (PlayerData::GetNextCampaignLevel() <= tweaks.m_showCampaignHintArrow) return "CITY";
    const RosterData& roster = *PlayerData::GetRoster();
    const auto& heroes = roster.GetHeroes();
    // The last hint needs a full roster and a player level no higher than the limit.
    if (PlayerData::GetLevel() > tweaks.m_showLevelUpHintArrowLevel || roster.GetHeroCount() < roster.GetCapacity()) return "NONE";
    if (std::ranges::none_of(heroes, [](const auto& hero) { return hero->GetRarity() < eRarity::Rare; })) return "NONE";
    const auto ascended = std::ranges::count_if(heroes, [](const auto& hero) { return hero->m_ascension > 0; });
    // With a limit of 2, two ascended heroes still give "LEVELUP_HERO" and three give "NONE".
    return ascended > tweaks.m_showLevelUpHintArrowPromotions ? "NONE" : "LEVELUP_HERO";
}

const bool HintArrowWidget::g_described =
    engine::Describe<HintArrowWidget>("HintArrowWidget").On<&HintArrowWidget::Refresh>("OnFocus").Requires<ZT::Variables>();
