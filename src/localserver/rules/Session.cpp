// Logging in, and what belongs to the player's account.
#include "engine/device/Machine.h"
#include "gamedata/heroes/LevelingParams.h"
#include "localserver/rules/Clans.h"
#include <random>

using engine::Value;

static void AddLetter(Call& call, const Value& letter, const std::string& tag)
{
    const Value mail = letter.Copy();
    mail.Set("tag", tag);
    mail.Set("ts", call.m_now);
    mail.Set("expire", call.m_now + MONTH);
    mail.Set("read", false);
    mail.Set("locations", Value::NewList({"inbox"}));
    call.State()["mail"].Insert(0, mail);
}

void DropLetter(Call& call, std::string_view id)
{
    const Value& mail = call.State()["mail"];
    for (size_t place = mail.Size(); place-- > 0;) {
        if (mail[place]["id"] != Value(id)) continue;
        mail.RemoveAt(place);
        call.PushMail();
    }
}

// The city writes to everybody on certain days after the arrival. The newest letter lies on top.
static void SendLetters(Call& call)
{
    const auto letters = call.m_host.GetTable("letters")["letters"].Items();
    const double age = call.m_now - call.State()["created"].ToDouble();
    int sent = call.Player().GetNumber("letters");
    for (; size_t(sent) < letters.size() && age >= letters[size_t(sent)]["day"].ToDouble() * DAY; ++sent) {
        const Value& letter = letters[size_t(sent)];
        AddLetter(call, letter, "letter:" + letter["id"].ToText());
    }
    call.Player().SetNumber("letters", sent);
    for (const Value& mail : call.State()["mail"].Items()) // the server's address is another one after each start
        if (mail["page"].IsText()) mail.Set("url", call.m_host.GetUrl() + mail["page"].ToText().substr(1));
}

// Prizes wait until they are taken.
static void DropOldMail(Call& call)
{
    const Value& mail = call.State()["mail"];
    for (size_t place = mail.Size(); place-- > 0;)
        if (mail[place]["rewards"].Size() > 0 && !mail[place]["read"].ToBool())
            mail[place].Set("expire", call.m_now + MONTH);
        else if (mail[place]["expire"].ToDouble() < call.m_now)
            mail.RemoveAt(place);
}

// All that the game has to know, in the order in which it takes it.
static void PushAll(Call& call)
{
    const Value& state = call.State();
    call.Push("setPlayerTutorial", Value::NewObject({{"tutorial_bits", state["tutorial"]}}));
    call.Push("setPlayerLevel", Value::NewObject({{"level", state["level"]}}));
    call.Push("setPlayerCampaign", Value::NewObject({{"campaign", state["campaign"]}}));
    call.Push("setPlayerAvatar", Value::NewObject({{"avatar", state["avatar"]}}));
    call.PushActiveTime();
    call.PushBase();
    call.Push("setRoster", state["roster"]);
    call.PushEquipment();
    call.Push("setPlayerResources", state["resources"]);
    call.PushCounters();
    DealGoals(call);
    call.Push("setDailyReward", state["daily_reward"]);
    call.PushProgress();
    call.Push("setAllSubscriptions", Value::NewObject({{"subscriptions", state["subscriptions"]}}));
    DealQuests(call);
    DealMarket(call);
    DealOffers(call);
    DealEvents(call);
    DropOldMail(call);
    SendLetters(call);
    CatchUpWithClan(call);
    CatchUpWithRaids(call);
    call.PushMail();
}

