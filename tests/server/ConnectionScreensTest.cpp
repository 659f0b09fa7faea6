// What the player sees while the server is slow, away, or doesn't want him.
#include "app/ads/AdvertManager.h"
#include "app/boot/SocialManager.h"
#include "app/GameManager.h"
#include "engine/content/ProjectFolders.h"
#include "engine/ui/graphics/Label.h"
#include "GameServer.h"
#include "platform/support/OrvaneSupport.h"
#include "player/PlayerData.h"
#include "screens/connection/AccountSelectScreen.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTransactionController.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Value;

struct ConnectedScreens {
    explicit ConnectedScreens(Fault fault = {}) : m_server(fault)
    {
        m_client.m_world.GetLog().RemoveSinks();
        for (const char* part : {"GameParams", "Frontend/ScreenManager"}) m_client.m_world.Instantiate(part);
        m_client.m_world.Create("player").Add<PlayerDataRoot>();
        m_client.LogIn();
        m_client.PlayUntil([this] { return m_client.IsQuiet(); });
    }
    ZT::FEScreenManager& Screens() { return *ZT::FEScreenManager::Instance(); }
    bool IsBusyShown() { return Screens().IsScreenOnStack("BusyTransactionDialog"); }
    std::shared_ptr<TransactionLogic> Add(int amount)
    {
        const auto request = std::make_shared<GenericServerTransactionLogic>("add");
        request->AddData("amount", amount);
        request->Submit();
        return request;
    }
    double Now() const { return m_client.m_world.Time(); }

    GameServer m_server;
    GameClient m_client{m_server, {.content = "content", .builtContent = engine::BuiltContentFolder()}, "Server"};
};

TEST(ConnectionScreens, BusyDialogAnswersOnceAllWentWell)
{
    ConnectedScreens game;
    int answers = 0;
    const BusyTransactionDialog::FinishedFunc count = [&](TransactionLogic* logic) { answers += logic ? 10 : 1; };
    BusyTransactionDialog::ShowUntilAllComplete(count);
    EXPECT_EQ(answers, 1) << "nothing to wait for";

    const double start = game.Now();
    const auto first = game.Add(1);
    std::shared_ptr<TransactionLogic> second;
    BusyTransactionDialog::Show(first, [&](TransactionLogic* logic) {
        EXPECT_EQ(logic, first.get());
        second = game.Add(20);
        BusyTransactionDialog::Show(second, count);
    });
    EXPECT_TRUE(BusyTransactionDialog::IsShowing(first.get()));
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return second != nullptr; }));
    EXPECT_GE(game.Now() - start, 0.5) << "it doesn't flicker";
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return answers == 11; }));
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return !game.IsBusyShown(); }));
    EXPECT_FALSE(BusyTransactionDialog::IsShowing(second.get()));

    game.Add(300);
    BusyTransactionDialog::ShowUntilAllComplete(count);
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return answers == 12; }));
    EXPECT_EQ(game.m_client.m_total, 321);
}

TEST(ConnectionScreens, BusyDialogGoesWhenTheSessionIsOver)
{
    ConnectedScreens game({Fault::Refuses, "add", 1, 1, 400});
    int answers = 0;
    BusyTransactionDialog::Show(game.Add(1), [&](TransactionLogic*) { ++answers; });
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return game.IsBusyShown(); }));
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return game.m_client.m_failures && game.m_client.IsQuiet() && !game.IsBusyShown(); }));
    EXPECT_EQ(answers, 0);
    BusyTransactionDialog::Show(game.Add(1), [&](TransactionLogic*) { ++answers; });
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return answers == 1; })) << "and serves the next one";
}

TEST(ConnectionScreens, TellsWhyThereIsNoConnection)
{
    using enum ServerController::eConnectivityState;
    ConnectedScreens game({Fault::Refuses, "ping", 2, 3, 500});
    ServerController& connection = *ServerController::Instance();
    engine::SceneObject& screen = game.Screens().FindScreen("ConnectionIssuesScreen")->Owner();
    const auto text = [&] { return screen.GetBelow<engine::Label>(true)->Key(); };
    const auto isTesting = [&] { return screen.FindBelow("Testing")->IsActive(); };
    game.Screens().PushScreen("ConnectionIssuesScreen", "connection_issues");
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return connection.GetState() == TESTING; })) << "it asks by itself";
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return isTesting(); }));
    EXPECT_EQ(text(), "");
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return connection.GetState() == FAILED_TO_CONNECT_TO_SERVER && !isTesting(); }));
    EXPECT_EQ(text(), "TEXT_Server_Down_For_Maintenance");
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return isTesting(); }));
    EXPECT_EQ(text(), "TEXT_Server_Down_For_Maintenance") << "until there is news";
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return connection.IsConnected(); }));
}

TEST(ConnectionScreens, AnAccountComesFromTheCloudOrIsMade)
{
    ConnectedScreens game;
    engine::SceneObject& managers = game.m_client.m_world.Create("managers");
    managers.Add<SocialManager>();
    managers.Add<AdvertManager>();
    managers.Add<GameManager>();
    AccountSelectScreen& screen = *game.Screens().GetComponentOnScreen<AccountSelectScreen>("AccountSelectScreen");
    const auto count = [&](const char* request) { return game.m_server.Requests(request).size(); };
    const size_t logins = count("login");
    screen.OnSyncWithGoogleCloudComplete(true, Value::NewObject({{"other", "key"}}));
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return count("createAccount") == 1; }));
    EXPECT_EQ(count("login"), logins);

    screen.OnSyncWithGoogleCloudComplete(false, Value::NewObject({{"secret_key", "7:key"}}));
    EXPECT_TRUE(game.Screens().IsScreenOnDirtyStack("BusyScreen"));
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return count("login") == logins + 1; }));
    EXPECT_EQ(game.m_server.Requests("login").back()["secretkey"].ToText(), "7:key");
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return !game.Screens().IsScreenOnDirtyStack("BusyScreen"); })) << "the answer had no sense";
}

TEST(ConnectionScreens, ABannedPlayerReadsWhyAndCanAsk)
{
    ConnectedScreens game;
    PlayerData::Instance()->BannedMessage = "Until May";
    game.Screens().PushScreen("BannedClientScreen");
    engine::SceneObject& screen = game.Screens().FindScreen("BannedClientScreen")->Owner();
    ASSERT_TRUE(game.m_client.PlayUntil([&] { return game.Screens().IsAtScreen("BannedClientScreen"); }));
    const auto text = screen.FindBelow("Text")->Get<engine::Label>();
    EXPECT_TRUE(game.m_client.PlayUntil([&] { return text->Text() == "Until May"; }));
    const Value asked = Value::NewObject();
    std::vector<std::string> tags;
    OrvaneSupport::Get()->UpdateMetadata(asked, tags);
    EXPECT_EQ(asked["PlayerID"], Value(7));
}
