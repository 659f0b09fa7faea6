// What the server does for a player's requests, without a game on the other side.
#include "Asker.h"
#include "engine/storage/Files.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "gamedata/shop/IapParams.h"
#include "localserver/Call.h"
#include "localserver/Listener.h"
#include <ranges>
#include <sys/wait.h>
#include <unistd.h>

using engine::Value;

static constexpr double HOUR = 3600, DAY = 24 * HOUR;

TEST_F(LocalServerRules, LogsInWhoeverHasTheKey)
{
    const Value key = m_player.Pushed("setSecretKey")["secretkey"];
    EXPECT_EQ(m_player.m_order[0], "setSecretKey");
    EXPECT_EQ(m_player.m_order[1], "setAuthToken");
    EXPECT_EQ(m_player.Pushed("setRoster")["heroes"].Size(), 9u);
    const std::pair<std::string, const char*> cases[] = {
        {key.ToText(), "SUCCESS"}, {"1:guessed", "INVALID_SECRET_KEY"}, {"77:none", "ACCOUNT_NOT_FOUND"}, {"../1", "ACCOUNT_NOT_FOUND"}};
    for (const auto& [shown, status] : cases) {
        EXPECT_EQ(m_player.Ask("login", Object({{"secretkey", shown}})), 200);
        EXPECT_EQ(m_player.Pushed("login")["status"].AsText(), status) << shown;
    }
    m_player.m_pushed["setAuthToken"].Set("authtoken", "guessed");
    EXPECT_EQ(m_player.Ask("fetchMail"), 401);
}

TEST_F(LocalServerRules, GivesMoreStarsToWhomNobodyFellAndWhoHasTheColour)
{
    const Value first = Value::NewList({"pepper", "moss", "nan", "luna", "bea"});
    m_player.Known().SetNumber("campaign", 30);
    const auto stars = [&](const char* mission, const Value& crew, int alive = 5) { // both ask for blue ones
        m_player.Known().State()["resources"].Set("campaign_fuel", 0);
        m_player.Ask("startLevel", Object({{"mission_name", mission}}));
        EXPECT_EQ(m_player.Win(mission, crew, alive), 200);
        return Account::Level(m_player.Known().State()["progress"]["campaign_stars"], mission == std::string_view("Docks_1") ? 0 : 22);
    };
    m_player.Known().AddHero("undertow");
    EXPECT_EQ(stars("Docks_1", first, 4), 1);
    EXPECT_EQ(stars("Docks_1", Value::NewList({"pepper", "moss", "luna", "bea"})), 2);
    EXPECT_EQ(stars("Tramway_5", first), 2) << "one blue hero has stayed at home";
    EXPECT_EQ(stars("Tramway_5", Value::NewList({"pepper", "moss", "nan", "luna", "undertow"})), 3);
    EXPECT_EQ(stars("Docks_1", first), 3) << "a beginner needs every colour";
}

TEST_F(LocalServerRules, TellsWhatWasEarnedSpentAndPlayed)
{
    constexpr double MINUTE = 60;
    const auto wait = [&](double seconds) { m_outer.Step(seconds), m_player.Ask("fetchMail"); };
    m_player.Ask("buyResource", Object({{"resource_type", "cash"}, {"gems", 5}}));
    const Value changes = m_player.Pushed("logResourcesChanged")["resources"], account = m_player.Known().State()["resources"];
    ASSERT_EQ(changes.Size(), 2u);
    const auto change = [&](const char* type, int amount) {
        return Object({{"type", type}, {"amount", amount}, {"reason", "buyResource"}, {"balance", account[type]}});
    };
    EXPECT_EQ(engine::WriteJson(changes),
              engine::WriteJson(Value::NewList({change("gems", -5), change("cash", account["cash"].ToInt32() - 600)})));

    const Value& played = m_player.Pushed("setActiveTime");
    for (const double silence : {2 * MINUTE, 3 * MINUTE, HOUR, MINUTE}) wait(silence);
    EXPECT_EQ(played["play_time"], Value(6 * MINUTE)) << "an hour without a request is a pause";
    EXPECT_EQ(played["days_active"], Value(1));
    wait(2 * DAY);
    EXPECT_EQ(m_player.Pushed("setActiveTime")["days_active"], Value(2));
}

// Each mission on the way behind has one at least, as the map shows it.
TEST_F(LocalServerRules, StarChestsCountWhatTheMapShows)
{
    const Value district = Object({{"district_index", 0}});
    const auto opened = [&] { return Account::Level(m_player.Known().State()["progress"]["star_chests_claimed"], 0); };
    m_player.Known().SetNumber("campaign", 5);
    m_player.Ask("collectStarChest", district.Copy());
    EXPECT_EQ(opened(), 0) << "five stars of six";
    Account::SetLevel(m_player.Known().State()["progress"]["campaign_stars"], 0, 2);
    m_player.Ask("collectStarChest", district.Copy());
    EXPECT_EQ(opened(), 1);
}

