// A player among the people of the city, as his game hears of them.
#include "Asker.h"
#include "foundation/serialiser/DictReader.h"
#include "localserver/Call.h"
#include "localserver/city/City.h"
#include "localserver/city/Teams.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR;

class LocalServerClans : public LocalServerRules {
protected:
    void SetUp() override
    {
        m_player.m_host.GetWorld().GetRandom().Seed(5);
        LocalServerRules::SetUp();
        m_player.Known().SetNumber("level", 12);
        m_player.Ask("setPlayerName", Object({{"player_name", "Mila"}}));
        m_player.Known().State()["resources"].Set("gems", 500);
    }
    int Join()
    {
        m_player.Ask("getRecruitingClans");
        const int clan = m_player.Pushed("setDataBucket")["data"]["clans"][size_t(0)]["clan_id"].ToInt32();
        m_player.Ask("joinClan", Object({{"clan_id", clan}}));
        EXPECT_EQ(m_player.Pushed("joinClan")["status"].AsText(), "SUCCESS");
        return clan;
    }
    const Value& Members() { return m_player.Pushed("setClanData")["members"]; }
    int FindMember(int role)
    {
        for (const Value& member : Members().Items())
            if (member["role"] == Value(role) && !(member["player_id"] == Value(1))) return member["player_id"].ToInt32();
        return 0;
    }
    int RoleOf(int id)
    {
        for (const Value& member : Members().Items())
            if (member["player_id"] == Value(id)) return member["role"].ToInt32();
        return -1;
    }
    Value Read(const std::string& room)
    {
        m_player.Ask("pollChatHistory", Object({{"rooms", Object({{room, 0}})}}));
        return m_player.Pushed("pollChatHistory")["history"][room];
    }
};

TEST_F(LocalServerClans, WelcomeThePlayerAndHelpHim)
{
    const int clan = Join();
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["clan_id"], Value(clan));
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["n"].AsText(), "Mila");
    EXPECT_GT(Members().Size(), 10u);
    const auto place = [&](std::string_view command) { return std::ranges::find(m_player.m_order, command); };
    EXPECT_LT(place("setClanData"), place("setClanMemberData")) << "the game knows no clan that it hasn't heard of";

    m_player.Known().State()["base"].Set("stronghold", Value::NewList({Object({{"plot", 0}, {"level", 4}})}));
    m_player.Known().State()["resources"].Set("metal", 30'000);
    const auto builder = [&] { return m_player.Pushed("setPlayerBase")["builders"][size_t(0)]["ts"].ToDouble(); };
    ASSERT_EQ(m_player.Ask("startBuildingUpgrade", Object({{"building_type", "stronghold"}, {"index", 0}})), 200);
    const double finish = builder();
    const Value asked = m_player.Pushed("setClanHelp");
    EXPECT_EQ(asked["help_required"], Value(5));
    m_player.m_host.LetPass(10 * MINUTE);
    const std::string chat = fmt::format("clan:{}", clan);
    EXPECT_GT(Read(chat).Size(), 5u);
    const Value helped = m_player.Pushed("setClanHelp");
    EXPECT_EQ(helped["help_uid"], asked["help_uid"]);
    ASSERT_GT(helped["help_collects"].ToInt32(), 1);
    m_player.Ask("collectClanBuildingHelp", Object({{"help_uid", asked["help_uid"]}}));
    const int bonus = m_player.Pushed("collectClanBuildingHelp")["time_bonus"].ToInt32();
    EXPECT_GT(bonus, MINUTE);
    EXPECT_EQ(builder(), finish - bonus);
    const Value city = m_player.m_host.GetDocuments().Get("city-1");
    for (const Value& one : city["clans"][std::to_string(clan)]["members"].Items()) one.Set("join_ts", 0); // flags are for old friends
    city["flags"].Set("hq", Object({{"expire_ts", m_player.m_host.Now() + DAY}, {"activate", 0}, {"level", 3}}));
    m_player.Ask("collectBuildTimeBuff");
    EXPECT_LT(builder(), finish - bonus) << "hurried up";
    EXPECT_EQ(m_player.Pushed("setClanHelp")["expire_ts"], Value(builder()));
    m_player.Ask("skipBuildingUpgrade", Object({{"building_type", "stronghold"}, {"index", 0}, {"client_cost", Object({{"gems", 500}})}}));
    EXPECT_LE(m_player.Pushed("setClanHelp")["expire_ts"].ToDouble(), m_player.m_host.Now()) << "nobody helps with what stands";

    m_player.Ask("emitChatMessage",
                 Object({{"route", "chat/msg"}, {"data", Object({{"room_id", chat}, {"message", "Hello!"}, {"n", 0}})}}));
    const Value lines = Read(chat), own = lines[lines.Size() - 1];
    EXPECT_EQ(own["message"].AsText(), "Hello!");
    EXPECT_EQ(own["n"], Value(0)) << "or he would see it twice";
    EXPECT_EQ(own["type"].AsText(), "msg");
    EXPECT_TRUE(Read("clan:999").IsNull()) << "of others";
    m_player.Ask("emitChatMessage", Object({{"route", "chat/msg"},
                                            {"data", Object({{"room_id", fmt::format("clan_notif:{}", clan)}, {"message", "I lead!"}})}}));
    const Value notices = Read(fmt::format("clan_notif:{}", clan));
    for (const Value& line : notices.Items()) EXPECT_NE(line["message"].ToText(), "I lead!");

    m_player.Ask("getGamerCard", Object({{"profile_id", FindMember(3)}}));
    const Value card = m_player.Pushed("setDataBucket")["data"];
    EXPECT_EQ(card["clan_id"], Value(clan));
    EXPECT_EQ(card["clan_role"], Value(3));
    EXPECT_EQ(card["team"].Size(), 5u);
}

