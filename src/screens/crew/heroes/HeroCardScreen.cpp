#include "screens/crew/heroes/HeroCardScreen.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/items/EquipmentData.h"
#include "player/WhoPlays.h"
#include "screens/crew/heroes/AscendScreen.h"
#include "screens/crew/heroes/cars/CarLevelUpScreen.h"
#include "screens/crew/heroes/equipment/EquipmentAssignScreen.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/XpBar.h"
#include "screens/crew/summons/SummonRevealAction.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/UiUtils.h"
#include <fmt/ranges.h>

using engine::EnumText, ZT::Localization, ZT::UiUtils::LocaliseFormat;

static RosterData& Roster() { return *PlayerData::GetRoster(); }

void HeroCardScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_screen = Get<ZT::FEScreen>();
    if (PlayerData::Instance()) Roster().m_rosterUpdated.Add(this, &HeroCardScreen::Refresh);
}

static RosterData::CarPtr FindCarOfTeam(const RosterHero& hero)
{
    const auto team = Roster().GetTeam(Roster().GetFirstTeamIdContainingHero(hero.m_id));
    if (!team) return {};
    const auto place = size_t(std::ranges::find(team->m_heroes, hero.m_id) - team->m_heroes.begin());
    return place < team->m_cars.size() ? Roster().GetCar(team->m_cars[place]) : nullptr;
}

void HeroCardScreen::Init(RosterData::HeroPtr heroData, RosterData::CarPtr carData, eMode mode, bool carFirst)
{
    m_heroData = std::move(heroData);
    m_carData = std::move(carData);
    if (!m_carData && m_heroData && Roster().IsInRoster(m_heroData.get())) m_carData = FindCarOfTeam(*m_heroData);
    m_dd->SetVariable("view_only_mode", mode == eMode::VIEW_ONLY);
    m_dd->SetVariable("greeting", mode == eMode::VIEW_ONLY ? "SEEN" : "NONE");
    if (m_heroData)
        ShowHero();
    else if (m_carData)
        m_dd->SetVariable("color", EnumText(m_carData->GetElement()));
    if (m_carData) ShowCar();
    m_dd->SetVariable("place", TellPlace());
    m_refresh = false;
    if (!m_heroData && !m_carData) return;
    const eCardState together = carFirst ? eCardState::RIDE : eCardState::COMBINED;
    SetCardState(EnumText(!m_heroData ? eCardState::RIDE_ONLY : m_carData ? together : eCardState::HERO_ONLY));
}

// Of a hero without a car, or a car without a hero.
const char* HeroCardScreen::TellPlace() const
{
    if (m_carData) return Roster().GetTeamString(*m_carData).empty() ? "PARKED" : "DRIVEN";
    const auto isBetter = [this](const RosterData::HeroPtr& other) {
        return other->m_defId == m_heroData->m_defId && other->m_id != m_heroData->m_id && other->GetPower() >= m_heroData->GetPower();
    };
    const bool isOwn = m_heroData && Roster().IsInRoster(m_heroData.get());
    return isOwn && std::ranges::any_of(Roster().GetHeroes(), isBetter) ? "SECOND" : "ON_FOOT";
}

void HeroCardScreen::Greet(size_t others)
{
    m_dd->SetVariable("greeting", others > 0 ? "MORE" : "LAST");
    m_dd->SetVariable("num_waiting", others);
}

void HeroCardScreen::Refresh()
{
    if (m_dd->GetBool("view_only_mode")) return; // somebody else's, or as he was when he came
    m_refresh = true;
    if (!ZT::FEScreenManager::Instance()->IsScreenOnStack(m_screen.Get())) return;
    const eCardState view = m_cardState;
    OnTransitionInStarted();
    if (view == eCardState::HERO && m_carData) SetCardState(EnumText(view));
}

void HeroCardScreen::OnTransitionInStarted()
{
    if (!m_refresh) return;
    const auto hero = m_heroData ? Roster().GetHero(m_heroData->m_id) : nullptr;
    const auto car = m_carData ? Roster().GetCar(m_carData->m_id) : nullptr;
    if (hero || car) Init(hero, car, eMode::NORMAL, m_cardState == eCardState::RIDE); // who has left stays as he was seen last
}

// What stays the same in all views

