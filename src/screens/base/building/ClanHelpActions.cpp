// Members of the clan help with a building: who did is told on the base, and each help makes it finish sooner. What the screens need is in
// the dictionary on the flow's object.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/input/Input.h"
#include "foundation/text/Localization.h"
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

// <Match3.CheckForClanHelp event="ON_CLAN_HELP"/>: also when help comes later. It never finishes. Who is busy isn't disturbed: it is told once
// no building is open and nothing has been touched for a moment.
class CheckForClanHelp : public GraphAction {
    static constexpr double CALM = 2; // seconds
    static double Now() { return engine::World::Current().GetClock().UnscaledTime(); }
    void OnEnter() override
    {
        m_lastTouch = Now();
        m_hasHelp = false;
        Clan().m_clanHelpUpdated.Add(this, &CheckForClanHelp::CheckForHelp);
        CheckForHelp();
    }
    void OnExit() override
    {
        if (PlayerData::Instance()) Clan().m_clanHelpUpdated.Remove(this, &CheckForClanHelp::CheckForHelp);
    }
    void OnUpdate() override
    {
        const auto city = BaseWidgetManager::Instance();
        if (engine::Input::Instance().IsDown(engine::eMouse::Left) || (city && city->SelectedPlot() != -1)) m_lastTouch = Now();
        if (m_hasHelp && Now() > m_lastTouch + CALM) SendEvent(m_hasHelpEvent);
    }
    void CheckForHelp()
    {
        m_hasHelp = false;
        const PlayerClanData::Help help = IsActive() ? Clan().GetNextPlayerHelp() : nullptr;
        if (!help) return;
        const BaseData::Building building = BuildingOf(*help);
        if (!building || !PlayerData::GetBase()->IsUpgrading(*building))
            return std::make_shared<ExpireClanBuildingHelpLogic>(help)->Submit({this, &CheckForClanHelp::OnExpired});
        ZT::Variables& dd = *Owner()->Get<ZT::Variables>();
        dd.SetVariable("helper_name", HelperName(*help));
        dd.SetVariable("building_type", building->BuildingType());
        const std::string name = ZT::Localization::Get("TEXT_" + engine::EnumText(building->BuildingType()));
        const int others = help->m_numToCollect - 1;
        dd.SetVariable("help_line", others > 0 ? ZT::Localization::Format("TEXT_ClanHelpLines", HelperName(*help), name, others)
                                               : ZT::Localization::Format("TEXT_ClanHelpLine", HelperName(*help), name));
        m_hasHelp = true;
        m_lastTouch = Now(); // others may be on their way
    }
    void OnExpired(TransactionLogic&) { CheckForHelp(); }

    // Whose help is collected next
    static std::string HelperName(const ClanHelp& help)
    {
        const int next = std::max(int(help.m_helpers.size()) - help.m_numToCollect, 0);
        return Clan().GetPlayerClan()->GetMemberName(help.m_helpers.empty() ? -1 : help.m_helpers[size_t(next)]);
    }
    GraphEvent m_hasHelpEvent;
    double m_lastTouch = 0;
    bool m_hasHelp = false;
    static const bool g_described;
};
const bool CheckForClanHelp::g_described =
    Describe<CheckForClanHelp>("Match3.CheckForClanHelp").Set<&CheckForClanHelp::m_hasHelpEvent>("event");

// <Match3.CollectHelp all="true"/>: every hand that the next building was given, else one.
class CollectHelp : public GraphAction {
    void OnEnter() override
    {
        Owner()->Get<ZT::Variables>()->SetVariable("time_bonus", ""); // until there is one
        m_seconds = 0;
        const PlayerClanData::Help help = Clan().GetNextPlayerHelp();
        if (!help) return Finish();
        m_left = m_all ? help->m_numToCollect : 1;
        if (const BaseData::Building building = BuildingOf(*help)) BaseWidgetManager::Instance()->LookAt(building->PlotIndex(), false);
        Collect(help);
    }
    void Collect(const PlayerClanData::Help& help)
    {
        m_helpId = help->m_helpId;
        std::make_shared<CollectClanBuildingHelpLogic>(help)->Submit({this, &CollectHelp::OnCollected});
    }
    void OnCollected(TransactionLogic& logic)
    {
        if (!IsActive()) return;
        m_seconds += dynamic_cast<CollectClanBuildingHelpLogic&>(logic).TimeBonus();
        const PlayerClanData::Help next = --m_left > 0 ? Clan().GetNextPlayerHelp() : nullptr;
        if (next && next->m_helpId == m_helpId) return Collect(next);
        Owner()->Get<ZT::Variables>()->SetVariable("time_bonus", "-" + ZT::TimeString::FormatSecondsAsTime(m_seconds));
        Finish();
    }
    bool m_all = false;
    std::string m_helpId;
    int m_left = 0, m_seconds = 0;
    static const bool g_described;
};
const bool CollectHelp::g_described = Describe<CollectHelp>("Match3.CollectHelp").Set<&CollectHelp::m_all>("all");

}
