#include "screens/crew/heroes/cars/CarLevelUpScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "player/base/BaseData.h"
#include "player/Lessons.h"
#include "player/PlayerResources.h"
#include "player/PlayerTutorial.h"
#include "report/Analytics.h"
#include "requests/RosterRequests.h"
#include "rules/CarGrowth.h"
#include "screens/crew/heroes/cars/InstallCarComponentScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value, ZT::Localization;

void CarLevelUpScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_fsm = Get<engine::Graph>();
}

void CarLevelUpScreen::Refresh()
{
    if (m_car) m_car = PlayerData::GetRoster()->GetCar(m_car->m_id);
    if (!m_car) return;
    ShowCar(*m_dd, *m_car);
    int openSlots = 0;
    m_dd->SetVariable("buffs", DescribeSlots(openSlots));
    m_dd->SetVariable("active_buffs", openSlots);
    m_dd->SetVariable("buff_state", m_car->GetDefinition()->m_buffSlots.empty() ? "NoBuffs" : "Available");
    const std::string state = WhyNot();
    if (state != "MaxLevel") {
        ShowStats(*m_dd, *m_car, m_car->m_level + 1, "_new");
        for (const std::string stat : {"power", "attack", "defence", "health"})
            m_dd->SetVariable(stat + "_gain", m_dd->GetInt(stat + "_new") - m_dd->GetInt(stat));
    }
    m_cost = m_car->GetUpgradeCost().value_or(ResourceCollection());
    if (state == "Available") ShowCost();
    m_dd->SetVariable("level_up_state", state);
}

// The first component costs nothing, and somebody shows where it goes.
void CarLevelUpScreen::OnTransitionInFinished()
{
    constexpr auto LESSON = Lessons::eLesson::InstallCarBuff;
    const auto definition = m_car ? m_car->GetDefinition() : nullptr;
    const bool hasRoom = definition && !definition->m_buffSlots.empty() && m_car->IsSlotUnlocked(0) && !m_car->GetComponentInSlot(0);
    if (hasRoom && !PlayerData::GetTutorial()->IsLessonDone(LESSON) && !Lessons::Current().IsLessonRunning())
        Lessons::Current().StartLesson(LESSON);
}

void CarLevelUpScreen::ShowCar(ZT::Variables& dd, const RosterCar& car)
{
    const CarDefinition& definition = NeedRow(car.GetDefinition(), car.m_defId);
    dd.SetVariable("def_id", definition.m_id);
    dd.SetVariable("name", car.GetName());
    dd.SetVariable("color", definition.m_element);
    dd.SetVariable("stars", int(definition.m_rarity) + 1);
    dd.SetVariable("image", definition.m_vehicleTemplate);
    dd.SetVariable("manufacturer", definition.m_manufacturer);
    dd.SetVariable("car_class", definition.m_category);
    dd.SetVariable("max_level", CarParams::Instance()->GetCarLevelDef(definition.m_rarity)->GetNumLevels());
    dd.SetVariable("level", car.m_level + 1);
    dd.SetVariable("max_buffs", int(definition.m_buffSlots.size()));
    ShowStats(dd, car, car.m_level, "");
}

void CarLevelUpScreen::ShowStats(ZT::Variables& dd, const RosterCar& car, int level, const std::string& suffix)
{
    int attack = 0, defence = 0, health = 0;
    car.GetBaseStatsAtLevel(level, attack, defence, health);
    dd.SetVariable("power" + suffix,
                   CarGrowth::GetPower(NeedRow(car.GetDefinition(), car.m_defId), level, level)); // with the slot that opens then
    dd.SetVariable("attack" + suffix, attack);
    dd.SetVariable("defence" + suffix, defence);
    dd.SetVariable("health" + suffix, health);
}

Value CarLevelUpScreen::DescribeSlots(int& openSlots) const
{
    const auto& slots = m_car->GetDefinition()->m_buffSlots;
    const auto levels = CarParams::Instance()->GetCarLevelDef(m_car->GetRarity());
    const Value shown = Value::NewList();
    for (size_t i = 0; i < slots.size(); ++i) {
        const bool isOpen = m_car->IsSlotUnlocked(int(i));
        openSlots += isOpen;
        const Value& slot = shown.Add(DescribeSlot(slots[i], int(i)));
        slot.Set("state", isOpen ? "Active" : "Locked");
        if (isOpen) continue;
        slot.Set("unlock_level", levels->m_unlockLevels.at(i) + 1);
        slot.Set("text", Localization::Format("TEXT_LevelX", levels->m_unlockLevels.at(i) + 1));
    }
    return shown;
}