TEST_F(LocalServerClans, ObeyOnlyTheirLeaders)
{
    Join();
    const int clan = m_player.Pushed("setClanMemberData")["clan_id"].ToInt32(), owner = FindMember(3), elder = FindMember(1),
              member = FindMember(0);
    const auto kick = [&](int id) { m_player.Ask("kickPlayerFromClan", Object({{"kick_id", id}})); };
    kick(member);
    EXPECT_EQ(RoleOf(member), 0) << "who leads nobody can throw nobody out";
    const Value city = m_player.m_host.GetDocuments().Get("city-1");
    for (Value& one : city["clans"][std::to_string(clan)]["members"].Items())
        if (one["player_id"] == Value(1)) one.Set("role", 2);
    kick(owner);
    EXPECT_EQ(RoleOf(owner), 3);
    kick(member);
    EXPECT_EQ(RoleOf(member), -1);
    m_player.Ask("promotePlayerInClan", Object({{"promote_id", elder}}));
    EXPECT_EQ(RoleOf(elder), 1) << "only the owner may";
    m_player.Ask("demotePlayerInClan", Object({{"demote_id", elder}}));
    EXPECT_EQ(RoleOf(elder), 0);

    m_player.Ask("leaveClan", Object({{"clan_id", clan}}));
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["clan_id"], Value(-1));
    const auto found = [&](const Value& name, bool isStrict = true) {
        m_player.Ask("createClan", Object({{"name", name},
                                           {"motto", "Slowly"},
                                           {"join_criteria", "INVITE_ONLY"},
                                           {"symbol", 3},
                                           {"req_trophies", 0},
                                           {"lang_code", "en"},
                                           {"reject_bad_words", isStrict}}));
        return m_player.Pushed("createClan")["status"].ToText();
    };
    EXPECT_EQ(found("WARM TYRES"), "NAME_NOT_AVAILABLE");
    EXPECT_EQ(found("SHIT HAPPENS"), "NAME_NOT_PERMITTED");
    EXPECT_EQ(found("HELL ON WHEELS"), "NAME_NEEDS_CONFIRM");
    EXPECT_EQ(m_player.Held("gems"), 500);
    EXPECT_EQ(found("HELL ON WHEELS", false), "SUCCESS");
    EXPECT_EQ(m_player.Held("gems"), 400);
    EXPECT_EQ(m_player.Pushed("setClanData")["name"], Value("Hell On Wheels"));
    m_player.Ask("getClanLeagueData");
    EXPECT_EQ(m_player.Pushed("setClanLeagueData")["points"], Value(0)) << "it has no past";
    while (m_player.Pushed("setClanInvites")["invites"].Size() == 0) {
        m_player.m_host.LetPass(HOUR);
        m_player.Ask("getPlayerClanData");
    }
    const Value guest = m_player.Pushed("setClanInvites")["invites"][size_t(0)]["data"]["player_id"];
    m_player.Ask("respondClanInvite", Object({{"requesting_player_id", guest}, {"accepted", true}}));
    EXPECT_EQ(RoleOf(guest.ToInt32()), 0);
    for (int role = 1; role <= 3; ++role) m_player.Ask("promotePlayerInClan", Object({{"promote_id", guest}}));
    EXPECT_EQ(RoleOf(guest.ToInt32()), 3);
    EXPECT_EQ(RoleOf(1), 2) << "there is one owner";
}

