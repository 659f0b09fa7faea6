// Missions: what it costs to go, and what those get who come back.
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/rules/Rules.h"
#include "rules/FuelTank.h"
#include "rules/MissionStars.h"
#include <fmt/format.h>

using engine::Value;

static constexpr const char* RESULTS = "mission.results"; // what the last battle has brought

struct FoundMission {
    std::shared_ptr<const CampaignMissionDefinition> m_definition;
    bool m_isSide = false;
};

static FoundMission Find(const std::string& id)
{
    const MissionParams& missions = *MissionParams::Instance();
    if (const auto mission = FindRow(missions.m_missions, &CampaignMissionDefinition::m_id, id)) return {mission, false};
    if (const auto mission = FindRow(missions.m_sideMissions, &SideMissionDefinition::m_id, id)) return {mission, true};
    throw Refusal("there is no mission " + id);
}

void SpendFuel(Call& call, eFuelType type, int units)
{
    const Value& resources = call.State()["resources"];
    const std::string fuel = engine::EnumText(type);
    const double timer = FuelTank::Of(type, call.Player().Level()).Spend(resources[fuel].ToDouble(), call.m_now, units);
    if (!call.IsOver(timer)) throw Refusal("the tank is too empty");
    resources.Set(fuel, timer);
    call.Push("updatePlayerResources", Value::NewObject({{fuel, timer}, {"update", true}}));
}

void StartBattle(Call& call, int fuel)
{
    SpendFuel(call, eFuelType::campaign_fuel, fuel);
    SetOut(call);
}

void SetOut(Call& call)
{
    call.State().Set("on_the_road", true);
    call.State().Set("was_towed", false);                              // see Login
    call.Push("clearDataBucket", Value::NewObject({{"id", RESULTS}})); // or what was won before would be promised again
}

bool ComeHome(Call& call)
{
    const bool isOnTheRoad = call.State()["on_the_road"].ToBool();
    call.State().Set("on_the_road", false);
    if (call.m_body["resent"].ToBool() && !isOnTheRoad) return false;
    DropLetter(call, TOWED_HOME); // it wasn't so after all
    return true;
}

bool EndBattle(Call& call)
{
    if (!ComeHome(call)) return false;
    for (const auto [item, spent] : call.m_body["items"].Entries())
        if (engine::ParseEnum<eResourceType>(item)) call.Player().Add(item, -std::max(spent.ToInt32(), 0));
    const int beaten = std::max(call.Number("enemies_killed"), 0);
    call.Player().Count("enemies_killed", beaten);
    const Value& colour = call.State()["chests"]["enemy_chest"]["color"];
    FillChest(call, "enemy_chest", colour.IsText() ? std::max(call.m_body["colors_killed"][colour.AsText()].ToInt32(), 0) : beaten);
    return true;
}

static void StartLevel(Call& call) { StartBattle(call, Find(call.Text("mission_name")).m_definition->m_fuelCost); }

static void QuitMission(Call& call)
{
    EndBattle(call);
    call.PushResources();
    call.PushCounters();
}

// Whole ones, and by chance one more for the fraction.
static int Whole(Call& call, float amount) { return int(amount) + int(call.Dice().Value01() < amount - std::floor(amount)); }

// What the player's bag held at the end. Without a battle it is as much as a usual one brings.
static float CashOf(Call& call, const MissionDefinition& mission)
{
    constexpr float MOST = 1.5f; // when every wave was a large one
    const Value& bag = call.m_body["resource_total"];
    return bag.IsNull() ? mission.m_cash : std::clamp(bag.ToFloat(), 0.f, mission.m_cash * MOST);
}

Value MissionRewards(Call& call, const MissionDefinition& mission)
{
    const Value rewards = Value::NewObject();
    for (const auto& [resource, amount] :
         {std::pair("cash", CashOf(call, mission)), std::pair("metal", mission.m_metal), std::pair("recruits", mission.m_recruits)})
        if (const int whole = Whole(call, amount)) rewards.Set(resource, whole);
    return rewards;
}

