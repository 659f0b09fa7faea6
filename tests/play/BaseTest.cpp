// A base that grows, by the pointer and against the game's own server.
#include "Agreement.h"
#include "BaseBuilder.h"
#include "engine/ui/pointer/Pointer.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "screens/base/BaseWidgetManager.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

TEST(Base, GrowsAndIsTheSameAfterARestart)
{
    // Outlives both players below, so the second one starts from the folder that the first has
    // left.
    const KeptPlayer kept;
    std::string before;
    {
        // The inner block ends this game before the next one opens the same folder.
        BaseBuilder player(kept.m_folder);
        // Three things end the loop: level 2, 200 turns, or the first failure, after which further
        // turns would only repeat it.
        for (int turn = 0; turn < 200 && BaseBuilder::Base().StrongholdLevel() < 2 && !testing::Test::HasFailure(); ++turn)
            player.TakeATurn();
        EXPECT_EQ(BaseBuilder::Base().StrongholdLevel(), 2);
        // With plot 7 the first empty one, plots 1 to 6 are taken; plot 0 holds the stronghold.
        EXPECT_EQ(BaseBuilder::Base().GetFirstEmptyPlot(), 7) << "six are built";
        player.Play(1);
        before = BaseBuilder::Describe();
        EXPECT_EQ(player.Errors(), 0);
    }
    BaseBuilder player(kept.m_folder);
    EXPECT_EQ(BaseBuilder::Describe(), before);
}

// Opening a plot moves the view, and closing must bring it back exactly. It is tried twice, with
// the screen's own Close button on an empty plot and with a click elsewhere on a standing
// building.
TEST(Base, IsSeenAsBeforeOnceACardIsClosed)
{
    BaseBuilder player({});
    // The view moves by moving the manager's own transform, so its local position tells where the
    // player is looking.
    const auto place = [] { return BaseWidgetManager::Instance()->GetTransform().LocalPosition(); };
    const engine::Vector3 before = place();
    ASSERT_TRUE(player.Press("City/Plot03/Empty/Press")) << player.Where();
    player.Play(1.5);
    EXPECT_NE(place(), before);
    ASSERT_TRUE(player.Press("BuildOptionsScreen/Close")) << player.Where();
    player.Play(1.5);
    EXPECT_EQ(place(), before);
    ASSERT_TRUE(player.Press("City/Plot02/Standing/Press")) << player.Where();
    player.Play(1.5);
    // A bare point on the screen, not a named button: the selection has to end without one.
    engine::Pointer().Click(engine::Vector2{20, 480});
    player.Play(1.5);
    EXPECT_EQ(place(), before);
}

// The only builder is sent to the stronghold, and then a second building is asked for. Paying must
// finish the first job and start the second in one go. Later the wait for that second building is
// skipped too, once refused and once accepted.
TEST(Base, NeedNotWaitForItsBuilderWithGems)
{
    BaseBuilder player({});
    const auto gems = [] { return PlayerData::GetResources()->GetResource(eResourceType::gems); };
    const int before = gems();
    player.PressPlot(0);
    ASSERT_TRUE(player.Press("Selected/Upgrade") && player.Press("UpgradeConfirmationScreen/Upgrade")) << player.Where();
    player.PressPlot(3);
    ASSERT_TRUE(player.Press("Buildings/0")) << player.Where();
    ASSERT_TRUE(player.Press("BuildersBusyDialog/Skip")) << player.Where();
    ASSERT_TRUE(player.Press("ConfirmationScreen/Yes")) << player.Where();
    ASSERT_TRUE(player.WaitFor("NewStrongholdDialog", 5)) << player.Where();
    ASSERT_TRUE(player.Press("NewStrongholdDialog/Back")) << player.Where();
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome, 5)) << player.Where();
    // No Rest came before this, so the level can't have been reached by waiting.
    EXPECT_EQ(BaseBuilder::Base().StrongholdLevel(), 1) << "at once";
    ASSERT_TRUE(BaseBuilder::Base().GetBuildingInPlot(3)) << "by the builder who came home";
    EXPECT_LT(gems(), before);
    // Taken after the first payment, so that the refusal can be told from a payment, and the
    // second payment from the first.
    const int between = gems();
    ASSERT_TRUE(player.Press("Selected/SkipWait")) << player.Where();
    ASSERT_TRUE(player.Press("ConfirmationScreen/KeepGems")) << player.Where();
    ASSERT_TRUE(player.Settle());
    EXPECT_EQ(gems(), between) << "nobody has to pay";
    ASSERT_TRUE(player.Press("Selected/SkipWait")) << player.Where();
    ASSERT_TRUE(player.Press("ConfirmationScreen/Yes")) << player.Where();
    ASSERT_TRUE(player.Settle());
    EXPECT_TRUE(BaseBuilder::Base().HasFreeBuilder());
    // A new building starts at level 0, so this is a finished building and not an upgraded one.
    EXPECT_EQ(BaseBuilder::Base().GetBuildingInPlot(3)->Level(), 0);
    EXPECT_LT(gems(), between);
    EXPECT_EQ(WhereTheyDiffer(), "");
}

