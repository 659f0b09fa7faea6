/*
 * Lets the player feed other pieces of equipment to one item and shows the gain before it is paid
 * for. Init records the old level and xp, lists the possible feeders and places the bar.
 * OnItemSelect changes the selection, ShowGains works out cost and gain from it, and Update moves
 * the bar there. OnLevelUp asks CanAffordFlow, whose answer in OnCanAfford submits the request and
 * opens the result screen. The selection holds indices into m_equipmentItems, so that list must
 * keep its order while something is selected.
 */
#include "screens/crew/heroes/equipment/EquipmentLevelUpScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "player/PlayerResources.h"
#include "requests/EquipmentRequests.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/XpBar.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"

using engine::Value;

void EquipmentLevelUpScreen::Init(EquipmentData::ItemPtr item)
{
    m_itemData = std::move(item);
    m_oldXP = m_itemData->m_xp;
    m_oldLevel = m_itemData->GetLevel();
    // Old indices would point into the new list, so the selection is cleared before ShowItems and
    // ShowGains.
    m_selectedItems.clear();
    const Value tile = Value::NewObject({{"id", m_itemData->m_id}});
    EquipmentTile::Fill(tile, *m_itemData);
    HeroTile::Show(*m_dd, tile);
    ShowItems();
    ShowGains();
    // The bar starts at its target, or it would run from where the previous item left it.
    m_xpDelta = m_targetXpDelta;
    m_dd->SetVariable("xp_delta", m_xpDelta - std::floor(m_xpDelta));
    // ShowGains finds a cost of 0 affordable, so this comes after it to turn the flag off while
    // nothing is selected.
    m_dd->SetVariable("can_afford", m_canAfford = false);
}

void EquipmentLevelUpScreen::ShowItems()
{
    m_equipmentItems = EquipmentTile::GetItemsByRarity();
    const Value tiles = Value::NewListFor(m_equipmentItems.size());
    auto wearers = EquipmentTile::GetWearers();
    for (size_t i = 0; i < m_equipmentItems.size(); ++i) {
        // The item is not offered as its own feeder. Index i still counts it, so the tile indices
        // have a gap but match m_equipmentItems.
        if (m_equipmentItems[i] == m_itemData) continue;
        const Value tile = Value::NewObject({{"id", m_equipmentItems[i]->m_id}, {"index", int(i)}, {"selected", false}});
        EquipmentTile::Fill(tile, *m_equipmentItems[i]);
        EquipmentTile::FillWearer(tile, wearers[m_equipmentItems[i]->m_id]);
        tiles.Add(tile);
    }
    m_itemPopulator->Populate(tiles);
    m_dd->SetVariable("num_items", int(tiles.Size()));
}

void EquipmentLevelUpScreen::OnItemSelect(Dictionary feeder)
{
    const int index = feeder->GetInt("index", -1);
    if (index < 0 || index >= int(m_equipmentItems.size())) return;
    // erase returns 0 when the piece was not selected, so the press selects it; otherwise the
    // press has just removed it. With ten selected, an eleventh is refused below, while pressing a
    // selected one still frees a place.
    const bool isSelected = std::erase(m_selectedItems, index) == 0;
    if (isSelected && m_selectedItems.size() >= MAX_FEEDERS) return;
    if (isSelected) m_selectedItems.push_back(index);
    feeder->SetVariable("selected", isSelected);
    ShowGains();
}

void EquipmentLevelUpScreen::ShowGains()
{
    const EquipmentData::Item& item = *m_itemData;
    // The sum starts from the xp the item already has, so the bar shows the state after feeding.
    int xp = item.m_xp;
    for (const int index : m_selectedItems)
        xp += m_equipmentItems[size_t(index)]->GetFeederXpPower(NeedRow(item.GetDefinition(), item.m_defId).m_element);
    const int cost = item.GetCashCostPerFeeder() * int(m_selectedItems.size());
    m_canAfford = PlayerData::GetResources()->GetResource(eResourceType::cash) >= cost;
    m_dd->SetVariable("num_selected", int(m_selectedItems.size()));
    m_dd->SetVariable("feeders_are_selected", !m_selectedItems.empty());
    m_dd->SetVariable("cost", cost);
    m_dd->SetVariable("can_afford", m_canAfford);
    const XpBar bar(item, xp);
    constexpr float FULL = 0.999f; // a whole level would show as an empty bar
    // Level 3 with a full bar becomes 3.999, which is shown as 0.999. Without the cap it would be
    // 4.0, with a fraction of 0.
    m_targetXpDelta = float(bar.m_level) + std::min(bar.m_fill, FULL);
    m_dd->SetVariable("level", item.GetIsMaxLevelAtXp(xp) ? ZT::Localization::Get("TEXT_LevelMax") : std::to_string(bar.m_level));
    m_dd->SetVariable("xp_max", bar.m_max);
    m_dd->SetVariable("xp", bar.m_xp);
}