TEST_F(LocalServerRules, CarriesOutNothingTwiceAndNothingByHalves)
{
    const Value create = Object({{"nonce", 98}});
    for (int i = 0; i < 2; ++i) EXPECT_EQ(m_player.Send("createAccount", engine::WriteJson(create)), 200);
    EXPECT_EQ(m_player.Pushed("setAuthToken")["player_id"], Value(2));
    const auto cash = m_player.Held("cash");
    const Value& session = m_player.Pushed("setAuthToken");
    const Value buy = Object({{"resource_type", "cash"}, {"gems", 10}, {"nonce", 99}});
    for (const char* key : {"player_id", "authtoken"}) buy.Set(key, session[key]);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(m_player.Send("buyResource", engine::WriteJson(buy)), 200); // the first answer got lost
    EXPECT_EQ(m_player.Held("gems"), 40);
    EXPECT_EQ(m_player.Held("cash"), cash + 1200);

    const Value before = m_player.Known().State().Copy();
    const std::pair<const char*, Value> refused[] = {
        {"buyResource", Object({{"resource_type", "cash"}, {"gems", 41}})},
        {"buyResource", Object({{"resource_type", "cash"}, {"gems", -5}})},
        {"summonHero", Object({{"summon_id", "summon_epic_car"}, {"num_summons", 10}, {"cost_type", "PAID"}})},
        {"createBuilding", Object({{"building_type", "cash_store"}, {"plot_index", 1}})}, // something stands there
        {"createBuilding", Object({{"building_type", "forge"}, {"plot_index", 3}})},      // too early
        {"collectAchievement", Object({{"id", "hq_upg"}, {"level", 0}})},
        {"collectTask", Object({{"list_id", "daily_tasks"}, {"task_type", "complete_all"}})},
        {"collectChest", Object({{"chest_type", "enemy_chest"}})},
        {"collectStarChest", Object({{"district_index", 0}})},
        {"levelUpHero", Object({{"hero_uid", "h1"}, {"feeder_uids", Value::NewList({"h2", "h3", "h4", "h5"})}, {"client_cost", 0}})},
    };
    m_player.Known().State()["resources"].Set("cash", 0), before["resources"].Set("cash", 0);
    for (const auto& [handler, data] : refused) {
        const bool isPrize = std::string_view(handler).starts_with("collect"); // who hoped for it stays in the game
        EXPECT_EQ(m_player.Ask(handler, data), isPrize ? 200 : 400) << handler;
        before.Set("last_active", m_player.Known().State()["last_active"]);
        EXPECT_EQ(m_player.Known().State(), before) << handler;
    }
}

TEST_F(LocalServerRules, CountsEachRequestOnceInWhateverOrderTheyCome)
{
    const auto buy = [&](int nonce, int gems) {
        const Value body = Object({{"resource_type", "cash"}, {"gems", gems}, {"nonce", nonce}});
        for (const char* key : {"player_id", "authtoken"}) body.Set(key, m_player.Pushed("setAuthToken")[key]);
        return m_player.Send("buyResource", engine::WriteJson(body));
    };
    for (const int nonce : {101, 103, 101, 102, 103, 101}) EXPECT_EQ(buy(nonce, 5), 200);
    EXPECT_EQ(m_player.Known().Held("gems"), 35);
    for (int nonce = 104; nonce < 120; ++nonce) buy(nonce, 1);
    EXPECT_EQ(buy(101, 5), 400) << "its answer is forgotten, but not that it was carried out";
    EXPECT_EQ(m_player.Known().Held("gems"), 19);
    EXPECT_EQ(m_player.Ask("dance"), 400) << "nobody knows how";

    m_player.Known().SetNumber("level", 25);
    const std::string login = engine::WriteJson(Object({{"secretkey", m_player.Pushed("setSecretKey")["secretkey"]}, {"nonce", 200}}));
    EXPECT_EQ(m_player.Send("login", login), 200);
    for (int i = 0; i < 10; ++i) m_player.Ask("fetchMail");
    const Value city = m_player.m_host.GetDocuments().Get("city-1"), before = city.Copy();
    EXPECT_EQ(m_player.Send("login", login), 400);
    EXPECT_EQ(city, before) << "and those around him stay";
}

