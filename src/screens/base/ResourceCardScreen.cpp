/*
 * Fills the card's variables for one resource and leaves name and owned amount to
 * ResourceWidget::SetResourceData. Closing the card only sends "ON_BACK" to the flow.
 */
#include "screens/base/ResourceCardScreen.h"
#include "engine/core/Describe.h"
#include "screens/base/ResourceWidget.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"

bool ResourceCardScreen::Init(eResourceType resource)
{
    ZT::UIDataDictionary& dd = *Get<ZT::UIDataDictionary>();
    const std::string name = engine::EnumText(resource);
    dd.SetVariable("id", name);
    dd.SetVariable("icon", "Textures\\ResourceIcons\\" + name);
    dd.SetVariable("show_owned", true);
    // By now id, icon and show_owned are set even for an invalid resource, so the caller has to
    // heed a false.
    return ResourceWidget::SetResourceData(dd, resource);
}

void ResourceCardScreen::OnExitScreen() { ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK", "overlay"); }

const bool ResourceCardScreen::g_described = engine::Describe<ResourceCardScreen>("ResourceCardScreen")
                                                 .On<&ResourceCardScreen::OnExitScreen>("OnExitScreen")
                                                 .Requires<ZT::UIDataDictionary>();
