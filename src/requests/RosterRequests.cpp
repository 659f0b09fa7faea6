/*
 * Turns a roster action into a payload for the server and applies the same change to the local
 * player data straight away. The constructors read ids and costs first, write them into m_data and
 * only then touch the roster or the resources, so the payload never draws on data already altered.
 * Building a request is therefore enough to spend or remove things, whether or not it is sent.
 * Where an answer is handled, it brings what could not be known beforehand, such as bonuses,
 * rewards and new heroes, or lets the step be reported to analytics.
 */
#include "requests/RosterRequests.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/SummonParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "rules/RosterPlaces.h"
#include "rules/SummonPrice.h"

using engine::EnumText, engine::Value, ZT::ListExtensions::ConvertList;

LevelUpHeroLogic::LevelUpHeroLogic(const RosterHero& hero, const RosterData::Heroes& feeders, bool hasXpBuff, bool hasSpecialChanceBuff,
                                   bool isBonusWheelUnavailable, int)
{
    ResourceCollection cost;
    // The price is flat per feeder: at 200 cash each, three feeders cost 600. It is fixed before
    // the loop below takes the feeders away.
    cost.SetResource(eResourceType::cash, hero.GetCashCostPerFeeder() * int(feeders.size()));
    m_data.Serialise("hero_uid", hero.m_id);
    m_data.Serialise("feeder_uids", ConvertList(feeders, &RosterHero::m_id));
    m_data.Serialise("client_cost", cost);
    m_data.Serialise("clan_id", PlayerData::GetClanData()->GetClanId());
    m_data.Serialise("has_xp_buff", hasXpBuff);
    m_data.Serialise("has_special_chance_buff", hasSpecialChanceBuff);
    m_data.Serialise("is_bonus_wheel_locked", isBonusWheelUnavailable);
    // Walks the caller's list while the roster shrinks, so feeders should be a list separate from
    // the roster's own. Each feeder is still read after it has left the roster, to find the
    // equipment slots stored under its id.
    for (const auto& feeder : feeders) {
        PlayerData::GetRoster()->RemoveHero(feeder);
        PlayerData::GetHeroEquipment()->DeleteSlots(feeder->m_id);
    }
    PlayerData::GetResources()->_SpendResources(cost);
    Analytics::DoUserUpdate();
}

bool LevelUpHeroLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    reader.Serialise("special_upgraded", m_specialUpgraded);
    reader.Serialise("xp_bonus_percent", m_xpBonusPercent);
    PlayerData::Instance()->SendProgressionStats();
    if (const auto events = AeoEvents::Instance()) events->OnHeroLevelUp();
    return true;
}

RerollLevelUpBonusLogic::RerollLevelUpBonusLogic(const RosterHero& hero, int gemsSpent)
{
    m_data.Serialise("hero_uid", hero.m_id);
    m_data.Serialise("gems_spent", gemsSpent);
    m_data.Serialise("clan_id", PlayerData::GetClanData()->GetClanId());
    // A free reroll passes 0: the server is told so and no gems are taken.
    if (gemsSpent > 0) PlayerData::GetResources()->_SpendResource(eResourceType::gems, gemsSpent);
}

bool RerollLevelUpBonusLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("xp_bonus_percent", m_xpBonusPercent);
    return true;
}

LevelUpCarLogic::LevelUpCarLogic(const RosterCar& car)
{
    // A car without an upgrade cost yields an empty collection, so nothing would be spent while
    // the level below still rises. That is why the car has to be below its top level.
    const ResourceCollection cost = car.GetUpgradeCost().value_or(ResourceCollection());
    m_data.Serialise("car_uid", car.m_id);
    m_data.Serialise("client_cost", cost);
    PlayerData::GetResources()->_SpendResources(cost);
    // The parameter is const, so the level rises on the roster's entry found by id. The cost was
    // read above because it belongs to the level the car is leaving.
    PlayerData::GetRoster()->_LevelUpCar(car.m_id);
    Analytics::DoUserUpdate();
}

