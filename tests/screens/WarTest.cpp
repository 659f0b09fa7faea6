// The screens of a clan's war, as the server's news make them.
#include "engine/core/Json.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "Home.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/WarData.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "screens/clan/war/ClanWarPlayerWidget.h"
#include "screens/clan/war/ClanWarScreen.h"
#include "ui/scrolling/UIZoomImage.h"
#include "ui/shared/ConfirmationDialog.h"
#include <gtest/gtest.h>

using engine::Value;

// Drives the game by pushed commands and checks what the war map and the clan's home show of a
// war. Tell sends the whole war with both sides, while updateWarPlayer changes a single fighter;
// both take their players from Fighter. Open then brings up the map, and the checks read its
// variables or the garages' widgets by side and place. News and ways across the map take frames,
// so a test has to step the game before it can read them.
static constexpr int OWN = -1; // nobody is logged in
static constexpr double HOUR = 3600;

class WarScreens : public testing::Test {
protected:
    WarScreens()
    {
        m_game.Push("setClanData",
                    R"({"clan_id":4,"name":"Kerbs","symbol":3,"titan_difficulty":2.7,"members":[{"player_id":-1,"role":0}]})");
        m_game.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1})");
        m_game.Push("setPlayerLevel", R"({"level":20})");
        PlayerData::GetClanData()->GetWarData().SetWarHelpScreenSeen();
    }
    static Value Guard(int health, int damage = 0)
    {
        return Value::NewObject({{"i", "g"}, {"d", "pepper"}, {"max_health", health}, {"damage", damage}, {"max_points", 10}});
    }
    // Who is dead comes back later; his score is his id.
    static Value Fighter(int id, int clan, bool isDead = false, int attacker = 0)
    {
        // An attacker of 0 stands for nobody. state_ts lies two hours ahead for whoever is dead or
        // under attack and is 0 otherwise. The floor of 0 is there for OWN, whose id of -1 would
        // give a negative score.
        return Value::NewObject({{"player_id", id},
                                 {"clan_id", clan},
                                 {"n", fmt::format("P{}", id)},
                                 {"score", std::max(id, 0)},
                                 {"is_dead", isDead},
                                 {"attacker", attacker},
                                 {"state_ts", isDead || attacker ? int(Now() + 2 * HOUR) : 0},
                                 {"team", Value::NewList({Guard(100, isDead ? 100 : 0)})}});
    }
    static Value Fighters(int first, int count, int clan)
    {
        const Value all = Value::NewList();
        for (int i = 0; i < count; ++i) all.Add(Fighter(first + i, clan));
        return all;
    }
    static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
    // begins counts in seconds from now, so -HOUR is a war that started an hour ago, and both
    // sides get the same start. An empty theirs gives the opponent clan the id 0: no opponent is
    // there yet.
    void Tell(const char* state, double begins, const Value& ours, const Value& theirs, int ourFlips = 0, int theirFlips = 0)
    {
        const auto side = [&](int id, const Value& players, int flips) {
            return Value::NewObject({{"clan_id", id},
                                     {"name", "X"},
                                     {"start_ts", Now() + begins},
                                     {"players", players},
                                     {"flipped", flips},
                                     {"history", Value::NewList()}});
        };
        m_game.Push("setWarData",
                    engine::WriteJson(Value::NewObject({{"state", state},
                                                        {"result", "NOT_FINISHED"},
                                                        {"clan", side(4, ours, ourFlips)},
                                                        {"opponent_clan", side(theirs.Size() ? 5 : 0, theirs, theirFlips)}})));
    }
    // Call it after Tell. ASSERT_TRUE needs a function that returns void, and its failure ends
    // this helper, not the test that called it.
    void Open()
    {
        ZT::FEFlowController::Instance()->SetState("WarMap");
        m_game.Step(40);
        ASSERT_TRUE(m_game.IsAt("ClanWarScreen"));
    }
    const ZT::Variables& Map() { return m_game.Shown("ClanWarScreen"); }
    // place is the index in the list of players that was told: with Fighters(100, 7, 5) place 1 of
    // theirs is player 101. The widget sits on the first child of the place, not on the place
    // itself.
    engine::SceneObject& Garage(bool isOurs, int place)
    {
        return m_game.Find("ClanWarLayer", isOurs ? "Area/Map/Allies" : "Area/Map/Opponents").Child(size_t(place)).Child(0);
    }
    engine::Ref<ClanWarPlayerWidget> Widget(bool isOurs, int place) { return Garage(isOurs, place).Get<ClanWarPlayerWidget>(); }
    // Corners 0 and 2 lie opposite each other, so their difference is the size. A margin comes off
    // at each edge, so that plots which merely touch don't count as overlapping.
    engine::Rect Plot(int place) // of one of theirs
    {
        constexpr float TOUCHES = 1;
        const auto corners = engine::RectTransform::Of(Garage(false, place)).WorldCorners();
        const engine::Vector2 from(corners[0]), size = engine::Vector2(corners[2]) - from;
        return {from.x + TOUCHES, from.y + TOUCHES, size.x - 2 * TOUCHES, size.y - 2 * TOUCHES};
    }
    // The news that come one after the other, each as soon as the one before was read
    std::string ReadNews()
    {
        // This starts empty while the screen may still show its last piece of news, so a call
        // lists that piece again if nothing has replaced it.
        std::string all;
        for (int i = 0; i < 200; ++i) {
            m_game.Step(1);
            if (const std::string one = Map().GetString("notification"); !one.empty() && !all.ends_with(one + " ")) all += one + " ";
            ClanWarScreen::Instance()->SetWaitingForNotification();
        }
        return all;
    }
    Home m_game;
};

