// An evening, and then some days, with the clans of the city, by pointer alone.
#include "BaseBuilder.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/serialiser/DictReader.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "requests/chat/ChatController.h"
#include "requests/chat/KibChatController.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/clan/chat/ClanChatMessageItem.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>
#include <thread>

using engine::Pointer, engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

// Who has played for some days: old enough for clans, and with something to spend.
static void Grow(const std::string& playerFolder)
{
    {
        // One short game makes the server write its account file. The block closes the game before
        // the file is changed, so that it can't be written over.
        PlayedGame game(playerFolder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    const std::string path = playerFolder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account.Set("level", 8);
    account.Set("tutorial", Value::NewList({255, 255, 255, 224}));
    account["resources"].Set("gems", 500);
    // The size_t marks 0 as a place in a list, where the keys before it are names.
    account["base"]["stronghold"][size_t(0)].Set("level", 2); // the next one takes a while
    account["resources"].Set("metal", 9000);
    engine::WriteFile(path, engine::WriteJson(account));
}

// A BaseBuilder who can also type, chat and let time pass in a clan. It adds no state of its own.
struct ClanPlayer : BaseBuilder {
    using BaseBuilder::BaseBuilder;
    // The text is typed even if the field wasn't found; the result tells the caller whether there
    // was a field to take it.
    bool Write(const std::string& field, const std::string& text)
    {
        const bool isThere = Press(field);
        Pointer::Type(text);
        Play(0.3);
        return isThere;
    }
    // The game asks for news of its clan, and what was said comes over the lasting connection, which runs in real time.
    void Live(double seconds)
    {
        Rest(seconds);
        Settle(5);
        // Rest and Play move the game's clock, not the real one. Without this short sleep the
        // connection's messages would have no time to arrive.
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Play(0.2);
    }
    bool Say(const std::string& text) { return Write("Write/Text", text) && Press("Write/Send"); }
    // Tries the ways out in turn, pressing each until it is gone, and looks after each whether he
    // is home. Screens left with Back come first, then the dialogs that may be waiting behind
    // them.
    bool GoBackHome()
    {
        for (const char* way : {"Bar/Back", "NewStrongholdDialog/Continue", "NewStrongholdDialog/Back", "ClanHelpDialog/Collect"}) {
            while (Press(way, 0.5)) Play(0.5);
            if (IsAtHome()) return true;
        }
        return false;
    }
};

// One long story in which each part starts from where the last one ended: joining a clan and
// talking, getting and giving help, rising in rank, leaving, founding a clan and letting somebody
// in.
TEST(Clans, AreGoodCompany)
{
    const KeptPlayer kept;
    // Has to come before the player is made, since it changes the account file that his server
    // reads.
    Grow(kept.m_folder);
    ClanPlayer player(kept.m_folder);
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome) && player.Settle()) << player.Where();

    // He finds a clan, and the clan finds him.
    ASSERT_TRUE(player.Press("Buttons/Clan") && player.WaitFor("FindCreateClanScreen", 10)) << player.Where();
    player.Play(1);
    ASSERT_TRUE(player.Press("List/0") && player.Settle()) << player.Where();
    ASSERT_TRUE(player.Press("Bottom/Join") && player.WaitFor("ClanHomeScreen", 10)) << player.Where();
    EXPECT_TRUE(Clan().IsPlayerInClan());
    player.Play(1);
    ASSERT_TRUE(player.Press("Chat/Open") && player.Press("Popup/Confirm") && player.WaitFor("ClanChatScreen", 10)) << player.Where();
    player.Play(1);
    for (const char* line : {"Hello everybody!", "Who has seen my left shoe?", "It is the one with the wheel.", "Found it.", "Thanks!"})
        ASSERT_TRUE(player.Say(line)) << player.Where();
    // Counted after his own five lines, so anything above this number was said by somebody else.
    const size_t said = KibChatController::Instance()->ChatMessages().size();
    // Twenty times 30 seconds gives the others ten minutes to answer.
    for (int i = 0; i < 20; ++i) player.Live(30);
    EXPECT_GT(KibChatController::Instance()->ChatMessages().size(), said) << "nobody answers";

    // Hands for a building, and a hand for somebody else's
    ASSERT_TRUE(player.GoBackHome()) << player.Where();
    player.PressPlot(0);
    ASSERT_TRUE(player.Press("Selected/Upgrade") && player.Press("UpgradeConfirmationScreen/Upgrade") && player.Settle()) << player.Where();
    BaseWidgetManager::Instance()->OnBackgroundClicked(); // else he is busy, and hears of it later
    size_t hands = 0, thanks = 0;
    for (int i = 0; i < 40; ++i) {
        // Keeps the largest number of helpers seen on any one help, because a help may be gone by
        // the time the loop ends.
        for (const auto& help : Clan().GetPlayerHelps()) hands = std::max(hands, help->m_helpers.size());
        // A round either thanks for a help or lets 15 seconds pass. The void makes both branches
        // of the same type, as Live returns nothing.
        player.Press("ClanHelpDialog/Collect", 0.3) ? void(++thanks) : player.Live(15);
    }
    EXPECT_GE(hands, 2u);
    EXPECT_GE(thanks, 1u);
    // Several hands are thanked for in one dialog: with three helpers, for example, there may be
    // one or two dialogs but not three.
    EXPECT_LT(thanks, hands) << "they come together";
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome)) << player.Where();

    // A hand for somebody else, and a word now and then: that is noticed.
    ASSERT_TRUE(player.Press("Ways/Chat") && player.WaitFor("ClanChatScreen", 10)) << player.Where();
    bool hasHelped = false;
    // Waits until somebody asks for help, up to 600 times ten minutes, or 100 hours. The
    // assignment inside the condition is meant: it keeps the outcome for the check below.
    for (int i = 0; i < 600 && !(hasHelped = player.Press("Buttons/Help", 0.3)); ++i) player.Live(10 * MINUTE);
    ASSERT_TRUE(hasHelped) << player.Where();
    // Rank comes with time, so up to 60 times two hours, or five days, are allowed; the loop ends
    // as soon as he is no longer a plain member.
    for (int i = 0; i < 60 && Clan().GetOwnRole() == ClanMember::eRole::MEMBER; ++i) player.Live(2 * HOUR);
    EXPECT_EQ(Clan().GetOwnRole(), ClanMember::eRole::ELDER);
    ASSERT_TRUE(player.GoBackHome() && player.Press("Buttons/Clan") && player.WaitFor("ClanHomeScreen", 10)) << player.Where();
    player.Play(1);

    // A clan of his own
    ASSERT_TRUE(player.Press("Bar/Leave") && player.Press("Question/Leave") && player.PlayUntil(&GameRun::IsAtHome, 10)) << player.Where();
    EXPECT_FALSE(Clan().IsPlayerInClan());
    ASSERT_TRUE(player.Press("Buttons/Clan") && player.Press("Tabs/Create")) << player.Where();
    // One step on for the sign and one for the way of joining; the symbol 2 and INVITE_ONLY
    // checked below come from these presses.
    ASSERT_TRUE(player.Press("Signs/Middle/After") && player.Press("Words/Join/After")) << player.Where();
    ASSERT_TRUE(player.Write("Words/Name", "Loose, Wheels") && player.Write("Words/Motto", "One of them, at least.")) << player.Where();
    ASSERT_TRUE(player.Press("Create/Found") && player.WaitFor("ClanHomeScreen", 10)) << player.Where();
    player.Play(1);
    // The comma he typed is dropped from the name.
    EXPECT_EQ(Clan().GetPlayerClan()->m_name, "Loose Wheels");
    EXPECT_EQ(Clan().GetPlayerClan()->m_symbol, 2);
    EXPECT_EQ(Clan().GetPlayerClan()->m_joinCriteria, ClanData::eJoinCriteria::INVITE_ONLY);
    // One step further from what was founded: the sign goes from 2 to 3, and the language to the
    // one after the first.
    ASSERT_TRUE(player.Press("Bar/Settings") && player.Press("Signs/Middle/After") && player.Press("Words/Language/After") &&
                player.Press("ClanSettingsScreen/Save") && player.WaitFor("ClanHomeScreen", 10))
        << player.Where();
    EXPECT_EQ(Clan().GetPlayerClan()->m_symbol, 3);
    EXPECT_EQ(Clan().GetPlayerClan()->m_languageCode, "fr");

    // Somebody knocks.
    ASSERT_TRUE(player.Press("Chat/Open") && player.WaitFor("ClanChatScreen", 10)) << player.Where();
    const auto members = [] { return Clan().GetPlayerClan()->m_members.size(); };
    // The clan is by invitation, so somebody has to knock and be let in. Up to 400 hours pass,
    // with a look for the Yes button before each.
    for (int i = 0; i < 400 && members() < 2; ++i) {
        player.Press("Buttons/Yes", 0.3); // who has waited too long goes again
        player.Live(HOUR);
    }
    EXPECT_EQ(members(), 2u) << player.Where();
    ASSERT_TRUE(player.Press("Bar/Back") && player.Press("Bar/Leave") && player.Press("Question/Leave")) << player.Where();
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome, 10)) << player.Where();
    EXPECT_TRUE(player.PlayUntil([] { return !Clan().IsPlayerInClan(); }, 10)) << "the answer may come after the home screen";
    EXPECT_EQ(player.Errors(), 0);
}