void ShowResults(Call& call, const Value& rewards, const Value& prize)
{
    const Value results = Value::NewObject({{"rewards", call.WithoutLost(rewards)},
                                            {"no_room", call.m_noRoom},
                                            {"hero_rewards", Value::NewObject()},
                                            {"new_hero_uids", Value::NewList()},
                                            {"new_car_uids", Value::NewList()}});
    if (!prize.IsNull()) results.Set("completion_rewards", prize);
    call.PushDataBucket(RESULTS, results);
}

// A place on the map as the table of items names it: "2-3" is the third district of the second chapter.
static std::pair<int, int> PlaceOf(const CampaignMissionDefinition& mission)
{
    const int first = MissionParams::Instance()->GetChapterFirstDistrict(mission.m_seasonIndex);
    return {mission.m_seasonIndex + 1, mission.m_districtIndex - first + 1};
}

// What a district doesn't have yet stays out, and what it has more of comes twice as often.
static int HowOften(const std::string& item, const CampaignMissionDefinition& mission)
{
    const auto resource = engine::ParseEnum<eResourceType>(item);
    const auto definition = resource ? ResourceParams::Instance()->GetItemDef(*resource) : nullptr;
    if (!definition) return 1;
    const auto here = PlaceOf(mission);
    std::pair<int, int> first;
    if (std::sscanf(definition->m_lootStartProvince.c_str(), "%d-%d", &first.first, &first.second) == 2 && here < first) return 0;
    return std::ranges::count(definition->m_lootCommonProvinces, fmt::format("{}-{}", here.first, here.second)) ? 2 : 1;
}

void AddTo(const Value& rewards, const Value& more)
{
    for (const auto [reward, amount] : more.Entries()) rewards.Set(reward, rewards[reward].ToInt32() + amount.ToInt32());
}

static Value CampaignRewards(Call& call, const CampaignMissionDefinition& mission)
{
    const Value rewards = MissionRewards(call, mission);
    AddTo(rewards, call.m_host.GetLoot().Draw(fmt::format("mission_{}", mission.m_seasonIndex + 1),
                                              [&](const std::string& item) { return HowOften(item, mission); }));
    return rewards;
}

static int StarsOf(Call& call, const CampaignMissionDefinition& mission)
{
    const auto isOfColour = [&](const Value& id) {
        const auto hero = HeroParams::Instance()->GetHeroDef(id.ToText());
        return hero && MissionStars::HasColour(*hero, mission.m_threeStarColour);
    };
    const auto used = call.m_body["heroes_used"].Items();
    int owned = 0;
    for (const auto [uid, hero] : call.Player().Heroes().Entries()) owned += isOfColour(hero["d"]);
    return MissionStars::GetWon(mission,
                                {int(used.size()), call.Number("heroes_alive"), int(std::ranges::count_if(used, isOfColour)), owned});
}

// The mission's own prize lies on the map until the player takes it there.
static Value SendPrize(Call& call, const CampaignMissionDefinition& mission)
{
    if (mission.m_completionRewardType.empty()) return {};
    const Value prize = Value::NewObject({{mission.m_completionRewardType, std::max(mission.m_completionRewardNum, 1)}});
    call.SendMail("mission:" + mission.m_id, mission.m_id, prize);
    return prize;
}

