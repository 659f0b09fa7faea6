// The game itself plays against the server that it brings along, over real HTTP: afterwards both must think the same, also after a restart.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Settings.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/LocalServer.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/requests/BaseRequests.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/RosterRequests.h"
#include "server/requests/SessionRequests.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <gtest/gtest.h>

using engine::Value, engine::World;

class Client {
public:
    Client(const std::string& folder, const LocalServer& server)
        : m_world({.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = folder, .isClockVirtual = false})
    {
        engine::Settings::Current().Set("server_host", server.Url());
        engine::Settings::Current().Set("app_secret", "lanes");
        m_world.Instantiate("Server");
        m_world.Instantiate("GameParams");
        ServerTransactionController::Instance()->m_transactionFailedEvent.Add(
            [](TransactionLogic& logic, const std::string& reply) { ADD_FAILURE() << logic.GetHandlerID() << " failed: " << reply; });
        m_world.Create("player").Add<PlayerData>();
        WaitFor([] {
            return ServerController::Instance() && ServerController::Instance()->IsConnected() && ServerTime::Instance()->IsSynced();
        });
        if (ServerController::Instance()->HasSecretKey())
            Send(std::make_shared<LoginLogic>());
        else
            Send(std::make_shared<CreateAccountLogic>());
        Settle();
    }
    template <class F> void WaitFor(F isThere)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30); // only a test that fails takes it
        while (!isThere() && std::chrono::steady_clock::now() < end) {
            m_world.Step(0.001);
            engine::HttpClient::Current().Wait(0.001);
        }
        ASSERT_TRUE(isThere());
    }
    void Settle()
    {
        WaitFor([] { return !ServerTransactionController::Instance()->IsBusy(true); });
    }
    template <class T> std::shared_ptr<T> Send(std::shared_ptr<T> request)
    {
        request->Submit();
        WaitFor([&] { return request->IsFinished(); });
        EXPECT_TRUE(request->HasSucceded()) << request->GetHandlerID();
        Settle();
        return request;
    }
    std::shared_ptr<GenericServerTransactionLogic> Send(const std::string& handler, const Value& data)
    {
        return Send(std::make_shared<GenericServerTransactionLogic>(handler, data));
    }

    // All that the player has, in one text.
    static std::string Describe()
    {
        std::string text = fmt::format("{} {} {} {}|", PlayerData::GetPlayerId(), PlayerData::Instance()->GetPlayerName(),
                                       PlayerData::GetLevel(), PlayerData::GetNextCampaignLevel());
        for (const eResourceType type : PlayerResources::ResourceTypes())
            if (const int held = PlayerData::GetResources()->GetResource(type)) text += fmt::format("{}:{} ", engine::EnumText(type), held);
        for (const auto& hero : PlayerData::GetRoster()->GetHeroes())
            text += fmt::format("{}{}x{}a{} ", hero->m_id, hero->m_defId, hero->m_xp, hero->m_ascension);
        for (const auto& car : PlayerData::GetRoster()->GetCars()) text += fmt::format("{}{}l{} ", car->m_id, car->m_defId, car->m_level);
        for (const auto& building : PlayerData::GetBase()->GetAllBuildings())
            text += fmt::format("{}@{}l{} ", engine::EnumText(building->BuildingType()), building->PlotIndex(), building->Level());
        for (int i = 0; i < 5; ++i) text += std::to_string(PlayerData::GetProgress()->GetCampaignStars(i));
        return text;
    }
    World m_world;
};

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
    World outer;
    const LocalServerOptions options{.folder = engine::PlayerFolder() + "/server",
                                     .content = "content",
                                     .builtContent = engine::BuiltContentFolder(),
                                     .secret = "lanes",
                                     .speed = 10000};
    std::string before;
    {
        LocalServer server(options);
        Client client(engine::PlayerFolder() + "/player", server);
        RosterData& roster = *PlayerData::GetRoster();
        PlayerResources& resources = *PlayerData::GetResources();
        EXPECT_EQ(roster.GetHeroCount(), 5);
        EXPECT_EQ(resources.GetResource(eResourceType::metal), 1500);

        const auto farm = PlayerData::GetBase()->GetBuilding<FarmBuildingData>(eBuildingType::cash_farm, 0);
        client.WaitFor([&] { return farm->GetFarmedAmount() > 0; });
        double newTime = 0;
        const int amount = farm->GetCollectAmount(newTime), cash = resources.GetResource(eResourceType::cash);
        client.Send(std::make_shared<CollectFarmLogic>(*farm, amount, newTime));
        EXPECT_EQ(resources.GetResource(eResourceType::cash), cash + amount);

        const auto& missions = MissionParams::Instance()->m_missions;
        for (size_t i = 0; i < 3; ++i) {
            client.Send(std::make_shared<StartLevelLogic>(missions[i]->m_id));
            client.Send("completeLevel", Won(*missions[i]));
            EXPECT_EQ(PlayerData::GetNextCampaignLevel(), int(i) + 1);
            EXPECT_TRUE(ServerDataBucketController::Instance()->GetBucket("mission.results"));
        }
        EXPECT_LT(resources.GetFuel(PlayerResources::eFuelType::campaign_fuel), 10'000);
        EXPECT_GE(PlayerData::GetCampaignStars(0), 2);

        const auto summon =
            client.Send("summonHero", Value::NewObject({{"summon_id", "summon_daily"}, {"num_summons", 1}, {"cost_type", "FREE_DAILY"}}));
        EXPECT_EQ(summon->GetResult()["new_heroes"].Size(), 1u);
        const auto eater = roster.GetHero("h1"), eaten = roster.GetHero("h5");
        client.Send(std::make_shared<LevelUpHeroLogic>(*eater, RosterData::Heroes{eaten}, false, false, false, 0));
        EXPECT_GT(eater->m_xp, 0);
        EXPECT_FALSE(roster.GetHero("h5"));

        const auto stronghold = [] { return PlayerData::GetBase()->GetStronghold(); };
        client.Send(std::make_shared<StartBuildingUpgradeLogic>(stronghold()));
        while (stronghold()->Level() == 0 && !::testing::Test::HasFailure()) {
            client.Send("fetchMail", Value::NewObject()); // each answer tells the time, which runs fast
            PlayerData::GetBase()->CheckBuildingUpgrades();
        }
        client.Settle();
        before = Client::Describe();
    }
    LocalServer server(options);
    Client client(engine::PlayerFolder() + "/player", server);
    EXPECT_EQ(Client::Describe(), before);
}

TEST(LocalServer, RefusesWhoeverItDoesNotKnow)
{
    World world;
    LocalServer server(
        {.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder(), .secret = "lanes"});
    const auto ask = [&](const std::string& target, const std::string& body) {
        engine::HttpClient client;
        const auto exchange = client.Send({.url = server.Url() + target, .method = "POST", .body = body});
        while (!exchange->IsDone()) client.Step(), client.Wait(0.01);
        return exchange;
    };
    EXPECT_EQ(ask("ping", "{}")->Status(), 200);
    EXPECT_EQ(ask("api/createAccount", "{}")->Status(), 400) << "without a signature";
    EXPECT_EQ(ask("nothing", "")->Status(), 404);
    EXPECT_NE(ask("terms", "")->Body().find("<body"), std::string::npos);
}