TEST_F(LocalServerRules, CountsACallThatACarAnswers)
{
    m_player.Known().State()["resources"].Set("gems", 10'000);
    m_player.Ask("summonHero", Object({{"summon_id", "summon_epic_car"}, {"num_summons", 10}, {"cost_type", "PAID"}}));
    EXPECT_EQ(m_player.Known().State()["counters"]["heroes_summoned"], Value(10));
}

TEST_F(LocalServerRules, TellsWhoDidNotAskWithTheNextAnswer)
{
    const auto push = [&](int to, int times) {
        const engine::UseWorld tables(&m_player.m_host.GetWorld());
        const Value none = Value::NewObject();
        Call call{m_player.m_host, nullptr, none, m_player.m_host.Now()};
        for (int i = 0; i < times; ++i) call.PushTo(to, "setClanHelp", Object({{"version", i}}));
    };
    push(1, 2), push(77, 1);
    EXPECT_EQ(m_player.Ask("fetchMail"), 200);
    EXPECT_EQ(m_player.m_order, (std::vector<std::string>{"setClanHelp", "setClanHelp", "SetMail", "fetchMail"}));
    EXPECT_EQ(m_player.Pushed("setClanHelp")["version"], Value(1));
    m_player.Ask("fetchMail");
    EXPECT_EQ(m_player.m_order.size(), 2u) << "once";
    push(1, 1000);
    EXPECT_EQ(m_player.Ask("fetchMail"), 401) << "who missed so much begins anew";
}

TEST_F(LocalServerRules, TellsListenersAtOnceAndOnlyOfTheirRooms)
{
    struct Ear : Listener {
        void Tell(std::string_view event, const Value& data) override
        {
            heard.emplace_back(fmt::format("{} {}", event, data["action_id"].ToText()));
        }
        void Close() override { heard.emplace_back("closed"); }
        std::vector<std::string> Heard() { return std::exchange(heard, {}); }
        std::vector<std::string> heard;
    };
    using Heard = std::vector<std::string>;
    GameHost& host = m_player.m_host;
    Ear ear, second;
    const std::string target = "/?a=b&player_id=1&authtoken=", token = m_player.Pushed("setAuthToken")["authtoken"].ToText();
    EXPECT_EQ(host.WhoWantsToListen(target), 0) << "an empty token is nobody's";
    ASSERT_EQ(host.WhoWantsToListen(target + token + "&lang=en"), 1);
    host.LetListen(ear, 1);
    const auto tell = [&] {
        const Value none = Value::NewObject();
        Call call{host, host.FindAccount(1), none, host.Now()};
        for (const char* room : {"clan:1", "global"}) call.Tell("chat/msg", Object({{"room_id", room}}));
        call.Tell("setClanHelp", Object({{"version", 3}}));
        ear.Heard();
        m_player.Ask("fetchMail"); // something happens
        return ear.Heard();
    };
    EXPECT_EQ(tell(), Heard{"action setClanHelp"});
    host.Hear(ear, "chat/join_room", Object({{"room_id", "clan:1"}})); // where the player is no member
    EXPECT_EQ(ear.Heard(), Heard{});
    host.Hear(ear, "chat/join_room", Object({{"room_id", "global"}}));
    EXPECT_EQ(ear.Heard(), Heard{"chat/joined_room "});
    host.Hear(ear, "chat/msg", Object({{"room_id", "global"}, {"message", "Hello!"}, {"n", 0}}));
    EXPECT_EQ(ear.Heard(), Heard{"chat/msg "});
    EXPECT_EQ(tell(), (Heard{"chat/msg ", "action setClanHelp"}));
    host.Hear(ear, "chat/leave_room", Object({{"room_id", "global"}}));
    EXPECT_EQ(tell(), Heard{"action setClanHelp"});
    host.LetListen(second, 1);
    EXPECT_EQ(ear.Heard(), Heard{"closed"});
    host.Forget(ear), host.Forget(second);
    EXPECT_EQ(tell(), Heard{});
}

TEST_F(LocalServerRules, BuildsTrainsAndResearchesByTheTables)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto& base = *BaseParams::Instance();
    const auto& step = *base.m_stronghold.m_upgrades[1];
    const int metal = m_player.Held("metal");
    const Value stronghold = Object({{"building_type", "stronghold"}, {"index", 0}});
    ASSERT_EQ(m_player.Ask("startBuildingUpgrade", stronghold.Copy()), 200);
    EXPECT_EQ(m_player.Held("metal"), metal - step.m_cost.GetResourceCost(eResourceType::metal));
    EXPECT_NEAR(m_player.Pushed("setPlayerBase")["builders"][0]["ts"].ToDouble(), m_player.m_host.Now() + step.m_upgradeTime, 2);
    EXPECT_EQ(m_player.Ask("createBuilding", Object({{"building_type", "cash_store"}, {"plot_index", 3}})), 400) << "the builder is busy";
    m_player.Ask("finishBuildingUpgrades");
    EXPECT_EQ(m_player.Pushed("setPlayerBase")["stronghold"][0]["level"], Value(0)) << "too early";
    m_player.m_host.LetPass(step.m_upgradeTime);
    m_player.Ask("finishBuildingUpgrades");
    EXPECT_EQ(m_player.Pushed("setPlayerBase")["stronghold"][0]["level"], Value(1));

    const int room = m_player.Known().GetStorage("cash");
    m_player.Known().State()["resources"].Set("metal", room);
    ASSERT_EQ(m_player.Ask("createBuilding", Object({{"building_type", "cash_store"}, {"plot_index", 5}})), 200);
    EXPECT_EQ(m_player.Known().GetStorage("cash"), room);
    m_player.m_host.LetPass(base.m_cashStore.m_upgrades[0]->m_upgradeTime);
    m_player.Ask("playerLevelUp"); // whatever it is
    EXPECT_GT(m_player.Known().GetStorage("cash"), room) << "though nobody has looked yet";
    m_player.Ask("finishBuildingUpgrades");

    ASSERT_EQ(m_player.Ask("createBuilding", Object({{"building_type", "training_camp"}, {"plot_index", 3}})), 200);
    m_player.m_host.LetPass(base.m_trainingCamp.m_upgrades[0]->m_upgradeTime);
    m_player.Ask("finishBuildingUpgrades");
    const auto& recruit = *base.m_trainingCamp.m_levels[0];
    const int recruits = m_player.Held("recruits");
    ASSERT_EQ(m_player.Ask("startTraining",
                           Object({{"building_index", 0}, {"train_level", 0}, {"train_num", 2}, {"train_time", m_player.m_host.Now()}})),
              200);
    EXPECT_EQ(m_player.Held("recruits"), recruits - 2 * recruit.m_trainingCost.GetResourceCost(eResourceType::recruits));
    m_player.m_host.LetPass(recruit.m_trainingTime);
    m_player.Ask("collectTraining", Object({{"building_index", 0}, {"num_trained", 2}}));
    EXPECT_EQ(m_player.Pushed("collectTraining")["new_heroes"].Size(), 1u) << "the second one isn't ready";
    const Value free = Object({{"building_index", 0}, {"client_cost", Object({{"gems", 0}})}});
    m_player.m_host.LetPass(recruit.m_trainingTime);
    m_player.Ask("skipTraining", free);
    EXPECT_EQ(m_player.Pushed("skipTraining")["new_heroes"].Size(), 1u);
    EXPECT_FALSE(m_player.Pushed("setPlayerBase")["training_camp"][0].Contains("train_num"));
    EXPECT_EQ(m_player.Pushed("setPlayerStats")["heroes_trained"], Value(2));

    // The request was an hour on its way, and the game believes that the item is ready.
    m_player.Known().State()["base"].Set("forge", Value::NewList({Object({{"plot", 4}, {"level", 0}})}));
    const Value craft = Object({{"building_index", 0}, {"train_level", 0}, {"train_num", 1}});
    EXPECT_EQ(m_player.Ask("startCrafting", craft.Copy()), 400) << "only the lesson's first item costs nothing";
    for (const auto& part : base.m_forge.m_levels[0]->m_trainingCost.m_items)
        m_player.Known().Add(engine::EnumText(part.m_resourceType), part.m_amount);
    const double now = m_player.m_host.Now();
    m_player.Ask("startCrafting", Object({{"building_index", 0}, {"train_level", 0}, {"train_num", 1}, {"train_time", now - HOUR}}));
    EXPECT_GT(m_player.Pushed("updateBuilding")["building"]["train_ts"].ToDouble(), now - 61);
    m_player.Ask("collectCrafting", Object({{"building_index", 0}, {"num_trained", 1}}));
    const std::string item = engine::EnumText(base.m_forge.m_levels[0]->m_craftedItem);
    EXPECT_EQ(m_player.Pushed("updatePlayerResources")[item], Value(0)) << "it is told that it has none";
}