// What somebody reads stays where it is; only who is at the newest line goes along with the conversation.
TEST(Chat, StaysQuickAndStillHoweverMuchIsSaid)
{
    constexpr int LINES = 10'000;
    ClanPlayer player({}, engine::ePicture::None);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CHAT");
    ASSERT_TRUE(player.Press("Popup/Confirm") && player.WaitFor("ClanChatScreen", 10)) << player.Where();
    ChatRoom& room = KibChatController::Instance()->CreateGlobalChatRoom();
    // Waits until the room is joined, since older lines arriving later would mix with those added
    // below.
    for (int i = 0; i < 500 && room.State != ChatRoom::eState::JOINED; ++i) player.Live(1); // what was said before comes first
    // Takes the road of a line from the server, through OnMessageRecieved. The number serves as
    // both time and text, so the newest line can be told from the others.
    const auto say = [&](int number) {
        ZT::DictReader line(Value::NewObject({{"type", "msg"}, {"player_id", 7}, {"ts", number}, {"message", std::to_string(number)}}));
        room.OnMessageRecieved(line);
    };
    for (int i = 0; i < LINES; ++i) {
        // The great mass is added to the room directly. The texts are 0 to 89 letters long, so the
        // rows aren't all alike, and the times run from 1 to 10,000 to keep them before the line
        // said next.
        const auto line = std::make_shared<ChatRoom::Message>();
        line->m_type = "msg", line->m_playerId = 7, line->m_ts = i + 1;
        line->Data = Value::NewObject({{"message", std::string(size_t(i % 90), 'm')}});
        room.AddMessage(line);
    }
    say(LINES + 1);
    player.Play(0.1);
    engine::SceneObject& list = *player.GetWorld().FindObject("ClanChatLayer/List/Messages");
    engine::ScrollView& view = *list.GetAbove<engine::ScrollView>();
    const auto seen = [&] { // the highest line that is wholly seen, and where
        const float top = view.Viewport().WorldCorners()[1].y;
        // Starts far below any row, so the first one that fits is taken. With the view's top at
        // 500 and rows whose tops are at 530, 470 and 410, the row at 470 is kept: 530 is partly
        // cut off, and 410 lies lower.
        std::pair<std::string, float> first{"", -1e9f};
        for (const auto& row : list.GetAllBelow<ClanChatMessageItem>())
            if (const float y = engine::RectTransform::Of(*row).WorldCorners()[1].y; y <= top + 0.1f && y > first.second)
                first = {row->Get<ZT::Variables>()->GetString("message"), y};
        return first;
    };
    // Position 0 is the bottom of the list, where the newest line stands; the small margin allows
    // for rounding.
    const auto isAtNewest = [&] { return view.NormalisedPosition().y < 0.01f; };
    EXPECT_TRUE(isAtNewest());
    // More than 10,000 lines are in the room, but the list may hold objects for just a small part
    // of them. That is what keeps it quick.
    EXPECT_LT(list.ChildCount(), 120u);
    say(LINES + 2);
    player.Play(0.1);
    EXPECT_TRUE(isAtNewest()) << "it follows";

    for (int i = 0; i < 100; ++i) { // back through the evening
        // Goes up in small steps with some play after each, so that the list can exchange its rows
        // on the way.
        view.SetNormalisedPosition(view.NormalisedPosition() + engine::Vector2{0, 0.2f});
        player.Play(0.04);
    }
    EXPECT_LT(list.ChildCount(), 120u);
    player.Play(1);
    // Taken after a second of play, when the list has come to rest; otherwise its own movement
    // would look like a jump caused by the new line.
    const auto before = seen();
    say(LINES + 3);
    player.Play(0.1);
    EXPECT_EQ(seen().first, before.first);
    // The same line must also be at the same height, within one unit. The text alone wouldn't
    // notice a small shift.
    EXPECT_NEAR(seen().second, before.second, 1);
    // Twice as many steps as on the way up, and it stops early once the newest line is reached.
    for (int i = 0; i < 200 && !isAtNewest(); ++i) {
        view.SetNormalisedPosition(view.NormalisedPosition() - engine::Vector2{0, 0.2f});
        player.Play(0.04);
    }
    EXPECT_TRUE(isAtNewest()) << "and back";
    // Leaves the newest line on purpose, so that the check after Say shows the list going back by
    // itself.
    view.SetNormalisedPosition({0, 0.4f});
    player.Play(0.1);
    ASSERT_TRUE(player.Say("Good morning")) << player.Where();
    EXPECT_TRUE(isAtNewest()) << "who speaks sees what he says";
    EXPECT_EQ(player.Errors(), 0);
}

