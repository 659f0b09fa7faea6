#include "screens/clan/home/ClanHomeScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Assert.h"
#include "foundation/text/Localization.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "requests/ClanEntryRequests.h"
#include "screens/clan/home/ClanLeaveConfirmationDialog.h"
#include "screens/clan/home/ClanRows.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/UiUtils.h"

using engine::Value, ZT::Localization;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

void ClanHomeScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_panels = Owner().GetAllBelow<IClanHomePanel>(true);
    for (const char* tab : {"Titan", "Buff", "War"}) {
        m_dd->SetVariable(engine::LowerCase(tab) + "_open", IsOpen(tab));
        m_dd->SetVariable(engine::LowerCase(tab) + "_tab_pip", "");
    }
}

bool ClanHomeScreen::IsOpen(std::string_view tab) const
{
    return tab == "Members" || std::ranges::any_of(m_panels, [tab](const auto& panel) { return panel->Tab() == tab; });
}

void ClanHomeScreen::OnTransitionInStarted()
{
    ZT::WhileShown(this, Clan().m_clanUpdatedEvents, &ClanHomeScreen::OnClanUpdated);
    ZT::WhileShown(this, Clan().m_playerUpdatedEvents, &ClanHomeScreen::OnPlayerUpdated);
    ZT::WhileShown(this, Clan().m_titanUpdatedEvents, &ClanHomeScreen::ShowPips);
    ZT::WhileShown(this, Clan().GetWarData().m_warDataUpdatedEvents, &ClanHomeScreen::ShowPips);
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &ClanHomeScreen::ShowPips);
    RefreshPanels();
}

// Who was thrown out has no business here.
void ClanHomeScreen::OnPlayerUpdated()
{
    if (!Clan().IsPlayerInClan()) ZT::SendFlowEvent("ON_BACK", "clan");
}

void ClanHomeScreen::OnClanUpdated(const ClanPtr& clan)
{
    if (clan && clan->m_clanId == Clan().GetClanId()) Refresh();
}

void ClanHomeScreen::Refresh()
{
    m_clanData = Clan().GetPlayerClan();
    if (!m_clanData) return; // it goes out because the player has left
    ShowClan();
    ShowWhatWaits();
    ShowPips();
    m_memberList->Populate(Value::NewList(m_clanData->m_members));
    ZT::UiUtils::ForceRebuildLayoutImmediate(engine::RectTransform::Of(*m_memberList));
    Stop(m_warFuelTask);
    StartTask(m_warFuelTask, UpdateWarFuelState());
    RefreshPanels();
}

void ClanHomeScreen::ShowClan()
{
    const ClanData& clan = *m_clanData;
    m_dd->SetVariable("name", clan.m_name);
    m_dd->SetVariable("motto", clan.m_motto);
    m_dd->SetVariable("type", ClanJoinText(clan.m_joinCriteria == ClanData::eJoinCriteria::EVERYONE));
    m_dd->SetVariable("num_members", int(clan.m_members.size()));
    m_dd->SetVariable("owner_name", clan.GetOwnerName());
    m_dd->SetVariable("score", clan.m_score);
    m_dd->SetVariable("symbol", clan.m_symbol);
    m_dd->SetVariable("req_trophies", clan.m_reqTrophies);
    m_dd->SetVariable("lang_code", clan.m_languageCode);
    m_dd->SetVariable("is_leader", Clan().GetOwnRole() >= ClanMember::eRole::LEADER);
}

void ClanHomeScreen::ShowWhatWaits()
{
    const bool hasTitanChest = Clan().HasTitanChest(), hasWarChest = Clan().HasWarChest();
    const bool canFightTitan = Clan().GetTitanData().m_state == TitanData::eState::ACTIVE &&
                               PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::titan_fuel) > 0;
    const bool canFightWar = Clan().GetWarData().State() == WarData::eState::ACTIVE && Clan().GetWarData().GetPlayerFuel() > 0;
    m_dd->SetVariable("has_titan_chest", hasTitanChest);
    m_dd->SetVariable("has_war_chest", hasWarChest);
    m_dd->SetVariable("highlight_titan_tab", hasTitanChest || canFightTitan);
    m_dd->SetVariable("titan_difficulty", int(std::floor(m_clanData->m_titanDifficulty)));
    m_dd->SetVariable("highlight_war_tab", hasWarChest || canFightWar);
}