SalvageCarLogic::SalvageCarLogic(const RosterData::Cars& cars)
{
    m_data.Serialise("car_uids", ConvertList(cars, &RosterCar::m_id));
    for (const auto& car : cars) PlayerData::GetRoster()->RemoveCar(car);
    Analytics::DoUserUpdate();
}

bool SalvageCarLogic::HandleResponse(const std::string& json)
{
    // Kept as it came, for GetRewards; nothing is added to the player's resources here.
    m_rewards = ZT::DictReader(json).GetValue("rewards");
    PlayerData::Instance()->SendProgressionStats();
    return true;
}

InstallCarComponentLogic::InstallCarComponentLogic(const RosterCar& car, int slotIndex, eResourceType componentId, bool isFree)
{
    ResourceCollection cost;
    // The price is paid in the component itself: a slot that requires 5 costs 5 of componentId. A
    // car without a definition costs 0.
    cost.SetResource(componentId, car.GetDefinition() ? car.GetDefinition()->GetComponentsRequired(slotIndex) : 0);
    m_data.Serialise("car_uid", car.m_id);
    m_data.Serialise("buff_slot", slotIndex);
    m_data.Serialise("component_id", componentId);
    m_data.Serialise("is_free", isFree);
    m_data.Serialise("client_cost", cost);
    // A free installation still sends the full client_cost beside is_free; only the local spending
    // is left out.
    if (!isFree) PlayerData::GetResources()->_SpendResources(cost);
    // Looks the car up by id so that the roster's own entry changes. Nothing is installed locally
    // when the roster has no such car.
    if (const auto owned = PlayerData::GetRoster()->GetCar(car.m_id)) owned->_InstallComponent(slotIndex, componentId);
    Analytics::DoUserUpdate();
}

EditTeamLogic::EditTeamLogic(const std::string& teamId, const RosterData::Uids& heroUids, const std::vector<eResourceType>& items,
                             const RosterData::Uids& carUids)
{
    std::vector<std::string> itemNames;
    // NUM marks a slot without an item and goes out as empty text instead of being dropped, so the
    // later items keep their positions: NUM followed by an item becomes an empty text followed by
    // that item's name.
    for (const eResourceType item : items) itemNames.push_back(item == eResourceType::NUM ? "" : engine::EnumText(item));
    m_data.Serialise("team_id", teamId);
    m_data.Serialise("hero_uids", heroUids);
    m_data.Serialise("items", itemNames);
    m_data.Serialise("cars", carUids);
    RosterData& roster = *PlayerData::GetRoster();
    // The team is entered first, then its items and cars are attached by the same id.
    roster.AddTeam(teamId, heroUids);
    roster.SetItems(teamId, items);
    roster.SetCars(teamId, carUids);
}

SetDefenceTeamLogic::SetDefenceTeamLogic(const std::string& teamId)
{
    m_data.Serialise("team_id", teamId);
    PlayerData::GetRoster()->SetDefenseTeamId(teamId);
}

BuyRosterCapacity::BuyRosterCapacity(int gems)
{
    m_data.Serialise("gems", gems);
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, gems);
    // One request adds one pack, whatever the price in gems was.
    PlayerData::GetRoster()->_IncreaseCapacity(RosterPlaces::IN_A_PACK);
}

// The old ascension and the cost are copied before the body raises the hero's ascension, because
// HandleResponse later reports the rank left behind and the price paid for it. Both read m_hero
// and not the parameter, which has been moved from.
AscendHeroLogic::AscendHeroLogic(RosterData::HeroPtr hero)
    : m_hero(std::move(hero)), m_oldAscension(m_hero->m_ascension), m_cost(m_hero->GetAscensionCost())
{
    m_data.Serialise("hero_uid", m_hero->m_id);
    m_data.Serialise("clan_id", PlayerData::GetClanData()->GetClanId());
    m_data.Serialise("client_cost", m_cost);
    ++m_hero->m_ascension;
    m_hero->m_xp = 0;
    PlayerData::GetResources()->_SpendResources(m_cost);
}

