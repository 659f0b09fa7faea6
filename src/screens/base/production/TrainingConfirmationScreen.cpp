#include "screens/base/production/TrainingConfirmationScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "gamedata/base/ForgeDefinition.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/base/TrainingCampDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

void TrainingConfirmationScreen::InitScreen(std::shared_ptr<const ResearchableProductionLevel> trainingLevel, OnConfirmCallback callback)
{
    TrainingConfirmationScreen& screen = *Instance();
    screen.m_level = std::move(trainingLevel);
    screen.m_callback = std::move(callback);
}

// What the tables tell of: cash and its like have places of their own.
static Value DescribeItems(const ResourceCollection& cost)
{
    const Value list = Value::NewList();
    for (const auto& [type, amount] : cost.m_items) {
        const auto definition = ResourceParams::Instance()->GetItemDef(type);
        if (!definition && type != eResourceType::gems) continue;
        const int owned = PlayerData::GetResources()->GetResource(type);
        list.Add(Value::NewObject({{"type", engine::EnumText(type)},
                                   {"required", amount}, // first: the text that shows both changes with "owned"
                                   {"owned", owned},
                                   {"can_afford", owned >= amount},
                                   {"stars", definition ? definition->m_stars : 0},
                                   {"info", definition ? definition->GetLocationDesc() : ""},
                                   {"show_info", false}}));
    }
    return list;
}

// The first thing that is missing and that gems don't buy.
static std::string FindMissing(const ResourceCollection& cost)
{
    static constexpr eResourceType FOR_SALE[] = {eResourceType::cash, eResourceType::metal, eResourceType::gems};
    for (const ResourceCollection::Item& item : cost.m_items)
        if (std::ranges::find(FOR_SALE, item.m_resourceType) == std::end(FOR_SALE) && !PlayerData::GetResources()->CanAfford(item))
            return engine::EnumText(item.m_resourceType);
    return "";
}

void TrainingConfirmationScreen::OnTransitionInStarted()
{
    const ResearchableProductionLevel& level = *m_level;
    const bool isResearched = PlayerData::GetBase()->IsResearched(level.MinBuildingLevel(), level.ResearchType());
    m_cost = isResearched ? level.m_trainingCost : level.m_researchCost;
    ZT::Variables& dd = *Get<ZT::Variables>();
    const bool isAwaited = TrainingCampScreen::Instance()->IsFreeToSkip && PlayerData::GetResources()->CanAfford(m_cost); // by a lesson
    dd.SetVariable("can_wait", !isAwaited);
    dd.SetVariable("type", isResearched ? "TRAINING" : "RESEARCH");
    dd.SetVariable("time", isResearched ? level.m_trainingTime : level.m_researchTime);
    for (const eResourceType type : {eResourceType::cash, eResourceType::recruits, eResourceType::metal}) {
        const std::string name = engine::EnumText(type);
        const int cost = m_cost.GetResourceCost(type), owned = PlayerData::GetResources()->GetResource(type);
        dd.SetVariable("cost_" + name, cost);
        dd.SetVariable("owned_" + name, owned);
        dd.SetVariable("can_afford_" + name, owned >= cost);
    }
    dd.SetVariable("level", level.TrainingLevel);
    dd.SetVariable("research_type", level.ResearchType());
    if (const auto* hero = dynamic_cast<const TrainingCampDefinition::Level*>(&level)) {
        dd.SetVariable("hero", hero->m_heroIcon);
        if (const auto definition = HeroParams::Instance()->GetHeroDef(hero->m_heroIcon)) {
            dd.SetVariable("color", engine::EnumText(definition->m_element));
            dd.SetVariable("stars", int(definition->m_rarity) + 1);
        }
    }
    if (const auto* item = dynamic_cast<const ForgeDefinition::Level*>(&level)) dd.SetVariable("item", item->m_craftedItem);
    dd.SetVariable("req_items", DescribeItems(m_cost));
    const std::string missing = FindMissing(m_cost);
    dd.SetVariable("missing", missing);
    dd.SetVariable("can_start", missing.empty());
}

void TrainingConfirmationScreen::OnBuyClicked()
{
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::TRAIN_HERO, m_cost, {this, &TrainingConfirmationScreen::OnCanAfford},
                               false);
}

void TrainingConfirmationScreen::OnCanAfford(bool canAfford)
{
    if (!canAfford) return;
    ZT::SendFlowEvent("ON_BACK");
    m_callback();
}

const bool TrainingConfirmationScreen::g_described = engine::Describe<TrainingConfirmationScreen>("TrainingConfirmationScreen")
                                                         .On<&TrainingConfirmationScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                         .On<&TrainingConfirmationScreen::OnBuyClicked>("OnBuyClicked")
                                                         .Requires<ZT::Variables>();