TEST_F(LocalServerClans, AnswerWhoKnocks)
{
    m_player.Known().State().Set("raid", Object({{"score", 4500}}));
    m_player.Ask("findClanByName", Object({{"clan_name", "mostly on"}}));
    const Value found = m_player.Pushed("findClanByName")["clans"];
    ASSERT_EQ(found.Size(), 1u);
    EXPECT_EQ(found[size_t(0)]["join_criteria"].AsText(), "I");
    const Value clan = Object({{"clan_id", found[size_t(0)]["clan_id"]}, {"msg", "I own a ladder."}});
    EXPECT_EQ(m_player.Ask("joinClan", clan.Copy()), 400) << "they choose themselves";
    m_player.Ask("requestClanInvite", clan.Copy());
    EXPECT_FALSE(m_player.Pushed("setClanMemberData").IsObject()) << "they think about it";
    const int other = Join();
    m_player.m_host.LetPass(DAY);
    m_player.Ask("getPlayerClanData");
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["clan_id"], Value(other));
    m_player.Ask("leaveClan");
    m_player.m_host.LetPass(HOUR);
    m_player.Ask("pollChatHistory");
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["clan_id"], Value(-1)) << "he may want to found his own";
    m_player.m_host.LetPass(DAY);
    m_player.Ask("pollChatHistory");
    EXPECT_EQ(m_player.Pushed("setClanMemberData")["clan_id"], clan["clan_id"]) << "his wish still stands";

    m_player.Ask("leaveClan");
    m_player.Known().State()["raid"].Set("score", 3999);
    EXPECT_EQ(m_player.Ask("requestClanInvite", clan.Copy()), 400) << "they would never answer";
}

TEST_F(LocalServerClans, LiveThroughAMonthAndASeason)
{
    constexpr double WEEK = 7 * DAY;
    m_player.m_host.LetPass(WEEK + DAY / 2 - std::fmod(m_player.m_host.Now(), WEEK)); // people are there at their hours
    Join();
    const Value city = m_player.m_host.GetDocuments().Get("city-1");
    const auto size = [&] { // a war comes and goes
        const Value lasting = city.Copy();
        for (const char* part : {"war", "war_teams"}) lasting.Remove(part);
        return engine::WriteJson(lasting).size();
    };
    size_t afterWeek = 0;
    int prizes = 0;
    for (int day = 1; day <= 60; ++day) {
        for (int hour = 0; hour < 3; ++hour) {
            m_player.m_host.LetPass(HOUR / 2);
            ASSERT_EQ(m_player.Ask(hour ? "getPlayerClanData" : "resumeGame"), 200);
            for (const Value& help : m_player.Pushed("setAllClanHelps")["helps"].Items())
                m_player.Ask("helpClanMember", Object({{"help_uid", help["help_uid"]}}));
        }
        ASSERT_EQ(m_player.Ask("getClanLeagueData"), 200);
        const Value league = m_player.Pushed("setClanLeagueData");
        EXPECT_GT(league["finish_time"].ToDouble(), m_player.m_host.Now());
        EXPECT_LE(league["position"].ToInt32(), league["num_clans"].ToInt32());
        m_player.m_host.LetPass(DAY - 1.5 * HOUR);
        if (day == 7) afterWeek = size();
    }
    EXPECT_LT(double(size()), 1.1 * double(afterWeek));
    for (const Value& mail : m_player.Known().State()["mail"].Items()) {
        if (!(mail["locations"][size_t(0)] == Value("clan_season"))) continue;
        ++prizes;
        EXPECT_GT(mail["rewards"]["gems"].ToInt32(), 0);
        EXPECT_FALSE(mail["name"].AsText().empty()) << "also for who has left meanwhile";
    }
    EXPECT_GE(prizes, 1);
    EXPECT_GT(m_player.Known().Counted("clan_helps"), 15);
    EXPECT_GE(RoleOf(1), 1) << "who helps is promoted";
}

