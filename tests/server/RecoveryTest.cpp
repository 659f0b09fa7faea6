// Whatever happens to an exchange, the client goes on by itself and has what the server has.
#include "GameServer.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include <gtest/gtest.h>

struct RecoveryCase {
    const char* m_name;
    Fault m_fault;
    int m_failures = 0; // that end the session; the player is logged in anew
};
static void PrintTo(const RecoveryCase& test, std::ostream* out) { *out << test.m_name; }

class Recovery : public testing::TestWithParam<RecoveryCase> {};

TEST_P(Recovery, ClientHasWhatTheServerHas)
{
    GameServer server(GetParam().m_fault);
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    for (const int amount : {1, 20, 300}) client.Add(amount);
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    EXPECT_EQ(client.m_failures, GetParam().m_failures);
    EXPECT_EQ(client.m_total, server.Total());
    if (!client.m_failures) {
        EXPECT_EQ(client.m_total, 321) << "nothing is lost, and nothing done twice";
        EXPECT_EQ(client.m_answers, 3);
    }

    const int before = client.m_total;
    client.Add(4000);
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    EXPECT_EQ(client.m_total, before + 4000);
    EXPECT_TRUE(ServerController::Instance()->IsConnected());
    EXPECT_NEAR(ServerTime::GetCurrentTimeInSeconds(), server.Clock(), 1);
}

INSTANTIATE_TEST_SUITE_P(
    Server, Recovery,
    testing::Values(RecoveryCase{"NoFault"}, RecoveryCase{"DiesBeforeFirstPing", {Fault::DiesBefore, "ping", 1}},
                    RecoveryCase{"DiesAtLogin", {Fault::DiesBefore, "login", 1}},
                    RecoveryCase{"DiesAfterLogin", {Fault::DiesAfter, "login", 1}},
                    RecoveryCase{"DiesBeforeCarryingOut", {Fault::DiesBefore}}, RecoveryCase{"DiesBeforeAnswering", {Fault::DiesAfter}},
                    RecoveryCase{"DiesTwice", {Fault::DiesAfter, "add", 2, 2}, 1}, RecoveryCase{"AnswersLate", {Fault::Late}},
                    RecoveryCase{"AnswersPingsLate", {Fault::Late, "ping", 1, 3}}, RecoveryCase{"CutsReply", {Fault::Half}},
                    RecoveryCase{"CutsPing", {Fault::Half, "ping", 1}}, RecoveryCase{"SendsBrokenJson", {Fault::BrokenJson}},
                    RecoveryCase{"SendsBrokenPing", {Fault::BrokenJson, "ping", 1}}, RecoveryCase{"SendsNoList", {Fault::NoList}},
                    RecoveryCase{"SendsNothing", {Fault::Empty}}, RecoveryCase{"SendsNoItems", {Fault::NoItems}},
                    RecoveryCase{"SendsNoItemsAtLogin", {Fault::NoItems, "login", 1}},
                    RecoveryCase{"AnswersSomethingElse", {Fault::OthersItem}, 1},
                    RecoveryCase{"NeverSendsSense", {Fault::BrokenJson, "add", 2, 2}, 1},
                    RecoveryCase{"Refuses400", {Fault::Refuses, "add", 2, 1, 400}, 1},
                    RecoveryCase{"Refuses401", {Fault::Refuses, "add", 2, 1, 401}, 1},
                    RecoveryCase{"Refuses500Once", {Fault::Refuses, "add", 2, 1, 500}},
                    RecoveryCase{"Refuses500Twice", {Fault::Refuses, "add", 2, 2, 500}, 1},
                    RecoveryCase{"MovesClockOn", {Fault::MovesClock, "add", 2, 1, 7200}},
                    RecoveryCase{"MovesClockBack", {Fault::MovesClock, "add", 2, 1, -7200}}),
    [](const auto& info) { return info.param.m_name; });