TEST(Chat, IsOverWithTheClan)
{
    ClanPlayer player({}, engine::ePicture::None);
    const auto push = [](const char* command, const std::string& json) {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    };
    push("setClanData", R"({"clan_id":4,"name":"The Kerbs","members":[{"player_id":7,"n":"Ann"}]})");
    // Makes the player himself a member; the command before it named only Ann.
    push("setClanMemberData", fmt::format(R"({{"clan_id":4,"player_id":{}}})", PlayerData::GetPlayerId()));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_CHAT");
    ASSERT_TRUE(player.Press("Popup/Confirm") && player.WaitFor("ClanChatScreen", 10)) << player.Where();
    // The same screen's variables are read again after he is thrown out, so the room has to change
    // while the screen stays open.
    const ZT::Variables& shown = *ZT::FEScreenManager::Instance()->FindScreen("ClanChatScreen")->Get<ZT::Variables>();
    EXPECT_EQ(shown.GetString("room"), "MEMBERS");
    ASSERT_TRUE(player.Say("Hello")) << player.Where();
    // A clan id of -1 means that he is in no clan. The members' room and what was said in it must
    // go with it.
    push("setClanMemberData", fmt::format(R"({{"clan_id":-1,"player_id":{}}})", PlayerData::GetPlayerId()));
    player.Play(0.2);
    EXPECT_EQ(shown.GetString("room"), "GLOBAL") << "thrown out";
    EXPECT_FALSE(ChatController::Instance()->GetChatRoom("clan:4"));
    EXPECT_TRUE(KibChatController::Instance()->ChatMessages().empty());
    KibChatController::Instance()->SendChatMessage("Hello?");
    // News of a clan he no longer belongs to must not open a room, least of all one named after
    // the -1.
    push("setClanData", R"({"clan_id":4,"name":"The Kerbs"})");
    EXPECT_FALSE(ChatController::Instance()->GetChatRoom("clan:-1"));
    // Said after all of this, to show that the global room still takes his words.
    ASSERT_TRUE(player.Say("Hello, everybody")) << player.Where();
    EXPECT_EQ(player.Errors(), 0);
}