Value CarLevelUpScreen::DescribeSlot(const BuffSlotDefinition& definition, int index)
{
    const Value slot = Value::NewObject({{"index", index},
                                         {"component", definition.m_componentId},
                                         {"stat_change", definition.m_statScale},
                                         {"buff_type", definition.m_buffType}});
    const bool isSpecial = definition.m_buffType == eCarBuffType::SpecialEffect;
    slot.Set("special_effect", isSpecial ? definition.GetSpecialDescription() : "");
    slot.Set("text", isSpecial ? "TEXT_SpecialSlot" : Localization::Format("TEXT_PlusXPercent", definition.m_statScale));
    return slot;
}

const char* CarLevelUpScreen::WhyNot() const
{
    if (m_car->IsMaxLevel()) return "MaxLevel";
    const auto scrapyard = PlayerData::GetBase()->GetBuilding(eBuildingType::scrapyard, 0);
    if (!scrapyard || !scrapyard->IsBuilt()) return "RepairScrapyard";
    return CarGrowth::IsAllowed(m_car->m_level, scrapyard->Level()) ? "Available" : "ScrapyardUpgrade";
}

void CarLevelUpScreen::ShowCost()
{
    ShowResource(eResourceType::cubes, "cubes");
    ShowResource(eResourceType::cash, "cash");
    m_dd->SetVariable("cost_components", 0);
    for (const ResourceCollection::Item& item : m_cost.m_items) {
        if (item.m_resourceType == eResourceType::cubes || item.m_resourceType == eResourceType::cash) continue;
        const auto component = CarParams::Instance()->GetCarComponentDef(item.m_resourceType);
        m_dd->SetVariable("component", item.m_resourceType);
        m_dd->SetVariable("component_stars", component ? int(component->m_rarity) + 1 : 0);
        ShowResource(item.m_resourceType, "components");
    }
}

void CarLevelUpScreen::ShowResource(eResourceType type, const std::string& name)
{
    const int cost = m_cost.GetResourceCost(type), owned = PlayerData::GetResources()->GetResource(type);
    m_dd->SetVariable("owned_" + name, owned);
    m_dd->SetVariable("can_afford_" + name, owned >= cost);
    m_dd->SetVariable("percent_" + name, cost > 0 ? float(owned) / float(cost) : 1.0f);
    m_dd->SetVariable("cost_" + name, cost);
}

void CarLevelUpScreen::OnLevelUp()
{
    if (m_car && !m_car->IsMaxLevel())
        GameManager::CanAffordFlow(GameManager::eCantAffordReasons::LEVELUP_CAR, m_cost, {this, &CarLevelUpScreen::OnCanAfford}, true);
}

void CarLevelUpScreen::OnCanAfford(bool canAfford)
{
    if (!canAfford || !m_car || m_car->IsMaxLevel()) return;
    const ResourceCollection cost = m_cost;
    std::make_shared<LevelUpCarLogic>(*m_car)->Submit();
    const CarDefinition& definition = NeedRow(m_car->GetDefinition(), m_car->m_defId);
    Analytics::Log("car_level_up", Value::NewObject({{"id", m_car->m_id},
                                                     {"car_name", m_car->GetName()},
                                                     {"rarity", definition.m_rarity},
                                                     {"element", definition.m_element},
                                                     {"level", m_car->m_level + 1},
                                                     {"manufacturer", definition.m_manufacturer},
                                                     {"category", definition.m_category},
                                                     {"cost_salvage", cost.GetResourceCost(eResourceType::cubes)},
                                                     {"cost_cash", cost.GetResourceCost(eResourceType::cash)}}));
    Refresh();
    if (m_fsm) m_fsm->SendEvent("ON_LEVEL_UP");
}

void CarLevelUpScreen::OnInstallInSlot(Dictionary slot) { InstallCarComponentScreen::Open(m_car, slot->GetInt("index", 0)); }

void CarLevelUpScreen::OnBack() { ZT::SendFlowEvent("ON_BACK"); }

const bool CarLevelUpScreen::g_described = engine::Describe<CarLevelUpScreen>("CarLevelUpScreen")
                                               .On<&CarLevelUpScreen::Refresh>("OnTransitionInStarted")
                                               .On<&CarLevelUpScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                               .On<&CarLevelUpScreen::OnLevelUp>("OnLevelUp")
                                               .On<&CarLevelUpScreen::OnInstallInSlot>("OnInstallInSlot")
                                               .On<&CarLevelUpScreen::OnBack>("OnBack")
                                               .On<&CarLevelUpScreen::OnBack>("OnBackButton")
                                               .Requires<ZT::Variables>();
