// The player's clan, as the server tells of it. Nobody is logged in, so that the player's id is -1.
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "Player.h"
#include "player/clan/PlayerClanData.h"
#include <gtest/gtest.h>

using eClanBuffCategory::titan, eClanBuffCategory::hq;
using eClanBuffType::titan_time, eClanBuffType::titan_fuel_bonus;

class Clan : public testing::Test {
protected:
    Clan()
    {
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) m_sent += std::string(name) + " ";
        });
        auto levels = std::make_shared<ClanBuffParams::CategoryDefinition>();
        levels->m_levels = {{titan_time, 10, 3600, 1800, 0}, {titan_fuel_bonus, 10, 7200, 1800, 3600}};
        ClanBuffParams::Instance()->m_titanDefinition = levels;
        m_player.Push("setClanData",
                      R"({"clan_id":4,"name":"The Kerbs","join_criteria":"A","members":[{"player_id":1,"t":500,"role":3,"n":"Ann"},
            {"player_id":-1,"t":900},{"player_id":3,"t":700}]})");
        m_player.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1,"t":900})");
    }
    std::string Sent() { return std::exchange(m_sent, ""); }

    Player m_player;
    PlayerClanData& m_clan = *PlayerData::GetClanData();
    std::string m_sent;
};

TEST_F(Clan, MembersComeAndGo)
{
    const auto clan = m_clan.GetPlayerClan();
    ASSERT_TRUE(clan);
    EXPECT_EQ(clan->m_joinCriteria, ClanData::eJoinCriteria::APPLICATION);
    EXPECT_EQ(clan->GetMember(1)->m_clanPosition, 3);
    EXPECT_EQ(clan->GetMember(3)->m_clanPosition, 2);
    EXPECT_EQ(clan->GetOwnerName(), "Ann");
    EXPECT_EQ(clan->GetMemberName(9), "[Ex-member]");
    m_player.Push("setClanMemberData", R"({"clan_id":4,"player_id":1,"n":"Ann"})");
    EXPECT_EQ(m_clan.GetMemberRole(1), ClanMember::eRole::MEMBER) << "without a role";
    m_player.Push("setClanMemberData", R"({"clan_id":5,"player_id":-1})");
    EXPECT_FALSE(m_clan.IsPlayerInClan()) << "nobody knows that clan";
    m_player.Push("setClanData", R"({"clan_id":4})");
    EXPECT_EQ(clan->m_joinCriteria, ClanData::eJoinCriteria::INVALID);
    EXPECT_EQ(clan->m_members.size(), 3u);
}

// The first level takes 10 donations to begin and lasts an hour, the second two more; each further donation brings half an hour.
TEST_F(Clan, DonationsKeepBuffsUp)
{
    const ClanBuff& buff = *m_clan.GetPlayerClan()->GetBuff(titan);
    const auto donate = [this](int times) {
        while (times-- > 0) m_clan._DonateToBuff(titan, true);
        return m_clan.GetPlayerClan()->GetBuff(titan)->GetLevel();
    };
    EXPECT_EQ(donate(9), -1);
    EXPECT_FALSE(m_clan.IsBuffEffectActive(titan, titan_time));
    EXPECT_EQ(donate(1), 0);
    EXPECT_NEAR(buff.ExpireTS(), Player::START + 3600, 1);
    EXPECT_TRUE(m_clan.IsBuffEffectActive(titan, titan_time));
    EXPECT_EQ(donate(2), 0) << "the second hour is not full";
    m_clan._DonateToBuff(titan, false); // a large one counts for five
    EXPECT_EQ(buff.GetLevel(), 1);
    float wait = 0;
    EXPECT_EQ(m_clan.GetBuffTitanFuel(wait), 1);
    EXPECT_NEAR(m_clan.GetBuffEffectExpireTime(titan, titan_fuel_bonus), buff.ExpireTS() - 3600, 1);
    m_player.Wait(buff.ExpireTS() - Player::START - 3601);
    EXPECT_EQ(buff.GetLevel(), 1);
    m_player.Wait(10);
    EXPECT_EQ(buff.GetLevel(), 0);

    m_player.Push("setClanMemberData", fmt::format(R"({{"clan_id":4,"player_id":-1,"join_ts":{}}})", Player::START));
    EXPECT_FALSE(m_clan.IsBuffEffectActive(titan, titan_time)) << "the player is new";
}

