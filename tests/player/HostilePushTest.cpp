#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "Player.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/PlayerTutorial.h"
#include "player/roster/RosterData.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "player/versus/PlayerRaidData.h"
#include "player/versus/WarData.h"
#include <fmt/ranges.h>
#include <gtest/gtest.h>

using engine::Value;

static const std::pair<const char*, const char*> PUSHES[] = {
    {"setRoster", R"({"capacity":0,"heroes":{"h1":{"d":"pepper","a":0,"x":0,"s":0}},"cars":{"c1":{"d":"pomelozest","l":0,"b":["c1_1"]}},
        "teams":{"1":["h1","","","",""],"def":"1","items":{"1":["","","",""]},"cars":{"1":["c1","","","",""]}}})"},
    {"updateRoster", R"({"heroes":{"h1":{"x":5}},"removed_heroes":["h2"],"cars":{"c1":{"l":1}},"removed_cars":[]})"},
    {"setPlayerBase",
     R"({"stronghold":[{"plot":0,"level":0}],"cash_farm":[{"plot":1,"level":0,"farm_ts":5.5}],"training_camp":[{"train_num":3,"train_level":0,"train_ts":5.5}],
        "forge":[{"level":1,"train_num":1,"train_level":2}],"scrapyard":[{"level":1}],"builders":[{"ts":5.5,"type":"cash_farm","index":0}],"training_research":[128]})"},
    {"updateBuilding", R"({"type":"cash_farm","index":0,"building":{"level":2}})"},
    {"updateBuilder", R"({"index":0,"builder":{"ts":7.5}})"},
    {"setPlayerResources", R"({"gems":500,"cash":1000,"xp":0,"campaign_fuel":7.5})"},
    {"logResourcesChanged", R"({"resources":[{"type":"cash","amount":-5,"balance":7},{"type":"gems","amount":5,"reason":"task"}]})"},
    {"setPlayerPermissions", R"({"chat_messages":1800000900})"},
    {"setPlayerLevel", R"({"level":0})"},
    {"setPlayerCampaign", R"({"campaign":3})"},
    {"setProgress", R"({"campaign_stars":[255],"star_chests_claimed":[7]})"},
    {"setPlayerTutorial", R"({"tutorial_bits":[255,255,255,224]})"},
    {"setAllSubscriptions", R"({"subscriptions":[{"type":"vip","days":3,"finish_time":9.5}]})"},
    {"setPlayerStats", R"({"hero_chest":{"color":"Red","count":3,"target":5},"cash_farmed":900,"achievements":{"hq_upg":2,"hero_lvl":1},
        "daily_tasks":{"expire_ts":1900000000,"tasks":[{"type":"earn_cash","target":5,"progress":3,"reward":{"cash":5}},
        {"type":"collect_farm_cash","target":5,"start":-3}],"complete_all":{"collected":true}}})"},
    {"setQuests", R"({"quests":[{"id":1,"def_id":"vault","start_time":5.5,"finish_time":1900000000.5},{"id":2,"progress":1}]})"},
    {"setQuestProgress", R"({"1":2})"},
    {"setHeroEquipment", R"({"items":{"e1":{"d":"gloves_rare","x":20,"a":1}},"slots":{"h1":["e1",""]}})"},
    {"setBlackMarket",
     R"({"blackmarket_store":{"slot_1:recruits:8":5},"blackmarket_ts":1800000100,"event_store":{"event_1:recruits:8":5},"event_ts":5,"event_id":"e"})"},
    {"setOffers", R"({"offers":[{"id":1,"def_id":"starter","start_time":5.5,"finish_time":1900000000,"stock":1,"district":-1}]})"},
    {"setHeroOfTheMonth", R"({"hero_id":"reef","offer_id":"o","finish_ts":1900000000,"screen_data":{"a":1}})"},
    {"setContextualEvent", R"({"id":"a","def_id":"b","finish_ts":1900000000,"title":"t"})"},
    {"setSummonEvent", R"({"def_id":"x","start_ts":5.5,"finish_ts":1900000000})"},
    {"setDailyReward", R"({"daily_reward":1,"daily_reward_ts":5.5})"},
    {"setPlayerRaidOpponent", R"({"opponent":{"name":"Bo","team":[{"d":"pepper"}],"cars":[{"d":"pomelozest"}],"car_ids":["c"]}})"},
    {"addPlayerRaidHistory", R"({"history":[{"attacker_id":5,"defender_id":-1,"ts":1800000005000,"points":3}]})"},
    {"setRaidLeaderboard", R"({"scores":[{"player_id":1,"score":9,"rank":0},{"player_id":2,"score":9,"rank":1}]})"},
    {"setClanData", R"({"clan_id":4,"name":"The Kerbs","members":[{"player_id":7,"n":"Ann","role":3}]})"},
    {"setClanMemberData", R"({"clan_id":4,"player_id":-1,"role":1,"n":"Bo"})"},
    {"setAllClanHelps",
     R"({"helps":[{"help_uid":"a","player_id":-1,"helpers":[7],"help_collects":1,"request":{"building_type":"forge","index":0}}]})"},
    {"setClanHelp", R"({"help_uid":"a","player_id":-1,"version":2,"ts":5.5,"helpers":[7,8],"help_collects":2})"},
    {"deleteClanHelp", R"({"help_uid":"a"})"},
    {"setClanBuffs", R"({"clan_id":4,"buffs":[{"category":"hq","lock":3,"expire_ts":1800090000,"level":2,"activate":5}]})"},
    {"setClanInvites", R"({"invites":[{"data":{"player_id":3,"response":7,"accepted":true}}]})"},
    {"setClanLeagueData", R"({"finish_time":1800090000,"player_clan":{"titan_points":5}})"},
    {"setTitanData",
     R"({"state":"ACTIVE","mode":"KILL_ALL","titan_id":"t","stages":[{"enemies":[{"health":5}]}],"scores":[{"pid":1,"d":4}]})"},
    {"addTitanAttack", R"({"titan":{"state":"WAIT"},"player_id":2,"score":{"pid":2,"d":6},"history":{"pid":2,"d":6,"t":5.5}})"},
    {"setWarData", R"({"state":"ACTIVE","result":"NOT_FINISHED","buff_index":0,"clan":{"clan_id":4,"start_ts":1799999000.5,"flipped":1,
        "players":[{"player_id":-1,"clan_id":4,"num_attacks":2,"score":5,"state_ts":5,"is_dead":true,
        "team":[{"i":"h1","d":"pepper","points":3,"max_health":50}],"cars":[{"i":"c1","d":"pomelozest"}]}]},"opponent_clan":{"clan_id":5},
        "used_heroes":{"h1":1}})"},
    {"updateWarPlayer", R"({"player_id":9,"clan_id":5,"team":[{"i":"h","d":"moss"}]})"},
    {"updateWarClan", R"({"clan_id":4,"flipped":3,"war_chest":5})"},
    {"addWarAttack", R"({"clan_id":5,"history":{"pid":9,"o":1,"p":12,"t":5.5}})"},
    {"removeWarPlayer", R"({"player_id":9,"clan_id":5})"},
    {"sendProgressionStats", R"({"table_name":"t","table_data":{"a":1}})"},
};

