// Doors that open later: each is shown once, when the player comes home and may go through it.
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "report/Analytics.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"

using engine::Task, engine::Until;

Task TutorialManager::ClansUnlocked()
{
    // Whoever has joined a clan already needs no pointer to them.
    if (PlayerData::GetClanData()->IsPlayerInClan()) co_return;
    co_await Arrival("HomeScreen");
    co_await PlayerNameSub();
    Highlight("HomeLayer", "clans", "ClansUnlocked");
    co_await Departure("HomeScreen");
}

Task TutorialManager::RaidsUnlocked()
{
    if (PlayerData::GetStats()->RaidsWon() > 0) co_return; // has found it by himself
    // Without fuel the lesson ends before anything is shown.
    if (PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::raid_fuel) <= 0) co_return;
    co_await Arrival("HomeScreen");
    co_await PlayerNameSub();
    Highlight("HomeLayer", "raids", "RaidsUnlocked");
    co_await Arrival("RaidScreen");
    co_await ShowMessage("RaidIntro");
    Highlight("RaidLayer", "find_opponent", "RaidFindOpponent");
    RosterData& roster = *PlayerData::GetRoster();
    const RosterData::Heroes team = roster.GetAttackTeam(RosterData::eAttackTeam::RAID);
    // A team without a single hero, whether the list is empty or holds only empty seats, is
    // replaced by the defence team before the battle screen comes. One hero is enough for the
    // player's own choice to stay.
    if (std::ranges::none_of(team, [](const auto& hero) { return bool(hero); }))
        roster.SetAttackTeamId(roster.GetDefenseTeamId(), RosterData::eAttackTeam::RAID);
    co_await Arrival("RaidBattleScreen");
    Highlight("RaidBattleLayer", "attack");
    co_await Arrival("RaidResultsScreen");
    co_await ShowMessage("RaidOutro");
}

Task TutorialManager::ForgeUnlocked()
{
    co_await Arrival("HomeScreen");
    BuildOptionsScreen::SetTutorialBuildingType(eBuildingType::forge);
    // Both types are set before the building is begun, so that the options have them when they are
    // shown.
    BuildOptionsScreen::SetFreeBuildingType(eBuildingType::forge);
    co_await CreateNewBuilding(eBuildingType::forge, "BuildForge", "forge", {});
    // CreateNewBuilding may return without a forge standing there; then nothing can be crafted and
    // the lesson ends.
    if (!PlayerData::GetBase()->GetBuilding(eBuildingType::forge, 0)) co_return;
    co_await ProduceFirstItem(eBuildingType::forge, "craft", "CraftItem", true);
    for (int i = 0; i < 2; ++i) ZT::SendFlowEvent("ON_BACK"); // out of the dialog, out of the forge
}

Task TutorialManager::ScrapyardUnlocked()
{
    Analytics::Log("scrapyard_tutorial", engine::Value::NewObject());
    co_await Arrival("HomeScreen");
    // Looks the building up each time it is called, so it serves both for the question below and
    // for the wait during the repair.
    const auto hasScrapyard = [] { return bool(PlayerData::GetBase()->GetBuilding(eBuildingType::scrapyard, 0)); };
    // If the scrapyard stands already, only the closing message is left to show.
    if (!hasScrapyard()) {
        const auto& plots = BaseParams::Instance()->m_specialPlots;
        const auto plot = std::ranges::find(plots, eBuildingType::scrapyard, &BaseParams::SpecialPlot::m_buildingType);
        // Without a special plot for the scrapyard there is nowhere to scroll to.
        if (plot == plots.end()) co_return;
        co_await ScrollToPlot(plot->m_plotIndex);
        Highlight("HomeBackgroundLayer", fmt::format("empty_plot_{}", plot->m_plotIndex), "RepairScrapyard");
        co_await Arrival("RepairScrapyardScreen");
        Highlight("RepairScrapyardLayer", "repair");
        co_await Until(hasScrapyard);
        // The building exists before the screen has closed; the message waits for both.
        co_await Departure("RepairScrapyardScreen");
    }
    co_await ShowMessage("RepairScrapyardEpilogue");
}
