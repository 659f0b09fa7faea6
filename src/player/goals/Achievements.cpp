// All achievements, each with what it counts. Levels are shown from 1 on, so progress and target of a level are one more than the tables say.
#include "foundation/serialiser/DictWriter.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/base/BaseData.h"
#include "player/goals/PlayerStats.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "rules/XpClimb.h"

using engine::EnumText, ZT::Localization;
using enum AchievementParams::eAchievementId;

namespace {

class BuildingAchievement : public SimpleTargetAchievement {
public:
    explicit BuildingAchievement(eAchievementId id) : SimpleTargetAchievement(id), m_buildingType(WhatCounts::GetMeasure(id).m_building) {}

protected:
    std::string BuildingName() const { return Localization::Get("TEXT_" + EnumText(m_buildingType)); }
    const eBuildingType m_buildingType;
};

class BuildingUpgradeAchievement : public BuildingAchievement {
public:
    using BuildingAchievement::BuildingAchievement;
    int GetProgress() const override { return PlayerData::GetBase()->GetMaxBuildingLevel(m_buildingType) + 1; }
    int GetTarget() const override { return BuildingAchievement::GetTarget() + 1; }
    std::string GetDescription() const override
    {
        return Localization::Format("TEXT_AchievementDesc_UpgradeBuildingXToY", BuildingName(), GetTarget());
    }
};

class BuildingNumberAchievement : public BuildingAchievement {
public:
    using BuildingAchievement::BuildingAchievement;
    int GetProgress() const override { return PlayerData::GetBase()->GetNumBuildingsOfType(m_buildingType, false); }
    std::string GetDescription() const override
    {
        if (GetTarget() < 2) return Localization::Format("TEXT_AchievementDesc_BuildOneOfYBuilding", BuildingName());
        return Localization::Format("TEXT_AchievementDesc_BuildXOfYBuildings", GetTarget(), BuildingName());
    }
};

int GetTrainedLevel(const RosterHero& hero)
{
    const auto rarity = LevelingParams::Instance()->GetRarityDef(hero.GetRarity());
    return rarity ? XpClimb::GetHighestLevel(*rarity, hero.m_ascension, hero.m_xp) : 0;
}
int GetAscension(const RosterHero& hero) { return hero.m_ascension; }

// Follows the best hero by some measure, of which a new one has 0.
template <AchievementParams::eAchievementId id, int (*measure)(const RosterHero&)>
class BestHeroAchievement : public SimpleTargetAchievement {
public:
    BestHeroAchievement() : SimpleTargetAchievement(id) {}
    int GetProgress() const override { return FindBestHero().first + 1; }
    int GetTarget() const override { return SimpleTargetAchievement::GetTarget() + 1; }
    void AddLogicData(ZT::DictWriter& writer) override { writer.Serialise("hero_id", FindBestHero().second); }

private:
    static std::pair<int, std::string> FindBestHero()
    {
        std::pair<int, std::string> best;
        for (const auto& hero : PlayerData::GetRoster()->GetHeroes())
            if (const int value = measure(*hero); value > best.first) best = {value, hero->m_id};
        return best;
    }
};
using HeroLevelAchievement = BestHeroAchievement<hero_lvl, GetTrainedLevel>;
using HeroAscentionAchievement = BestHeroAchievement<hero_asc, GetAscension>;

// Follows a number of PlayerStats.
template <AchievementParams::eAchievementId id> class CounterAchievement : public SimpleTargetAchievement {
public:
    CounterAchievement() : SimpleTargetAchievement(id) {}
    int GetProgress() const override { return PlayerData::GetStats()->Count(WhatCounts::GetMeasure(id).m_counter); }
};
using HeroesSummonedAchievement = CounterAchievement<hero_sum>;
using HeroesTrainedAchievement = CounterAchievement<hero_train>;
using RecruitsCollectedAchievement = CounterAchievement<rec_col>;
using CashCollectedAchievement = CounterAchievement<cash_col>;
using MetalCollectedAchievement = CounterAchievement<metal_col>;
using RaidsWonAchievement = CounterAchievement<raids_won>;
using ClanHelpAchievement = CounterAchievement<clan_helps>;

class CampaignProgress : public SimpleTargetAchievement {
public:
    CampaignProgress() : SimpleTargetAchievement(campaign_prog) {}
    int GetProgress() const override { return PlayerData::GetNextCampaignLevel(); }
    std::string GetDescription() const override { return Localization::Format("TEXT_AchievementDesc_campaign_prog", GetTarget()); }
};

}

std::vector<std::shared_ptr<Achievement>> Achievement::MakeAll()
{
    using Upgrade = BuildingUpgradeAchievement;
    using Number = BuildingNumberAchievement;
    return {
        std::make_shared<Upgrade>(hq_upg),
        std::make_shared<HeroLevelAchievement>(),
        std::make_shared<HeroAscentionAchievement>(),
        std::make_shared<HeroesSummonedAchievement>(),
        std::make_shared<HeroesTrainedAchievement>(),
        std::make_shared<Number>(train_num),
        std::make_shared<Upgrade>(train_upg),
        std::make_shared<Number>(rec_num),
        std::make_shared<Upgrade>(rec_upg),
        std::make_shared<RecruitsCollectedAchievement>(),
        std::make_shared<Number>(cashf_num),
        std::make_shared<Upgrade>(cashf_upg),
        std::make_shared<Upgrade>(cashs_upg),
        std::make_shared<CashCollectedAchievement>(),
        std::make_shared<Number>(metalf_num),
        std::make_shared<Upgrade>(metalf_upg),
        std::make_shared<Number>(metals_num),
        std::make_shared<Upgrade>(metals_upg),
        std::make_shared<MetalCollectedAchievement>(),
        std::make_shared<RaidsWonAchievement>(),
        std::make_shared<ClanHelpAchievement>(),
        std::make_shared<CampaignProgress>(),
    };
}