TEST_F(WarScreens, GiveEachSideItsPlaces)
{
    Tell("ACTIVE", -HOUR, Fighters(1, 6, 4), Fighters(100, 7, 5));
    Open();
    const auto columns = [&](const char* side) { return m_game.Find("ClanWarLayer", side).Get<engine::GridLayoutGroup>()->Columns(); };
    EXPECT_EQ(columns("Area/Map/Allies"), 2);
    // The numbers lie where a column is added: n columns take up to n * (n + 1) players, so 12 fit
    // in 3 and 13 need 4. With 33, more than 5 * 6, it stays at 5. Going from 33 down to 2 also
    // leaves garages over that must not count below.
    for (const auto& [players, expected] : {std::pair(7, 3), {12, 3}, {13, 4}, {20, 4}, {21, 5}, {30, 5}, {33, 5}, {2, 2}}) {
        Tell("ACTIVE", -HOUR, Fighters(1, 6, 4), Fighters(100, players, 5));
        EXPECT_EQ(columns("Area/Map/Opponents"), expected) << players;
        for (int one = 0; one < std::min(players, 30); ++one)
            for (int other = 0; other < one; ++other)
                EXPECT_FALSE(Plot(one).Overlaps(Plot(other))) << players << ": " << one << ' ' << other;
    }
    EXPECT_EQ(Map().GetString("opponent_name"), "X");
    EXPECT_EQ(Map().GetInt("clan_score"), 21);
    // The last side told had two players: 100 + 101.
    EXPECT_EQ(Map().GetInt("opponent_score"), 201);

    // Of those whose garage is still there the weakest is found, never one left over from a larger side.
    const auto first = Widget(false, 0);
    m_game.Push("updateWarPlayer", engine::WriteJson(Fighter(100, 5, true)));
    EXPECT_TRUE(first->Player()->m_isDead);
    EXPECT_FALSE(first->CanAttack);
    // Our side is players 1 to 6 without OWN, so nobody gets selected although 101 is still alive.
    ClanWarScreen::Instance()->OnFindOpponent();
    EXPECT_FALSE(Widget(false, 1)->IsSelected) << "the player isn't in this war";
    EXPECT_EQ(Map().GetString("action_button_state"), "None");
}