TEST_F(LocalServerRules, ABetterBuildingKeepsWhatWasInIt)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const Value& base = m_player.Known().State()["base"];
    base["stronghold"][0].Set("level", 5);
    const double now = m_player.m_host.Now();
    base.Set("training_camp",
             Value::NewList({Object({{"plot", 5}, {"level", 0}, {"train_ts", now}, {"train_level", 0}, {"train_num", 3}})}));
    base.Set("cash_farm", Value::NewList({Object({{"plot", 1}, {"level", 0}, {"farm_ts", now - DAY}})}));
    for (const char* type : {"cash_farm", "training_camp"}) {
        for (const char* resource : {"cash", "metal"}) m_player.Known().State()["resources"].Set(resource, 1'000'000);
        const auto& step = *BaseParams::Instance()->GetBuildingDefinition(*engine::ParseEnum<eBuildingType>(type)).m_upgrades[1];
        m_player.Known().State()["resources"].Set("cash", step.m_cost.GetResourceCost(eResourceType::cash));
        ASSERT_EQ(m_player.Ask("startBuildingUpgrade", Object({{"building_type", type}, {"index", 0}})), 200) << type;
        if (type == std::string_view("cash_farm")) EXPECT_GT(m_player.Held("cash"), 0) << "a day's cash";
        m_player.m_host.LetPass(step.m_upgradeTime + 1);
        m_player.Ask("finishBuildingUpgrades");
    }
    EXPECT_EQ(m_player.Pushed("setPlayerBase")["training_camp"][0]["level"], Value(1));
    EXPECT_EQ(m_player.Pushed("setPlayerBase")["training_camp"][0]["train_num"], Value(3));
}