bool AscendHeroLogic::HandleResponse(const std::string&)
{
    // The hero already carries the new ascension by now, so the ranks come from the copy: from
    // ascension 2 the event tells old_rank 3 and rank 4.
    const Value facts = Value::NewObject({{"id", m_hero->m_defId},
                                          {"name", m_hero->GetName()},
                                          {"rarity", EnumText(m_hero->GetRarity())},
                                          {"element", EnumText(m_hero->GetElement())},
                                          {"rank", m_oldAscension + 2}, // shown from 1
                                          {"old_rank", m_oldAscension + 1},
                                          {"cost", m_cost.GetResourceCost(eResourceType::cash)},
                                          {"cost_currency", "cash"}});
    int number = 0;
    for (const ResourceCollection::Item& item : m_cost.m_items) {
        if (item.m_resourceType == eResourceType::cash) continue;
        // Numbers the materials only, since cash has its own key above: cash and two materials
        // give keys starting with rank_cost_material_1_ and rank_cost_material_2_.
        const std::string material = fmt::format("rank_cost_material_{}_", ++number), id = EnumText(item.m_resourceType);
        facts.Set(material + "id", id);
        facts.Set(material + "name", ZT::Localization::Get("TEXT_ResourceName_" + id));
        facts.Set(material + "amount", item.m_amount);
    }
    Analytics::Log("hero_promote", facts);
    PlayerData::Instance()->SendProgressionStats();
    if (const auto events = AeoEvents::Instance()) events->OnHeroPromote();
    return true;
}

SummonHeroLogic::SummonHeroLogic(const std::string& summonId, int numSummons, eCostType costType, const std::string& summonEvent)
{
    m_data.Serialise("summon_id", summonId);
    m_data.Serialise("summon_event", summonEvent);
    m_data.Serialise("num_summons", numSummons);
    m_data.Serialise("cost_type", costType);
    const auto isRare = [](const auto& hero) { return hero->GetRarity() == eRarity::Rare; };
    // The key is sent only for this summon and only when the roster holds exactly one Rare hero;
    // with none or with two it is left out.
    if (summonId == "summon_epic_hero" && std::ranges::count_if(PlayerData::GetRoster()->GetHeroes(), isRare) == 1)
        m_data.Serialise("exclude_duplicate_rarity", EnumText(eRarity::Rare));
    // Free and token summons end here, with no client_cost in the payload and nothing spent
    // locally.
    if (costType != eCostType::PAID) return;
    ResourceCollection cost;
    // A definition without a gem price for this number of summons counts as 0. The id must have a
    // definition, because the result is dereferenced at once.
    cost.SetResource(eResourceType::gems, GetGems(*SummonParams::Instance()->GetSummonDef(summonId), numSummons).value_or(0));
    m_data.Serialise("client_cost", cost);
    PlayerData::GetResources()->_SpendResources(cost);
}

bool SummonHeroLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    // The uid is the key of the table, so it is set by hand before the hero reads its other fields
    // from the entry.
    reader.IterateHashtable("new_heroes", [&](const std::string& uid) {
        const auto hero = std::make_shared<RosterHero>();
        hero->m_id = uid;
        hero->Serialise(reader);
        m_newHeroes.push_back(hero);
        // Such a hero stands in both lists; this one only remembers the uid.
        if (reader.GetValue("draw_type") == Value("hotm")) m_heroesOfTheMonth.push_back(uid);
    });
    reader.IterateHashtable("new_cars", [&](const std::string& uid) {
        const auto car = std::make_shared<RosterCar>();
        car->m_id = uid;
        car->Serialise(reader);
        m_newCars.push_back(car);
    });
    return true;
}
