#include "screens/base/building/BuildPrice.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"

bool BuildPrice::HasStronghold(const BuildingDefinition::Upgrade& upgrade)
{
    return PlayerData::GetBase()->StrongholdLevel() >= upgrade.m_strongholdLevel;
}

void BuildPrice::Show(ZT::Variables& dd, const BuildingDefinition::Upgrade& upgrade)
{
    const auto& items = upgrade.m_cost.m_items; // the screens have room for one kind
    dd.SetVariable("cost_type", items.empty() ? eResourceType::metal : items.front().m_resourceType);
    dd.SetVariable("cost", items.empty() ? 0 : items.front().m_amount);
    dd.SetVariable("can_afford", PlayerData::GetResources()->CanAfford(upgrade.m_cost));
    dd.SetVariable("wait_time", upgrade.m_upgradeTime);
    dd.SetVariable("required_hq", upgrade.m_strongholdLevel);
    dd.SetVariable("has_hq_level", HasStronghold(upgrade));
}

void BuildPrice::TellNotYet(const std::string& title, const std::string& message)
{
    ConfirmationDialog::Instance()->Tell(engine::Texts::ToUpper(ZT::Localization::Get(title)), message, "game");
}
