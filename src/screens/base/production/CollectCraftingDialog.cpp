/*
 * Shows one crafted item with its name and amount, and on Collect either runs a callback set
 * beforehand or goes back.
 */
#include "screens/base/production/CollectCraftingDialog.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void CollectCraftingDialog::Init(eResourceType item, int quantity)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("item", item);
    dd.SetVariable("item_nicename", ZT::Localization::Get("TEXT_ResourceName_" + engine::EnumText(item)));
    dd.SetVariable("amount", quantity); // last: the text that shows both changes with this one
}

void CollectCraftingDialog::Collect()
{
    // The member is emptied before the callback runs, so the callback may set another for next
    // time, and a Collect without one sends ON_BACK.
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::SendFlowEvent("ON_BACK");
}

const bool CollectCraftingDialog::g_described = engine::Describe<CollectCraftingDialog>("CollectCraftingDialog")
                                                    .On<&CollectCraftingDialog::Collect>("Collect")
                                                    .Requires<ZT::Variables>();
