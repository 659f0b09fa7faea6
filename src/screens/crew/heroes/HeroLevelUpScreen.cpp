#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "app/ads/AdvertManager.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "rules/Feeding.h"
#include "screens/crew/heroes/HeroLeveledUpScreen.h"
#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/XpBar.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::EnumText, engine::Value, ZT::Localization;

static RosterData& Roster() { return *PlayerData::GetRoster(); }

void HeroLevelUpScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_sortPopup->m_sortOrderchangedEvent.Add(this, &HeroLevelUpScreen::RefreshHeroList);
}

void HeroLevelUpScreen::OnTransitionInStarted()
{
    m_sortPopup->Refresh();
    if (const auto adverts = AdvertManager::Instance()) adverts->Precache(); // one may turn the wheel that follows
}

void HeroLevelUpScreen::Init(RosterData::HeroPtr heroData)
{
    const bool isAnother = !m_heroData || m_heroData->m_id != heroData->m_id;
    m_heroData = std::move(heroData);
    m_selectedHeroes.clear();
    const RosterHero& hero = *m_heroData;
    const HeroDefinition& definition = NeedRow(hero.GetDefinition(), hero.m_defId);
    m_willBeMaxLevel = hero.IsMaxLevel();
    const Value shown = Value::NewObject();
    HeroTile::Fill(shown, hero);
    HeroTile::Show(*m_dd, shown);
    m_dd->SetVariable("name", hero.GetName());
    m_dd->SetVariable("special_level", hero.m_specialSkillLevel + 1);
    m_dd->SetVariable("is_special_maxed", hero.IsMaxSpecialSkill());
    m_dd->SetVariable("special_name", definition.GetSpecialName());
    m_dd->SetVariable("special_image", definition.m_specialImage);
    m_dd->SetVariable("special_upgrade_chance", 0);
    m_dd->SetVariable("buff_special_upgrade_chance", 0);
    m_dd->SetVariable("attack", hero.GetAttackStat());
    m_dd->SetVariable("defense", hero.GetDefenceStat());
    m_dd->SetVariable("health", hero.GetHealthStat());
    m_dd->SetVariable("num_selected", 0);
    m_dd->SetVariable("feeders_are_selected", false);
    m_dd->SetVariable("can_afford", false);

    const XpBar bar(hero, hero.m_xp);
    m_xpDelta = m_targetXpDelta = float(bar.m_level) + bar.m_fill;
    m_dd->SetVariable("xp_max", bar.m_max);
    m_dd->SetVariable("xp", bar.m_xp);
    m_dd->SetVariable("xp_increase", 0);
    m_dd->SetVariable("training_xp_buff_enabled", false);
    m_dd->SetVariable("training_special_chance_buff_enabled", false);
    m_dd->SetVariable("same_color_feed_xp_bonus", LevelingParams::Instance()->m_xpFeedPowerSameColorBonus);
    ShowBar();
    ShowSeats();
    RefreshHeroList();
    if (isAnother) GetBelow<engine::ScrollView>(true)->SetNormalisedPosition({0, 1});
    m_canAfford = false;
}

// The list

bool HeroLevelUpScreen::IsSelected(const RosterData::HeroPtr& hero) const { return std::ranges::count(m_selectedHeroes, hero) > 0; }
bool HeroLevelUpScreen::IsHeroSelected(int index) const { return IsSelected(RosterHeroes.at(size_t(index))); }
HeroLevelUpScreen::eHeroState HeroLevelUpScreen::GetHeroState(int index) const { return FindState(RosterHeroes.at(size_t(index))); }

bool HeroLevelUpScreen::IsCapped() const { return m_willBeMaxLevel && (!m_heroData->IsMaxAscension() || m_heroData->IsMaxSpecialSkill()); }

std::optional<HeroLevelUpScreen::eHeroState> HeroLevelUpScreen::WhatKeeps(const RosterData::Hero& hero)
{
    if (!Roster().GetTeamString(hero.m_id).empty()) return eHeroState::IN_TEAM;
    const auto warPlayer = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    if (warPlayer && warPlayer->ContainsHero(hero.m_id)) return eHeroState::IN_WAR_TEAM;
    return Roster().IsLocked(hero) ? std::optional(eHeroState::LOCKED) : std::nullopt;
}