// Replaces, drops or garbles one value of the tree.
static void Damage(const Value& tree, engine::Random& random)
{
    const Value junk[] = {Value(),    Value(-1), Value(2147483647), Value(int64_t(1) << 62),  Value(1e308),
                          Value("?"), Value(""), Value(true),       Value::NewList({1, "x"}), Value::NewObject({{"a", 1}})};
    if (!tree.Size()) return;
    const size_t place = size_t(random.Range(0, int(tree.Size())));
    Value& chosen = tree.IsList() ? tree[place] : tree.Entries()[place].m_value;
    if (chosen.Size() && random.Value01() < 0.7f) return Damage(chosen, random);
    chosen = junk[random.Range(0, int(std::size(junk)))];
}

static void AskEverything()
{
    const RosterData& roster = *PlayerData::GetRoster();
    for (const auto& hero : roster.GetAllHeroes(RosterData::eSortOrder::POWER)) {
        hero->GetAttackStat(), hero->GetLevelString(), hero->GetSpecialExplanation(), hero->CanAffordAscend(),
            hero->GetFeederXpPower(eElement::Red);
        hero->GetTeamCost(), hero->GetAssetBundle(nullptr), hero->GetXpForLevel(3, hero->m_ascension);
    }
    for (const auto& car : roster.GetAllCars(RosterData::eSortOrder::NAME))
        car->GetPower(), car->GetUpgradeCost(), car->CanAffordUpgrade(), car->GetBuffedHealthStat(10, true), car->GetComponentInSlot(0),
            car->GetSpecialExplanation();
    roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT), roster.GetTeamPower(roster.GetAttackTeamId(RosterData::eAttackTeam::RAID)),
        roster.GetCapacity();
    BaseData& base = *PlayerData::GetBase();
    for (int type = 0; type < int(eResourceType::NUM); ++type) base.GetMaxStorage(eResourceType(type));
    for (const auto& building : base.GetAllBuildings()) {
        building->IsMaxUpgraded(), base.IsUpgrading(*building), building->CanUpgrade();
        double time = 0;
        if (const auto farm = std::dynamic_pointer_cast<FarmBuildingData>(building)) farm->GetCollectAmount(time), farm->GetTimeUntilFull();
        if (const auto camp = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(building))
            camp->GetTrainingFinishTime(), camp->NumTraining();
    }
    base.GetAvailablePlotCount(), base.GetNumFreeBuilders(), base.GetNextBuilderToFinish(), base.GetTotalBaseBuildTime(),
        base.GetFirstEmptyPlot();
    PlayerData::GetLevelUpProgress(), PlayerData::GetCampaignStars(2), PlayerData::GetSubscriptions()->HasActiveSub("vip");
    PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::campaign_fuel);
    PlayerData::Instance()->GetProgressionStats(Value::NewObject());
    for (const auto& item : PlayerData::GetHeroEquipment()->GetAllItems())
        item->GetEffectStat(), item->GetLevelString(), item->GetAscensionCost(eElement::Blue), item->GetFeederXpPower(eElement::Red),
            item->GetCashCostPerFeeder();
    PlayerData::GetBlackMarket()->HasUnseenItems();
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    raids.GetChestTier(), raids.HasUnseenRaids(), raids.IsLeaderboardValid();
    const PlayerClanData& clan = *PlayerData::GetClanData();
    clan.GetOwnRole(), clan.GetNextPlayerHelp(), clan.FindPlayerData(7);
    float wait = 0;
    clan.IsBuffEffectActive(eClanBuffCategory::hq, eClanBuffType::build_time), clan.GetBuffTitanFuel(wait), clan.LeagueData().IsValid();
    const TitanData& titan = clan.GetTitanData();
    float armour = 0, most = 0;
    titan.GetArmorBuff(armour, most);
    if (titan.m_modeData) titan.m_modeData->GetTotalRemainingHealth();
    PlayerOffers& offers = *PlayerData::GetOffers();
    offers.GetNextUnseenOffer(), offers.IsContextualEventActive(), offers.GetActiveSummonEvent(), offers.HasDailyRewardToCollect();
    PlayerStats& stats = *PlayerData::GetStats();
    for (const auto& achievement : stats.GetAchievements())
        achievement->GetName(), achievement->GetDescription(), achievement->GetProgressString(), achievement->GetProgressPercent();
    stats.GetNextGoal(), stats.GetNumAchievementsToCollect(), stats.OnCampaignMissionCompleted(1, 2147483647);
    PlayerData::GetResources()->_RewardResource(eResourceType::cash, 7);
    for (const auto& task : stats.m_dailyTasks.Tasks) task->GetItemData(), task->CanCollect();
    stats.m_dailyTasks.GetNumTasksReadyToCollect(), stats.UpdateTaskProgress(true);
    const PlayerEvents& events = *PlayerData::GetEvents();
    for (const auto& quest : events.GetQuests()) quest->GetName();
    events.GetNewQuestCount(), events.GetNextRareQuestTime(), events.GetOpenQuestDefinitions();
    WarData& war = PlayerData::GetClanData()->GetWarData();
    war.Update(), war.GetPlayerFuel(), war.UpdateAndGetPlayerWarTeam();
    for (WarData::WarClan* clan : {&war.PlayerWarClan, &war.OpponentWarClan}) {
        clan->GetScore(), clan->AcknowledgeFlip();
        for (const auto& player : clan->m_players) {
            player->Update(), player->GetTeamPower(), player->GetRemainingPoints();
            for (const auto& hero : player->m_team)
                if (hero) war.GetWarHeroCar(*hero), hero->GetPower();
        }
    }
}

