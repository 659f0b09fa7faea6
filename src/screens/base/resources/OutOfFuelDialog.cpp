#include "screens/base/resources/OutOfFuelDialog.h"
#include "engine/core/Describe.h"
#include "screens/base/resources/UseFuelFlaskDialog.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

void OutOfFuelDialog::Init(PlayerResources::eFuelType fuelType, int targetCost)
{
    const PlayerResources& resources = *PlayerData::GetResources();
    m_fuelType = fuelType;
    m_flaskType = PlayerResources::GetFlaskTypeForFuel(fuelType);
    m_dd->SetVariable("fuel_type", fuelType);
    m_dd->SetVariable("has_refill", resources.GetResource(m_flaskType) > 0);
    m_dd->SetVariable("target_fuel_time", resources.GetTimeForFuel(fuelType, targetCost));
    ZT::FEScreenManager::Instance()->PushScreen(Name());
}

void OutOfFuelDialog::Next()
{
    Back();
    if (PlayerData::GetResources()->GetResource(m_flaskType) == 0) return;
    UseFuelFlaskDialog::Instance()->Init(m_fuelType);
    ZT::FEScreenManager::Instance()->PushScreen("UseFuelFlaskDialog");
}

void OutOfFuelDialog::Back() { ZT::FEScreenManager::Instance()->RemoveScreen(Name()); }

const bool OutOfFuelDialog::g_described = engine::Describe<OutOfFuelDialog>("OutOfFuelDialog")
                                              .On<&OutOfFuelDialog::Next>("Next")
                                              .On<&OutOfFuelDialog::Back>("Back")
                                              .On<&OutOfFuelDialog::Back>("OnBackButton")
                                              .Requires<ZT::Variables>();
