#include "screens/crew/heroes/AscendScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "requests/RosterRequests.h"
#include "screens/crew/heroes/HeroAscendedScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void AscendScreen::Init(RosterData::HeroPtr hero)
{
    m_heroData = std::move(hero);
    if (m_heroData->IsMaxAscension()) return;
    const HeroDefinition& definition = NeedRow(m_heroData->GetDefinition(), m_heroData->m_defId);
    const PlayerResources& resources = *PlayerData::GetResources();
    const auto rarity = LevelingParams::Instance()->GetRarityDef(definition.m_rarity);
    const int now = m_heroData->m_ascension, next = now + 1, skill = m_heroData->m_specialSkillLevel;
    const int cash = resources.GetResource(eResourceType::cash), mostCash = PlayerData::GetBase()->GetMaxStorage(eResourceType::cash);
    m_dd->SetVariable("name", m_heroData->GetName());
    m_dd->SetVariable("stars", int(definition.m_rarity) + 1);
    m_dd->SetVariable("is_special_maxed", m_heroData->IsMaxSpecialSkill());
    m_dd->SetVariable("special_skill_level", skill);
    m_dd->SetVariable("next_special_skill_level", m_heroData->IsMaxSpecialSkill() ? skill : skill + 1);
    m_dd->SetVariable("color", engine::EnumText(definition.m_element));
    m_dd->SetVariable("id", definition.m_id);
    m_dd->SetVariable("special_image", definition.m_specialImage);
    m_dd->SetVariable("cash", cash);
    m_dd->SetVariable("cash_percent", mostCash > 0 ? float(cash) / float(mostCash) : 0.0f);
    m_dd->SetVariable("team_cost", m_heroData->GetTeamCost(now));
    m_dd->SetVariable("team_cost_after", m_heroData->GetTeamCost(next));
    m_dd->SetVariable("max_ascension", rarity->GetMaxAscension() + 1);
    m_dd->SetVariable("ascension_before", now + 1);
    m_dd->SetVariable("ascension_after", next + 1);
    m_dd->SetVariable("level_before", m_heroData->GetLevelString());
    m_dd->SetVariable("level_after", 1);
    m_attackDelta = ShowChange("attack", m_heroData->GetAttackStat(), definition.GetAttackStat(next, 0));
    m_defenceDelta = ShowChange("defense", m_heroData->GetDefenceStat(), definition.GetDefenceStat(next, 0));
    m_healthDelta = ShowChange("health", m_heroData->GetHealthStat(), definition.GetHealthStat(next, 0));

    const ResourceCollection& cost = m_heroData->GetAscensionCost();
    ResourceCollection materials = cost;
    std::erase_if(materials.m_items, [](const auto& item) { return item.m_resourceType == eResourceType::cash; });
    m_canAfford = resources.CanAfford(materials);
    m_dd->SetVariable("cash_cost", cost.GetResourceCost(eResourceType::cash));
    m_dd->SetVariable("ascension_cost", std::make_shared<const ResourceCollection>(cost));
    m_dd->SetVariable("ascension_materials", std::make_shared<const ResourceCollection>(materials));
    m_dd->SetVariable("can_ascend", m_heroData->IsMaxLevel() && m_canAfford);
    if (!m_heroData->IsMaxLevel())
        m_dd->SetVariable("ascend_requirements",
                          ZT::Localization::Format("TEXT_AscendRequireLevel", rarity->m_maxLevelPerAscension.at(size_t(now)) + 1));
    else
        m_dd->SetVariable("ascend_requirements", m_canAfford ? "TEXT_AscendReady" : "TEXT_AscendRequireMaterials");
}

int AscendScreen::ShowChange(const char* name, int before, int after)
{
    const std::string key = name;
    m_dd->SetVariable(key + "_before", before);
    m_dd->SetVariable(key + "_after", after);
    m_dd->SetVariable(key + "_change", after - before);
    return after - before;
}

void AscendScreen::OnAscend()
{
    if (m_heroData->IsMaxAscension() || !m_heroData->IsMaxLevel()) return;
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::ASCEND_HERO, m_heroData->GetAscensionCost(),
                               {this, &AscendScreen::OnCanAfford}, true);
}

void AscendScreen::OnCanAfford(bool canAfford)
{
    if (!canAfford || !m_heroData->IsMaxLevel()) return; // it is up already
    std::make_shared<AscendHeroLogic>(m_heroData)->Submit();
    HeroAscendedScreen::Open(m_heroData, m_attackDelta, m_defenceDelta, m_healthDelta);
}

void AscendScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool AscendScreen::g_described = engine::Describe<AscendScreen>("AscendScreen")
                                           .On<&AscendScreen::OnAscend>("OnAscend")
                                           .On<&AscendScreen::OnExitScreen>("OnExitScreen")
                                           .On<&AscendScreen::OnExitScreen>("OnBackButton")
                                           .Requires<ZT::Variables>();