void ClanHomeScreen::RefreshPanels()
{
    for (const auto& panel : m_panels)
        if (panel) panel->RefreshIfActive();
}

engine::Task ClanHomeScreen::UpdateWarFuelState()
{
    while (const auto player = Clan().GetWarData().GetLocalWarPlayer()) {
        double refillTime = 0;
        const int fuel = Clan().GetWarData().PlayerWarClan.GetMaxFuel(refillTime) - player->m_numAttacks;
        m_dd->SetVariable("war_fuel", fuel);
        if (refillTime <= 0) break;
        co_await ServerTimeAfter(refillTime);
    }
}

// Tabs

void ClanHomeScreen::SetTab(const std::string& tab)
{
    if (!IsOpen(tab)) return;
    m_dd->SetVariable("tab", tab);
    OnTabSelected(tab);
}

void ClanHomeScreen::OnTabSelected(const std::string& tab)
{
    for (const auto& panel : m_panels)
        if (panel->Tab() == tab) panel->OnTabSelected();
    ShowPips();
}

void ClanHomeScreen::ShowPips()
{
    const std::string tab = m_dd->GetString("tab");
    for (const auto& panel : m_panels)
        m_dd->SetVariable(engine::LowerCase(std::string(panel->Tab())) + "_tab_pip", panel->Tab() == tab ? "" : panel->GetPip());
}

void ClanHomeScreen::OnClosedClicked() { engine::Notice::Show(Localization::Get("TEXT_Home_Closed")); }

// Leaving

void ClanHomeScreen::OnLeaveClicked()
{
    if (!m_clanData) return;
    ClanLeaveConfirmationDialog::Instance()->Init(m_clanData->m_symbol, Localization::Format("TEXT_LeaveClanConfirm", m_clanData->m_name),
                                                  {this, &ClanHomeScreen::OnLeaveAnswered});
}

void ClanHomeScreen::OnLeaveAnswered(bool leave)
{
    if (leave && !m_leaveTask) StartTask(m_leaveTask, DoLeaveClan());
}

engine::Task ClanHomeScreen::DoLeaveClan()
{
    co_await engine::Until([] {
        const auto screens = ZT::FEScreenManager::Instance();
        return !screens->IsScreenOnStack("ClanLeaveConfirmationDialog") && !screens->IsTransitioning();
    });
    if (!Clan().IsPlayerInClan()) co_return; // thrown out meanwhile
    std::make_shared<LeaveClanLogic>()->Submit();
    ZT::SendFlowEvent("ON_BACK", "clan");
}

const bool ClanHomeScreen::g_described = engine::Describe<ClanHomeScreen>("ClanHomeScreen")
                                             .Set<&ClanHomeScreen::m_memberList>("members")
                                             .On<&ClanHomeScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&ClanHomeScreen::Refresh>("OnFocus")
                                             .On<&ClanHomeScreen::OnMembersTab>("OnMembersTab")
                                             .On<&ClanHomeScreen::OnAlliancesTab>("OnAlliancesTab")
                                             .On<&ClanHomeScreen::OnTitanTab>("OnTitanTab")
                                             .On<&ClanHomeScreen::OnBuffTab>("OnBuffTab")
                                             .On<&ClanHomeScreen::OnWarTab>("OnWarTab")
                                             .On<&ClanHomeScreen::OnClosedClicked>("OnClosedClicked")
                                             .On<&ClanHomeScreen::OnLeaveClicked>("OnLeaveClicked")
                                             .Requires<ZT::Variables>();