TEST_F(WarScreens, LeadToWhomThePlayerCanAttack)
{
    const Value ours = Value::NewList({Fighter(OWN, 4), Fighter(7, 4)});
    // One of each kind: 100 is dead, 101 is attacked by member 7, 102 is free and 103 is attacked
    // by the player himself.
    const Value theirs = Value::NewList({Fighter(100, 5, true), Fighter(101, 5, false, 7), Fighter(102, 5), Fighter(103, 5, false, OWN)});
    Tell("ACTIVE", -HOUR, ours, theirs);
    Open();
    EXPECT_EQ(Map().GetString("action_button_state"), "FindOpponent");
    EXPECT_EQ(Map().GetInt("fuel"), 3);
    EXPECT_TRUE(Widget(false, 1)->IsEngaged);
    EXPECT_EQ(Garage(false, 1).Get<ZT::Variables>()->GetString("attacker"), "P7");
    ClanWarScreen::Instance()->OnSelected(Widget(false, 1));
    EXPECT_FALSE(Widget(false, 1)->IsSelected) << "somebody is there";
    // 100 and 101 have lower scores but are dead or engaged, so the choice falls on 102.
    ClanWarScreen::Instance()->OnFindOpponent();
    EXPECT_TRUE(Widget(false, 2)->IsSelected);
    EXPECT_EQ(Map().GetString("action_button_state"), "Attack");
    m_game.Push("updateWarPlayer", engine::WriteJson(Fighter(102, 5, false, 7)));
    EXPECT_FALSE(Widget(false, 2)->IsSelected) << "somebody was faster";

    // Tries an attack and returns the id of the text that refuses it. The message is read before
    // the dialog closes, and the closing gets a step of its own so that the next refusal starts
    // without the old dialog.
    const auto refusal = [&](int place) {
        Widget(false, place)->OnAttack();
        m_game.Step();
        const std::string reason = m_game.Shown("ConfirmationDialog").GetString("message");
        ConfirmationDialog::Instance()->OnYesClicked();
        m_game.Step();
        return reason;
    };
    EXPECT_EQ(refusal(0), "TEXT_WarCantAttack_DeadMessage");
    EXPECT_EQ(refusal(1), "TEXT_WarCantAttack_Defending");
    const Value spent = Fighter(OWN, 4);
    spent.Set("num_attacks", 3);
    m_game.Push("updateWarPlayer", engine::WriteJson(spent));
    EXPECT_EQ(refusal(0), "TEXT_WarCantAttack_DeadMessage") << "the first reason counts";
    // 102 is freed again, so that the spent fuel is the one reason left.
    m_game.Push("updateWarPlayer", engine::WriteJson(Fighter(102, 5)));
    EXPECT_EQ(refusal(2), "TEXT_WarCantAttack_OutOfFuel");
    // ours still holds the player without num_attacks, and 102 is free in theirs, so here and
    // below the state of the war alone can refuse.
    Tell("FINISHED", -50 * HOUR, ours, theirs);
    EXPECT_EQ(refusal(2), "TEXT_WarCantAttack_Finished");
    Tell("MATCHMAKE", HOUR, ours, theirs);
    EXPECT_EQ(refusal(2), "TEXT_WarCantAttack_NotStarted");
}

TEST_F(WarScreens, TellOneThingAtATime)
{
    const Value ours = Value::NewList({Fighter(OWN, 4)}), theirs = Value::NewList({Fighter(100, 5), Fighter(101, 5)});
    Tell("ACTIVE", -30 * HOUR, ours, Value::NewList({Fighter(100, 5, true), Fighter(101, 5, true)}));
    // These marks of the last mission have to be set before Open, as the map tells of them on
    // arrival, and after Tell, which brings the player 101 that FindWarPlayer looks for.
    MissionController::Instance()->WarPointsScored = 12;
    MissionController::Instance()->LastAttackedWarOpponent = PlayerData::GetClanData()->GetWarData().FindWarPlayer(101);
    Open();
    EXPECT_FALSE(Garage(false, 0).Get<ZT::Variables>()->GetBool("newly_defeated"));
    EXPECT_TRUE(Garage(false, 1).Get<ZT::Variables>()->GetBool("newly_defeated")) << "by the player, just now";
    EXPECT_EQ(Map().GetString("news"), "ATTACK_LOST") << "it isn't told like a victory";
    EXPECT_EQ(ReadNews(), "POINTS_SCORED ACTIVE FUEL_REFILLED ");
    EXPECT_EQ(Map().GetInt("war_points_scored"), 12);
    EXPECT_EQ(ReadNews(), "FUEL_REFILLED ") << "nothing new";

    // Both counts of flips go from 0 to 1, which makes two pieces of news. The message has the
    // opponents alive, yet the map shows them dead until the news are read.
    Tell("ACTIVE", -30 * HOUR, ours, theirs, 1, 1);
    EXPECT_TRUE(Widget(false, 0)->Player()->m_isDead) << "for a moment all lie there";
    EXPECT_EQ(ReadNews(), "FUEL_REFILLED FLIP OPPONENT_FLIP ");
    EXPECT_FALSE(Widget(false, 0)->Player()->m_isDead);
    // The flips stay at 1, so they aren't told again, and of the two states just the last one is
    // read.
    Tell("PROCESSING", -49 * HOUR, ours, theirs, 1, 1);
    Tell("FINISHED", -49 * HOUR, ours, theirs, 1, 1);
    EXPECT_EQ(ReadNews(), "FINISHED ");
}

