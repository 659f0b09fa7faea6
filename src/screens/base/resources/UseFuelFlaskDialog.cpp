#include "screens/base/resources/UseFuelFlaskDialog.h"
#include "engine/core/Describe.h"
#include "requests/MissionRequests.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

void UseFuelFlaskDialog::Init(PlayerResources::eFuelType fuelType)
{
    const PlayerResources& resources = *PlayerData::GetResources();
    int max = 0;
    float refill = 0;
    PlayerResources::GetFuelParams(fuelType, max, refill);
    m_flaskType = PlayerResources::GetFlaskTypeForFuel(fuelType);
    m_dd->SetVariable("fuel_type", fuelType);
    const int fuel = resources.GetFuel(fuelType);
    m_dd->SetVariable("fuel", fmt::format("{}/{}", fuel, max));
    m_dd->SetVariable("has_room", fuel < max); // else a can would be lost
    m_dd->SetVariable("flask_type", m_flaskType);
    m_dd->SetVariable("flasks_owned", resources.GetResource(m_flaskType));
}

void UseFuelFlaskDialog::UseFlask()
{
    std::make_shared<UseFuelFlaskLogic>(m_flaskType)->Submit();
    Back();
}

void UseFuelFlaskDialog::Back() { ZT::FEScreenManager::Instance()->RemoveScreen(Name(), Get<ZT::FEScreen>()->StackName()); }

const bool UseFuelFlaskDialog::g_described = engine::Describe<UseFuelFlaskDialog>("UseFuelFlaskDialog")
                                                 .On<&UseFuelFlaskDialog::UseFlask>("UseFlask")
                                                 .On<&UseFuelFlaskDialog::Back>("Back")
                                                 .On<&UseFuelFlaskDialog::Back>("OnBackButton")
                                                 .Requires<ZT::Variables>();
