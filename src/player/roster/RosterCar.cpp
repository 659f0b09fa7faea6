/*
 * Turns a car's level and definition into stats, buffs, special effects, power and upgrade costs.
 * The definition is found by m_defId and cached, and its rarity picks the level table; both may be
 * missing, and the methods then fall back to plain values. Two lists share the name m_buffSlots:
 * the definition's says what each slot gives, the car's own says which components are installed.
 * Buffs and effects come from the definition's list and depend on the level that opens a slot. A
 * level-up puts the component of a newly opened slot into the car's own list.
 */
#include "player/roster/RosterCar.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/SoundNumbers.h"
#include "rules/CarGrowth.h"

using ZT::Localization;

void RosterCar::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("d", m_defId);
    SerialiseWithin(serialiser, "l", m_level, 0, MOST_LEVELS);
    // When reading, the old components go first, so that none of them survives beside the new
    // ones.
    if (serialiser.IsReading()) m_buffSlots.clear();
    // A name that isn't known reads as NUM, the empty slot.
    serialiser.SerialiseList(
        "b", m_buffSlots,
        [](const ZT::Value& name) { return engine::ParseEnum<eResourceType>(name.AsText()).value_or(eResourceType::NUM); },
        [](eResourceType component) { return ZT::Value(engine::EnumText(component)); });
    // The id may have changed, so the next GetDefinition has to look it up again.
    m_carDef = nullptr;
}

const std::shared_ptr<const CarDefinition>& RosterCar::GetDefinition() const
{
    // A failed lookup isn't remembered: it is tried again at the next call. An empty id is never
    // looked up.
    if (!m_carDef && !m_defId.empty()) m_carDef = CarParams::Instance()->GetCarDef(m_defId);
    return m_carDef;
}

eRarity RosterCar::GetRarity() const { return GetDefinition() ? m_carDef->m_rarity : eRarity::Common; }
eElement RosterCar::GetElement() const { return GetDefinition() ? m_carDef->m_element : eElement::Red; }
std::string RosterCar::GetName() const { return GetDefinition() ? m_carDef->GetName() : m_defId; }
// A car without a definition counts as Common here, so it can have a level table all the same.
// Code that needs both has to check both.
std::shared_ptr<const CarLevelDefinition> RosterCar::Levels() const { return CarParams::Instance()->GetCarLevelDef(GetRarity()); }

float RosterCar::GetLevelDelta(int level) const { return CarGrowth::GetShare(Levels().get(), level); }

bool RosterCar::IsMaxLevel() const
{
    const auto levels = Levels();
    // m_level counts from 0, so with 10 levels the top is 9. Without a table the car counts as
    // being at the top, which also rules out an upgrade.
    return !levels || m_level >= levels->GetNumLevels() - 1;
}

std::string RosterCar::GetLevelString() const { return IsMaxLevel() ? Localization::Get("TEXT_LevelMax") : std::to_string(m_level + 1); }

bool RosterCar::IsSlotUnlocked(int slot) const
{
    const auto levels = Levels();
    // The number of slots is a limit only when unlock levels are listed; otherwise the level table
    // alone decides.
    return levels && slot >= 0 && (levels->m_unlockLevels.empty() || slot < levels->GetNumBuffSlots()) &&
           levels->IsSlotUnlocked(slot, m_level);
}

// Rounds up: a quarter of the way from 10 to 20 is 12.5 and gives 13.
static int Between(int min, int max, float share) { return int(std::ceil(engine::Lerp(float(min), float(max), share))); }

void RosterCar::GetBaseStatsAtLevel(int level, int& attack, int& defence, int& health) const
{
    // Set before the early return, so the caller gets zeros for a car without a definition.
    attack = defence = health = 0;
    if (!GetDefinition()) return;
    const float share = GetLevelDelta(level);
    attack = Between(m_carDef->m_attackStatScaleMin, m_carDef->m_attackStatScaleMax, share);
    defence = Between(m_carDef->m_defenceStatScaleMin, m_carDef->m_defenceStatScaleMax, share);
    health = Between(m_carDef->m_healthStatScaleMin, m_carDef->m_healthStatScaleMax, share);
}

float RosterCar::GetBuffFactor(eCarBuffType buffType) const
{
    // Open slots of the same kind add up: 0.1 and 0.15 make 0.25. The installed components aren't
    // consulted.
    float factor = 0;
    if (GetDefinition())
        for (size_t slot = 0; slot < m_carDef->m_buffSlots.size(); ++slot)
            if (m_carDef->m_buffSlots[slot].m_buffType == buffType && IsSlotUnlocked(int(slot)))
                factor += m_carDef->m_buffSlots[slot].StatAsDecimal();
    return factor;
}