void HeroCardScreen::ShowHero()
{
    const RosterHero& hero = *m_heroData;
    const HeroDefinition& definition = NeedRow(hero.GetDefinition(), hero.m_defId);
    const auto rarity = LevelingParams::Instance()->GetRarityDef(definition.m_rarity);
    const XpBar bar(hero, hero.m_xp);
    m_dd->SetVariable("max_ascension", rarity->GetMaxAscension() + 1);
    m_dd->SetVariable("ascension", hero.m_ascension + 1);
    m_dd->SetVariable("special_skill_level", hero.m_specialSkillLevel + 1);
    m_dd->SetVariable("color", EnumText(definition.m_element));
    m_dd->SetVariable("id", definition.m_id);
    m_dd->SetVariable("can_fight", hero.CanFight());
    m_dd->SetVariable("can_ascend", !hero.IsMaxAscension());
    m_dd->SetVariable("special_type", definition.GetSpecialName());
    m_dd->SetVariable("mana_speed_type", definition.m_manaSpeedDescription);
    m_dd->SetVariable("special_image", definition.m_specialImage);
    m_dd->SetVariable("hero_car_class", definition.m_prefCarCategory);
    m_dd->SetVariable("hero_stars", int(definition.m_rarity) + 1);
    m_dd->SetVariable("hero_name", hero.GetName());
    if (!hero.IsMaxAscension()) {
        m_dd->SetVariable("can_afford_ascend", hero.CanAffordAscend());
        m_dd->SetVariable("top_level", rarity->m_maxLevelPerAscension.at(size_t(hero.m_ascension)) + 1);
    }
    m_dd->SetVariable("xp_max", bar.m_max);
    m_dd->SetVariable("xp", bar.m_xp);
    m_dd->SetVariable("xp_delta", bar.m_fill);
    m_dd->SetVariable("can_level_up", !hero.IsMaxLevel() || (hero.IsMaxAscension() && !hero.IsMaxSpecialSkill()));
}

bool HeroCardScreen::IsCategoryMatched() const
{
    return !m_heroData || !m_carData || HeroTile::IsMatchingCategory(m_heroData.get(), m_carData.get());
}

void HeroCardScreen::ShowCar()
{
    const CarDefinition& definition = NeedRow(m_carData->GetDefinition(), m_carData->m_defId);
    int activeBuffs = 0;
    m_dd->SetVariable("car_id", definition.m_vehicleTemplate);
    m_dd->SetVariable("car_name", m_carData->GetName());
    m_dd->SetVariable("car_stars", int(definition.m_rarity) + 1);
    m_dd->SetVariable("car_class", definition.m_category);
    m_dd->SetVariable("car_level", m_carData->GetLevelString());
    m_dd->SetVariable("manufacturer", definition.m_manufacturer);
    m_dd->SetVariable("max_buffs", int(definition.m_buffSlots.size()));
    m_dd->SetVariable("hero_and_car_match_category", IsCategoryMatched());
    m_dd->SetVariable("car_special_desc", DescribeBuffs(activeBuffs));
    m_dd->SetVariable("active_buffs", activeBuffs);
    m_dd->SetVariable("can_afford_upgrade", m_carData->CanAffordUpgrade());
}

static std::string DescribeBuff(const BuffSlotDefinition& slot)
{
    if (slot.m_buffType != eCarBuffType::SpecialEffect)
        return fmt::format("+{}% {}", slot.m_statScale, Localization::Get("TEXT_CarBuff_" + std::string(EnumText(slot.m_buffType))));
    const ActorSpecial::Effect& effect = slot.m_specialEffect;
    const bool isBuff = effect.m_effect == ActorSpecial::eSpecialEffect::ApplyBuff;
    const std::string key = "TEXT_CarBuffSpecial_" + std::string(isBuff ? EnumText(effect.m_buff) : EnumText(effect.m_effect));
    return Localization::Format("TEXT_SpecialX_V2", slot.m_chance,
                                isBuff ? LocaliseFormat(key, effect.m_power, effect.m_turns) : LocaliseFormat(key, effect.m_power));
}

std::string HeroCardScreen::DescribeBuffs(int& activeBuffs) const
{
    std::vector<std::string> lines;
    const auto& slots = NeedRow(m_carData->GetDefinition(), m_carData->m_defId).m_buffSlots;
    for (size_t i = 0; i < slots.size(); ++i) {
        const bool isActive = m_carData->IsSlotUnlocked(int(i)) && IsCategoryMatched();
        activeBuffs += isActive;
        lines.push_back(Localization::Format(isActive ? "TEXT_ActiveCarBuffX_V2" : "TEXT_InactiveCarBuffX_V2", DescribeBuff(slots[i])));
    }
    return fmt::format("{}", fmt::join(lines, "\n"));
}

// The views

void HeroCardScreen::SetCardState(const std::string& cardState)
{
    m_cardState = engine::ParseEnum<eCardState>(cardState).value_or(m_cardState);
    if (m_cardState == eCardState::HERO && !m_carData) m_cardState = eCardState::HERO_ONLY;
    m_dd->SetVariable("card_state", cardState);
    if (IsAboutCar())
        ShowSubject(*m_carData, 0);
    else
        ShowSubject(*m_heroData, m_heroData->GetTeamCost());
    ShowStats();
    m_dd->SetVariable("next_step", WhatComesNext());
}

const char* HeroCardScreen::WhatComesNext() const
{
    if (IsAboutCar()) return "CAR";
    if (m_dd->GetBool("can_level_up")) return m_dd->GetBool("can_ascend") ? "LEVEL_UP" : "ONLY_LEVEL_UP";
    return m_heroData->IsMaxAscension() ? "NOTHING" : "ASCEND";
}