TEST_F(LocalServerRules, MissionsPayWhatTheirTableSays)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto& missions = MissionParams::Instance()->m_missions;
    m_player.Known().State().Set("mail", Value::NewList()); // no letters
    for (int i = 0; i < 5; ++i) {
        const int cash = m_player.Held("cash"), metal = m_player.Held("metal");
        ASSERT_EQ(m_player.Ask("startLevel", Object({{"mission_name", missions[size_t(i)]->m_id}})), 200);
        ASSERT_EQ(m_player.Win(missions[size_t(i)]->m_id), 200);
        EXPECT_EQ(m_player.Held("cash") - cash, int(missions[size_t(i)]->m_cash));
        EXPECT_EQ(m_player.Held("metal") - metal, int(missions[size_t(i)]->m_metal));
        EXPECT_EQ(m_player.Pushed("setDataBucket")["data"]["rewards"]["cash"].ToInt32(), int(missions[size_t(i)]->m_cash));
        EXPECT_EQ(m_player.Pushed("setPlayerCampaign")["campaign"], Value(i + 1));
        EXPECT_GE(Account::Level(m_player.Pushed("setProgress")["campaign_stars"], i), 2);
        m_player.Ask("playerLevelUp");
    }
    m_player.Known().State()["resources"].Set("cash", m_player.Known().GetStorage("cash"));
    m_player.Win(missions[3]->m_id);
    EXPECT_EQ(m_player.Pushed("setDataBucket")["data"]["no_room"]["cash"].ToInt32(), int(missions[3]->m_cash)) << "what is lost is told";
    EXPECT_FALSE(m_player.Pushed("setDataBucket")["data"]["rewards"].Contains("cash")) << "and not among what came home";

    // The fifth one's prize is a car, which lies on the map and is taken once.
    const Value take = Object({{"tags", Value::NewList({Value("mission:" + missions[4]->m_id)})}, {"delete_mail", true}});
    EXPECT_EQ(m_player.Pushed("SetMail")["mail"].Size(), 3u);
    for (int i = 0; i < 2; ++i) m_player.Ask("updateMail", take.Copy());
    EXPECT_EQ(m_player.Known().Cars().Size(), 1u);
    m_player.Win(missions[4]->m_id);
    EXPECT_EQ(m_player.Known().State()["mail"].Size(), 2u) << "a prize comes with the first win only";

    // Stars open the chest of the district.
    ASSERT_EQ(m_player.Ask("collectStarChest", Object({{"district_index", 0}})), 200);
    const Value& chest = m_player.Pushed("SetMail")["mail"][2];
    EXPECT_EQ(chest["locations"][0].AsText(), "chest_collect");
    EXPECT_GT(chest["rewards"].Size(), 0u);
}

// Who asks again stays in the game, and hears what he has.
class LocalServerGifts : public LocalServerRules {
protected:
    bool IsGivenOnce(const char* handler, const Value& which)
    {
        const Value before = Owned();
        const bool isGiven = m_player.Ask(handler, which.Copy()) == 200 && !(Owned() == before);
        const Value then = Owned();
        m_player.m_pushed.Remove("updatePlayerResources");
        return isGiven && m_player.Ask(handler, which.Copy()) == 200 && Owned() == then &&
               m_player.Pushed("updatePlayerResources").IsObject();
    }
    Value Owned()
    {
        const Value state = m_player.Known().State().Copy();
        state.Remove("last_active");
        return state;
    }
};

