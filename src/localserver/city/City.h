#pragma once
// The other people around one player: 24 clans, what is said in them, and who lends a hand at a building. All of it is one tree, made from a
// seed. Nothing happens while nobody looks: what the others did meanwhile is worked out when somebody asks, and the same seed and times
// give the same story.
//     City city(book, state);
//     city.Meet({.id = 1, .name = "Mila"});
//     city.LiveUntil(now);
#include "localserver/city/ClanWar.h"
#include "localserver/city/People.h"
#include <fmt/format.h>
#include <functional>
#include <map>
#include <unordered_map>

enum class eClanRole { Member, Elder, Leader, Owner }; // as the game counts them

class City {
public:
    using Value = engine::Value;
    static constexpr int MOST_MEMBERS = 30, HANDS_FOR_A_BUILDING = 5;
    static constexpr std::string_view CLAN = "clan_talk", NOTICES = "clan_notices", EVERYBODY = "city_talk";
    static constexpr std::string_view ROOMS[] = {CLAN, NOTICES, EVERYBODY};

    struct Book { // who they are and what they say
        Value people;
        std::function<std::string(const std::string& key)> text; // as the game shows things
        std::string everybody;                                   // the id of the room where all clans talk
    };
    static Value NewState(int seed, const Book& book, double now);
    City(Book book, Value state); // which changes with the city
    const Value& State() const { return m_state; }
    const People& Others() const { return m_people; }

    // The player, as the others see him by now
    void Meet(People::Person player) { m_player = std::move(player); }
    bool IsPlayer(int id) const { return id == m_player.id; }
    People::Person Find(int id) const; // anybody, by now
    double LastSeen(int id) const;
    std::vector<int> Everybody() const;           // but the player
    void AddTrophies(int id, int trophies) const; // that a raid has moved
    Value HomeTeam(int id) const;                 // of somebody but the player, as TeamOfPower tells one
    void FindAtHome(int id, const Value& team) const;

    void LiveUntil(double now);
    double Now() const { return m_now; }
    int WholeNow() const { return int(std::min(m_now, double(INT32_MAX))); } // as the game keeps the time of what is said

    // What the game hears of it, in this order: pushed commands, and lines of the chat as "chat/msg"
    struct News {
        std::string command;
        Value data;
    };
    std::vector<News> TakeNews();

    // Clans
    int OwnClan() const { return m_state["player"]["clan"].ToInt32(); } // 0 for none
    const Value& Clan(int id) const { return m_state["clans"][std::to_string(id)]; }
    const Value* FindMember(int clan, int id) const; // null when he isn't in it
    eClanRole RoleIn(int clan, int id) const;
    int ClanOf(int id) const; // 0 for none
    int Score(int clan) const;
    float TitanDifficulty(int clan) const;
    Value Describe(int clan) const;               // as it is pushed
    Value DescribeMember(int clan, int id) const; // likewise
    Value DescribeBriefly(int clan) const;        // a row of a list
    std::vector<int> FindClans(const std::function<bool(int)>& isWanted) const;
    int Found(const Value& rules); // by the player, who leaves no other clan for it
    bool IsNameFree(std::string_view name, int but = 0) const;
    void Join(int clan, int id, eClanRole role = eClanRole::Member);
    void Leave(int id);
    void SetRole(int clan, int id, eClanRole role);
    void Knock(int clan); // the player asks to be let in, and has the trophies for it
    void AnswerKnock(int id, int answeredBy, bool isLetIn);

    // Help with buildings
    void AskForHelp(int id, std::string_view building, int index, double finish);
    bool CanHelp(const Value& help, int id) const;
    bool LendHand(std::string_view help, int id); // false when there is nothing left to do
    const Value* FindHelp(std::string_view uid) const;
    void RemoveHelp(std::string_view uid);

