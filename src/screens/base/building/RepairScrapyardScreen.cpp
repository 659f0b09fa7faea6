#include "screens/base/building/RepairScrapyardScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/base/BaseParams.h"
#include "report/Analytics.h"
#include "screens/base/building/BuildingUpgradeController.h"
#include "screens/base/building/BuildPrice.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

const BuildingDefinition::Upgrade& RepairScrapyardScreen::Repair() { return *BaseParams::Instance()->m_scrapyard.m_upgrades.front(); }

void RepairScrapyardScreen::OnTransitionInStarted()
{
    BuildPrice::Show(*Get<ZT::Variables>(), Repair());
    Analytics::Log("scrapyard_build_popup", engine::Value::NewObject({{"requirements_met", BuildPrice::HasStronghold(Repair())}}));
}

void RepairScrapyardScreen::OnRepairClicked()
{
    if (!BuildPrice::HasStronghold(Repair())) return BuildPrice::TellNotYet("TEXT_CannotRepairYet", "TEXT_NeedHqUpgradeForRepair");
    BuildingUpgradeController::Instance()->InitBuild(BaseParams::Instance()->m_scrapyard, Repair().m_cost, m_plotIndex);
    ZT::SendFlowEvent("ON_BUILD");
}

const bool RepairScrapyardScreen::g_described = engine::Describe<RepairScrapyardScreen>("RepairScrapyardScreen")
                                                    .On<&RepairScrapyardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                    .On<&RepairScrapyardScreen::OnRepairClicked>("OnRepairClicked")
                                                    .Requires<ZT::Variables>();