TEST_F(LocalServerGifts, AWeekHasSomethingForEveryDay)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    m_player.m_host.LetPass(1.5 * DAY - std::fmod(m_player.m_host.Now(), DAY)); // noon: no day ends meanwhile
    Account& account = m_player.Known();
    account.SetNumber("level", 30);
    for (const char* resource : {"gems", "loot_tickets", "keys"}) account.Add(resource, 5000);
    std::set<std::string> quests, goods;
    bool hasEvent = false;
    for (int day = 0; day < 7; ++day) {
        m_player.Login();
        const Value& ladder = m_player.Pushed("setDailyReward");
        ASSERT_EQ(ladder["daily_reward"], Value(day));
        EXPECT_TRUE(IsGivenOnce("collectDailyReward", Object({{"reward_index", day}}))) << day;

        const Value list = m_player.Pushed("setPlayerStats")["daily_tasks"].Copy();
        ASSERT_EQ(list["tasks"].Size(), 5u);
        EXPECT_GT(list["expire_ts"].ToDouble(), m_player.m_host.Now());
        for (const Value& task : list["tasks"].Items()) {
            const Value progress = Object({{task["type"].AsText(), task["target"]}});
            m_player.Ask("bulkUpdateTaskProgress", Object({{"list_id", "daily_tasks"}, {"progress", progress}}));
            for (const char* counter : {"enemies_killed", "heroes_trained", "heroes_summoned"}) account.Count(counter, 40);
            EXPECT_TRUE(IsGivenOnce("collectTask", Object({{"list_id", "daily_tasks"}, {"task_type", task["type"]}})))
                << task["type"].ToText();
        }
        EXPECT_EQ(m_player.Ask("collectTask", Object({{"list_id", "daily_tasks"}, {"task_type", "complete_all"}})), 200);

        for (const Value& quest : m_player.Pushed("setQuests")["quests"].Items())
            if (quest["start_time"].ToDouble() < m_player.m_host.Now() && quest["progress"] == Value(0)) {
                const Value first = Object({{"quest_id", quest["id"]}, {"mission_index", 0}, {"won", true}, {"enemies_killed", 9}});
                EXPECT_EQ(m_player.Ask("startQuestMission", first.Copy()), 200);
                EXPECT_EQ(m_player.Ask("finishQuestMission", first.Copy()), 200);
                EXPECT_EQ(m_player.Pushed("setQuestProgress")[quest["id"].ToText()], Value(1));
                const auto definition = QuestParams::Instance()->GetQuestDef(quest["def_id"].ToText());
                const Value results = m_player.Pushed("setDataBucket")["data"].Copy();
                for (const auto& prize : definition->m_missions[0].m_rewards.m_items) {
                    const std::string goods = engine::EnumText(prize.m_resourceType);
                    EXPECT_GE(results["rewards"][goods].ToInt32() + results["no_room"][goods].ToInt32(), prize.m_amount) << goods;
                }
                quests.insert(quest["def_id"].ToText());
            }

        const Value market = m_player.Pushed("setBlackMarket").Copy();
        hasEvent |= market["event_ts"].ToDouble() > m_player.m_host.Now() && m_player.Pushed("setContextualEvent")["message"].IsText();
        EXPECT_EQ(market["blackmarket_store"].Size(), 7u);
        for (const auto [key, stock] : market["blackmarket_store"].Entries()) goods.emplace(key);
        const std::string key(market["blackmarket_store"].Entries()[0].m_key);
        for (const char* resource : {"cash", "metal"}) account.State()["resources"].Set(resource, 1'000'000);
        const Value buy = Object({{"slot_id", key.substr(0, key.find(':'))},
                                  {"item_id", key.substr(key.find(':') + 1)},
                                  {"store_type", "blackmarket"},
                                  {"expire_ts", market["blackmarket_ts"]}});
        EXPECT_EQ(m_player.Ask("buyBlackMarketItem", buy), 200);
        EXPECT_EQ(m_player.Pushed("setBlackMarket")["blackmarket_store"][key].ToInt32(), market["blackmarket_store"][key].ToInt32() - 1);
        EXPECT_EQ(m_player.Ask("refreshBlackMarket", Object({{"forced", true}})), 200);
        EXPECT_FALSE(m_player.Pushed("setBlackMarket")["blackmarket_store"].Contains(key)) << "who pays sees other things";
        m_player.m_host.LetPass(DAY);
    }
    EXPECT_GE(quests.size(), 7u);
    EXPECT_GT(goods.size(), 7u);
    EXPECT_TRUE(hasEvent);

    ASSERT_EQ(m_player.Ask("buyProduct", Object({{"product_id", "kib_vip_30"}})), 200);
    EXPECT_TRUE(IsGivenOnce("collectSubscription", Object({{"type", "vip"}})));
    EXPECT_EQ(m_player.Pushed("setSubscription")["days"], Value(29));

    const Value keys = account.State()["resources"]["keys"].Copy();
    IapParams::Instance()->m_enableVIPStacking = false;
    EXPECT_NE(m_player.Ask("buyProduct", Object({{"product_id", "kib_vip_30"}})), 200) << "it still runs";
    EXPECT_EQ(account.State()["resources"]["keys"], keys);
    m_player.m_host.LetPass(30 * DAY);
    EXPECT_EQ(m_player.Ask("buyProduct", Object({{"product_id", "kib_vip_30"}})), 200);
}

TEST_F(LocalServerRules, ACrushedCarTellsOnlyOfCubesThatFoundRoom)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto crush = [&] {
        const std::string uid = m_player.Known().AddCar("pomelozest");
        EXPECT_EQ(m_player.Ask("salvageCar", Object({{"car_uids", Value::NewList({Value(uid)})}})), 200);
        return m_player.Pushed("salvageCar")["rewards"]["cubes"].ToInt32();
    };
    EXPECT_GT(crush(), 1);
    m_player.Known().Add("cubes", 1'000'000);
    m_player.Known().Take("cubes", 1);
    EXPECT_EQ(crush(), 1);
}

TEST_F(LocalServerRules, ChestsFillAndRest)
{
    const auto chest = [&] { return m_player.Pushed("setPlayerStats")["enemy_chest"]; };
    const Value which = Object({{"chest_type", "enemy_chest"}});
    for (int i = 0; i < 5; ++i) m_player.Win("Docks_1");
    EXPECT_EQ(chest()["count"], Value(60));
    ASSERT_EQ(m_player.Ask("collectChest", which.Copy()), 200);
    EXPECT_NEAR(chest()["ts"].ToDouble(), m_player.m_host.Now() + 8 * HOUR, 2);
    m_player.Ask("updateChest", which.Copy());
    EXPECT_TRUE(chest().Contains("ts")) << "it still rests";
    m_player.m_host.LetPass(8 * HOUR);
    m_player.Ask("updateChest", which.Copy());
    EXPECT_FALSE(chest().Contains("ts"));
    EXPECT_EQ(chest()["count"], Value(0));
}