TEST(Base, TrainsAHeroWhoJoinsTheCrew)
{
    BaseBuilder player({});
    const auto findCamp = [] { return BaseBuilder::Base().GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0); };
    // Takes turns until the camp stands and is finished, at most 100. The camp is looked up anew
    // each time, and tested for null before IsBuilt is asked.
    for (int turn = 0; turn < 100 && !(findCamp() && findCamp()->IsBuilt()); ++turn) player.TakeATurn();
    ASSERT_TRUE(findCamp());
    player.PressPlot(findCamp()->PlotIndex());
    ASSERT_TRUE(player.Press("Selected/Train", 5)) << player.Where();
    ASSERT_TRUE(player.Press("TrainingCampScreen/Make", 5)) << player.Where();
    ASSERT_TRUE(player.Press("TrainingConfirmationScreen/train", 5)) << player.Where();
    ASSERT_TRUE(player.Press("ScreenBar/Back", 5) && player.Settle()) << player.Where();
    EXPECT_EQ(findCamp()->NumTraining(), 1) << "leaving sends it";
    player.Rest(findCamp()->GetTrainingFinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
    // Counted after the training time but before the collecting, so the increase of one further
    // down belongs to this hero.
    const int heroes = PlayerData::GetRoster()->GetHeroCount();
    // Looks for the sign over the camp by the name of its plot: for plot 4 that is collect_plot_4.
    // If there is none, nothing is clicked and the wait for the hero's card fails.
    for (const auto& sign : player.GetWorld().FindAll<TutorialMaskTarget>())
        if (sign->m_name == fmt::format("collect_plot_{}", findCamp()->PlotIndex())) engine::Pointer().Click(sign->Owner());
    ASSERT_TRUE(player.WaitFor("HeroCardScreen", 10)) << player.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), heroes + 1);
    EXPECT_EQ(player.Errors(), 0);
}

// Plays the server's part by hand: the clan, its members and their help are pushed in as commands,
// and the game has to thank for the help that counts and report the help that doesn't.
TEST(Base, IsBuiltFasterByFriends)
{
    BaseBuilder player({});
    player.PressPlot(0);
    ASSERT_TRUE(player.Press("Selected/Upgrade") && player.Press("UpgradeConfirmationScreen/Upgrade") && player.Settle()) << player.Where();
    int expired = 0;
    ServerTransactionController::SetLogMethod([&](std::string_view label, std::string_view text) {
        // Counts the sent transactions that tell the server a help has expired; the label keeps
        // other log lines out.
        expired += label.ends_with("SendTransaction") && text.find("expireClanBuildingHelp") != text.npos;
    });
    const auto push = [](const char* command, const std::string& json) {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    };
    const int id = PlayerData::GetPlayerId();
    // Ann is 7 and Bo is 8. Player 9, who helps below, is not in this list, and therefore appears
    // as [Ex-member].
    push("setClanData", R"({"clan_id":4,"name":"The Kerbs","members":[{"player_id":7,"n":"Ann"},{"player_id":8,"n":"Bo"}]})");
    push("setClanMemberData", fmt::format(R"({{"clan_id":4,"player_id":{},"role":1}})", id));
    const auto help = [id](const char* uid, const char* building, const char* helpers, int toCollect) {
        // In a format string a doubled brace stands for a single one, so only the empty pairs are
        // filled in.
        return fmt::format(
            R"({{"help_uid":"{}","player_id":{},"helpers":{},"help_collects":{},"request":{{"building_type":"{}","index":0}}}})", uid, id,
            helpers, toCollect, building);
    };
    // Only the stronghold is being upgraded, so of the three helps just "now" can be collected.
    // The other two account for the two expiries counted at the end.
    push("setAllClanHelps", fmt::format(R"({{"helps":[{},{},{}]}})", help("late", "cash_farm", "[7]", 1), help("lost", "forge", "[7]", 3),
                                        help("now", "stronghold", "[7,8,9]", 2)));
    player.Play(4);
    EXPECT_TRUE(player.IsAtHome()) << "a building is open: he isn't disturbed";
    // Closes the open building; from here on the dialog may come.
    BaseWidgetManager::Instance()->OnBackgroundClicked();
    for (const char* helper : {"Bo", "[Ex-member]"}) {
        ASSERT_TRUE(player.WaitFor("ClanHelpDialog", 10)) << player.Where();
        const auto shown = ZT::FEScreenManager::Instance()->FindScreen("ClanHelpDialog")->Get<ZT::Variables>();
        EXPECT_EQ(shown->GetString("helper_name"), helper);
        ASSERT_TRUE(player.Press("ClanHelpDialog/Collect")) << player.Where();
        ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome, 10)) << player.Where();
        // The std::string makes this a comparison of text; two plain char pointers would be
        // compared by address.
        if (helper == std::string("Bo"))
            push("setClanHelp", help("later", "stronghold", "[9]", 1)); // all that came before are thanked at once
    }
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome, 10)) << player.Where();
    // Leaves time for one more dialog to appear, if any help were still uncollected.
    player.Play(3);
    EXPECT_TRUE(player.IsAtHome()) << "all is collected";
    EXPECT_EQ(expired, 2) << "one came too late, one for a building that isn't there: each is told once";
    EXPECT_EQ(player.Errors(), 0);
}