int RosterCar::GetBuffedStat(int CarDefinition::* min, int CarDefinition::* max, eCarBuffType buff, int heroStat,
                             bool categoryMatches) const
{
    if (!GetDefinition()) return heroStat;
    const float factor = 1 + (categoryMatches ? GetBuffFactor(buff) : 0);
    // The car's own share is added unbuffed, and the two parts are rounded up separately. Halfway
    // from 100 to 200 with a buff of 0.25 and a hero's 300 that is 150 + 375 = 525; without a
    // matching category it is 150 + 300 = 450.
    return Between(*m_carDef.*min, *m_carDef.*max, GetLevelDelta()) + int(std::ceil(factor * float(heroStat)));
}

int RosterCar::GetBuffedAttackStat(int attackStat, bool categoryMatches) const
{
    return GetBuffedStat(&CarDefinition::m_attackStatScaleMin, &CarDefinition::m_attackStatScaleMax, eCarBuffType::Attack, attackStat,
                         categoryMatches);
}
int RosterCar::GetBuffedDefenceStat(int defenceStat, bool categoryMatches) const
{
    return GetBuffedStat(&CarDefinition::m_defenceStatScaleMin, &CarDefinition::m_defenceStatScaleMax, eCarBuffType::Defence, defenceStat,
                         categoryMatches);
}
int RosterCar::GetBuffedHealthStat(int healthStat, bool categoryMatches) const
{
    return GetBuffedStat(&CarDefinition::m_healthStatScaleMin, &CarDefinition::m_healthStatScaleMax, eCarBuffType::Health, healthStat,
                         categoryMatches);
}

int RosterCar::GetPowerAtLevel(int level) const { return GetDefinition() ? CarGrowth::GetPower(*m_carDef, level, m_level) : 0; }

std::shared_ptr<const CarParams::ComponentDefinition> RosterCar::GetComponentInSlot(int slot) const
{
    // A negative slot becomes a huge number by the cast, so this one comparison rejects it too.
    return size_t(slot) < m_buffSlots.size() ? CarParams::Instance()->GetCarComponentDef(m_buffSlots[size_t(slot)]) : nullptr;
}

std::optional<ResourceCollection> RosterCar::GetUpgradeCost() const
{
    // IsMaxLevel is true when there is no level table, so Levels() can be dereferenced below.
    if (IsMaxLevel() || !GetDefinition()) return {};
    return CarGrowth::GetCost(*m_carDef, *Levels(), m_level + 1);
}

bool RosterCar::CanAffordUpgrade() const
{
    const auto cost = GetUpgradeCost();
    // No cost means the top level or an unknown car, and neither can be upgraded.
    if (!cost || !PlayerData::GetResources()->CanAfford(*cost)) return false;
    const auto scrapyard = PlayerData::GetBase()->GetBuilding(eBuildingType::scrapyard, 0);
    return scrapyard && CarGrowth::IsAllowed(m_level, scrapyard->Level());
}

std::vector<ActorSpecial::Effect> RosterCar::GetSpecialEffects(std::string_view heroPreferredCategory) const
{
    std::vector<ActorSpecial::Effect> effects;
    if (!GetDefinition() || m_carDef->m_category != heroPreferredCategory) return effects;
    for (size_t slot = 0; slot < m_carDef->m_buffSlots.size(); ++slot) {
        const BuffSlotDefinition& definition = m_carDef->m_buffSlots[slot];
        if (definition.m_buffType != eCarBuffType::SpecialEffect || !IsSlotUnlocked(int(slot))) continue;
        effects.push_back(definition.m_specialEffect);
        // The chance belongs to the slot, so it is written over the one in the copied effect.
        effects.back().ActivationChance = definition.m_chance;
    }
    return effects;
}

std::string RosterCar::GetSpecialExplanation() const
{
    if (!GetDefinition()) return {};
    // Passing the car's own category makes the filter let through the effects of all open slots,
    // whoever drives.
    return ActorSpecial::GetSpecialExplanation(GetSpecialEffects(m_carDef->m_category), Localization::Get("TEXT_TheDriver"), true);
}

std::string RosterCar::GetSpecialExplanation(const HeroDefinition& heroDef) const
{
    // Here the hero's taste decides: when the category differs, the list of effects is empty.
    return ActorSpecial::GetSpecialExplanation(GetSpecialEffects(heroDef.m_prefCarCategory), heroDef.GetName(), true);
}

void RosterCar::_LevelUp()
{
    // The level goes up first, because the slot is looked for by the level just reached. Neither
    // the top level nor the price is checked here, so that is up to the caller.
    ++m_level;
    const auto levels = Levels();
    const int slot = GetDefinition() && levels ? CarGrowth::GetSlotOpenedAt(*m_carDef, *levels, m_level) : -1;
    if (slot >= 0) _InstallComponent(slot, m_carDef->m_buffSlots[size_t(slot)].m_componentId);
}

void RosterCar::_InstallComponent(int slotIndex, eResourceType componentId)
{
    if (slotIndex < 0) return;
    if (size_t(slotIndex) >= m_buffSlots.size()) m_buffSlots.resize(size_t(slotIndex) + 1); // those between read as empty
    m_buffSlots[size_t(slotIndex)] = componentId;
}