    // What is said
    std::string RoomId(std::string_view room) const; // as the game knows it
    void Say(std::string_view room, int id, std::string_view type, const Value& data);
    void Hear(std::string_view room, const std::string& text); // the player spoke, and somebody may answer
    Value Lines(std::string_view room, int after = 0) const;   // with who says them, as they are sent
    void ForgetNonces(std::string_view room);                  // the game counts its own lines anew
    // Somebody may remark on it within minutes, and name whom or what it is about.
    void Remark(std::string_view room, std::string_view occasion, const std::string& name, int by, double after);
    // How the lines for an occasion name it: "{titan}". Other lines name nothing.
    static constexpr std::pair<std::string_view, std::string_view> MARKS[] = {
        {"joins", "{name}"},        {"player_joins", "{name}"}, {"promoted", "{name}"},      {"leaves", "{name}"},
        {"raided", "{name}"},       {"help", "{building}"},     {"hand", "{building}"},      {"thanks", "{building}"},
        {"titan_awake", "{titan}"}, {"titan_hurt", "{titan}"},  {"titan_beaten", "{titan}"}, {"flag", "{buff}"}};
    static std::string_view MarkFor(std::string_view occasion); // empty for none

private:
    friend class ClanWar;
    friend class TitanHunt;
    friend class FlagPoles;
    int NextNumber() const;
    engine::Random NextDice() const; // for what only happens because of the player
    int Choose(const std::vector<int>& among, engine::Random& dice, const std::function<double(int)>& weight) const; // 0 for nobody
    std::vector<int> OthersIn(int clan) const;
    using Weight = double People::Temper::*;
    double CountAwake(Weight weight) const; // of the player's clan, those who never do it not at all
    int ChooseAwake(Weight weight, engine::Random& dice) const;
    void ClanChanged() { m_hasClanChanged = true; }
    void TitanChanged() { m_hasTitanChanged = true; }
    void FlagsChanged() { m_haveFlagsChanged = true; }
    void LeaveClanBehind(int clan);
    double ReturnToClan(int clan); // since when he hasn't seen it

    // Time
    void Recall(double since);
    void EndSeason();
    void Plan(double at, std::string_view what, const Value& plan) const;
    void CarryOut(const Value& plan);
    void PassMoment(int64_t moment, bool isRemembered);
    void PassDay(int64_t day);
    bool IsForgotten() const; // what passes now was over before the league's last season: nobody will ever see it
    std::vector<int> PlainMembers() const;
    void StartBuilding(const std::vector<int>& others, engine::Random& dice);
    void PutUpNotice(const std::vector<int>& others, engine::Random& dice);
    void Grow(double chance, engine::Random& dice);
    int ChooseNewcomer(int clan, engine::Random& dice) const;
    void AnswerForLeaders(int newcomer);
    void LetIn(const Value& plan);
    void ComplainOfRaid(engine::Random& dice);
    void DoGood();
    void PromotePlayer();
    void Forget();

    // Talk
    size_t NextOf(std::string_view occasion, size_t count) const;
    std::string Words(std::string_view occasion, const std::string& name = {}) const;
    std::string NameOf(std::string_view building) const;
    Value Sent(std::string_view room, const Value& line) const;
    std::vector<int> WhoIsSilent(std::string_view room) const;
    int ChooseSpeaker(const std::vector<int>& among, engine::Random& dice) const;
    void PlanLine(std::string_view room, int by, std::string_view words, double after);
    void TalkAmongThemselves(std::string_view room, std::vector<int> crowd, engine::Random& dice);
    void PlayExchange(std::string_view room, int first, std::vector<int> others, double after, engine::Random& dice);

    Book m_book;
    Value m_state;
    double m_now, m_livesUntil; // the moment that is passing, and the one up to which it is worked out
    int m_seed;
    People m_people;
    People::Person m_player;
    std::unordered_map<int, int> m_clanOf;
    std::vector<News> m_news;
    bool m_hasClanChanged = false, m_hasTitanChanged = false, m_haveFlagsChanged = false, m_isRecalling = false;
    ClanWar::Changes m_warChanges;
};