HeroLevelUpScreen::eHeroState HeroLevelUpScreen::FindState(const RosterData::HeroPtr& hero) const
{
    if (const auto kept = WhatKeeps(*hero)) return *kept;
    if (IsSelected(hero)) return eHeroState::SELECTED;
    if (m_selectedHeroes.size() >= MAX_FEEDERS) return eHeroState::MAX_FEEDERS;
    return IsCapped() ? eHeroState::MAX_LEVEL : eHeroState::AVAILABLE;
}

void HeroLevelUpScreen::RefreshHeroList()
{
    if (!m_heroData) return;
    RosterHeroes = Roster().GetAllHeroes(m_sortPopup->SortOrder);
    std::erase_if(RosterHeroes, [this](const RosterData::HeroPtr& hero) { return hero->m_id == m_heroData->m_id; });
    std::ranges::stable_partition(RosterHeroes, [](const RosterData::HeroPtr& hero) { return CanTeach(*hero); });
    std::erase_if(m_selectedHeroes, [](const RosterData::HeroPtr& hero) { return !Roster().IsInRoster(hero.get()); });
    m_heroDicts = Value::NewListFor(RosterHeroes.size());
    for (const RosterData::HeroPtr& hero : RosterHeroes) m_heroDicts.Add(Describe(hero));
    m_heroPopulator->Populate(m_heroDicts);
    ShowLesson();
}

// What can be done next: choose, go, or call somebody who could teach.
void HeroLevelUpScreen::ShowLesson()
{
    const bool isAnybodyFree = !RosterHeroes.empty() && CanTeach(*RosterHeroes.front()); // they come first
    m_dd->SetVariable("lesson", !m_selectedHeroes.empty() ? "GO" : isAnybodyFree ? "CHOOSE" : "NOBODY");
}

Value HeroLevelUpScreen::Describe(const RosterData::HeroPtr& hero) const
{
    const Value tile = Value::NewObject(24);
    HeroTile::Fill(tile, *hero);
    HeroTile::FillTrainer(tile, *hero);
    HeroTile::FillTeams(tile, Roster().GetTeamString(hero->m_id));
    tile.Set("index", int(m_heroDicts.Size()));
    tile.Set("id", hero->m_id);
    tile.Set("def_id", hero->m_defId);
    tile.Set("is_matching_color", hero->GetElement() == m_heroData->GetElement());
    tile.Set("feed_xp", hero->GetFeederXpPower(m_heroData->GetElement()));
    tile.Set("selected", IsSelected(hero));
    tile.Set("state", EnumText(FindState(hero)));
    return tile;
}

void HeroLevelUpScreen::OnHeroSelect(Dictionary dd)
{
    const std::string id = dd->GetString("id");
    const int index = dd->GetInt("index", -1);
    if (id.empty()) return Debug::LogError("Couldn't find id", this);
    if (index < 0) return Debug::LogError("Couldn't find index", this);
    const auto found = std::ranges::find(RosterHeroes, id, [](const auto& hero) { return hero->m_id; });
    if (found == RosterHeroes.end()) return;
    const eHeroState state = FindState(*found);
    if (state == eHeroState::SELECTED)
        std::erase(m_selectedHeroes, *found);
    else if (state == eHeroState::AVAILABLE)
        m_selectedHeroes.push_back(*found);
    else
        return;
    dd->SetVariable("selected", state == eHeroState::AVAILABLE);
    m_heroDicts[size_t(index)].Set("selected", state == eHeroState::AVAILABLE);
    ShowGains();
    ShowLesson();
    UpdateStates();
}

// What is chosen changes what the others can be.
void HeroLevelUpScreen::UpdateStates()
{
    for (size_t i = 0; i < RosterHeroes.size(); ++i) m_heroDicts[i].Set("state", EnumText(FindState(RosterHeroes[i])));
    m_heroPopulator->IterateActiveItems([this](int index, const engine::RectTransform& item) {
        item.Get<ZT::Variables>()->SetVariable("state", m_heroDicts[size_t(index)]["state"]);
    });
}