template <class T> void HeroCardScreen::ShowSubject(const T& subject, int teamCost)
{
    m_dd->SetVariable("stars", int(subject.GetRarity()) + 1);
    m_dd->SetVariable("level", subject.GetLevelString());
    m_dd->SetVariable("team_cost", teamCost);
    m_dd->SetVariable("in_roster", Roster().IsInRoster(&subject));
    m_dd->SetVariable("name", subject.GetName());
    m_dd->SetVariable("is_locked", Roster().IsLocked(subject));
}

void HeroCardScreen::ShowStats()
{
    int attack = 0, defence = 0, health = 0;
    if (m_heroData) {
        const auto worn = [this](EquipmentParams::eCategory category) { return int(EquipmentData::GetBonus(*m_heroData, category)); };
        attack = m_heroData->GetAttackStat() + worn(EquipmentParams::eCategory::Attack);
        defence = m_heroData->GetDefenceStat() + worn(EquipmentParams::eCategory::Defence);
        health = m_heroData->GetHealthStat() + worn(EquipmentParams::eCategory::Health);
    }
    const bool withCar = m_cardState == eCardState::COMBINED || IsAboutCar();
    if (withCar) {
        const int own = m_cardState == eCardState::RIDE; // it is told what the car adds
        const bool isMatched = m_heroData && IsCategoryMatched();
        attack = m_carData->GetBuffedAttackStat(attack, isMatched) - own * attack;
        defence = m_carData->GetBuffedDefenceStat(defence, isMatched) - own * defence;
        health = m_carData->GetBuffedHealthStat(health, isMatched) - own * health;
    }
    m_dd->SetVariable("power", (IsAboutCar() ? 0 : m_heroData->GetPower()) + (withCar ? m_carData->GetPower() : 0));
    m_dd->SetVariable("attack", attack);
    m_dd->SetVariable("defense", defence);
    m_dd->SetVariable("health", health);
    m_dd->SetVariable("special_desc", !IsAboutCar() ? m_heroData->GetSpecialExplanation()
                                      : m_heroData
                                          ? m_carData->GetSpecialExplanation(NeedRow(m_heroData->GetDefinition(), m_heroData->m_defId))
                                          : m_carData->GetSpecialExplanation());
    if (IsAboutCar()) return;
    const auto slots = PlayerData::GetHeroEquipment()->GetSlots(m_heroData->m_id);
    m_dd->SetVariable("is_dressed", std::ranges::any_of(slots, [](const std::string& item) {
                          return bool(PlayerData::GetHeroEquipment()->GetItem(item));
                      }));
    const HeroDefinition& definition = NeedRow(m_heroData->GetDefinition(), m_heroData->m_defId);
    m_dd->SetVariable("image_offset",
                      m_cardState == eCardState::COMBINED ? definition.m_heroCardCombinedOffset : definition.m_heroCardHeroOffset);
}

// What can be done

void HeroCardScreen::OnLevelUp()
{
    if (IsAboutCar())
        CarLevelUpScreen::Open(m_carData);
    else
        HeroLevelUpScreen::OpenBy("ON_LEVEL_UP", m_heroData);
}

void HeroCardScreen::OnAscend() { AscendScreen::Open(m_heroData); }

void HeroCardScreen::OnEquipment()
{
    if (!Roster().GetHero(m_heroData->m_id)) return; // he has left meanwhile
    m_refresh = true;
    EquipmentAssignScreen::Open(m_heroData->m_id, Roster().GetFirstTeamIdContainingHero(m_heroData->m_id));
}

void HeroCardScreen::ToggleLocked()
{
    IsAboutCar() ? Roster().ToggleLocked(*m_carData) : Roster().ToggleLocked(*m_heroData);
    m_dd->SetVariable("is_locked", IsAboutCar() ? Roster().IsLocked(*m_carData) : Roster().IsLocked(*m_heroData));
}

void HeroCardScreen::OnExitScreen()
{
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::SendFlowEvent("ON_BACK", m_screen->StackName());
}

void HeroCardScreen::OnSkipOthers()
{
    Match3::SummonRevealAction::AddHeroes({});
    OnExitScreen();
}

const bool HeroCardScreen::g_described = engine::Describe<HeroCardScreen>("HeroCardScreen")
                                             .On<&HeroCardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&HeroCardScreen::SetCardState>("SetCardState")
                                             .On<&HeroCardScreen::OnExitScreen>("OnExitScreen")
                                             .On<&HeroCardScreen::OnExitScreen>("OnBackButton")
                                             .On<&HeroCardScreen::OnSkipOthers>("OnSkipOthers")
                                             .On<&HeroCardScreen::OnLevelUp>("OnLevelUp")
                                             .On<&HeroCardScreen::OnAscend>("OnAscend")
                                             .On<&HeroCardScreen::OnEquipment>("OnEquipment")
                                             .On<&HeroCardScreen::ToggleLocked>("ToggleLocked")
                                             .Requires<ZT::Variables>();