static void Enter(Call& call, bool isNew)
{
    std::random_device random;
    call.State().Set("token", fmt::format("{:08x}{:08x}", random(), random())); // also holds after a restart of the server
    if (isNew) call.Push("setSecretKey", Value::NewObject({{"secretkey", call.State()["key"]}}));
    call.Push("setAuthToken", Value::NewObject({{"player_id", call.Player().Id()}, {"authtoken", call.State()["token"]}}));
    call.Player().Count("sessions_lifetime", 1);
    if (call.State()["on_the_road"].ToBool() && !call.State()["was_towed"].ToBool()) {
        call.State().Set("was_towed", true);
        DropLetter(call, TOWED_HOME); // of another battle
        AddLetter(call, call.m_host.GetTable("letters")[TOWED_HOME], fmt::format("{}:{}", TOWED_HOME, call.m_now));
    }
    PushAll(call);
    if (!isNew) call.m_own.Set("status", "SUCCESS");
    call.m_own.Set("name", call.State()["name"]);
    call.m_own.Set("segment", 0);
    call.m_own.Set("bi_stream", 0);
    call.m_own.Set("create_time", call.State()["created"]);
}
static void CreateAccount(Call& call) { Enter(call, true); }
static void Login(Call& call) { Enter(call, false); }
static void ResumeGame(Call& call) // perhaps on another day
{
    DealGoals(call);
    DealQuests(call);
    DealMarket(call);
    DealOffers(call);
    DealEvents(call);
    CatchUpWithClan(call);
    CatchUpWithRaids(call);
    call.m_own.Set("name", call.State()["name"]);
}

// The game judges its machine by itself. On a strong one battles are as smooth as all else.
static void GetDevicePerformance(Call& call)
{
    constexpr int SMOOTH = 60, USUAL = 30, MANY_CORES = 4;
    const bool isStrong = call.Number("num_cores") >= MANY_CORES && !engine::IsDrawnByProcessor(call.Text("gfx_device"));
    call.m_own.Set("fps_frontend", SMOOTH);
    call.m_own.Set("fps_game", isStrong ? SMOOTH : USUAL);
}

static void SendPushToken(Call&) {} // while the game is closed, the server tells nobody anything

static void SetPlayerName(Call& call)
{
    call.State().Set("name", call.Text("player_name"));
    call.m_own.Set("status", "SUCCESS");
    call.m_own.Set("name", call.State()["name"]);
}

static void SetPlayerAvatar(Call& call) { call.Player().SetNumber("avatar", call.Number("avatar")); }
static void CompleteTutorialLesson(Call& call) { Account::SetBit(call.State()["tutorial"], std::clamp(call.Number("lesson_id"), 0, 63)); }

// The level comes first, or the game would ask for the next one at once.
static void PlayerLevelUp(Call& call)
{
    const LevelingParams& leveling = *LevelingParams::Instance();
    Account& player = call.Player();
    const int level = player.GetNumber("level"), needed = leveling.GetMaxXp(level);
    const bool isLast = level + 1 >= int(leveling.m_maxXpPerPlayerLevel.size());
    if (player.Held("xp") >= needed) {
        player.Add("xp", isLast ? needed - 1 - player.Held("xp") : -needed);
        if (!isLast) player.SetNumber("level", level + 1);
    }
    call.Push("setPlayerLevel", Value::NewObject({{"level", player.GetNumber("level")}}));
    call.PushResources();
}

// What a mail holds is credited when it is first named, once.
static void UpdateMail(Call& call)
{
    const Value& mails = call.State()["mail"];
    for (const Value& tag : call.m_body["tags"].Items())
        for (size_t place = mails.Size(); place-- > 0;) {
            const Value mail = mails[place];
            if (!(mail["tag"] == tag)) continue;
            if (!mail["read"].ToBool()) call.Give(mail["rewards"]);
            mail.Set("read", true);
            if (call.m_body["delete_mail"].ToBool()) mails.RemoveAt(place);
        }
}

static void FetchMail(Call& call)
{
    SendLetters(call);
    call.PushMail();
}

// What other players see of one.

static Value DescribeAccount(const Call& call, const Account& shown)
{
    const bool isOneself = shown.Id() == call.Player().Id();
    const Value profile = TeamOf(shown, shown.State()["roster"]["teams"]["def"].ToText());
    profile.Set("last_active", isOneself ? call.m_now : shown.State()["last_active"].ToDouble());
    for (const char* counter : {"enemies_killed", "heroes_killed", "raids_won", "missions_lifetime"})
        profile.Set(counter, shown.Counted(counter));
    return profile;
}