TEST_F(LocalServerClans, HaveTheSameRivalsForASeason)
{
    m_player.Ask("getRecruitingClans");
    const Value middling = m_player.Pushed("setDataBucket")["data"]["clans"][7].Copy(); // its neighbours overtake it now and then
    m_player.Ask("joinClan", Object({{"clan_id", middling["clan_id"]}}));
    std::map<double, std::set<std::string>> rivals;
    for (int day = 0; day < 40; ++day) {
        m_player.Ask("getClanLeagueData");
        const Value& league = m_player.Pushed("setClanLeagueData");
        for (const Value& clan : league["clans"].Items()) rivals[league["finish_time"].ToDouble()].insert(clan["name"].ToText());
        m_player.m_host.LetPass(DAY);
    }
    EXPECT_GE(rivals.size(), 2u);
    for (const auto& [end, names] : rivals) EXPECT_LE(names.size(), 5u);
}

TEST_F(LocalServerClans, GetThePrizeForThePlaceThatTheyHad)
{
    Join();
    m_player.m_host.LetPass(15 * DAY);
    const auto league = [&] {
        m_player.Ask("getClanLeagueData");
        return m_player.Pushed("setClanLeagueData").Copy();
    };
    m_player.m_host.LetPass(league()["finish_time"].ToDouble() - m_player.m_host.Now() - MINUTE);
    const Value before = league();
    m_player.m_host.LetPass(3 * DAY);
    m_player.Ask("getPlayerClanData");
    const auto mails = m_player.Known().State()["mail"].Items();
    const auto prize = std::ranges::find_if(mails, [](const Value& mail) { return mail["locations"][size_t(0)] == Value("clan_season"); });
    ASSERT_NE(prize, mails.end());
    for (const char* fact : {"league", "position", "points"}) EXPECT_EQ((*prize)[fact], before[fact]) << fact;
}

TEST_F(LocalServerClans, HaveAPlaceAlsoWhenAnOlderGameSawTheSeasonEnd)
{
    Join();
    m_player.m_host.LetPass(15 * DAY);
    m_player.Ask("getClanLeagueData");
    m_player.m_host.LetPass(m_player.Pushed("setClanLeagueData")["finish_time"].ToDouble() - m_player.m_host.Now() + MINUTE);
    Read("city");
    m_player.m_host.GetDocuments().Get("city-1").Remove("season_result");
    m_player.Login();
    const auto mails = m_player.Known().State()["mail"].Items();
    const auto prize = std::ranges::find_if(mails, [](const Value& mail) { return mail["locations"][size_t(0)] == Value("clan_season"); });
    ASSERT_NE(prize, mails.end());
    EXPECT_GT((*prize)["position"].ToInt32(), 0);
}

TEST_F(LocalServerClans, HaveTeamsOfAnyStrength)
{
    const engine::UseWorld use(&m_player.m_host.GetWorld());
    for (int power = 800; power <= 5600; power += 400) {
        const Value built = TeamOfPower(power, engine::Random(uint64_t(power)));
        int shown = 0;
        const auto add = [&](auto owned, const Value& told) {
            if (told.Size() == 0) return; // no car of his own
            ZT::DictReader reader(told);
            owned.Serialise(reader);
            shown += owned.GetPower();
        };
        for (const Value& hero : built["team"].Items()) add(RosterHero(), hero);
        for (const Value& car : built["cars"].Items()) add(RosterCar(), car);
        EXPECT_NEAR(shown, power, 0.02 * power);
    }
}