TEST_F(WarScreens, LeadToThePlayersGuardsWhateverHappensMeanwhile)
{
    const Value ours = Value::NewList({Fighter(OWN, 4), Fighter(7, 4)});
    Tell("PREPARE", 30 * HOUR, ours, Value::NewList());
    Open();
    // The bar stands at half without an opponent, although member 7 brings a score of 7.
    EXPECT_EQ(Map().GetFloat("score_percent"), 0.5f);
    EXPECT_EQ(Map().GetString("action_button_state"), "EditTeam");
    const auto isAtTeam = [&] {
        m_game.Step(40);
        return m_game.IsAt("EditTeamScreen");
    };
    ClanWarScreen::Instance()->OnEditTeam();
    m_game.Step(5);
    EXPECT_FALSE(m_game.IsAt("EditTeamScreen")) << "the way there is shown";
    Tell("PREPARE", 30 * HOUR, ours, Value::NewList()); // which stops the map
    EXPECT_TRUE(isAtTeam());
    ZT::FEFlowController::Instance()->SetState("WarMap");
    m_game.Step(40);
    // Place 0 of ours is the player's own garage. Choosing it takes the map to its largest zoom,
    // so OnEditTeam starts from there this time.
    ClanWarScreen::Instance()->OnSelected(Widget(true, 0));
    m_game.Step(40);
    const auto zoom = m_game.Find("ClanWarLayer", "Area/Map").Get<UIZoomImage>();
    EXPECT_FLOAT_EQ(zoom->CurrentZoom(), zoom->MaxZoom());
    ClanWarScreen::Instance()->OnEditTeam();
    EXPECT_TRUE(isAtTeam()) << "also when he has chosen his garage already";
}

TEST_F(WarScreens, ShowWhereTheClanStands)
{
    // The return type is written out because the lambda would otherwise return a copy.
    const auto tab = [&]() -> const ZT::Variables& { return *m_game.Find("ClanHomeLayer", "War/War").Get<ZT::Variables>(); };
    ZT::FEFlowController::Instance()->SetState("ClanHome");
    m_game.Step(40);
    ClanHomeScreen::Instance()->OnWarTab();
    m_game.Step();
    EXPECT_EQ(tab().GetString("state"), "INACTIVE");
    EXPECT_FALSE(tab().ContainsVariableId("team"));
    EXPECT_TRUE(tab().GetBool("show_kp_entry_level"));

    const Value ours = Value::NewList({Fighter(OWN, 4)}), theirs = Value::NewList({Fighter(3, 5)});
    // points is what the clan has in its chest, own is the player's part of it; the text takes
    // them in the opposite order. Doubled braces come out as single ones, since fmt fills in
    // single ones.
    const auto tellChest = [&](int points, int own) {
        m_game.Push("setWarData",
                    fmt::format(R"({{"state":"ACTIVE","player_chest_points":{},"clan":{{"clan_id":4,"war_chest":{}}}}})", own, points));
        return fmt::format("{} {:.2f}", tab().GetInt("chest_points"), tab().GetFloat("chest_participation"));
    };
    Tell("ACTIVE", -HOUR, ours, theirs);
    // 4 of 10 is 0.40, while 40 of 10 would be 4 and is held at 1.00.
    EXPECT_EQ(tellChest(10, 4), "10 0.40");
    EXPECT_EQ(tellChest(10, 40), "10 1.00");
    EXPECT_EQ(tellChest(25, 4), "0 1.00") << "a full one is on its way";
    EXPECT_EQ(tab().GetInt("war_fuel"), 3);
    EXPECT_EQ(tab().GetInt("respawn_ts"), 0);
    m_game.Push("updateWarPlayer", engine::WriteJson(Fighter(OWN, 4, true)));
    EXPECT_GT(tab().GetInt("respawn_ts"), Now()) << "nobody is on guard";
    EXPECT_FALSE(tab().GetBool("show_kp_entry_level"));
    // The full chest lies in the mail unread. Meanwhile the tab shows 25 points instead of the 3
    // told below, and the player's 1 is measured against them: 1 / 25 = 0.04.
    m_game.Push(
        "SetMail",
        fmt::format(R"({{"mail":[{{"tag":"war_chest:1","ts":1,"expire":{},"read":false,"locations":["war_chest"],"_screen":"X"}}]}})",
                    Now() + HOUR));
    EXPECT_EQ(tellChest(3, 1), "25 0.04");
    EXPECT_TRUE(tab().GetBool("has_chest_rewards"));
}
