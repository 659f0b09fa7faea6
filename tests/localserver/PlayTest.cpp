// The game itself plays against the server that it brings along, over real HTTP: afterwards both must think the same, also after a restart.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Settings.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/shop/BlackMarketItemParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "localserver/LocalServer.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerEvents.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/PlayerSubscriptions.h"
#include "player/roster/RosterData.h"
#include "player/shop/BlackMarketData.h"
#include "player/shop/PlayerOffers.h"
#include "requests/AccountRequests.h"
#include "requests/BaseRequests.h"
#include "requests/chat/ChatController.h"
#include "requests/chat/KibChatController.h"
#include "requests/ClanEntryRequests.h"
#include "requests/ClanRequests.h"
#include "requests/EquipmentRequests.h"
#include "requests/GoalRequests.h"
#include "requests/MissionRequests.h"
#include "requests/RosterRequests.h"
#include "requests/SessionRequests.h"
#include "requests/ShopRequests.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "server/socket/ClientSocketController.h"
#include <atomic>
#include <gtest/gtest.h>

using engine::Value, engine::World;

// A whole game in a world of its own, playing over HTTP against the given server. The folder is
// its memory: the first client on a folder creates an account, and a later one on the same folder
// logs in to it. Requests go through Send, which returns once the game has dealt with the answer,
// so a test can look at the player's data right after it.
class Client {
public:
    Client(const std::string& folder, const LocalServer& server)
        : m_world({.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = folder, .isClockVirtual = false})
    {
        // The address and the secret are set before the server objects are made, so that these
        // find them. The secret has to be the one in the server's options.
        engine::Settings::Current().Set("server_host", server.Url());
        engine::Settings::Current().Set("app_secret", "lanes");
        m_world.Instantiate("Server");
        m_world.Instantiate("GameParams");
        // Any failed transaction fails the test, also one that the game starts by itself and that
        // no Send is waiting for.
        ServerTransactionController::Instance()->m_transactionFailedEvent.Add(
            [](TransactionLogic& logic, const std::string& reply) { ADD_FAILURE() << logic.GetHandlerID() << " failed: " << reply; });
        m_world.Create("player").Add<PlayerDataRoot>();
        // The controllers come up while the world steps, hence the check for null. Logging in
        // waits for the connection and for the server's time.
        WaitFor([] {
            return ServerController::Instance() && ServerController::Instance()->IsConnected() && ServerTime::Instance()->IsSynced();
        });
        // A key is there if an earlier client has left one in this player folder.
        if (ServerController::Instance()->HasSecretKey())
            Send(std::make_shared<LoginLogic>());
        else
            Send(std::make_shared<CreateAccountLogic>());
        Settle();
    }
    // Nothing moves by itself here: each round steps the world and gives the network a moment,
    // until the condition holds or 30 seconds have passed. The condition is asked again at the
    // end, and a failure there leaves this method only; the caller goes on.
    template <class F> void WaitFor(F isThere)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30); // only a test that fails takes it
        while (!isThere() && std::chrono::steady_clock::now() < end) {
            m_world.Step(0.001);
            engine::HttpClient::Current().Wait(0.001);
        }
        ASSERT_TRUE(isThere());
    }
    // Other transactions may still be under way after the one that was sent; this waits until the
    // controller has none to deal with.
    void Settle()
    {
        WaitFor([] { return !ServerTransactionController::Instance()->IsBusy(true); });
    }
    // Submits, waits for the end, and settles before it returns, so that whatever follows from the
    // answer has arrived as well. A refusal is noted as a failure, but the request is returned all
    // the same, so its result can be read.
    template <class T> std::shared_ptr<T> Send(std::shared_ptr<T> request)
    {
        request->Submit();
        WaitFor([&] { return request->IsFinished(); });
        EXPECT_TRUE(request->HasSucceded()) << request->GetHandlerID();
        Settle();
        return request;
    }
    // For handlers that are called by their name, with the body written out by the test.
    std::shared_ptr<GenericServerTransactionLogic> Send(const std::string& handler, const Value& data)
    {
        return Send(std::make_shared<GenericServerTransactionLogic>(handler, data));
    }

    // All that the player has, in one text.
    static std::string Describe()
    {
        // The text is made from the game's own data, not from the server's. Taken before a restart
        // and again after it, it shows whether the server has remembered what the game believed.
        // Lists are written in the order in which they are held, so a changed order counts as a
        // difference too.
        std::string text = fmt::format("{} {} {} {}|", PlayerData::GetPlayerId(), PlayerData::Instance()->GetPlayerName(),
                                       PlayerData::GetLevel(), PlayerData::GetNextCampaignLevel());
        // What isn't held is left out, so a resource at 0 and one that was never mentioned look
        // the same.
        for (const eResourceType type : PlayerResources::ResourceTypes())
            if (const int held = PlayerData::GetResources()->GetResource(type)) text += fmt::format("{}:{} ", engine::EnumText(type), held);
        for (const auto& hero : PlayerData::GetRoster()->GetHeroes())
            text += fmt::format("{}{}x{}a{} ", hero->m_id, hero->m_defId, hero->m_xp, hero->m_ascension);
        for (const auto& car : PlayerData::GetRoster()->GetCars()) text += fmt::format("{}{}l{} ", car->m_id, car->m_defId, car->m_level);
        for (const auto& building : PlayerData::GetBase()->GetAllBuildings())
            text += fmt::format("{}@{}l{} ", engine::EnumText(building->BuildingType()), building->PlotIndex(), building->Level());
        for (int i = 0; i < 5; ++i) text += std::to_string(PlayerData::GetProgress()->GetCampaignStars(i));
        for (const auto& item : PlayerData::GetHeroEquipment()->GetAllItems())
            text += fmt::format(" {}{}x{}a{}", item->m_id, item->m_defId, item->m_xp, item->m_ascension);
        for (const auto& achievement : PlayerData::GetStats()->GetAchievements()) text += fmt::format(" {}", achievement->Level());
        for (const auto& task : PlayerData::GetStats()->m_dailyTasks.Tasks)
            text += fmt::format(" {}{}", engine::EnumText(task->Type), task->IsCollected());
        for (const auto& item : PlayerData::GetBlackMarket()->BlackMarketStore.GetItems())
            text += fmt::format(" {}:{}", item->ItemId, item->Stock);
        for (const auto& quest : PlayerData::GetEvents()->GetQuests()) // others come and go with the time
            if (quest->m_progress) text += fmt::format(" {}p{}", quest->m_id, quest->m_progress);
        // Both are filled in by the call, but only the reward goes into the text; its time is left
        // out of the comparison.
        int reward = 0;
        double rewardTime = 0;
        PlayerData::GetOffers()->GetDailyRewardData(reward, rewardTime);
        const auto vip = PlayerData::GetSubscriptions()->GetSubscription("vip");
        return text + fmt::format(" reward{} vip{}", reward, vip->GetDaysToCollect());
    }
    World m_world;
};

