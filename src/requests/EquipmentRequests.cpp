#include "requests/EquipmentRequests.h"
#include "foundation/lists/ListExtensions.h"
#include "player/PlayerResources.h"

static eElement ElementOf(const EquipmentData::Item& item)
{
    return item.GetDefinition() ? item.GetDefinition()->m_element : eElement::Red;
}

LevelUpEquipmentLogic::LevelUpEquipmentLogic(EquipmentData::Item& item, const EquipmentData::Items& feeders)
{
    ResourceCollection cost;
    cost.SetResource(eResourceType::cash, item.GetCashCostPerFeeder() * int(feeders.size()));
    m_data.Serialise("item_uid", item.m_id);
    m_data.Serialise("feeder_uids", ZT::ListExtensions::ConvertList(feeders, &EquipmentData::Item::m_id));
    m_data.Serialise("client_cost", cost);
    for (const auto& feeder : feeders) {
        item.m_xp += feeder->GetFeederXpPower(ElementOf(item));
        PlayerData::GetHeroEquipment()->RemoveItem(*feeder);
    }
    PlayerData::GetResources()->_SpendResources(cost);
}

AscendEquipmentLogic::AscendEquipmentLogic(EquipmentData::Item& item)
{
    const MultiCollection cost = item.GetAscensionCost(ElementOf(item));
    m_data.Serialise("item_uid", item.m_id);
    m_data.Serialise("client_cost", cost);
    ++item.m_ascension;
    item.m_xp = 0;
    PlayerData::GetResources()->_SpendResources(cost.GetResourceCollection());
    PlayerData::GetHeroEquipment()->_SpendEquipment(cost, &item);
}

EditHeroEquipmentLogic::EditHeroEquipmentLogic(const std::string& heroUid, const EquipmentData::Uids& itemUids)
{
    m_data.Serialise("hero_id", heroUid);
    m_data.Serialise("slot_items", itemUids);
    PlayerData::GetHeroEquipment()->SetSlots(heroUid, itemUids);
}