// What comes of it

static bool IsBuffActive(eClanBuffType buff) { return PlayerData::GetClanData()->IsBuffEffectActive(eClanBuffCategory::hq, buff); }

void HeroLevelUpScreen::ShowSeats()
{
    const Value seats = Value::NewListFor(MAX_FEEDERS);
    for (size_t i = 0; i < MAX_FEEDERS; ++i) {
        const bool isTaken = i < m_selectedHeroes.size();
        seats.Add(Value::NewObject({{"taken", isTaken}, {"def_id", isTaken ? m_selectedHeroes[i]->m_defId : ""}}));
    }
    m_dd->SetVariable("seats", seats);
}

void HeroLevelUpScreen::ShowGains()
{
    ShowSeats();
    const RosterHero& hero = *m_heroData;
    const int count = int(m_selectedHeroes.size());
    m_hasXpBuff = IsBuffActive(eClanBuffType::training_xp);
    m_hasSpecialChanceBuff = IsBuffActive(eClanBuffType::training_special_chance);
    m_dd->SetVariable("training_xp_buff_enabled", m_hasXpBuff && count > 0);
    m_dd->SetVariable("training_special_chance_buff_enabled", m_hasSpecialChanceBuff && count > 0);
    m_dd->SetVariable("num_selected", count);
    m_dd->SetVariable("feeders_are_selected", count > 0);
    const int cost = hero.GetCashCostPerFeeder() * count;
    m_canAfford = PlayerData::GetResources()->GetResource(eResourceType::cash) >= cost;
    m_dd->SetVariable("cost", cost);
    m_dd->SetVariable("can_afford", m_canAfford);

    const int xp = hero.m_xp + GetFeederXp(hero, m_selectedHeroes);
    const XpBar bar(hero, xp);
    m_willBeMaxLevel = hero.GetIsMaxLevelAtXp(xp);
    m_targetXpDelta = float(bar.m_level) + (m_willBeMaxLevel ? 0 : bar.m_fill);
    m_dd->SetVariable("level", m_willBeMaxLevel ? Localization::Get("TEXT_LevelMax") : std::to_string(bar.m_level + 1));
    m_dd->SetVariable("xp_max", bar.m_max);
    m_dd->SetVariable("xp", bar.m_xp);
    const int most = LevelingParams::Instance()->GetRarityDef(hero.GetRarity())->GetTotalXp(hero.m_ascension);
    m_dd->SetVariable("xp_increase", std::min(xp, most) - hero.m_xp);
    ShowChances(*m_dd, hero, m_selectedHeroes, m_hasXpBuff, m_hasSpecialChanceBuff);
}

void HeroLevelUpScreen::ShowChances(ZT::Variables& dd, const RosterData::Hero& hero, const RosterData::Heroes& feeders, bool hasXpBuff,
                                    bool hasSpecialChanceBuff)
{
    const ClanBuffParams& buffs = *ClanBuffParams::Instance();
    const int chance = GetSpecialIncreaseChance(hero, feeders), xp = GetFeederXp(hero, feeders);
    dd.SetVariable("special_upgrade_chance", std::clamp(chance, 0, 100));
    if (hasXpBuff) dd.SetVariable("buff_xp_delta", int(std::floor(buffs.m_trainingXp * float(xp))) - xp);
    const float better = hasSpecialChanceBuff ? buffs.m_trainingSpecialChance : 1;
    dd.SetVariable("buff_special_upgrade_chance", int(std::floor(better * float(chance))) - chance);
}

int HeroLevelUpScreen::GetFeederXp(const RosterData::Hero& hero, const RosterData::Heroes& feeders)
{
    int xp = 0;
    for (const auto& feeder : feeders) xp += feeder->GetFeederXpPower(hero.GetElement());
    return xp;
}

