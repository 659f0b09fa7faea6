#include "screens/base/resources/ResourceCardScreen.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/CarParams.h"
#include "screens/base/resources/ResourceWidget.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using ZT::Localization;

bool ResourceCardScreen::Init(eResourceType resource)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    const std::string name = engine::EnumText(resource);
    dd.SetVariable("id", name);
    dd.SetVariable("icon", "Textures\\ResourceIcons\\" + name);
    dd.SetVariable("show_owned", true);
    return ResourceWidget::SetResourceData(dd, resource);
}

void ResourceCardScreen::SetCard(const std::string& id, const std::string& icon, const std::string& name, int stars,
                                 const std::string& usage)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("id", id);
    dd.SetVariable("icon", icon);
    dd.SetVariable("show_owned", false);
    dd.SetVariable("name", name);
    dd.SetVariable("stars", stars);
    dd.SetVariable("element", "None");
    dd.SetVariable("location", "");
    dd.SetVariable("usage", usage);
}

void ResourceCardScreen::InitVip()
{
    SetCard("vip", "Textures\\Offers\\lg_vip", "TEXT_VipResourceCardTitle", 0, "TEXT_VipUsageDescription");
}

bool ResourceCardScreen::InitManufacturer(const std::string& carId)
{
    const auto car = CarParams::Instance()->GetCarDef(carId);
    if (!car) return false;
    SetCard(car->m_manufacturer, "Textures\\VehicleManufacturers\\" + car->m_manufacturer,
            Localization::Get("TEXT_Car") + " : " + Localization::Get("TEXT_CarName_" + car->m_manufacturer), int(car->m_rarity) + 1,
            "TEXT_CarUsageDescription");
    return true;
}

bool ResourceCardScreen::Open(eResourceType resource)
{
    const bool hasCard = Instance()->Init(resource);
    if (hasCard) ZT::SendFlowEvent(OPENED_BY, "overlay");
    return hasCard;
}

void ResourceCardScreen::OpenVip()
{
    Instance()->InitVip();
    ZT::SendFlowEvent(OPENED_BY, "overlay");
}

void ResourceCardScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK", "overlay"); }

const bool ResourceCardScreen::g_described = engine::Describe<ResourceCardScreen>("ResourceCardScreen")
                                                 .On<&ResourceCardScreen::OnExitScreen>("OnExitScreen")
                                                 .Requires<ZT::Variables>();