TEST_F(LocalServerRules, ALetterTellsOfABattleThatWasLeft)
{
    const auto letters = [&] {
        const Value mail = m_player.Pushed("SetMail")["mail"];
        return std::ranges::count_if(mail.Items(), [](const Value& one) { return one["id"] == Value("towed_home"); });
    };
    m_player.Ask("startLevel", Object({{"mission_name", "Docks_1"}}));
    for (int i = 0; i < 2; ++i) m_player.Login();
    EXPECT_EQ(letters(), 1);
    m_player.Ask("completeLevel", Object({{"mission_name", "Docks_1"}, {"won", true}, {"resent", true}}));
    EXPECT_EQ(letters(), 0) << "its end was on the way";
    m_player.Ask("startRaid");
    m_player.Login();
    EXPECT_EQ(letters(), 1);
    m_player.Ask("finishRaid", Object({{"result", "LOST"}, {"resent", true}}));
    EXPECT_EQ(letters(), 0);
}

// Otherwise he would have to wait until the time has come again at which he spent his fuel.
TEST_F(LocalServerRules, ThePageThatALetterLeadsToIsThere)
{
    m_player.m_host.LetPass(5 * DAY);
    m_player.Login();
    int pages = 0;
    for (const Value& letter : m_player.Pushed("SetMail")["mail"].Items())
        if (letter["url"].IsText()) {
            ++pages;
            EXPECT_EQ(m_player.m_host.Handle({letter["url"].ToText().substr(m_player.m_host.GetUrl().size() - 1)}).status, 200);
        }
    EXPECT_GT(pages, 0);
}

TEST_F(LocalServerRules, TimeGoesOnThoughTheClockWentBack)
{
    const Value mission = Object({{"mission_name", "Docks_1"}});
    while (m_player.Ask("startLevel", mission.Copy()) == 200) {
    }
    const double spent = m_player.m_host.Now();
    for (const double clock : {spent - 5 * DAY, 0.}) {
        Asker again(m_folder, [clock] { return clock; });
        again.m_pushed = m_player.m_pushed;
        again.Login();
        EXPECT_GE(again.m_host.Now(), spent - 1);
        again.m_host.LetPass(DAY);
        EXPECT_EQ(again.Ask("startLevel", mission.Copy()), 200) << clock;
    }
    double utc = START, latest = 0;
    for (const double speed : {600, 1}) { // which a developer sets for a while
        GameHost host({.folder = m_folder + "-fast",
                       .content = "content",
                       .builtContent = engine::BuiltContentFolder(),
                       .speed = speed,
                       .utc = [&] { return utc; }},
                      "");
        EXPECT_GE(host.Now(), latest);
        host.Handle({"/api/createAccount", "{}"});
        utc += 60;
        latest = host.Now();
    }
}

// Machines with two systems meet this, and those whose clock has lost its battery.
TEST_F(LocalServerRules, AWrongClockNeitherStopsTimeNorTakesAnythingAway)
{
    const double noon = m_player.m_host.Now();
    const std::pair<const char*, std::vector<double>> stories[] = {{"a year ahead", {0, 365, 1, 2, 3}},
                                                                   {"a year ahead for a while", {0, 365, 366, 3, 4, 5}},
                                                                   {"a month behind", {0, -30, -29, 3, 4}},
                                                                   {"without a clock", {0, -20000, 1, 2, 3}},
                                                                   {"always right", {0, 1, 2, 3, 4}}};
    for (const auto& [name, days] : stories) {
        SCOPED_TRACE(name);
        const std::string folder = fmt::format("{}-{}", m_folder, name);
        Value known = Value::NewObject();
        double latest = 0;
        for (const double day : days) {
            Asker player(folder, [&, day] { return noon + day * DAY; });
            EXPECT_GE(player.m_host.Now(), latest) << "it never goes back";
            latest = player.m_host.Now();
            player.m_pushed = known;
            if (known.Size())
                player.Login();
            else {
                player.Ask("createAccount");
                player.Known().Add("keys", 100);
                ASSERT_EQ(player.Ask("buyProduct", Object({{"product_id", "kib_vip_30"}})), 200);
            }
            const int status = player.Ask("collectDailyDrop");
            EXPECT_TRUE(status == 200 || day < 0) << "each day has its gift, but for the one on which the clock fell back: " << day;
            known = player.m_pushed;
        }
        const double left = known["setAllSubscriptions"]["subscriptions"][size_t(0)]["finish_time"].ToDouble() - latest;
        EXPECT_NEAR(left / DAY, 30 - days.back(), 1.1);
    }
}

