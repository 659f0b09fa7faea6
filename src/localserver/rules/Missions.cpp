// Missions: what it costs to go, and what those get who come back.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/Call.h"
#include <fmt/format.h>

using engine::Value;

struct FoundMission {
    std::shared_ptr<const CampaignMissionDefinition> m_definition;
    int m_index = 0;
    bool m_isSide = false;
};

static FoundMission Find(const std::string& id)
{
    const MissionParams& missions = *MissionParams::Instance();
    for (size_t i = 0; i < missions.m_missions.size(); ++i)
        if (missions.m_missions[i]->m_id == id) return {missions.m_missions[i], int(i), false};
    for (size_t i = 0; i < missions.m_sideMissions.size(); ++i)
        if (missions.m_sideMissions[i]->m_id == id) return {missions.m_sideMissions[i], int(i), true};
    throw std::runtime_error("there is no mission " + id);
}

// A fuel's timer is the moment at which it was empty.
static void SpendFuel(Call& call, std::string_view fuel, int cost, int max, float refill)
{
    const Value& resources = call.State()["resources"];
    const double fullAt = call.m_now - double(refill) * max;
    const double timer = std::max(resources[fuel].ToDouble(), fullAt) + double(refill) * cost;
    resources.Set(fuel, timer);
    call.Push("updatePlayerResources", Value::NewObject({{fuel, timer}, {"update", true}}));
}

static void SpendCampaignFuel(Call& call, int cost)
{
    SpendFuel(call, "campaign_fuel", cost, LevelingParams::Instance()->GetMaxCampaignFuel(call.Player().GetNumber("level")),
              EconomyParams::Instance()->m_campaignFuel);
}

static void StartLevel(Call& call) { SpendCampaignFuel(call, Find(call.Text("mission_name")).m_definition->m_fuelCost); }

static void SpendItems(Call& call) { call.Player().SpendClientCost(call.m_body["items"]); }

static void QuitMission(Call& call)
{
    SpendItems(call);
    call.PushResources();
}

// Whole ones, and by chance one more for the fraction.
static int Whole(Call& call, float amount) { return int(amount) + int(call.Dice().Value01() < amount - std::floor(amount)); }

// What a district doesn't have yet stays out, and what it has more of comes twice as often.
static int HowOften(const std::string& item, const CampaignMissionDefinition& mission)
{
    const auto resource = engine::ParseEnum<eResourceType>(item);
    const auto definition = resource ? ResourceParams::Instance()->GetItemDef(*resource) : nullptr;
    if (!definition) return 1;
    int chapter = 0, district = 0;
    if (std::sscanf(definition->m_lootStartProvince.c_str(), "%d-%d", &chapter, &district) == 2 &&
        std::pair(chapter, district) > std::pair(mission.m_seasonIndex + 1, mission.m_districtIndex + 1))
        return 0;
    const std::string here = fmt::format("{}-{}", mission.m_seasonIndex + 1, mission.m_districtIndex + 1);
    return std::ranges::count(definition->m_lootCommonProvinces, here) ? 2 : 1;
}

static ResourceCollection Rewards(Call& call, const CampaignMissionDefinition& mission)
{
    ResourceCollection rewards;
    const auto add = [&](eResourceType type, int amount) {
        if (amount > 0) rewards.AddResource(type, amount);
    };
    add(eResourceType::cash, Whole(call, mission.m_cash));
    add(eResourceType::metal, Whole(call, mission.m_metal));
    add(eResourceType::recruits, Whole(call, mission.m_recruits));
    rewards.AddResources(call.m_host.GetLoot().Draw(fmt::format("mission_{}", mission.m_seasonIndex + 1),
                                                    [&](const std::string& item) { return HowOften(item, mission); }));
    return rewards;
}

static void ShowResults(Call& call, const ResourceCollection& rewards)
{
    call.PushDataBucket("mission.results", Value::NewObject({{"rewards", ToValue(rewards)},
                                                             {"hero_rewards", Value::NewObject()},
                                                             {"new_hero_uids", Value::NewList()},
                                                             {"new_car_uids", Value::NewList()}}));
}

// One star for winning, one when every hero still stands, one for three heroes of the mission's colour.
static int StarsOf(const Call& call, const CampaignMissionDefinition& mission)
{
    const auto used = call.m_body["heroes_used"].Items();
    const int ofColour = int(std::ranges::count_if(used, [&](const Value& id) {
        const auto hero = HeroParams::Instance()->GetHeroDef(id.ToText());
        return hero && hero->m_element == mission.m_threeStarColour;
    }));
    return 1 + int(call.Number("heroes_alive") >= int(used.size())) + int(ofColour >= 3);
}