TEST_F(Clan, LateNewsOfABuffIsIgnored)
{
    const struct {
        int lock;
        bool isTaken;
    } news[] = {{1500, true}, {1499, false}, {1500, true}, {500, true}, {499, false}, {501, true}};
    for (const auto& [lock, isTaken] : news) {
        const double expiry = Player::START + lock + (isTaken ? 0 : 9);
        m_player.Push("updateClanBuff", fmt::format(R"({{"clan_id":4,"category":"hq","lock":{},"expire_ts":{}}})", lock, expiry));
        EXPECT_EQ(m_clan.GetPlayerClan()->GetBuff(hq)->ExpireTS() == expiry, isTaken) << lock;
    }
    m_player.Push("setClanBuffs", R"({"clan_id":99,"buffs":[{"category":"hq","lock":9999,"expire_ts":5}]})");
    EXPECT_TRUE(m_clan.GetPlayerClan()->GetBuff(hq)->IsActive()) << "another clan's";
}

TEST_F(Clan, AsksForNewsWhenItsOwnAreOld)
{
    const auto update = [this](double wait) {
        m_player.Wait(wait);
        m_clan.Update();
        return Sent();
    };
    Sent();
    EXPECT_EQ(update(290), "");
    EXPECT_EQ(update(20), "") << "looked a moment ago";
    EXPECT_EQ(update(20), "getPlayerClanData ");
    m_player.Push("setClanData", R"({"clan_id":4})");
    m_player.Push("setTitanData", fmt::format(R"({{"state":"WAIT","next_ts":{}}})", Player::START + 340));
    EXPECT_EQ(update(35), "") << "it may be late";
    EXPECT_EQ(update(35), "getPlayerClanData ");
}

TEST_F(Clan, RemembersWhereThePlayerWantsToJoin)
{
    m_clan.StoreInviteRequest(5);
    m_player.Wait(6 * 86'400);
    m_clan.StoreInviteRequest(4);
    m_clan.StoreInviteRequest(6);
    m_clan.Login(7);
    EXPECT_TRUE(m_clan.HasInviteRequestPending(5));
    EXPECT_FALSE(m_clan.HasInviteRequestPending(4)) << "the player is in it";
    m_player.Wait(2 * 86'400);
    m_clan.Login(7);
    EXPECT_FALSE(m_clan.HasInviteRequestPending(5));
    EXPECT_TRUE(m_clan.HasInviteRequestPending(6));

    m_player.Push("setClanInvite", R"({"data":{"player_id":8,"msg":"Hi"}})");
    m_player.Push("setClanInvite", R"({"data":{"player_id":8,"response":1,"accepted":true}})");
    m_player.Push("setClanInvite", R"({"data":{}})");
    ASSERT_EQ(m_clan.GetInvites().size(), 1u);
    EXPECT_EQ(m_clan.GetInviteData(8)->m_message + m_clan.GetInviteData(8)->m_acceptStatus, "HiSUCCESS");
}

TEST_F(Clan, NewsOfTheLeagueCountForAWhile)
{
    EXPECT_FALSE(m_clan.LeagueData().IsValid());
    m_player.Push("setClanLeagueData", R"({"finish_time":50,"player_clan":{"titan_points":7},"rank":3})");
    m_player.Wait(200);
    m_player.Push("setClanLeagueData", R"({"finish_time":60,"full_update":false})");
    EXPECT_EQ(m_clan.LeagueData().m_data["finish_time"].ToDouble(), 60);
    EXPECT_EQ(m_clan.LeagueData().m_data["rank"].ToInt32(), 3);
    EXPECT_EQ(m_clan.LeagueData().m_titanPoints, 7);
    m_player.Wait(99);
    EXPECT_TRUE(m_clan.LeagueData().IsValid());
    m_player.Wait(1);
    EXPECT_FALSE(m_clan.LeagueData().IsValid());
}
