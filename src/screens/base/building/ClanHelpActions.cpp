// Members of the clan help with a building: who did is told on the base, and each help makes it finish sooner. What the screens need is in
// the dictionary on the flow's object.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/text/TimeString.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "requests/ClanRequests.h"
#include "screens/base/BaseWidgetManager.h"
#include "ui/dd/Variables.h"

namespace Match3 {

using engine::Describe, engine::GraphAction, engine::GraphEvent, engine::Value;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

// None when there is no such building
static BaseData::Building BuildingOf(const ClanHelp& help)
{
    const Value &type = help.m_request["building_type"], &index = help.m_request["index"];
    const auto known = engine::ParseEnum<eBuildingType>(type.ToText());
    return known && *known != eBuildingType::NUM && index.IsNumber() ? PlayerData::GetBase()->GetBuilding(*known, index.ToInt32())
                                                                     : nullptr;
}

// <Match3.CheckForClanHelp event="ON_CLAN_HELP"/>: also when help comes later. It never finishes.
class CheckForClanHelp : public GraphAction {
    void OnEnter() override
    {
        Clan().m_clanHelpUpdated.Add(this, &CheckForClanHelp::CheckForHelp);
        CheckForHelp();
    }
    void OnExit() override
    {
        if (PlayerData::Instance()) Clan().m_clanHelpUpdated.Remove(this, &CheckForClanHelp::CheckForHelp);
    }
    void CheckForHelp()
    {
        const PlayerClanData::Help help = IsActive() ? Clan().GetNextPlayerHelp() : nullptr;
        if (!help) return;
        const BaseData::Building building = BuildingOf(*help);
        if (!building || !PlayerData::GetBase()->IsUpgrading(*building))
            return std::make_shared<ExpireClanBuildingHelpLogic>(help)->Submit({this, &CheckForClanHelp::OnExpired});
        ZT::Variables& dd = *Owner()->Get<ZT::Variables>();
        dd.SetVariable("helper_name", HelperName(*help));
        dd.SetVariable("building_type", building->BuildingType());
        SendEvent(m_hasHelpEvent);
    }
    void OnExpired(TransactionLogic&) { CheckForHelp(); }

    // Whose help is collected next
    static std::string HelperName(const ClanHelp& help)
    {
        const int next = std::max(int(help.m_helpers.size()) - help.m_numToCollect, 0);
        return Clan().GetPlayerClan()->GetMemberName(help.m_helpers.empty() ? -1 : help.m_helpers[size_t(next)]);
    }
    GraphEvent m_hasHelpEvent;
    static const bool g_described;
};
const bool CheckForClanHelp::g_described =
    Describe<CheckForClanHelp>("Match3.CheckForClanHelp").Set<&CheckForClanHelp::m_hasHelpEvent>("event");

class CollectHelp : public GraphAction {
    void OnEnter() override
    {
        Owner()->Get<ZT::Variables>()->SetVariable("time_bonus", ""); // until there is one
        const PlayerClanData::Help help = Clan().GetNextPlayerHelp();
        if (!help) return Finish();
        if (const BaseData::Building building = BuildingOf(*help))
            BaseWidgetManager::Instance()->ScrollToPlot(building->PlotIndex(), false, false);
        std::make_shared<CollectClanBuildingHelpLogic>(help)->Submit({this, &CollectHelp::OnCollected});
    }
    void OnCollected(TransactionLogic& logic)
    {
        if (!IsActive()) return;
        const int seconds = dynamic_cast<CollectClanBuildingHelpLogic&>(logic).TimeBonus();
        Owner()->Get<ZT::Variables>()->SetVariable("time_bonus", "-" + ZT::TimeString::FormatSecondsAsTime(seconds));
        Finish();
    }
    static const bool g_described;
};
const bool CollectHelp::g_described = Describe<CollectHelp>("Match3.CollectHelp");

}