// The report of a victory that nobody has fought: the server gets the same fixed result for
// whichever mission is named, so a campaign can advance without a battle.
static Value Won(const CampaignMissionDefinition& mission)
{
    return Value::NewObject({{"mission_name", mission.m_id},
                             {"won", true},
                             {"enemies_killed", 9},
                             {"heroes_alive", 5},
                             {"heroes_used", Value::NewList({"pepper", "moss", "nan", "luna", "bea"})},
                             {"items", Value::NewObject()}});
}

TEST(LocalServer, PlaysAnEveningAndRemembersIt)
{
    // Midnight UTC is 20,833 * 86,400 = 1,799,971,200, so this is 100 seconds later.
    constexpr double EARLY = 1'799'971'300; // just after midnight: the next day has other tasks and wares
    // Both servers take their time from this clock, so it runs on through the restart instead of
    // beginning again at EARLY. It is declared first because the options hold a reference to it.
    World outer({.isClockVirtual = false});
    const LocalServerOptions options{.folder = engine::PlayerFolder() + "/server",
                                     .content = "content",
                                     .builtContent = engine::BuiltContentFolder(),
                                     .secret = "lanes",
                                     .speed = 10000,
                                     .utc = [&outer] { return EARLY + outer.GetClock().RealTime(); }};
    std::string before;
    {
        // The client is declared after its server and therefore ends before it. Both are gone at
        // the end of this block, before the second pair opens the same folders.
        LocalServer server(options);
        Client client(engine::PlayerFolder() + "/player", server);
        RosterData& roster = *PlayerData::GetRoster();
        PlayerResources& resources = *PlayerData::GetResources();
        EXPECT_EQ(roster.GetHeroCount(), 9);
        EXPECT_EQ(resources.GetResource(eResourceType::metal), 1500);

        const auto farm = PlayerData::GetBase()->GetBuilding<FarmBuildingData>(eBuildingType::cash_farm, 0);
        // A new farm has nothing to collect yet, and an amount of 0 would prove nothing.
        client.WaitFor([&] { return farm->GetFarmedAmount() > 0; });
        double newTime = 0;
        // The call also fills newTime, and the amount belongs to that very moment, so the two are
        // sent together. The cash is noted before the request changes it.
        const int amount = farm->GetCollectAmount(newTime), cash = resources.GetResource(eResourceType::cash);
        client.Send(std::make_shared<CollectFarmLogic>(*farm, amount, newTime));
        EXPECT_EQ(resources.GetResource(eResourceType::cash), cash + amount);

        const auto& missions = MissionParams::Instance()->m_missions;
        for (size_t i = 0; i < 3; ++i) {
            client.Send(std::make_shared<StartLevelLogic>(missions[i]->m_id));
            // Starting a mission must clear away the results of the one before; if they stayed,
            // the check after the victory would pass without new ones.
            EXPECT_FALSE(ServerDataBucketController::Instance()->GetBucket("mission.results")) << "that was the mission before";
            client.Send("completeLevel", Won(*missions[i]));
            // Missions count from 0, so after winning missions 0, 1 and 2 the next one is 3.
            EXPECT_EQ(PlayerData::GetNextCampaignLevel(), int(i) + 1);
            EXPECT_TRUE(ServerDataBucketController::Instance()->GetBucket("mission.results"));
        }
        EXPECT_LT(resources.GetFuel(PlayerResources::eFuelType::campaign_fuel), 10'000);
        EXPECT_GE(PlayerData::GetCampaignStars(0), 2);

        const auto summon =
            client.Send("summonHero", Value::NewObject({{"summon_id", "summon_daily"}, {"num_summons", 1}, {"cost_type", "FREE_DAILY"}}));
        EXPECT_EQ(summon->GetResult()["new_heroes"].Size(), 1u);
        // Both are fetched before the meal. The eater is looked at again through the same pointer,
        // so the answer has to update that hero and not put another in its place; the eaten one
        // must be missing from the roster.
        const auto eater = roster.GetHero("h1"), eaten = roster.GetHero("h5");
        client.Send(std::make_shared<LevelUpHeroLogic>(*eater, RosterData::Heroes{eaten}, false, false, false, 0));
        EXPECT_GT(eater->m_xp, 0);
        EXPECT_FALSE(roster.GetHero("h5"));

        // Looked up anew at each call, so that the loop sees the building as the base has it now.
        const auto stronghold = [] { return PlayerData::GetBase()->GetStronghold(); };
        client.Send(std::make_shared<StartBuildingUpgradeLogic>(stronghold()));
        // The upgrade ends by the server's clock, so the loop asks until the level has risen. It
        // also stops at the first failure, since a server that refuses would otherwise keep it
        // going for ever.
        while (stronghold()->Level() == 0 && !::testing::Test::HasFailure()) {
            client.Send("fetchMail", Value::NewObject()); // each answer tells the time, which runs fast
            PlayerData::GetBase()->CheckBuildingUpgrades();
        }
        // The last check of the upgrades may have sent something that no Send has waited for; the
        // description has to come after it.
        client.Settle();
        before = Client::Describe();
    }
    LocalServerOptions slow = options; // or new quests would open while it looks
    slow.speed = 1;
    LocalServer server(slow);
    // The player folder is the same, so this client logs in and has to get everything from what
    // the server kept.
    Client client(engine::PlayerFolder() + "/player", server);
    EXPECT_EQ(Client::Describe(), before);
}

// An account of somebody who has played for some weeks.
static void WriteOldAccount(const std::string& folder)
{
    // To be called between two servers, when the account lies in its own file and nobody has the
    // folder open. At least one account must exist, or at(0) throws; with several, the first one
    // listed is changed.
    const std::string path = engine::ListFiles(folder, "account-*.json").at(0);
    const Value state = engine::ReadJson(engine::ReadFile(path));
    state.Set("level", 30);
    state.Set("campaign", 30);
    for (const eResourceType type : {eResourceType::gems, eResourceType::cash, eResourceType::metal, eResourceType::recruits,
                                     eResourceType::cubes, eResourceType::loot_tickets, eResourceType::campaign_flasks, eResourceType::p2_4,
                                     eResourceType::c1_1, eResourceType::c1_2, eResourceType::epic_hero_tokens})
        state["resources"].Set(engine::EnumText(type), 100'000);
    const Value& base = state["base"];
    // Replaces whatever the base had of this type with a single building of level 5.
    const auto build = [&](const char* type, int plot) {
        base.Set(type, Value::NewList({Value::NewObject({{"plot", plot}, {"level", 5}, {"farm_ts", 0}})}));
    };
    build("stronghold", 0), build("training_camp", 3), build("forge", 4), build("scrapyard", -2);
    // Two cars, because one is levelled up and put into a team while the other is salvaged.
    for (const char* uid : {"c91", "c92"})
        state["roster"]["cars"].Set(uid, Value::NewObject({{"d", "pomelozest"}, {"l", 0}, {"b", Value::NewList()}}));
    // The gloves with the million are the ones that get levelled, worn and ascended later; e94 is
    // fed to them.
    for (const auto& [uid, xp] : {std::pair("e93", 1'000'000), {"e94", 0}, {"e95", 0}})
        state["equipment"]["items"].Set(uid, Value::NewObject({{"d", "gloves_common"}, {"x", xp}, {"a", 0}}));
    // The subscription ends at 1.9e9, which is later than the month that is played below: that
    // begins at 1,799,971,300 and lasts about 2.6 million seconds.
    state.Set("subscriptions",
              Value::NewList({Value::NewObject({{"type", "vip"}, {"collect_time", 1}, {"finish_time", 1.9e9}, {"days", 9}})}));
    // Enough for the chest that is collected near the end of the next test.
    state["chests"]["enemy_chest"].Set("count", 60);
    engine::WriteFile(path, engine::WriteJson(state));
}

TEST(LocalServer, AgreesWithTheGameAboutEverythingItOffers)
{
    World outer;
    const LocalServerOptions options{.folder = engine::PlayerFolder() + "/server",
                                     .content = "content",
                                     .builtContent = engine::BuiltContentFolder(),
                                     .secret = "lanes"};
    const std::string playerFolder = engine::PlayerFolder() + "/player";
    {
        // This pair is here just to create the account and to leave its files behind when it ends.
        LocalServer server(options);
        Client newcomer(playerFolder, server);
    }
    // The first server has ended and the next hasn't begun, so the changed file is what the next
    // one reads.
    WriteOldAccount(options.folder);
    std::string before;
    {
        LocalServer server(options);
        Client client(playerFolder, server);
        RosterData& roster = *PlayerData::GetRoster();
        const auto& base = *PlayerData::GetBase();
        const auto now = [] { return ServerTime::GetCurrentTimeInSeconds(); };

        // The crew and its things
        const auto hero = roster.GetHero("h1");
        const auto wheel =
            client.Send(std::make_shared<LevelUpHeroLogic>(*hero, RosterData::Heroes{roster.GetHero("h2")}, false, false, false, 0));
        // This turns the wheel for the meal just sent, so no other feeding may come in between.
        client.Send(std::make_shared<RerollLevelUpBonusLogic>(*hero, EconomyParams::Instance()->m_bonusXpRerollCost));
        // A team has five places, and those without a uid stay empty. It has to be filled before
        // the next request makes it the defence team.
        client.Send(std::make_shared<EditTeamLogic>("2", RosterData::Uids{"h1", "h3", "", "", ""}, std::vector<eResourceType>{},
                                                    RosterData::Uids{"c91", "", "", "", ""}));
        client.Send(std::make_shared<SetDefenceTeamLogic>("2"));
        client.Send(std::make_shared<LevelUpCarLogic>(*roster.GetCar("c91")));
        // The car from the team stays; this one was put into the account to be given away.
        client.Send(std::make_shared<SalvageCarLogic>(RosterData::Cars{roster.GetCar("c92")}));
        const auto gloves = PlayerData::GetHeroEquipment()->GetItem("e93");
        // The order matters: the gloves eat first, are then worn by h1, and are ascended while he
        // wears them.
        client.Send(std::make_shared<LevelUpEquipmentLogic>(*gloves, EquipmentData::Items{PlayerData::GetHeroEquipment()->GetItem("e94")}));
        client.Send(std::make_shared<EditHeroEquipmentLogic>("h1", EquipmentData::Uids{"e93"}));
        client.Send(std::make_shared<AscendEquipmentLogic>(*gloves));
        client.Send(std::make_shared<BuyRosterCapacity>(EconomyParams::Instance()->m_rosterCapacityGemCost));
        // The same ten heroes are asked for twice, because each way of paying is reckoned
        // separately by the game and by the server.
        for (const auto cost : {SummonHeroLogic::eCostType::PAID, SummonHeroLogic::eCostType::ALT_COST})
            client.Send(std::make_shared<SummonHeroLogic>("summon_epic_hero", 10, cost, ""));

        // The base
        const auto camp = base.GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0);
        const auto forge = base.GetBuilding<ForgeData>(eBuildingType::forge, 0);
        const auto recruit = camp->GetLevelDefinition(0), item = forge->GetLevelDefinition(0);
        // The price and the starting time come from the game, so the server has to agree with
        // both. One is trained and one is forged, and the skips below end what is started here.
        client.Send(std::make_shared<StartTrainingLogic>(camp, recruit, 1, recruit->m_trainingCost, now()));
        client.Send(std::make_shared<StartTrainingLogic>(forge, item, 1, item->m_trainingCost, now()));
        client.Send(std::make_shared<SkipTrainingLogic>(base.GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0)));
        client.Send(std::make_shared<SkipCraftingLogic>(*base.GetBuilding<ForgeData>(eBuildingType::forge, 0)));
        // Research is begun on the second level definition, index 1, and skipped at once; the
        // check below asks for the same index.
        client.Send(std::make_shared<StartResearchLogic>(*base.GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0),
                                                         *camp->GetLevelDefinition(1)));
        client.Send(std::make_shared<SkipResearchLogic>(*base.GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0)));
        EXPECT_TRUE(base.IsResearched(1, eResearchType::Training));
        client.Send(std::make_shared<StartBuildingUpgradeLogic>(base.GetStronghold()));
        // The upgrade has to be under way before it can be skipped. The old account's stronghold
        // has level 5, so it ends at 6.
        client.Send(std::make_shared<SkipBuildingUpgradeLogic>(base.GetStronghold(), 10'000));
        EXPECT_EQ(base.StrongholdLevel(), 6);

        // Gifts, goals and the shop
        client.Send(std::make_shared<CollectDailyRewardLogic>(0, DailyRewardParams::Instance()->GetDefinition(0)));
        client.Send(std::make_shared<CollectSubscriptionLogic>("vip"));
        client.Send(std::make_shared<CollectDailyDropLogic>());
        client.Send(std::make_shared<BuyResourceLogic>(eResourceType::cash, 3));
        // An achievement can be complete several times over, one level after another. The loop
        // ends because each answer moves this same object on, until its next level isn't reached
        // yet or there is none.
        for (const auto& achievement : PlayerData::GetStats()->GetAchievements())
            while (achievement->IsActive() && achievement->IsComplete())
                client.Send(std::make_shared<CollectAchievementLogic>(achievement->GetId()));
        const auto& market = PlayerData::GetBlackMarket()->BlackMarketStore;
        // Bought before the refresh, which brings other wares. The first item must exist, or at(0)
        // throws.
        client.Send(std::make_shared<BuyBlackMarketItemLogic>(market.GetItems().at(0), market));
        client.Send(std::make_shared<RefreshBlackMarketLogic>(
            true, ResourceCollection{{{eResourceType::gems, BlackMarketItemParams::Instance()->m_refreshGems}}}));
        client.Send(std::make_shared<UseFuelFlaskLogic>(eResourceType::campaign_flasks));
        client.Send(std::make_shared<AutoWinLevelLogic>(*MissionParams::Instance()->m_missions[0], "1", 2));
        // The contents arrive as mail, so the chest has to be collected before the next line can
        // look for the message and accept it.
        client.Send("collectChest", Value::NewObject({{"chest_type", "enemy_chest"}}));
        client.Send(std::make_shared<UpdateMailLogic>(PlayerData::GetMailbox()->GetMail("chest_collect", true), true));
        // Taken last, after every request has settled, and while the client is still there to be
        // described.
        before = Client::Describe();
    }
    LocalServer server(options);
    Client client(playerFolder, server);
    EXPECT_EQ(Client::Describe(), before);
}