int HeroLevelUpScreen::GetSpecialIncreaseChance(const RosterData::Hero& hero, const RosterData::Heroes& feeders)
{
    Rows<HeroDefinition> definitions;
    for (const auto& feeder : feeders) definitions.push_back(feeder->GetDefinition());
    return Feeding::GetSpecialChance(NeedRow(hero.GetDefinition(), hero.m_defId), hero.m_ascension, hero.m_xp, definitions);
}

// The bar runs through whole levels on its way.
void HeroLevelUpScreen::Update()
{
    if (m_xpDelta == m_targetXpDelta) return;
    constexpr float NEAR_ENOUGH = 0.01f, PER_SECOND = 4;
    m_xpDelta = engine::Lerp(m_xpDelta, m_targetXpDelta, std::min(1.0f, engine::World::Current().DeltaTime() * PER_SECOND));
    if (std::abs(m_xpDelta - m_targetXpDelta) < NEAR_ENOUGH) m_xpDelta = m_targetXpDelta;
    ShowBar();
}

void HeroLevelUpScreen::ShowBar()
{
    const bool isFull = m_willBeMaxLevel && m_xpDelta == m_targetXpDelta;
    m_dd->SetVariable("xp_delta", isFull ? 1.0f : m_xpDelta - std::floor(m_xpDelta));
}

// Going on

void HeroLevelUpScreen::OnLevelUp()
{
    if (m_selectedHeroes.empty()) return;
    RosterData::Heroes valuable = m_selectedHeroes;
    std::erase_if(valuable, [](const auto& hero) {
        return (hero->GetRarity() <= eRarity::Uncommon || HeroTile::IsTrainer(*hero)) && hero->m_ascension <= 0;
    });
    if (valuable.empty()) return ConfirmLevelUp();
    const std::string name = ZT::ListExtensions::GetMax(valuable, [](const auto& hero) { return int(hero->GetRarity()); })->GetName();
    const int others = int(valuable.size()) - 1;
    const std::string message = others == 0   ? Localization::Format("TEXT_SpendRareHeroX", name)
                                : others == 1 ? Localization::Format("TEXT_SpendRareHeroXAndOneOther", name)
                                              : Localization::Format("TEXT_SpendRareHeroXAndYOthers", name, others);
    const auto answer = [this](bool isSure) {
        if (isSure) ConfirmLevelUp();
    };
    ConfirmationDialog::Instance()->Ask("TEXT_SpendRareHero_Title", message, "TEXT_Yes", "TEXT_No", "overlay", {this, answer});
}

void HeroLevelUpScreen::ConfirmLevelUp()
{
    ResourceCollection cost;
    cost.SetResource(eResourceType::cash, m_heroData->GetCashCostPerFeeder() * int(m_selectedHeroes.size()));
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::LEVELUP_HERO, cost, {this, &HeroLevelUpScreen::OnCanAfford}, true);
}

void HeroLevelUpScreen::OnCanAfford(bool canAfford)
{
    if (!canAfford) return;
    HeroLeveledUpScreen::Open(m_heroData, m_selectedHeroes, m_hasXpBuff, m_hasSpecialChanceBuff);
}

void HeroLevelUpScreen::OnCallSomebody() { ZT::SendFlowEvent("ON_SUMMON_SELECT"); }
void HeroLevelUpScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool HeroLevelUpScreen::g_described = engine::Describe<HeroLevelUpScreen>("HeroLevelUpScreen")
                                                .Set<&HeroLevelUpScreen::m_heroPopulator>("heroes")
                                                .Set<&HeroLevelUpScreen::m_sortPopup>("order")
                                                .On<&HeroLevelUpScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&HeroLevelUpScreen::OnHeroSelect>("OnHeroSelect")
                                                .On<&HeroLevelUpScreen::OnLevelUp>("OnLevelUp")
                                                .On<&HeroLevelUpScreen::OnCallSomebody>("OnCallSomebody")
                                                .On<&HeroLevelUpScreen::OnExitScreen>("OnExitScreen")
                                                .On<&HeroLevelUpScreen::OnExitScreen>("OnBackButton")
                                                .Requires<ZT::Variables>();