// The mission's own prize lies on the map, as mail, until the player takes it there.
static void SendPrize(Call& call, const CampaignMissionDefinition& mission)
{
    const std::string& type = mission.m_completionRewardType;
    const int count = std::max(mission.m_completionRewardNum, 1);
    if (type.empty() || type == "vip") return;
    const Value rewards = Value::NewObject({{type, count}});
    call.SendMail("mission:" + mission.m_id, mission.m_id, "CampaignRewardsScreen", rewards);
    const Value mail = call.State()["mail"][call.State()["mail"].Size() - 1];
    if (HeroParams::Instance()->GetHeroDef(type)) mail.Set("new_heroes", Value::NewList({Value(type)}));
    if (CarParams::Instance()->GetCarDef(type)) mail.Set("new_cars", Value::NewList({Value(type)}));
}

static void CountKills(Call& call)
{
    const Value chest = call.State()["chests"]["enemy_chest"];
    if (chest["ts"].ToDouble() <= 0)
        chest.Set("count", std::min(chest["count"].ToInt32() + std::max(call.Number("enemies_killed"), 0), chest["target"].ToInt32()));
    if (!call.State()["counters"].IsObject()) call.State().Set("counters", Value::NewObject());
    const Value& counters = call.State()["counters"];
    counters.Set("enemies_killed", counters["enemies_killed"].ToInt32() + std::max(call.Number("enemies_killed"), 0));
    counters.Set("missions_lifetime", counters["missions_lifetime"].ToInt32() + 1);
}

static void CompleteLevel(Call& call)
{
    const FoundMission found = Find(call.Text("mission_name"));
    const CampaignMissionDefinition& mission = *found.m_definition;
    Account& player = call.Player();
    SpendItems(call);
    CountKills(call);
    if (!call.m_body["won"].ToBool()) {
        ShowResults(call, {});
        call.PushResources();
        call.PushStats();
        return;
    }
    const ResourceCollection rewards = Rewards(call, mission);
    player.Add(rewards);
    player.Add("xp", mission.m_xp);
    const Value& stars = call.State()["progress"][found.m_isSide ? "side_mission_stars" : "campaign_stars"];
    Account::SetLevel(stars, found.m_index, std::max(Account::Level(stars, found.m_index), StarsOf(call, mission)));
    call.PushResources();
    if (!found.m_isSide && player.GetNumber("campaign") == found.m_index) {
        player.SetNumber("campaign", found.m_index + 1);
        call.Push("setPlayerCampaign", Value::NewObject({{"campaign", found.m_index + 1}}));
        SendPrize(call, mission);
    }
    call.PushProgress();
    call.PushStats();
    ShowResults(call, rewards);
}

static void AutoWinLevel(Call& call)
{
    const FoundMission found = Find(call.Text("mission_name"));
    const int count = std::clamp(call.Number("count"), 0, call.Player().Held("loot_tickets"));
    ResourceCollection all;
    for (int i = 0; i < count; ++i) all.AddResources(Rewards(call, *found.m_definition));
    call.Player().Add("loot_tickets", -count);
    call.Player().Add("xp", found.m_definition->m_xp * count);
    call.Player().Add(all);
    SpendCampaignFuel(call, found.m_definition->m_fuelCost * count);
    call.PushResources();
    ShowResults(call, all);
}

static void CollectStarChest(Call& call)
{
    const int district = call.Number("district_index");
    const auto& chests = MissionParams::Instance()->m_districtStarChests;
    const Value& claimed = call.State()["progress"]["star_chests_claimed"];
    const int level = Account::Level(claimed, district);
    if (size_t(district) >= chests.size() || size_t(level) >= chests[size_t(district)]->m_chests.size()) return;
    Account::SetLevel(claimed, district, level + 1);
    const ResourceCollection prize = call.m_host.GetLoot().Draw(chests[size_t(district)]->m_chests[size_t(level)].m_lootBucket);
    call.PushProgress();
    call.SendMail(fmt::format("star_chest:{}:{}", district, level), "chest_collect", "CampaignRewardsScreen", ToValue(prize));
}

static void UseFuelFlask(Call& call)
{
    const std::string flask = call.Text("flask_type");
    if (call.Player().Held(flask) <= 0 || !flask.ends_with("_flasks")) return call.PushResources();
    call.Player().Add(flask, -1);
    call.State()["resources"].Set(flask.substr(0, flask.size() - 7) + "_fuel", 0.);
    call.PushResources();
}

const Rules& MissionRules()
{
    static const Rules RULES = {{"startLevel", StartLevel},     {"completeLevel", CompleteLevel},       {"quitMission", QuitMission},
                                {"autoWinLevel", AutoWinLevel}, {"collectStarChest", CollectStarChest}, {"useFuelFlask", UseFuelFlask}};
    return RULES;
}
