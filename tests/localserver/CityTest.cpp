// The people of the city, told by what the player would read. The story of a month stands in build/month-in-a-clan.txt afterwards.
#include "localserver/city/City.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "foundation/text/ByteReader.h"
#include "localserver/city/FlagPoles.h"
#include "localserver/city/TitanHunt.h"
#include <gtest/gtest.h>

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR;
static constexpr double MONDAY = 1'767'571'200; // 00:00
static constexpr int MILA = 1;

class CityLife : public ::testing::Test {
protected:
    CityLife() : m_world({.content = "content", .builtContent = engine::BuiltContentFolder()})
    {
        m_world.Instantiate("GameParams");
        m_world.Step(0);
        m_book.people = engine::ReadJsonFile("content/tables/server/people.json");
        m_book.text = [texts = ZT::ByteReader::Open("content/texts/en.txt").ReadDictionary()](const std::string& key) {
            const auto found = texts.find(key);
            return found != texts.end() ? found->second : "";
        };
        m_book.everybody = "city";
    }
    City Begin(int seed = 5) const
    {
        City city(m_book, City::NewState(seed, m_book, MONDAY + 19 * HOUR));
        city.Meet({.id = MILA, .name = "Mila", .avatar = -4, .level = 5});
        city.LiveUntil(MONDAY + 19 * HOUR);
        return city;
    }
    static int LargestClan(const City& city)
    {
        const auto clans = city.FindClans([](int) { return true; });
        return *std::ranges::max_element(clans, {}, [&](int id) { return city.Clan(id)["members"].Size(); });
    }
    struct Line {
        double ts;
        std::string room, speaker, type, words;
        bool operator==(const Line&) const = default;
        std::string ToText() const
        {
            const int minute = int(std::fmod(ts, DAY) / MINUTE);
            return fmt::format("day {:2} {:02}:{:02}  {:>16}: {}{}\n", int((ts - MONDAY) / DAY), minute / 60, minute % 60, speaker,
                               type == "msg" ? "" : "[" + type + "] ", words);
        }
    };
    using Story = std::vector<Line>;
    static void Listen(City& city, Story& story, std::string_view room = "")
    {
        for (const auto& [command, data] : city.TakeNews())
            if (command == "chat/msg" && data["room_id"].ToText().starts_with(room))
                story.push_back({data["ts"].ToDouble(), data["room_id"].ToText(), data["name"].ToText(), data["type"].ToText(),
                                 data["message"].ToText()});
    }
    static size_t SizeOf(const City& city) // without a war, which comes and goes
    {
        const Value lasting = city.State().Copy();
        for (const char* part : {"war", "war_teams"}) lasting.Remove(part);
        return engine::WriteJson(lasting).size();
    }
    static std::string Tell(const Story& story)
    {
        std::string text;
        for (const Line& line : story) text += line.ToText();
        return text;
    }
    engine::World m_world;
    City::Book m_book;
};

TEST_F(CityLife, IsTheSameHoweverOftenOneLooks)
{
    Story often, once;
    City watched = Begin(), left = Begin();
    for (City* city : {&watched, &left}) {
        city->Join(LargestClan(*city), MILA);
        city->AskForHelp(MILA, "forge", 0, city->Now() + 2 * HOUR);
    }
    for (int minute = 0; minute < 8 * 24 * 60; minute += 7) {
        watched.LiveUntil(MONDAY + 19 * HOUR + minute * MINUTE);
        Listen(watched, often);
    }
    left.LiveUntil(watched.Now());
    Listen(left, once);
    EXPECT_EQ(Tell(often), Tell(once));
    EXPECT_EQ(engine::WriteJson(watched.State()), engine::WriteJson(left.State()));
    City other = Begin(6);
    EXPECT_NE(engine::WriteJson(other.State()["clans"]), engine::WriteJson(Begin().State()["clans"]));
}

TEST_F(CityLife, GoesOnForAMonthWithoutNoiseAndStaysSmall)
{
    City city = Begin();
    city.Join(LargestClan(city), MILA);
    Story story;
    std::map<int, int> linesOfEvening;
    size_t afterWeek = 0;
    for (int hour = 0; hour < 30 * 24; ++hour) {
        city.LiveUntil(city.Now() + HOUR);
        Listen(city, story, "clan");
        if (hour == 7 * 24) afterWeek = SizeOf(city);
    }
    for (const Line& line : story) {
        EXPECT_FALSE(line.words.empty() || line.speaker.empty() || line.words.find('{') != std::string::npos) << line.ToText();
        const double hour = std::fmod(line.ts, DAY) / HOUR;
        if (hour >= 17 && hour < 23) ++linesOfEvening[int(line.ts / DAY)];
    }
    int all = 0;
    for (const auto& [day, lines] : linesOfEvening) {
        EXPECT_LE(lines, 25) << "day " << day;
        all += lines;
    }
    EXPECT_NEAR(all / 30., 12, 3);
    EXPECT_LT(double(SizeOf(city)), 1.1 * double(afterWeek));
    const size_t members = city.Clan(city.OwnClan())["members"].Size();
    EXPECT_GT(members, 20u);
    EXPECT_LE(members, 30u);
    engine::WriteFile("build/month-in-a-clan.txt", Tell(story));
}