static Value DescribePerson(const City& city, int id)
{
    constexpr int MISSIONS = 14, ENEMIES = 190, HEROES = 3; // for each level; a raid is won for each five trophies
    const auto person = city.Find(id);
    const Value profile = city.HomeTeam(id);
    profile.Set("last_active", city.LastSeen(id));
    profile.Set("missions_lifetime", MISSIONS * person.level + id % MISSIONS);
    profile.Set("enemies_killed", ENEMIES * person.level + id % ENEMIES);
    profile.Set("raids_won", person.trophies / 5);
    profile.Set("heroes_killed", HEROES * person.trophies / 5);
    return profile;
}

static void GetGamerCard(Call& call)
{
    const int id = call.Number("profile_id");
    const Account* account = call.m_host.FindAccount(id);
    Value profile = account ? DescribeAccount(call, *account) : Value::NewObject({{"team", Value::NewList()}, {"cars", Value::NewList()}});
    profile.Set("clan_id", 0);
    profile.Set("clan_role", 0);
    if (HasCity(call)) {
        City city = CityAround(call);
        if (city.Others().IsOne(id)) profile = DescribePerson(city, id);
        profile.Set("clan_id", city.ClanOf(id));
        profile.Set("clan_role", int(city.RoleIn(city.ClanOf(id), id)));
        TellNews(call, city);
    }
    constexpr double HOLDS = 5; // seconds: whoever changes his team finds it on his card
    call.PushDataBucket(fmt::format("profile_info.{}", id), profile, call.m_now + HOLDS);
}

// The game adds who it is.
static void FindSocketServer(Call& call)
{
    call.m_own.Set("urls", Value::NewList({Value("ws" + call.m_host.GetUrl().substr(4) + "socket.io/?EIO=3&transport=websocket")}));
}

static void RestoreSocialAccount(Call& call) { call.m_own.Set("status", "LINK_ACCOUNT_NOT_FOUND"); }

// Nobody here can check who somebody is elsewhere.
static void LinkSocialAccount(Call& call) { call.m_own.Set("status", "FAILED_AUTH"); }

static void RecordInstallReferrer(Call& call) { call.State().Set("install_referrer", call.Text("install_referrer")); }

static void GetGameParams(Call&) {} // the game has the same tables

// Who keeps the peace finds the lines with the player who told of them.
static void ReportPlayer(Call& call)
{
    constexpr size_t MOST = 20;
    const Value report = Value::NewObject();
    for (const char* fact : {"message_id", "room_id", "violation_type", "messages"}) report.Set(fact, call.m_body[fact]);
    if (report["messages"].Size() == 0) throw Refusal("a report needs the lines that led to it");
    const Value reports = Value::NewList(), before = call.State()["reports"];
    for (size_t i = before.Size() >= MOST ? before.Size() - MOST + 1 : 0; i < before.Size(); ++i) reports.Add(before[i]);
    reports.Add(report);
    call.State().Set("reports", reports);
}

const Rules& SessionRules()
{
    static const Rules RULES = {{"createAccount", CreateAccount},
                                {"login", Login},
                                {"resumeGame", ResumeGame},
                                {"getDevicePerformance", GetDevicePerformance},
                                {"sendPushToken", SendPushToken},
                                {"setPlayerName", SetPlayerName},
                                {"setPlayerAvatar", SetPlayerAvatar},
                                {"completeTutorialLesson", CompleteTutorialLesson},
                                {"playerLevelUp", PlayerLevelUp},
                                {"updateMail", UpdateMail},
                                {"fetchMail", FetchMail},
                                {"getGamerCard", GetGamerCard},
                                {"getGameParams", GetGameParams},
                                {"linkSocialAccount", LinkSocialAccount},
                                {"recordInstallReferrer", RecordInstallReferrer},
                                {"reportPlayer", ReportPlayer},
                                {"findSocketServerLogic", FindSocketServer},
                                {"restoreSocialAccount", RestoreSocialAccount}};
    return RULES;
}