TEST(LocalServer, KeepsCompanyForAMonth)
{
    constexpr double HOUR = 3600;
    World outer({.isClockVirtual = false});
    // The test moves this on while the server, which runs beside it, reads it, hence the atomic.
    // The real time is added so that the clock also runs between the jumps.
    std::atomic<double> now = 1'799'971'300;
    const LocalServerOptions options{.folder = engine::PlayerFolder() + "/server",
                                     .content = "content",
                                     .builtContent = engine::BuiltContentFolder(),
                                     .secret = "lanes",
                                     .utc = [&] { return now.load() + outer.GetClock().RealTime(); }};
    const std::string playerFolder = engine::PlayerFolder() + "/player";
    {
        LocalServer server(options);
        Client newcomer(playerFolder, server);
    }
    WriteOldAccount(options.folder);
    LocalServer server(options);
    Client client(playerFolder, server);
    // The clan's news and the chat come over a socket of their own, so this client needs these
    // three besides the player's data.
    client.m_world.Create("chat").Add<ClientSocketController>();
    ChatController& rooms = client.m_world.Create("rooms").Add<ChatController>();
    KibChatController& chat = client.m_world.Create("clan chat").Add<KibChatController>();
    PlayerClanData& clan = *PlayerData::GetClanData();
    // Asking for the chat history returns at once and isn't a Send, so it takes a Settle before
    // the messages can be read.
    const auto look = [&] {
        client.Send("getPlayerClanData", Value::NewObject());
        rooms.PollForChatHistory();
        client.Settle();
    };
    EXPECT_FALSE(clan.IsPlayerInClan());
    EXPECT_FALSE(clan.RecommendedClan.IsNull());

    client.Send("getRecruitingClans", Value::NewObject());
    // The answer puts its list into a bucket, and the first clan offered there is the one to join.
    const Value offered = ServerDataBucketController::Instance()->GetBucket("clans.recruiting")->GetData()["clans"];
    client.Send(std::make_shared<JoinClanLogic>(offered[size_t(0)]["clan_id"].ToInt32()));
    // Nothing below makes sense without a clan, so the test ends here if joining failed.
    ASSERT_TRUE(clan.IsPlayerInClan());
    const auto stronghold = [] { return PlayerData::GetBase()->GetStronghold(); };
    // An upgrade under way is what the others can help with; 0.2 hours, or 720 seconds, give them
    // the time to do it.
    client.Send(std::make_shared<StartBuildingUpgradeLogic>(stronghold()));
    now = now + 0.2 * HOUR;
    look();
    int hands = 0;
    // Each help that is collected has to disappear from the clan data, or the loop would be given
    // the same one again. A null ends it.
    for (; const auto help = clan.GetNextPlayerHelp(); ++hands)
        EXPECT_GT(client.Send(std::make_shared<CollectClanBuildingHelpLogic>(help))->TimeBonus(), 600);
    EXPECT_GE(hands, 2);

    int calls = 0, words = 0;
    for (int day = 0; day < 30; ++day) {
        now = now + 24 * HOUR;
        look();
        chat.ExpireSeenNotifications(); // as when the chat is opened
        // Counted before the messages are marked as seen further down, so that each day adds what
        // is new.
        words += chat.GetNumUnseenMessages(true);
        // A set, because several messages may speak of the same request. The uids are gathered
        // first and answered afterwards, since sending steps the world, which can change the list
        // of messages.
        std::set<std::string> helped;
        for (const auto& message : chat.ChatMessages()) {
            EXPECT_FALSE(message->GetText().empty());
            if (message->m_type == "build_help" && message->m_playerId != PlayerData::GetPlayerId())
                helped.insert(message->GetStringData("help_uid"));
        }
        for (const std::string& uid : helped) {
            client.Send("helpClanMember", Value::NewObject({{"help_uid", uid}}));
            // The reply to the request isn't enough: the help data must name this player, and
            // exactly once. It may also be missing for a moment, hence the check for null.
            client.WaitFor([&] { // the news come over the other line
                const auto help = clan.GetHelpData(uid);
                return help && std::ranges::count(help->m_helpers, PlayerData::GetPlayerId()) == 1;
            });
            ++calls;
        }
        chat.RecordAllMessagesSeen();
        chat.SendChatMessage(fmt::format("Day {}!", day));
        client.Settle();
        look();
        // The whole text is compared, so "Day 1!" isn't mistaken for "Day 11!". Two copies keep it
        // waiting just as none does.
        client.WaitFor([&] { // while the room is being joined, the line may stand there twice
            return std::ranges::count(chat.ChatMessages(), fmt::format("Day {}!", day), &ChatRoom::Message::GetText) == 1;
        });
    }
    EXPECT_GT(calls, 15) << "they ask him too";
    // Over 30 days this is about seven new messages a day.
    EXPECT_GT(words, 200);
    // Whatever the game itself has logged as an error during the month counts too, even if all
    // requests went well.
    EXPECT_EQ(client.m_world.Errors(), 0);
}
