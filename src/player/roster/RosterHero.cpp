#include "player/roster/RosterHero.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterCar.h"
#include "player/SoundNumbers.h"
#include "rules/Feeding.h"
#include "rules/XpClimb.h"

using ZT::Localization;

void RosterHero::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("d", m_defId);
    SerialiseWithin(serialiser, "a", m_ascension, 0, MOST_LEVELS);
    SerialiseWithin(serialiser, "x", m_xp, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "s", m_specialSkillLevel, 0, MOST_LEVELS);
    m_heroDef = nullptr;
}

const std::shared_ptr<const HeroDefinition>& RosterHero::GetDefinition() const
{
    if (!m_heroDef && !m_defId.empty()) m_heroDef = HeroParams::Instance()->GetHeroDef(m_defId);
    return m_heroDef;
}

bool RosterHero::CanFight() const { return GetDefinition() && !m_heroDef->IsTrainer(); }

eRarity RosterHero::GetRarity() const { return GetDefinition() ? m_heroDef->m_rarity : eRarity::Common; }
eElement RosterHero::GetElement() const { return GetDefinition() ? m_heroDef->m_element : eElement::Red; }
std::string RosterHero::GetName() const { return GetDefinition() ? m_heroDef->GetName() : m_defId; }

static std::shared_ptr<const RarityDefinition> FindRarity(eRarity rarity) { return LevelingParams::Instance()->GetRarityDef(rarity); }
std::shared_ptr<const RarityDefinition> RosterHero::Rarity() const { return FindRarity(GetRarity()); }

int RosterHero::GetLevelAtXp(eRarity rarity, int ascension, int xp) { return XpClimb(FindRarity(rarity).get(), ascension, xp).m_level; }
bool RosterHero::GetIsMaxLevelAtXp(int xp) const { return XpClimb(Rarity().get(), m_ascension, xp).m_passedAll; }

int RosterHero::GetXpSinceLevelUpAtXp(int xp) const
{
    const XpClimb climb(Rarity().get(), m_ascension, xp);
    return climb.m_passedAll ? climb.m_last : climb.m_rest;
}

int RosterHero::GetXpForLevel(int level, int ascension) const
{
    const auto rarity = Rarity();
    if (!rarity || size_t(ascension) >= rarity->m_xpLevelPerAscension.size()) return 0;
    return XpClimb::GetXpForLevel(*rarity, ascension, level);
}

std::string RosterHero::GetLevelString() const
{
    return IsMaxLevel() ? Localization::Get("TEXT_LevelMax") : std::to_string(GetLevel() + 1);
}

bool RosterHero::IsMaxAscension() const
{
    const auto rarity = Rarity();
    return !rarity || m_ascension >= rarity->GetMaxAscension();
}

bool RosterHero::IsMaxSpecialSkill() const { return m_specialSkillLevel >= LevelingParams::Instance()->m_maxSpecialSkill; }

int RosterHero::GetTeamCost(int ascension) const
{
    const auto rarity = Rarity();
    if (!rarity || rarity->m_teamCostPerAscension.empty()) return 0;
    return rarity->m_teamCostPerAscension[size_t(std::clamp(ascension, 0, int(rarity->m_teamCostPerAscension.size()) - 1))];
}

// Pushed numbers may lie outside of the tables: the nearest row counts.
int RosterHero::GetStat(int (HeroDefinition::*stat)(int, int) const) const
{
    const auto rarity = Rarity();
    if (!GetDefinition() || !rarity || rarity->m_maxLevelPerAscension.empty()) return 0;
    return (*m_heroDef.*stat)(std::clamp(m_ascension, 0, rarity->GetMaxAscension()), GetLevel());
}

int RosterHero::GetAttackStat() const { return GetStat(&HeroDefinition::GetAttackStat); }
int RosterHero::GetDefenceStat() const { return GetStat(&HeroDefinition::GetDefenceStat); }
int RosterHero::GetHealthStat() const { return GetStat(&HeroDefinition::GetHealthStat); }

int RosterHero::GetPower() const
{
    const auto rarity = Rarity();
    if (!GetDefinition() || !rarity || rarity->m_maxLevelPerAscension.empty()) return 0;
    return m_heroDef->GetPower(std::clamp(m_ascension, 0, rarity->GetMaxAscension()), GetLevel(), m_specialSkillLevel);
}

std::vector<ActorSpecial::Effect> RosterHero::GetSpecialEffects() const
{
    std::vector<ActorSpecial::Effect> effects;
    if (GetDefinition())
        for (const ActorSpecial::EffectDefinition& definition : m_heroDef->m_specialEffects)
            effects.emplace_back(definition, m_specialSkillLevel);
    return effects;
}

std::string RosterHero::GetSpecialExplanation() const { return ActorSpecial::GetSpecialExplanation(GetSpecialEffects(), GetName(), true); }

const ResourceCollection& RosterHero::GetAscensionCost() const
{
    static const ResourceCollection NOTHING;
    const auto rarity = Rarity();
    return rarity && !IsMaxAscension() ? rarity->GetAscensionCost(GetElement(), m_ascension) : NOTHING;
}

bool RosterHero::CanAffordAscend() const
{
    return IsMaxLevel() && !IsMaxAscension() && PlayerData::GetResources()->CanAfford(GetAscensionCost());
}

int RosterHero::GetCashCostPerFeeder() const
{
    const auto rarity = Rarity();
    return rarity ? Feeding::GetHeroCost({*rarity, m_ascension, m_xp}) : 0;
}

int RosterHero::GetFeederXpPower(eElement heroElement) const
{
    const auto rarity = Rarity();
    const bool isTrainer = GetDefinition() && m_heroDef->IsTrainer();
    return rarity ? Feeding::GetHeroXp({*rarity, m_ascension, m_xp}, isTrainer, GetElement() == heroElement) : 0;
}

int RosterHero::GetNumSlotsUnlocked() const { return GetDefinition() ? std::min(m_ascension + 1, m_heroDef->GetMaxSlots()) : 0; }

std::string RosterHero::GetAssetBundle(const RosterCar* car) const
{
    auto definition = car ? car->GetDefinition() : nullptr;
    if (!definition) definition = CarParams::Instance()->GetDefaultCarDef(GetElement(), eRarity::Common);
    return definition ? ActorKey("HeroVehicles/" + definition->m_vehicleTemplate) : std::string();
}
