#include "screens/mission/AutoWinDialog.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "player/PlayerResources.h"
#include "requests/MissionRequests.h"
#include "screens/base/resources/OutOfFuelDialog.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

static constexpr auto FUEL = PlayerResources::eFuelType::campaign_fuel;
static int Tickets() { return PlayerData::GetResources()->GetResource(eResourceType::loot_tickets); }

void AutoWinDialog::Awake() { m_dd = Get<ZT::Variables>(); }

void AutoWinDialog::OnTransitionInStarted()
{
    m_fuelCostPerRun = MissionController::Instance()->FuelCost;
    m_dd->SetVariable("loot_tickets", Tickets());
    m_count = 1;
    ShowCount();
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &AutoWinDialog::ShowAffordability);
}

void AutoWinDialog::ShowCount()
{
    int capacity = 0;
    float refill = 0;
    PlayerResources::GetFuelParams(FUEL, capacity, refill);
    m_maxFuelReached = capacity < m_fuelCostPerRun * (m_count + 1);
    m_dd->SetVariable("current_ticket_cost", m_count);
    m_dd->SetVariable("current_fuel_cost", m_count * m_fuelCostPerRun);
    m_dd->SetVariable("can_increase", !m_maxFuelReached);
    m_dd->SetVariable("can_decrease", m_count > 1);
    ShowAffordability();
}

void AutoWinDialog::ShowAffordability()
{
    m_dd->SetVariable("can_afford_fuel", PlayerData::GetResources()->GetFuel(FUEL) >= m_count * m_fuelCostPerRun);
    m_dd->SetVariable("can_afford_tickets", Tickets() >= m_count);
}

void AutoWinDialog::IncreaseCount()
{
    if (m_maxFuelReached) return;
    ++m_count;
    ShowCount();
}

void AutoWinDialog::DecreaseCount()
{
    if (m_count == 1) return;
    --m_count;
    ShowCount();
}

void AutoWinDialog::Confirm()
{
    const int fuel = m_count * m_fuelCostPerRun;
    if (Tickets() < m_count)
        return ConfirmationDialog::Instance()->Tell("TEXT_InsufficientLootTickets_Title", "TEXT_InsufficientLootTickets_Body", "game");
    if (PlayerData::GetResources()->GetFuel(FUEL) < fuel) return OutOfFuelDialog::Instance()->Init(FUEL, fuel);
    MissionController& mission = *MissionController::Instance();
    std::make_shared<AutoWinLevelLogic>(*mission.CurrentMission, EditTeamScreen::Instance()->CurrentTeamId(), m_count)->Submit();
    mission.AutoWin();
    BusyTransactionDialog::ShowUntilAllComplete({this, [](TransactionLogic*) { ZT::SendFlowEvent("ON_RESULTS"); }});
}

void AutoWinDialog::Back() { ZT::SendFlowEvent("ON_BACK"); }

const bool AutoWinDialog::g_described = engine::Describe<AutoWinDialog>("AutoWinDialog")
                                            .On<&AutoWinDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&AutoWinDialog::IncreaseCount>("IncreaseCount")
                                            .On<&AutoWinDialog::DecreaseCount>("DecreaseCount")
                                            .On<&AutoWinDialog::Confirm>("Confirm")
                                            .On<&AutoWinDialog::Back>("Back")
                                            .On<&AutoWinDialog::Back>("OnBackButton");