TEST(Player, AnswersWhateverTheServerPushes)
{
    Player player;
    engine::Random random(7);
    for (int round = 0; round < 1500; ++round) {
        const auto& [command, json] = PUSHES[random.Range(0, int(std::size(PUSHES)))];
        const Value tree = engine::ReadJson(json);
        for (int i = random.Range(0, 3); i > 0; --i) Damage(tree, random);
        try {
            player.Push(command, engine::WriteJson(tree));
        } catch (const std::exception&) { // the transport logs it
        }
        EXPECT_NO_THROW(AskEverything()) << command << engine::WriteJson(tree);
        if (HasFailure()) break;
    }
}

// What the player would miss.
static std::string Belongings()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const PlayerResources& resources = *PlayerData::GetResources();
    const BaseData& base = *PlayerData::GetBase();
    const PlayerOffers& offers = *PlayerData::GetOffers();
    return fmt::format("{} {} {} {} {} {} {} {} {} {} {} {} {} {} {}", roster.GetHeroCount(), roster.GetCarCount(),
                       fmt::join(roster.GetTeamHeroes("1"), ","), roster.GetDefenseTeamId(), resources.GetResource(eResourceType::gems),
                       resources.GetResource(eResourceType::cash), base.GetAllBuildings().size(), base.GetBuilders().size(),
                       base.IsResearched(0, eResearchType::Training), PlayerData::GetStats()->m_dailyTasks.Tasks.size(),
                       PlayerData::GetEvents()->GetQuests().size(), PlayerData::GetHeroEquipment()->GetAllItems().size(),
                       bool(offers.GetOffer(1)), bool(offers.GetSummonEvent()), PlayerData::GetProgress()->GetStarChestLevel(3));
}

