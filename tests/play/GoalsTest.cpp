// A player who collects what he has reached, reads his post and looks at others, with an impatient finger.
#include "engine/ui/pointer/Pointer.h"
#include "PlayedGame.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "screens/account/GamerCard.h"
#include "screens/goals/InboxItem.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Pointer, engine::SceneObject;

namespace {

struct Impatient : PlayedGame {
    explicit Impatient(const std::string& folder = {}) : PlayedGame(folder, engine::ePicture::None)
    {
        EXPECT_TRUE(PlayUntil(&GameRun::IsAtHome)) << Where();
    }
    static int Gems() { return PlayerData::GetResources()->GetResource(eResourceType::gems); }
    static SceneObject& Layer(const char* name) { return ZT::FEScreenManager::Instance()->FindLayer(name)->Owner(); }
    void Hammer(SceneObject& button)
    {
        const engine::Vector2 place = Pointer::PlaceOf(button);
        for (int i = 0; i < 8; ++i) {
            Pointer().Click(place);
            Play(0.07);
        }
        Play(2); // the server has answered
    }
    void OpenInbox() { EXPECT_TRUE(Press("More") && Press("Inbox") && WaitFor("InboxScreen", 10)) << Where(); }
    static std::vector<std::string> Letters()
    {
        std::vector<std::string> tags;
        for (const auto& row : Layer("InboxLayer").Find("List")->GetAllBelow<InboxItem>()) tags.push_back(row->Mail->GetTag());
        return tags;
    }
};

}

TEST(Goals, ArePaidOnceHoweverOftenTheyAreCollected)
{
    Impatient player;
    ASSERT_TRUE(player.Press("Goal") && player.WaitFor("AchievementsScreen", 10)) << player.Where();
    ASSERT_TRUE(player.Press("Goals/Achievements")) << player.Where();
    const int before = Impatient::Gems();
    player.Hammer(*Impatient::Layer("AchievementsLayer").Find("Goals/Low/Lists/Medals/Medals/Content/Rows/0/Collect"));
    EXPECT_EQ(Impatient::Gems(), before + 5 + 5) << "two were ready, and one moved into the place of the other";
    EXPECT_FALSE(player.Press("Medals/Collect", 1));
    EXPECT_TRUE(player.Press("Back") && player.PlayUntil(&GameRun::IsAtHome, 5)) << player.Where();
    EXPECT_EQ(player.Errors(), 0);
}

TEST(Goals, LeadToWhereTheyAreReached)
{
    Impatient player;
    EXPECT_TRUE(player.Press("Goal") && player.Press("Go") && player.WaitFor("CampaignScreen", 10)) << player.Where();
    EXPECT_EQ(player.Errors(), 0);
}

TEST(Post, GivesItsGiftOnceAndIsGoneWhenThrownAway)
{
    const KeptPlayer kept;
    int gems = 0;
    {
        Impatient player(kept.m_folder);
        player.OpenInbox();
        EXPECT_EQ(Impatient::Letters(), (std::vector<std::string>{"letter:road_works", "letter:welcome"}));
        gems = Impatient::Gems() + 10;
        ASSERT_TRUE(player.Press("List/0")) << player.Where();
        player.Hammer(*Impatient::Layer("InboxLayer").Find("Message/Mail/Gift/Claim"));
        EXPECT_EQ(Impatient::Gems(), gems);
        ASSERT_TRUE(player.Press("List/0") && player.Press("Message/Delete")) << player.Where();
        EXPECT_TRUE(player.Press("List/1") || player.Press("List/0")) << player.Where();
        EXPECT_TRUE(player.Press("Message/Close") && player.Press("Back") && player.PlayUntil(&GameRun::IsAtHome, 5)) << player.Where();
        player.Play(1);
        EXPECT_EQ(player.Errors(), 0);
    }
    Impatient player(kept.m_folder);
    player.OpenInbox();
    EXPECT_EQ(Impatient::Letters(), (std::vector<std::string>{"letter:welcome"}));
    EXPECT_EQ(Impatient::Gems(), gems);
}

TEST(Players, ShowTheirCardAndTheirHeroes)
{
    Impatient player;
    const auto card = GamerCard::Instance();
    const auto state = [&] { return card->Get<ZT::Variables>()->GetString("state"); };
    const auto isKnown = [](int id) { return bool(ServerDataBucketController::Instance()->GetBucket(fmt::format("profile_info.{}", id))); };
    const int own = PlayerData::GetPlayerId();
    card->Init(own + 5, "Somebody", -2, 3);
    card->Init(own, "Turbo Gran", -2, 3);
    EXPECT_TRUE(player.PlayUntil([&] { return isKnown(own + 5); }, 5));
    EXPECT_EQ(state(), isKnown(own) ? "READY" : "BUSY") << "the answer about somebody else comes late";
    EXPECT_TRUE(player.PlayUntil([&] { return state() == "READY"; }, 5));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_GAMERCARD", "overlay");
    EXPECT_TRUE(player.WaitFor("GamerCard", 5) && player.Press("GamerCard/Heroes/0") && player.WaitFor("HeroCardScreen", 5))
        << player.Where();
    EXPECT_TRUE(player.Press("HeroCardScreen/Back") && player.WaitFor("GamerCard", 5)) << player.Where();
    EXPECT_TRUE(player.Press("GamerCard/Close") && player.PlayUntil(&GameRun::IsAtHome, 5)) << player.Where();
    EXPECT_EQ(player.Errors(), 0);
}