TEST_F(CityLife, IsThereForWhoComes)
{
    City city = Begin();
    Story story;
    city.Join(LargestClan(city), MILA);
    Listen(city, story);
    EXPECT_GT(story.size(), 5u) << "they were in the middle of a conversation";
    story.clear();
    city.LiveUntil(city.Now() + 5 * MINUTE);
    Listen(city, story, "clan");
    EXPECT_GE(story.size(), 2u) << "of those who say hello";

    city.AskForHelp(MILA, "cash_farm", 0, city.Now() + 10 * MINUTE);
    const std::string uid = (*(city.State()["helps"].Items().end() - 1))["help_uid"].ToText();
    city.LiveUntil(city.Now() + 7 * MINUTE);
    EXPECT_GE((*city.FindHelp(uid))["helpers"].Size(), 3u);
    EXPECT_EQ((*city.FindHelp(uid))["help_collects"].ToInt32() + (*city.FindHelp(uid))["help_required"].ToInt32(), 5);

    int answered = 0;
    for (int day = 0; day < 10; ++day) {
        story.clear();
        city.Hear(City::CLAN, "Does anybody know the way?");
        city.LiveUntil(city.Now() + 3 * MINUTE);
        Listen(city, story, "clan:");
        answered += !story.empty();
        city.LiveUntil(city.Now() + DAY);
        Listen(city, story);
    }
    EXPECT_GE(answered, 7);
    EXPECT_EQ(city.RoleIn(city.OwnClan(), MILA), eClanRole::Elder) << "who talks and helps is noticed";
}

TEST_F(CityLife, FillsAClanThatThePlayerFounds)
{
    City city = Begin();
    const int clan = city.Found(Value::NewObject({{"name", "MILA'S"}, {"join_criteria", "E"}, {"symbol", 3}, {"req_trophies", 0}}));
    const auto members = [&] { return int(city.Clan(clan)["members"].Size()); };
    city.LiveUntil(city.Now() + HOUR);
    EXPECT_GE(members(), 2);
    city.LiveUntil(city.Now() + 2 * DAY);
    EXPECT_GE(members(), 6);
    city.LiveUntil(city.Now() + 60 * DAY);
    EXPECT_GE(members(), 17);
    EXPECT_EQ(city.RoleIn(clan, MILA), eClanRole::Owner);

    city.Clan(clan).Set("join_criteria", "I"); // now they knock
    while (city.ClanOf(MILA) && members() > 15) city.Leave(city.Clan(clan)["members"][size_t(1)]["player_id"].ToInt32());
    while (city.State()["invites"].Size() == 0) city.LiveUntil(city.Now() + HOUR);
    const int guest = city.State()["invites"][size_t(0)]["data"]["player_id"].ToInt32(), before = members();
    city.AnswerKnock(guest, MILA, true);
    EXPECT_EQ(members(), before + 1);
    EXPECT_EQ(city.ClanOf(guest), clan);

    city.Leave(MILA);
    EXPECT_EQ(city.OwnClan(), 0);
    EXPECT_EQ(members(), before);
    const int owner = city.Describe(clan)["owner_id"].ToInt32();
    EXPECT_GE(owner, People::FIRST_ID) << "somebody follows";
    const Value& people = m_book.people["people"]; // some of them leave with the next version of the game
    while (int(people.Size()) > owner - People::FIRST_ID) people.RemoveAt(people.Size() - 1);
    City later(m_book, city.State());
    EXPECT_NE(later.Describe(clan)["owner_id"], Value(owner));
    later.LiveUntil(later.Now() + 30 * DAY);
}

// Who has outgrown his clan meets a titan that still hurts him, and a beginner one that he can scratch.
TEST_F(CityLife, SendsTitansThatFitThePlayerToo)
{
    City city = Begin();
    const int clan = LargestClan(city);
    const float without = city.TitanDifficulty(clan);
    city.Join(clan, MILA);
    EXPECT_LT(city.TitanDifficulty(clan), without);
    city.Meet({.id = MILA, .name = "Mila", .level = 40});
    EXPECT_GT(city.TitanDifficulty(clan), without + 1);
}

// A large clan tows every other titan without the player and keeps a flag up, a small one needs him for both.
TEST_F(CityLife, HuntsTitansAndPutsUpFlags)
{
    struct Month {
        int titans = 0, towed = 0, hoursWithFlags = 0;
    };
    const auto pass = [this](int members) {
        City city = Begin();
        const auto distance = [&](int id) { return std::abs(int(city.Clan(id)["members"].Size()) - members); };
        city.Join(std::ranges::min(city.FindClans([](int) { return true; }), {}, distance), MILA);
        Month month;
        for (bool wasThere = false; city.Now() < MONDAY + 30 * DAY; city.LiveUntil(city.Now() + HOUR)) {
            TitanHunt hunt(city);
            int left = 0;
            const Value titan = hunt.Describe();
            for (const Value& stage : titan["stages"].Items())
                for (const Value& enemy : stage["enemies"].Items()) left += enemy["health"].ToInt32();
            if (std::exchange(wasThere, hunt.IsOn()) && !wasThere) ++month.titans, month.towed += left == 0;
            month.hoursWithFlags += FlagPoles(city).Describe(eClanBuffCategory::titan)["level"].ToInt32() >= 0;
        }
        return month;
    };
    const Month small = pass(8), large = pass(27);
    EXPECT_NEAR(large.titans, 30, 3);
    EXPECT_NEAR(large.towed, 14, 8);
    EXPECT_LT(small.towed, 5);
    EXPECT_GT(large.hoursWithFlags, 400);
    EXPECT_LT(small.hoursWithFlags, large.hoursWithFlags);
}
