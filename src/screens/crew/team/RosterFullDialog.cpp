#include "screens/crew/team/RosterFullDialog.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/ResourceCollection.h"
#include "requests/RosterRequests.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void RosterFullDialog::Init(const std::string& cancelText, engine::Action<> cancelEvent, bool isHeroes)
{
    m_cancelEvent = std::move(cancelEvent);
    m_dd->SetVariable("cancel_text", cancelText);
    m_dd->SetVariable("is_heroes", isHeroes);
}

void RosterFullDialog::OnTransitionInStarted()
{
    m_gemCost = EconomyParams::Instance()->m_rosterCapacityGemCost;
    m_dd->SetVariable("gem_cost", m_gemCost);
}

void RosterFullDialog::OnDontBuy() { m_cancelEvent(); }

void RosterFullDialog::OnBuy()
{
    ResourceCollection cost;
    cost.SetResource(eResourceType::gems, m_gemCost);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::ROSTER_CAPACITY, cost, {this, &RosterFullDialog::OnCanAfford}, true);
}

void RosterFullDialog::OnCanAfford(bool canAfford)
{
    if (!canAfford) return;
    const auto request = std::make_shared<BuyRosterCapacity>(m_gemCost);
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &RosterFullDialog::OnBought});
}

void RosterFullDialog::OnBought(TransactionLogic*) { ZT::SendFlowEvent("ON_BACK"); }

const bool RosterFullDialog::g_described = engine::Describe<RosterFullDialog>("RosterFullDialog")
                                               .On<&RosterFullDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                               .On<&RosterFullDialog::OnBuy>("OnBuy")
                                               .On<&RosterFullDialog::OnDontBuy>("OnDontBuy")
                                               .Requires<ZT::Variables>();
