// Requests of clans: what they tell, and what members have at once.
#include "../player/Player.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "requests/ClanBuffRequests.h"
#include "requests/ClanEntryRequests.h"
#include "Shown.h"
#include <gtest/gtest.h>

using engine::Value;

// Checks requests of clans through Shown, which lets a test read a request's body and hand it an
// answer. Player stands for the game's data, filled by pushed commands. The name is trimmed and
// put in capitals, while the motto is just trimmed.
TEST(ClanRequests, AClanIsNamedInCapitalsAndItsFounderIsAnswered)
{
    Player player;
    Shown<CreateClanLogic> request(ClanProfile{"  the kerbs ", " Mind them! ", ClanData::eJoinCriteria::APPLICATION, 4, 1000, "en"}, true);
    const Value body = request.Body();
    EXPECT_EQ(body["name"], Value("THE KERBS"));
    EXPECT_EQ(body["motto"], Value("Mind them!"));
    EXPECT_EQ(body["join_criteria"], Value("APPLICATION"));
    EXPECT_EQ(body["reject_bad_words"], Value(true));
    request.Respond(R"({"status":"SUCCESS","clan_id":12})");
    EXPECT_EQ(request.GetResult(), ClanSettingsLogic::eResult::SUCCESS);
    EXPECT_EQ(request.GetClanID(), 12);
}

TEST(ClanRequests, BuffsTakeTokensAndGiveTime)
{
    Player player;
    player.Push("setClanData", R"({"clan_id":4,"members":[{"player_id":-1}]})");
    player.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1})");
    player.Push("setPlayerResources", R"({"clan_buff_tokens":3,"clan_buff_tokens_lg":3})");
    // No answer is given here, so the token goes with Submit itself. This donation takes a large
    // one, 3 to 2, and leaves the others alone.
    std::make_shared<DonateToClanBuffLogic>(eClanBuffCategory::hq, false)->Submit();
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::clan_buff_tokens), 3);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::clan_buff_tokens_lg), 2);

    // The entry is chosen by the level being built: the farm at 0 goes to 1 and gets 600. The
    // stronghold at 5 is past the end of the list and gets the last entry, 1200.
    ClanBuffParams::Instance()->m_buildTimeSecondsPerLevel = {0, 600, 1200};
    // A builder's index counts within its type, so the farm has index 0 although its plot is 1.
    player.Push("setPlayerBase", fmt::format(R"({{"stronghold":[{{"plot":0,"level":5}}],"cash_farm":[{{"plot":1,"level":0}}],"builders":[
        {{"ts":{0},"type":"stronghold","index":0}},{{"ts":{0},"type":"cash_farm","index":0}}]}})",
                                             Player::START + 5000));
    const auto request = std::make_shared<Shown<CollectBuildTimeBuffLogic>>();
    EXPECT_EQ(request->Body()["building_types"], Value::NewList({"stronghold", "cash_farm"}));
    request->Submit();
    EXPECT_EQ(request->PlotBuildTime, (std::vector<std::pair<int, float>>{{0, 1200}, {1, 600}}));
    // The time is taken off at once: 5000 - 1200 = 3800.
    EXPECT_EQ(PlayerData::GetBase()->GetBuilders()[0]->FinishTime(), Player::START + 3800);
}
