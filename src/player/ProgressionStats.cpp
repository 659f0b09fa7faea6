// How far the player has come, as a record for those who balance the game.
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/roster/RosterData.h"
#include "report/Analytics.h"
#include "report/AnalyticsTracker.h"
#include "server/ServerTime.h"

using engine::Value;
using namespace PlayerData;

static Value NewRecord()
{
    const auto tracker = AnalyticsTracker::Instance();
    return tracker ? tracker->GetParamsDictionary() : Value::NewObject();
}

void PlayerDataRoot::SendProgressionStats() { SendProgressionStats("progression", {}, std::to_string(GetPlayerId()), "progression", true); }

void PlayerDataRoot::SendProgressionStats(std::string_view tableName, const Value& data, std::string_view documentId,
                                          std::string_view globalIndex, bool allProviders)
{
    const Value record = data.IsObject() ? data : NewRecord();
    GetProgressionStats(record);
    if (!documentId.empty()) record.Set("_doc_id", documentId);
    if (!globalIndex.empty()) record.Set("_global_index", globalIndex);
    Analytics::Log(tableName, record, allProviders ? Analytics::k_eAll : Analytics::k_eNone);
}

void PlayerDataRoot::OnSendProgressionStats(const std::string& json, TransactionLogic*)
{
    const Value record = NewRecord(), all = ZT::DictReader(json).GetHashtable();
    for (const auto [key, value] : all.Entries()) {
        if (key == "table_data") {
            for (const auto [name, inner] : value.Entries()) record.Set(name, inner);
        } else if (key != "table_name" && key != "doc_id" && key != "global_index" && key != "amplitude") {
            record.Set(key, value);
        }
    }
    SendProgressionStats(all["table_name"].ToText(), record, all["doc_id"].ToText(), all["global_index"].ToText(),
                         !all.Contains("amplitude") || all["amplitude"].ToBool());
}

void PlayerDataRoot::AddCampProgress(const Value& data) const
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const BaseData& base = *m_base;
    const auto& levels = BaseParams::Instance()->m_stronghold.m_levels;
    const size_t level = size_t(std::clamp(base.StrongholdLevel(), 0, int(levels.size()) - 1));
    const int allowed = levels.empty() ? 0 : levels[level]->m_maxBuildings[size_t(eBuildingType::training_camp)];
    const int built = base.GetNumBuildingsOfType(eBuildingType::training_camp, true);
    int heroes = 0, idle = allowed - built;
    double seconds = 0;
    for (const auto& building : base.GetBuildings(eBuildingType::training_camp)) {
        const auto& camp = static_cast<const TrainingCampData&>(*building);
        if (camp.IsTraining()) heroes += camp.NumTrainingSinceStart(), seconds += camp.GetTrainingFinishTime() - now;
        if (!camp.IsTraining() && !camp.IsResearching() && !base.IsUpgrading(camp)) ++idle;
    }
    data.Set("max_training_camp", base.GetMaxBuildingLevel(eBuildingType::training_camp));
    data.Set("max_num_training_camps", allowed);
    data.Set("built_training_camps", built);
    data.Set("available_training_plots", allowed - built);
    data.Set("heroes_training", heroes);
    data.Set("total_training_time", int64_t(std::clamp(seconds, 0., 1e15)));
    data.Set("idle_training_camps", idle);
}

void PlayerDataRoot::AddHeroProgress(const Value& data) const
{
    constexpr int TEAMS = 6;
    std::vector<int> powers;
    std::array<int, 5> rarities{};
    ResourceCollection needed;
    for (const auto& hero : m_roster->GetHeroes()) {
        powers.push_back(hero->GetPower());
        ++rarities[size_t(std::clamp(int(hero->GetRarity()), 0, 4))];
        const auto rarity = LevelingParams::Instance()->GetRarityDef(hero->GetRarity());
        if (hero->GetRarity() < eRarity::Epic || !rarity) continue;
        for (int ascension = std::max(hero->m_ascension, 0); ascension < rarity->GetMaxAscension(); ++ascension)
            needed.AddResources(rarity->GetAscensionCost(hero->GetElement(), ascension));
    }
    std::ranges::sort(powers, std::greater());
    powers.resize(std::max<size_t>(powers.size(), TEAMS * RosterData::MAX_TEAM_SIZE));
    for (int team = 0; team < TEAMS; ++team) {
        int power = 0;
        for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) power += powers[size_t(team * RosterData::MAX_TEAM_SIZE + place)];
        data.Set(fmt::format("team_{}", team), power);
    }
    for (size_t rarity = 0; rarity < rarities.size(); ++rarity) data.Set(fmt::format("rarity_{}", rarity + 1), rarities[rarity]);
    for (int item = int(eResourceType::a3_1); item <= int(eResourceType::a4_7); ++item)
        data.Set("req_" + engine::EnumText(eResourceType(item)), needed.GetResourceCost(eResourceType(item)));
}

void PlayerDataRoot::GetProgressionStats(const Value& data) const
try {
    const BaseData& base = *m_base;
    const float buildTime = base.GetTotalBaseBuildTime(), all = BaseParams::Instance()->TotalBaseBuildTime();
    data.Set("total_build_days", ZT::MathUtils::SecondsToDays(buildTime));
    data.Set("build_percentage", all > 0 ? buildTime / all : 0.f);
    data.Set("iron_farm_rate", base.GetMaxFarmRate(eResourceType::metal));
    data.Set("food_farm_rate", base.GetMaxFarmRate(eResourceType::cash));
    data.Set("metal_storage", base.GetMaxStorage(eResourceType::metal));
    data.Set("cash_storage", base.GetMaxStorage(eResourceType::cash));
    data.Set("stronghold", base.StrongholdLevel());
    AddCampProgress(data);
    AddHeroProgress(data);

    const MissionParams& missions = *MissionParams::Instance();
    if (!missions.m_missions.empty()) {
        const int mission = std::clamp(m_nextCampaignLevel, 0, int(missions.m_missions.size()) - 1);
        const CampaignMissionDefinition& definition = *missions.m_missions[size_t(mission)];
        data.Set("campaign", definition.m_campaignIndex);
        data.Set("district", definition.m_districtIndex);
        data.Set("mission", definition.m_missionIndex);
    }
    int xp = m_resources->GetResource(eResourceType::xp);
    const LevelingParams& leveling = *LevelingParams::Instance();
    for (int level = 0; level < std::min(m_level, int(leveling.m_maxXpPerPlayerLevel.size())); ++level) xp += leveling.GetMaxXp(level);
    data.Set("player_id", GetPlayerId());
    data.Set("player_level", m_level);
    data.Set("xp", xp);
    data.Set("play_time", std::floor(m_playTime / 60));
    data.Set("days_active", m_daysActive);
    data.Set("install_days", std::floor(GetTimeSinceInstall() / 86400));
    data.Set("vip", m_subscriptions->GetSubscriptionDays("vip"));
    data.Set("in_clan", m_clanData->IsPlayerInClan());
    data.Set("clan_id", m_clanData->GetClanId());
    const auto clan = m_clanData->GetPlayerClan();
    data.Set("hq_buff", clan ? clan->GetBuff(eClanBuffCategory::hq)->GetLevel() : -1);
    data.Set("titan_buff", clan ? clan->GetBuff(eClanBuffCategory::titan)->GetLevel() : -1);
} catch (const std::exception& exception) {
    Debug::LogErrorCat("Caught error in GetProgressionStats ", exception.what());
}
