#include "battle/actors/M3PlayerTeam.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/missions/BattleItemParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterData.h"
#include "player/roster/RosterHero.h"
#include "player/versus/WarData.h"

void M3PlayerTeam::EquippedBattleItem::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("spend", m_spent);
}

void M3PlayerTeam::Init(const std::vector<std::string>& heroIds, const std::vector<std::string>& carIds,
                        const std::vector<eResourceType>& battleItems)
{
    const RosterData& roster = *PlayerData::GetRoster();
    Heroes.clear();
    for (size_t i = 0; i < heroIds.size(); ++i)
        if (auto hero = roster.GetHero(heroIds[i]); hero && hero->GetDefinition()) {
            auto car = i < carIds.size() ? roster.GetCar(carIds[i]) : nullptr;
            Heroes.push_back(std::make_shared<HeroData>(std::move(hero), std::move(car), eActorVisual::HERO_CARD, 1, 1));
        }
    InitBattleItems(battleItems);
}

void M3PlayerTeam::Init(const RosterHeroes& heroes, const RosterCars& cars, const std::vector<eResourceType>& battleItems)
{
    Heroes = GenerateHeroTeam(heroes, cars, eActorVisual::HERO_CARD, 1, 1);
    Enemies.clear();
    InitBattleItems(battleItems);
}

void M3PlayerTeam::InitEnemies(const RosterHeroes& heroes, const RosterCars& cars)
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    Enemies = GenerateHeroTeam(heroes, cars, eActorVisual::ENEMY_VEHICLE, tweaks.m_raidDefenceTeamAttackMultiplier,
                               tweaks.m_raidDefenceTeamDefenceMultiplier);
}

// Who was hurt in an earlier attack begins hurt.
void M3PlayerTeam::InitEnemies(const std::vector<std::shared_ptr<WarData::WarTeamHero>>& warHeroes, const RosterCars& warCars)
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    Enemies = GenerateHeroTeam({warHeroes.begin(), warHeroes.end()}, warCars, eActorVisual::ENEMY_VEHICLE,
                               tweaks.m_warDefenceTeamAttackMultiplier, tweaks.m_warDefenceTeamDefenceMultiplier);
    for (size_t i = 0; i < Enemies.size(); ++i) {
        if (!Enemies[i]) continue;
        Enemies[i]->Health = float(warHeroes[i]->Health());
        Enemies[i]->OverrideHealthStat(warHeroes[i]->m_maxHealth);
    }
}

M3PlayerTeam::HeroTeam M3PlayerTeam::GenerateHeroTeam(const RosterHeroes& heroes, const RosterCars& cars, eActorVisual visualType,
                                                      float attackMultiplier, float defenceMultiplier) const
{
    HeroTeam team;
    for (size_t i = 0; i < heroes.size(); ++i) {
        const bool isEmpty = !heroes[i] || !heroes[i]->GetDefinition(); // also who isn't known any more
        team.push_back(isEmpty ? nullptr
                               : std::make_shared<HeroData>(heroes[i], i < cars.size() ? cars[i] : nullptr, visualType, attackMultiplier,
                                                            defenceMultiplier));
    }
    return team;
}

void M3PlayerTeam::InitBattleItems(const std::vector<eResourceType>& battleItems)
{
    BattleItems = {};
    for (size_t i = 0; i < std::min(BattleItems.size(), battleItems.size()); ++i) {
        const eResourceType id = battleItems[i];
        if (id == eResourceType::NUM) continue;
        const int owned = PlayerData::GetResources()->GetResource(id);
        const auto definition = FindRow(BattleItemParams::Instance()->m_items, &BattleItemParams::BattleItemDefinition::m_id, id);
        if (owned > 0 && definition) BattleItems[i] = {id, std::min(owned, definition->m_maxIngame)};
    }
}

void M3PlayerTeam::LoadRequiredAssetBundles() const
{
    AssetKeys keys{ActorKey("GunAttackCar"), ActorKey("HeroVehicles/DefaultVehicle")};
    for (const HeroTeam* team : {&Heroes, &Enemies})
        for (const auto& hero : *team)
            if (hero) keys.insert(hero->Hero->GetAssetBundle(hero->Car.get()));
    keys.erase("");
    for (const std::string& key : keys) TableHooks::Current().m_requestTemplate(key);
}

const bool M3PlayerTeam::g_described = engine::Describe<M3PlayerTeam>("M3PlayerTeam");