TEST(Player, KeepsAllWhenAPushCantBeRead)
{
    Player player;
    for (const auto& [command, json] : PUSHES) player.Push(command, json);
    const std::string before = Belongings();
    const auto push = [&](const char* command, const char* json) {
        try {
            player.Push(command, json);
        } catch (const std::exception&) { // the transport logs it
        }
        EXPECT_EQ(Belongings(), before) << command << " " << json;
    };
    for (const auto& [command, json] : PUSHES)
        for (const char* broken : {"", "null", "[]", R"({"heroes":{"h1")"}) push(command, broken);
    const std::pair<const char*, const char*> wrongKinds[] = {
        {"setRoster", R"({"heroes":{"h1":{"x":"?"}}})"},
        {"setRoster", R"({"heroes":{},"cars":{"c1":{"l":[]}}})"},
        {"setRoster", R"({"heroes":{},"teams":{"2":["h1"],"1":5}})"},
        {"setPlayerResources", R"({"gems":1,"cash":"lots"})"},
        {"setPlayerResources", R"({"gems":1,"raid_fuel":{}})"},
        {"setPlayerBase", R"({"cash_farm":[],"forge":[{"level":"?"}]})"},
        {"setPlayerBase", R"({"cash_farm":[],"builders":[{"ts":"soon"}]})"},
        {"setPlayerBase", R"({"cash_farm":[],"training_research":[0,"?"]})"},
        {"setPlayerStats", R"({"daily_tasks":{"tasks":[{"type":"earn_cash","target":"?"}]}})"},
        {"setQuests", R"({"quests":[{"id":"?"}]})"},
        {"setOffers", R"({"offers":[{"id":"?"}]})"},
        {"setSummonEvent", R"({"start_ts":"?"})"},
        {"setHeroEquipment", R"({"items":{"e1":{"x":"?"}}})"},
        {"setProgress", R"({"star_chests_claimed":["?"]})"},
    };
    for (const auto& [command, json] : wrongKinds) push(command, json);
}

TEST(Player, ABuildingThatCantBeReadIsIdle)
{
    Player player;
    player.Push("setPlayerBase", R"({"training_camp":[{"level":0}]})");
    EXPECT_ANY_THROW(player.Push("updateBuilding", R"({"type":"training_camp","building":{"research_level":99,"train_ts":"?"}})"));
    EXPECT_FALSE(PlayerData::GetBase()->GetBuilding<ResearchCraftingBuildingData>(eBuildingType::training_camp, 0)->IsResearching());
}