// Each value in a tree, with its place; of many alike, one.
using Places = std::vector<std::pair<std::string, Value*>>;
static void Collect(const Value& tree, const std::string& above, Places& places)
{
    const auto add = [&](std::string_view key, Value& value) {
        const std::string place = fmt::format("{}/{}", above, key);
        places.emplace_back(place, &value);
        Collect(value, place, places);
    };
    if (tree.IsList() && tree.Size()) add("0", tree[size_t(0)]);
    const auto isNumbered = [](std::string_view key) { return key.find_first_of("0123456789") != key.npos; };
    for (size_t at = 0; const auto [key, value] : tree.Entries())
        if (at++ == 0 || !isNumbered(key)) add(key, value);
}

// Here and there a value of the player's file is one of another kind. He is let in, and has the rest.
TEST_F(LocalServerRules, NobodyIsLockedOutBySpoiltValues)
{
    m_player.Known().SetNumber("level", 25);
    for (const char* resource : {"gems", "cash", "keys"}) m_player.Known().Add(resource, 1000);
    m_player.Login();
    m_player.Ask("getRaidOpponent"), m_player.Ask("startRaid"), m_player.Ask("finishRaid", Object({{"won", true}}));
    m_player.Ask("getRaidOpponent"), m_player.Ask("buyProduct", Object({{"product_id", "kib_vip_30"}}));
    m_player.Ask("levelUpHero", Object({{"hero_uid", "h1"}, {"feeder_uids", Value::NewList({"h6"})}}));
    const Value account = m_player.Known().State().Copy(), sound = account.Copy();
    Places places;
    Collect(account, "", places);
    EXPECT_GT(places.size(), 150u);

    const Value others[] = {Value::NewList({"x"}), "x", -7, Value::NewObject({{"x", 7}}), {}};
    constexpr size_t ACCOUNTS = 30;
    const double now = m_player.m_host.Now();
    account.Set("last_active", 1e18);
    for (size_t first = 0; first < ACCOUNTS; ++first) {
        const Value key = fmt::format("{}{}", first + 2, sound["key"].ToText().substr(1));
        account.Set("key", key);
        std::string spoilt;
        std::vector<std::pair<Value*, Value>> before;
        for (size_t at = first; at < places.size(); at += ACCOUNTS) {
            const auto& [place, value] = places[at];
            before.emplace_back(value, *value);
            size_t other = first + at / ACCOUNTS;
            while (others[other % std::size(others)].Kind() == before.back().second.Kind()) ++other;
            *value = others[other % std::size(others)];
            spoilt += fmt::format("{}={} ", place, engine::WriteJson(*value));
        }
        engine::WriteFile(fmt::format("{}/account-{}.json", m_folder, first + 2), engine::WriteJson(account));
        engine::WriteFile(fmt::format("{}/city-{}.json", m_folder, first + 2), R"({"until":"never"})"); // he gets a new one
        for (const auto& [value, old] : before | std::views::reverse) *value = old;

        EXPECT_EQ(m_player.Ask("login", Object({{"secretkey", key}})), 200) << spoilt;
        EXPECT_EQ(m_player.Pushed("login")["status"], Value("SUCCESS")) << spoilt;
        EXPECT_EQ(m_player.Pushed("setPlayerBase")["stronghold"].Size(), 1u) << spoilt;
        if (spoilt.find("/cash_farm=") == spoilt.npos && spoilt.find("/base=") == spoilt.npos)
            EXPECT_GT(m_player.Pushed("setPlayerBase")["cash_farm"][size_t(0)]["plot"].ToInt32(), 0) << spoilt << "the farm is hidden";
        if (spoilt.find("/resources") == spoilt.npos)
            EXPECT_EQ(m_player.Pushed("setPlayerResources")["metal"], sound["resources"]["metal"]) << spoilt;
        if (spoilt.find("/roster") == spoilt.npos)
            EXPECT_EQ(m_player.Pushed("setRoster")["heroes"].Size(), sound["roster"]["heroes"].Size()) << spoilt;
    }
    EXPECT_LT(m_player.m_host.Now(), now + HOUR) << "nobody was there in a distant future";
}

// A server that is killed at any moment leaves what it answered last.
TEST(LocalServerFiles, SurviveAKilledServer)
{
    engine::World world;
    const std::string folder = engine::PlayerFolder() + "/server";
    int line[2];
    ASSERT_EQ(pipe(line), 0);
    const pid_t server = fork();
    if (server == 0) {
        Asker player(folder);
        player.Ask("createAccount");
        for (int avatar = -2;; --avatar) {
            player.Ask("setPlayerAvatar", Value::NewObject({{"avatar", avatar}}));
            if (write(line[1], &avatar, sizeof avatar) < 0) _exit(1);
        }
    }
    int answered = 0;
    while (answered > -10) ASSERT_EQ(read(line[0], &answered, sizeof answered), ssize_t(sizeof answered));
    kill(server, SIGKILL);
    waitpid(server, nullptr, 0);
    close(line[1]);
    while (read(line[0], &answered, sizeof answered) > 0) {
    }
    close(line[0]);

    Asker again(folder);
    const Account* account = again.m_host.FindAccount(1);
    ASSERT_TRUE(account);
    EXPECT_LE(account->GetNumber("avatar"), answered);
    EXPECT_GE(account->GetNumber("avatar"), answered - 1);
}
