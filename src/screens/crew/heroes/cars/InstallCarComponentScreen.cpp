#include "screens/crew/heroes/cars/InstallCarComponentScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "player/PlayerResources.h"
#include "requests/RosterRequests.h"
#include "screens/crew/heroes/cars/CarLevelUpScreen.h"
#include "screens/crew/heroes/RosterScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

void InstallCarComponentScreen::Init(RosterData::CarPtr car, int slot)
{
    m_car = std::move(car);
    m_slot = slot;
}

void InstallCarComponentScreen::Refresh()
{
    if (!m_car) return;
    const CarDefinition& definition = NeedRow(m_car->GetDefinition(), m_car->m_defId);
    CarLevelUpScreen::ShowCar(*m_dd, *m_car);
    m_dd->SetVariable("is_free", IsFree);

    const Value slots = Value::NewList();
    int filled = 0;
    for (int i = 0; i < int(definition.m_buffSlots.size()); ++i) {
        const bool isFull = bool(m_car->GetComponentInSlot(i));
        filled += isFull;
        const Value& slot = slots.Add(CarLevelUpScreen::DescribeSlot(definition.m_buffSlots[size_t(i)], i));
        slot.Set("is_selected", i == m_slot);
        slot.Set("state", isFull ? "Active" : m_car->IsSlotUnlocked(i) ? "Available" : "Locked");
        slot.Set("is_new_install", isFull && i == m_slot);
        if (i == m_slot) m_dd->SetVariable("slot_state", IsFree ? Value("Available") : slot["state"]); // a lesson waits for the press
    }
    if (size_t(m_slot) < definition.m_buffSlots.size()) ShowSlot(definition.m_buffSlots[size_t(m_slot)]);
    m_dd->SetVariable("buffs", slots);
    m_dd->SetVariable("active_buffs", filled);
    m_dd->SetVariable("is_installed", false);
}

void InstallCarComponentScreen::ShowSlot(const BuffSlotDefinition& slot)
{
    m_component = slot.m_componentId;
    const int needed = slot.m_numComsRequired, owned = PlayerData::GetResources()->GetResource(m_component);
    m_cost.Clear();
    m_cost.SetResource(m_component, needed);
    const auto component = CarParams::Instance()->GetCarComponentDef(m_component);
    m_dd->SetVariable("component", m_component);
    m_dd->SetVariable("usage", component ? component->m_usageDescription : "");
    m_dd->SetVariable("owned_components", owned);
    m_dd->SetVariable("cost_components", needed);
    m_dd->SetVariable("percent_components", needed > 0 ? float(owned) / float(needed) : 1.0f);
    m_dd->SetVariable("can_install", owned >= needed);
    m_dd->SetVariable("stat_change", slot.m_statScale);
    m_dd->SetVariable("buff_type", slot.m_buffType);
    if (slot.m_buffType == eCarBuffType::SpecialEffect) m_dd->SetVariable("special_effect", slot.GetSpecialDescription());
}

void InstallCarComponentScreen::InstallComponent()
{
    if (IsFree) return StartInstall();
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::INSTALL_CAR_COMPONENT, m_cost,
                               {this, &InstallCarComponentScreen::OnCanAfford}, true);
}

void InstallCarComponentScreen::OnCanAfford(bool canAfford)
{
    if (canAfford) StartInstall();
}

void InstallCarComponentScreen::StartInstall()
{
    std::make_shared<InstallCarComponentLogic>(*m_car, m_slot, m_component, IsFree)->Submit();
    IsFree = false;
    Refresh();
    CarLevelUpScreen::Instance()->Refresh();
    if (const auto roster = RosterScreen::Loaded()) roster->Refresh();
    m_dd->SetVariable("is_installed", true);
}

void InstallCarComponentScreen::OnBack() { ZT::SendFlowEvent("ON_BACK"); }

const bool InstallCarComponentScreen::g_described = engine::Describe<InstallCarComponentScreen>("InstallCarComponentScreen")
                                                        .On<&InstallCarComponentScreen::Refresh>("OnTransitionInStarted")
                                                        .On<&InstallCarComponentScreen::InstallComponent>("InstallComponent")
                                                        .On<&InstallCarComponentScreen::OnBack>("OnContinue")
                                                        .On<&InstallCarComponentScreen::OnBack>("OnBack")
                                                        .On<&InstallCarComponentScreen::OnBack>("OnBackButton")
                                                        .Requires<ZT::Variables>();
