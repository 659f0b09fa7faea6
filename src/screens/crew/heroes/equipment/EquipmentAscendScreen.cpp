/*
 * Shows what the next ascension of a piece of equipment costs and changes, and carries it out when
 * the player can pay. Init fills the view from the item; OnAscend checks the conditions again and
 * hands the resource cost to CanAffordFlow, which answers in OnCanAfford. There the request is
 * submitted and the second screen opens with the same item. Both screens use Show to put the
 * item's tile into their variables.
 */
#include "screens/crew/heroes/equipment/EquipmentAscendScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/PlayerResources.h"
#include "requests/EquipmentRequests.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroTile.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

// The price depends on the element, which is read from the item's definition row.
static MultiCollection CostOf(const EquipmentData::Item& item)
{
    return item.GetAscensionCost(NeedRow(item.GetDefinition(), item.m_defId).m_element);
}
static void Show(ZT::Variables& dd, const EquipmentData::Item& item)
{
    const engine::Value tile = engine::Value::NewObject(8);
    EquipmentTile::Fill(tile, item);
    HeroTile::Show(dd, tile);
}

void EquipmentAscendScreen::Init(EquipmentData::ItemPtr item)
{
    m_itemData = std::move(item);
    // An item at its last ascension has no next step, so nothing below is worked out for it.
    if (m_itemData->IsMaxAscension()) return;
    ZT::Variables& dd = *Get<ZT::Variables>();
    Show(dd, *m_itemData);
    // Ascension is stored from zero and shown from one: a stored 0 gives 1 before and 2 after.
    dd.SetVariable("ascension_before", m_itemData->m_ascension + 1);
    dd.SetVariable("ascension_after", m_itemData->m_ascension + 2);
    dd.SetVariable("level_before", m_itemData->GetLevelString());
    dd.SetVariable("level_after", 1);
    const MultiCollection cost = CostOf(*m_itemData);
    dd.SetVariable("ascension_cost", std::make_shared<const MultiCollection>(cost));
    const std::string missing = WhatIsMissing(cost);
    m_canAfford = missing.empty();
    dd.SetVariable("can_ascend", m_itemData->IsMaxLevel() && m_canAfford);
    // The table is indexed by the current ascension, and at() throws when it has no entry for it.
    const int topLevel = LevelingParams::Instance()
                             ->GetRarityDef(m_itemData->GetDefinition()->m_rarity)
                             ->m_maxLevelPerAscension.at(size_t(m_itemData->m_ascension));
    // A shortage is told before a level that is too low. When nothing is missing but the level is
    // below the top, a table value of 9 is shown as level 10.
    dd.SetVariable("ascend_requirements", !m_canAfford               ? missing
                                          : m_itemData->IsMaxLevel() ? "TEXT_AscendReady"
                                                                     : ZT::Localization::Format("TEXT_UpgradeRequireLevel", topLevel + 1));
}

// Resources are checked before pieces, so a player who is short of both reads about the cash
// first.
std::string EquipmentAscendScreen::WhatIsMissing(const MultiCollection& cost) const
{
    if (!PlayerData::GetResources()->CanAfford(cost.m_resourceItems))
        return ZT::Localization::Format("TEXT_UpgradeRequireCash",
                                        ZT::StringUtils::GetNiceNumber(cost.GetResourceCost(eResourceType::cash)));
    return PlayerData::GetHeroEquipment()->CanAfford(cost, m_itemData.get()) ? "" : "You need to collect more items of equipment";
}

void EquipmentAscendScreen::OnAscend()
{
    if (m_itemData->IsMaxAscension() || !m_itemData->IsMaxLevel()) return;
    const MultiCollection cost = CostOf(*m_itemData);
    // The pieces are checked here because CanAffordFlow gets just the resource part of the cost.
    if (!PlayerData::GetHeroEquipment()->CanAfford(cost, m_itemData.get())) return;
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::ASCEND_EQUIPMENT, cost.m_resourceItems,
                               {this, &EquipmentAscendScreen::OnCanAfford}, true);
}

void EquipmentAscendScreen::OnCanAfford(bool canAfford)
{
    // The answer comes through a callback, so the level is looked at again before the request is
    // submitted.
    if (!canAfford || !m_itemData->IsMaxLevel()) return;
    std::make_shared<AscendEquipmentLogic>(*m_itemData)->Submit();
    EquipmentAscendedScreen::Open(m_itemData);
}

void EquipmentAscendScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

void EquipmentAscendedScreen::Init(const EquipmentData::ItemPtr& item) { Show(*Get<ZT::Variables>(), *item); }
void EquipmentAscendedScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool EquipmentAscendScreen::g_described = engine::Describe<EquipmentAscendScreen>("EquipmentAscendScreen")
                                                    .On<&EquipmentAscendScreen::OnAscend>("OnAscend")
                                                    .On<&EquipmentAscendScreen::OnExitScreen>("OnExitScreen")
                                                    .On<&EquipmentAscendScreen::OnExitScreen>("OnBackButton")
                                                    .Requires<ZT::Variables>();
const bool EquipmentAscendedScreen::g_described = engine::Describe<EquipmentAscendedScreen>("EquipmentAscendedScreen")
                                                      .On<&EquipmentAscendedScreen::OnExitScreen>("OnExitScreen")
                                                      .On<&EquipmentAscendedScreen::OnExitScreen>("OnBackButton")
                                                      .Requires<ZT::Variables>();