static void CompleteLevel(Call& call)
{
    const FoundMission found = Find(call.Text("mission_name"));
    const CampaignMissionDefinition& mission = *found.m_definition;
    Account& player = call.Player();
    if (!found.m_isSide && mission.m_campaignIndex > player.GetNumber("campaign")) throw Refusal("the road doesn't reach that far yet");
    if (!EndBattle(call)) return;
    player.Count("missions_lifetime", 1);
    Value rewards = Value::NewObject(), prize;
    if (call.m_body["won"].ToBool()) {
        rewards = CampaignRewards(call, mission);
        const Value& stars = call.State()["progress"][found.m_isSide ? "side_mission_stars" : "campaign_stars"];
        const int before = Account::Level(stars, mission.m_campaignIndex);
        Account::SetLevel(stars, mission.m_campaignIndex, std::max(before, StarsOf(call, mission)));
        player.Add("xp", mission.m_xp);
        player.Count("recruits_found", rewards["recruits"].ToInt32());
        call.Give(rewards);
        if (!found.m_isSide && player.GetNumber("campaign") == mission.m_campaignIndex) {
            player.SetNumber("campaign", mission.m_campaignIndex + 1);
            call.Push("setPlayerCampaign", Value::NewObject({{"campaign", mission.m_campaignIndex + 1}}));
        }
        call.PushProgress();
        if (!before) prize = SendPrize(call, mission);
    } else
        call.PushResources();
    call.PushCounters();
    ShowResults(call, rewards, prize);
}

static void AutoWinLevel(Call& call)
{
    const CampaignMissionDefinition& mission = *Find(call.Text("mission_name")).m_definition;
    const int count = std::max(call.Number("count"), 0);
    call.Player().Take("loot_tickets", count);
    const Value all = Value::NewObject();
    for (int i = 0; i < count; ++i) AddTo(all, CampaignRewards(call, mission));
    call.Player().Count("missions_lifetime", count);
    call.Player().Count("recruits_found", all["recruits"].ToInt32());
    call.Player().Add("xp", mission.m_xp * count);
    SpendFuel(call, eFuelType::campaign_fuel, mission.m_fuelCost * count);
    call.Give(all);
    call.PushCounters();
    ShowResults(call, all);
}

static int StarsIn(Call& call, int district)
{
    const Value& progress = call.State()["progress"];
    int stars = 0;
    for (const auto& mission : MissionParams::Instance()->m_missions)
        if (mission->m_districtIndex == district)
            stars += MissionStars::GetHeld(Account::Level(progress["campaign_stars"], mission->m_campaignIndex), mission->m_campaignIndex,
                                           call.Player().GetNumber("campaign"));
    for (const auto& mission : MissionParams::Instance()->m_sideMissions)
        if (mission->m_districtIndex == district) stars += Account::Level(progress["side_mission_stars"], mission->m_campaignIndex);
    return stars;
}

static void CollectStarChest(Call& call)
{
    const int district = call.Number("district_index");
    const auto& chests = MissionParams::Instance()->m_districtStarChests;
    const Value& claimed = call.State()["progress"]["star_chests_claimed"];
    const int opened = Account::Level(claimed, district);
    if (size_t(district) >= chests.size() || size_t(opened) >= chests[size_t(district)]->m_chests.size()) return call.PushProgress();
    const StarChest& chest = chests[size_t(district)]->m_chests[size_t(opened)];
    if (StarsIn(call, district) < chest.m_stars) return call.PushProgress();
    Account::SetLevel(claimed, district, opened + 1);
    call.PushProgress();
    call.SendMail(fmt::format("star_chest:{}:{}", district, opened), "chest_collect", call.m_host.GetLoot().Draw(chest.m_lootBucket));
}

static void UseFuelFlask(Call& call)
{
    const std::string flask = call.Text("flask_type");
    const auto type = engine::ParseEnum<eResourceType>(flask);
    const auto fuel = type ? GetFuelForFlask(*type) : std::nullopt;
    if (!fuel) throw Refusal("that is no flask");
    call.Player().Take(flask, 1);
    call.State()["resources"].Set(engine::EnumText(*fuel), 0.);
    call.PushResources();
}

const Rules& MissionRules()
{
    static const Rules RULES = {{"startLevel", StartLevel},     {"completeLevel", CompleteLevel},       {"quitMission", QuitMission},
                                {"autoWinLevel", AutoWinLevel}, {"collectStarChest", CollectStarChest}, {"useFuelFlask", UseFuelFlask}};
    return RULES;
}
