#include "screens/crew/heroes/HeroAscendedScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

void HeroAscendedScreen::Init(const RosterData::HeroPtr& hero, int attackDelta, int defenseDelta, int healthDelta)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    const HeroDefinition& definition = NeedRow(hero->GetDefinition(), hero->m_defId);
    const LevelingParams& leveling = *LevelingParams::Instance();
    dd.SetVariable("name", hero->GetName());
    dd.SetVariable("stars", int(hero->GetRarity()) + 1);
    dd.SetVariable("max_ascension", leveling.GetRarityDef(hero->GetRarity())->GetMaxAscension() + 1);
    dd.SetVariable("ascension", hero->m_ascension + 1);
    dd.SetVariable("team_cost", hero->GetTeamCost());
    dd.SetVariable("special_skill_level", std::min(hero->m_specialSkillLevel + 2, leveling.m_maxSpecialSkill + 1));
    dd.SetVariable("special_name", definition.GetSpecialName());
    dd.SetVariable("special_image", definition.m_specialImage);
    dd.SetVariable("special_skill_upgraded", !hero->IsMaxSpecialSkill());
    dd.SetVariable("attack", hero->GetAttackStat());
    dd.SetVariable("defense", hero->GetDefenceStat());
    dd.SetVariable("health", hero->GetHealthStat());
    dd.SetVariable("attack_change", attackDelta);
    dd.SetVariable("defense_change", defenseDelta);
    dd.SetVariable("health_change", healthDelta);
    dd.SetVariable("color", engine::EnumText(definition.m_element));
    dd.SetVariable("id", definition.m_id);
}

void HeroAscendedScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool HeroAscendedScreen::g_described = engine::Describe<HeroAscendedScreen>("HeroAscendedScreen")
                                                 .On<&HeroAscendedScreen::OnExitScreen>("OnExitScreen")
                                                 .On<&HeroAscendedScreen::OnExitScreen>("OnBackButton")
                                                 .Requires<ZT::Variables>();