// The bar runs through whole levels on its way.
void EquipmentLevelUpScreen::Update()
{
    constexpr float NEAR_ENOUGH = 0.01f, PER_SECOND = 4;
    if (std::abs(m_xpDelta - m_targetXpDelta) <= NEAR_ENOUGH) return;
    // A step covers a share of the distance left: at 0.05 seconds that is 0.2, so going from 2.0
    // to 4.0 first reaches 2.4. The cap of 1 keeps a frame longer than a quarter of a second from
    // overshooting.
    m_xpDelta = engine::Lerp(m_xpDelta, m_targetXpDelta, std::min(1.0f, engine::World::Current().DeltaTime() * PER_SECOND));
    m_dd->SetVariable("xp_delta", m_xpDelta - std::floor(m_xpDelta));
}

void EquipmentLevelUpScreen::OnLevelUp()
{
    if (m_selectedItems.empty()) return;
    ResourceCollection cost;
    cost.SetResource(eResourceType::cash, m_itemData->GetCashCostPerFeeder() * int(m_selectedItems.size()));
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::LEVELUP_EQUIPMENT, cost, {this, &EquipmentLevelUpScreen::OnCanAfford},
                               true);
}

void EquipmentLevelUpScreen::OnCanAfford(bool canAfford)
{
    if (!canAfford || m_selectedItems.empty()) return;
    EquipmentData::Items feeders;
    // The selection is emptied as it is read, so a second answer would stop at the check above.
    for (const int index : std::exchange(m_selectedItems, {})) feeders.push_back(m_equipmentItems[size_t(index)]);
    std::make_shared<LevelUpEquipmentLogic>(*m_itemData, feeders)->Submit();
    // The gains are the differences from the values that Init recorded, read after Submit.
    EquipmentLeveledUpScreen::Open(m_itemData, m_itemData->GetLevel() - m_oldLevel, m_itemData->m_xp - m_oldXP);
}

void EquipmentLevelUpScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

// What came of it

void EquipmentLeveledUpScreen::Init(EquipmentData::ItemPtr item, int levelDelta, int xpDelta)
{
    m_itemData = std::move(item);
    ZT::Variables& dd = *Get<ZT::Variables>();
    const Value tile = Value::NewObject(12);
    EquipmentTile::Fill(tile, *m_itemData);
    HeroTile::Show(dd, tile);
    const XpBar bar(*m_itemData, m_itemData->m_xp);
    dd.SetVariable("xp_max", bar.m_max);
    dd.SetVariable("xp", bar.m_xp);
    dd.SetVariable("xp_delta", bar.m_fill);
    dd.SetVariable("level_change", levelDelta);
    dd.SetVariable("xp_change", xpDelta);
}

// The item is handed back so that the level-up screen can start the next round from its present
// level and xp.
void EquipmentLeveledUpScreen::OnExitScreen() { EquipmentLevelUpScreen::OpenBy("ON_BACK", m_itemData); }

const bool EquipmentLevelUpScreen::g_described = engine::Describe<EquipmentLevelUpScreen>("EquipmentLevelUpScreen")
                                                     .Set<&EquipmentLevelUpScreen::m_itemPopulator>("items")
                                                     .On<&EquipmentLevelUpScreen::OnItemSelect>("OnItemSelect")
                                                     .On<&EquipmentLevelUpScreen::OnLevelUp>("OnLevelUp")
                                                     .On<&EquipmentLevelUpScreen::OnExitScreen>("OnExitScreen")
                                                     .On<&EquipmentLevelUpScreen::OnExitScreen>("OnBackButton")
                                                     .Requires<ZT::Variables>();
const bool EquipmentLeveledUpScreen::g_described = engine::Describe<EquipmentLeveledUpScreen>("EquipmentLeveledUpScreen")
                                                       .On<&EquipmentLeveledUpScreen::OnExitScreen>("OnExitScreen")
                                                       .On<&EquipmentLeveledUpScreen::OnExitScreen>("OnBackButton")
                                                       .Requires<ZT::Variables>();
