#pragma once
// Who goes into a battle, and with which items: the player's heroes, and in raids and wars those of somebody else.
#include "battle/actors/BattleActorData.h"
#include "foundation/scene/SceneSingleton.h"
#include "player/versus/WarPlayer.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class M3PlayerTeam : public ZT::SceneSingleton<M3PlayerTeam> {
public:
    using BattleActorData = ::BattleActorData;
    using HeroData = BattleHeroData;
    using EnemyData = BattleEnemyData;
    using SpecialVisual = ::SpecialVisual;
    using HeroTeam = std::vector<std::shared_ptr<HeroData>>; // by place; an empty one is none
    using RosterHeroes = std::vector<std::shared_ptr<RosterHero>>;
    using RosterCars = std::vector<std::shared_ptr<RosterCar>>;

    struct EquippedBattleItem {
        eResourceType m_id = eResourceType::NUM; // NUM: an empty slot
        int m_count = 0;                         // may be used in this battle
        int m_spent = 0;
        int m_lastTurnUsed = -1;

        bool IsLeft() const { return m_id != eResourceType::NUM && m_spent < m_count; }
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    std::array<EquippedBattleItem, 4> BattleItems;
    HeroTeam Heroes;
    HeroTeam Enemies; // empty but for raids and wars

    void Init(const std::vector<std::string>& heroIds, const std::vector<std::string>& carIds,
              const std::vector<eResourceType>& battleItems); // of the player's roster; whoever isn't there is left out
    void Init(const RosterHeroes& heroes, const RosterCars& cars, const std::vector<eResourceType>& battleItems = {});
    void InitEnemies(const RosterHeroes& heroes, const RosterCars& cars);                                    // of a raid
    void InitEnemies(const std::vector<std::shared_ptr<WarTeamHero>>& warHeroes, const RosterCars& warCars); // of a war
    void ClearEnemies() { Enemies.clear(); }
    void InitBattleItems(const std::vector<eResourceType>& battleItems);
    HeroTeam GenerateHeroTeam(const RosterHeroes& heroes, const RosterCars& cars, eActorVisual visualType, float attackMultiplier,
                              float defenceMultiplier) const;
    void LoadRequiredAssetBundles() const; // asks for the vehicles of all who fight

private:
    static const bool g_described;
};
