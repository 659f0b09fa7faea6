// Clans: who is in them, who leads them, and who gets in.
#include "localserver/rules/Clans.h"
#include "engine/core/Utf8.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/clan/ClanLeagueParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/settings/TextureParams.h"
#include "localserver/city/FlagPoles.h"
#include "localserver/city/League.h"
#include "localserver/city/TitanHunt.h"
#include "rules/ClanSign.h"
#include <unicode/locid.h>
#include <unicode/unistr.h>

using engine::Value;

static constexpr double MINUTE = 60, LISTS_LAST = 5 * MINUTE;

static std::string CityOf(const Call& call) { return fmt::format("city-{}", call.Player().Id()); }

bool HasCity(const Call& call)
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    return call.Player().Level() >= std::min(tweaks.m_clanUnlockPlayerLevel, tweaks.m_raidUnlockPlayerLevel) ||
           call.Document(CityOf(call)).Size() > 0;
}

bool HasClan(const Call& call) { return HasCity(call) && call.Document(CityOf(call))["player"]["clan"].ToInt32() > 0; }

void RewardTitans(Call& call, City& city)
{
    if (!city.OwnClan()) return;
    if (const int beaten = TitanHunt(city).TakeBeaten()) {
        call.Player().Count("titans_defeated", beaten);
        call.PushCounters();
    }
    for (const Value& chest : TitanHunt(city).TakeChests()) {
        const auto titan = FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, chest["titan_id"].ToText());
        const int difficulty = titan ? titan->m_difficulty : 1;
        const Value rewards = call.m_host.GetLoot().Draw(difficulty <= 2 ? "titan_1" : difficulty <= 4 ? "titan_2" : "titan_3");
        call.SendMail(fmt::format("titan_chest:{}", chest["number"].ToInt32()), "titan_chest", rewards, "TitanRewardScreen", chest);
    }
}

City CityAround(Call& call)
{
    GameHost& host = call.m_host;
    City::Book book{.people = host.GetTable("people"),
                    .text = [&host](const std::string& key) { return host.GetText(key); },
                    .everybody = ClientTweakParams::Instance()->m_globalChatId};
    const Value state = call.Document(CityOf(call));
    if (state.Size() == 0) {
        const Value fresh = City::NewState(int(call.Dice().Next() >> 1), book, call.m_now);
        for (const auto [key, value] : fresh.Entries()) state.Set(key, value);
        state.Set("season", League::SeasonAt(call.m_now));
    }
    City city(std::move(book), state);
    const Account& player = call.Player();
    city.Meet({player.Id(), player.State()["name"].ToText(), player.GetNumber("avatar"), player.Level(), TrophiesOf(player)});
    city.LiveUntil(call.m_now);
    SendWarLetters(call, city);
    RewardTitans(call, city);
    return city;
}

void TellNews(Call& call, City& city)
{
    for (auto& [command, data] : city.TakeNews()) call.Tell(command, std::move(data));
}

static void PushClanData(Call& call, const City& city, int clan)
{
    call.Push("setClanData", city.Describe(clan));
    call.PushDataBucket(fmt::format("clans.clan.data.{}", clan), Value::NewObject(), call.m_now + LISTS_LAST);
}

void PushCalls(Call& call, const City& city)
{
    call.Push("setAllClanHelps", Value::NewObject({{"helps", city.State()["helps"].Copy()}}));
    call.Push("setClanInvites", Value::NewObject({{"invites", city.State()["invites"].Copy()}}));
}

void PushClan(Call& call, City& city)
{
    const int clan = city.OwnClan();
    const auto news = city.TakeNews();
    if (clan) PushClanData(call, city, clan);
    call.Push("setClanMemberData", city.DescribeMember(clan, call.Player().Id()));
    call.PushDataBucket("clans.player.data", Value::NewObject(), call.m_now + LISTS_LAST);
    if (clan) {
        const double seasonEnds = League::EndOf(League::SeasonAt(call.m_now)); // who looks at the league asks for all else
        call.Push("setClanLeagueData", Value::NewObject({{"finish_time", seasonEnds}, {"full_update", false}}));
        PushCalls(call, city);
        call.Push("setClanBuffs", FlagPoles(city).DescribeAll());
        PushOwnBuffs(call);
        call.Push("setTitanData", TitanHunt(city).Describe());
        call.Push("setWarData", ClanWar(city).Describe());
    }
    // It stands in the above, but a listener may get a line before that, and what it speaks of must come first.
    for (const auto& [command, data] : news) call.Tell(command, data);
}

// A season's reward is for who has been in the clan for long enough when it ended, also if he has left since.
static void EndSeason(Call& call, const City& city)
{
    const int season = League::SeasonAt(call.m_now), last = season - 1;
    if (city.State()["season"].ToInt32() >= season) return;
    city.State().Set("season", season);
    const double end = League::EndOf(last), needed = ClanLeagueParams::Instance()->m_rewardCutoffDays * DAY;
    const int clan = city.OwnClan();
    const Value* player = city.FindMember(clan, call.Player().Id());
    if (!player || (*player)["join_ts"].ToDouble() > end - needed) return;
    const Value kept = city.State()["season_result"], facts = city.DescribeBriefly(clan);
    const Value result = kept.IsObject() ? kept : League(city, end - 1).Describe(clan); // older games kept none
    for (const char* fact : {"league", "position", "points"}) facts.Set(fact, result[fact]);
    call.SendMail(fmt::format("clan_season:{}", last), "clan_season",
                  League::PrizeFor(result["league"].ToInt32(), result["position"].ToInt32()), "ClanSeasonRewardScreen", facts);
}

// Who drives alone hears of a clan that would have him. The game knows when it last spoke of one.
static void RecommendClan(Call& call, const City& city)
{
    if (call.Player().Level() < ClientTweakParams::Instance()->m_clanUnlockPlayerLevel) return;
    const auto clans = city.FindClans([&](int id) {
        const Value& clan = city.Clan(id);
        return clan["join_criteria"].AsText() == "E" && clan["members"].Size() >= 10 && clan["members"].Size() < City::MOST_MEMBERS &&
               clan["req_trophies"].ToInt32() <= TrophiesOf(call.Player());
    });
    if (!clans.empty()) call.Push("setRecommendedClan", city.DescribeBriefly(clans[size_t(call.Dice().Range(0, int(clans.size())))]));
}

void CatchUpWithClan(Call& call)
{
    if (!HasCity(call)) return;
    City city = CityAround(call);
    for (const std::string_view room : City::ROOMS) city.ForgetNonces(room);
    EndSeason(call, city);
    PushClan(call, city);
    if (!city.OwnClan()) RecommendClan(call, city);
}

static void GetPlayerClanData(Call& call)
{
    City city = CityAround(call);
    EndSeason(call, city);
    PushClan(call, city);
}

static void GetClanData(Call& call)
{
    City city = CityAround(call);
    TellNews(call, city);
    PushClanData(call, city, call.Number("clan_id"));
}

// Looking for one

static void GetRecruitingClans(Call& call)
{
    City city = CityAround(call);
    const int trophies = TrophiesOf(call.Player());
    std::vector<int> clans = city.FindClans([&](int id) { return city.Clan(id)["members"].Size() < City::MOST_MEMBERS; });
    const auto order = [&](int id) { // who would have the player comes first, and of those the liveliest
        const Value& clan = city.Clan(id);
        const bool isOpen = clan["join_criteria"].AsText() == "E", isWithinReach = clan["req_trophies"].ToInt32() <= trophies;
        return std::tuple(!(isOpen && isWithinReach), !isWithinReach, clan["req_trophies"].ToInt32(), -int(clan["members"].Size()));
    };
    std::ranges::sort(clans, {}, order);
    const Value rows = Value::NewList();
    for (const int id : clans) rows.Add(city.DescribeBriefly(id));
    TellNews(call, city);
    call.PushDataBucket("clans.recruiting", Value::NewObject({{"clans", rows}}), call.m_now + LISTS_LAST);
}

static void FindClanByName(Call& call)
{
    City city = CityAround(call);
    const std::string wanted = engine::LowerCase(call.Text("clan_name"));
    const Value rows = Value::NewList();
    for (const int id :
         city.FindClans([&](int id) { return engine::LowerCase(city.Clan(id)["name"].ToText()).find(wanted) != std::string::npos; }))
        rows.Add(city.DescribeBriefly(id));
    TellNews(call, city);
    call.m_own.Set("clans", rows);
}

// Founding and painting

static bool HasWord(Call& call, const std::string& text, const char* list)
{
    std::string words = " ";
    for (const char letter : engine::LowerCase(text)) words += std::isalnum(static_cast<unsigned char>(letter)) ? letter : ' ';
    words += ' ';
    return std::ranges::any_of(call.m_host.GetTable("words")[list].Items(), [&](const Value& word) {
        return words.find(fmt::format(" {} ", engine::LowerCase(word.ToText()))) != std::string::npos;
    });
}

// What is wrong with a sign; empty when nothing is.
static std::string_view Judge(Call& call, const City& city, int own, bool isStrict)
{
    constexpr size_t LONGEST_LETTER = 4; // bytes
    const std::string name = call.Text("name"), motto = call.Text("motto");
    if (name.empty() || name.size() > ClanSign::LONGEST_NAME * LONGEST_LETTER || HasWord(call, name, "never")) return "NAME_NOT_PERMITTED";
    if (motto.size() > ClanSign::LONGEST_MOTTO * LONGEST_LETTER || HasWord(call, motto, "never")) return "MOTTO_NOT_PERMITTED";
    if (!city.IsNameFree(name, own)) return "NAME_NOT_AVAILABLE";
    if (isStrict && HasWord(call, name, "ask")) return "NAME_NEEDS_CONFIRM";
    if (isStrict && HasWord(call, motto, "ask")) return "MOTTO_NEEDS_CONFIRM";
    return {};
}

// It arrives in capitals; the other signs of the city have one for each word.
static std::string PaintName(const std::string& name)
{
    std::string painted;
    icu::UnicodeString::fromUTF8(name).toTitle(nullptr, icu::Locale::getEnglish()).toUTF8String(painted);
    return painted;
}

static Value ReadSign(Call& call)
{
    return Value::NewObject({{"name", PaintName(call.Text("name"))},
                             {"motto", call.m_body["motto"]},
                             {"symbol", std::clamp(call.Number("symbol"), 1, TextureParams::Instance()->m_numDefaultClanSymbols)},
                             {"join_criteria", call.Text("join_criteria") == "EVERYONE" ? "E" : "I"},
                             {"req_trophies", std::clamp(call.Number("req_trophies"), 0, ClanSign::MOST_TROPHIES)},
                             {"lang_code", call.Text("lang_code").substr(0, 8)}});
}

static void CreateClan(Call& call)
{
    City city = CityAround(call);
    const std::string_view fault = city.OwnClan() ? "INVALID" : Judge(call, city, 0, call.m_body["reject_bad_words"].ToBool());
    if (fault.empty()) {
        call.Player().Take("gems", EconomyParams::Instance()->m_createClanGemCost);
        call.m_own.Set("clan_id", city.Found(ReadSign(call)));
    }
    call.m_own.Set("status", fault.empty() ? "SUCCESS" : fault);
    PushClan(call, city);
    call.PushResources();
}

static void ChangeSettings(Call& call)
{
    City city = CityAround(call);
    const int clan = city.OwnClan();
    const bool mayDoIt = clan && city.RoleIn(clan, call.Player().Id()) >= eClanRole::Leader;
    const std::string_view fault = mayDoIt ? Judge(call, city, clan, false) : "INVALID";
    if (fault.empty())
        for (const Value sign = ReadSign(call); const auto [fact, value] : sign.Entries()) city.Clan(clan).Set(fact, value);
    call.m_own.Set("status", fault.empty() ? "SUCCESS" : fault);
    PushClan(call, city);
}

// Coming and going

static void NeedTrophies(const Call& call, const Value& clan)
{
    if (clan["req_trophies"].ToInt32() > TrophiesOf(call.Player())) throw Refusal("that clan asks for more trophies");
}

static void JoinClan(Call& call)
{
    City city = CityAround(call);
    const int id = call.Number("clan_id");
    const Value& clan = city.Clan(id);
    std::string_view status = "SUCCESS"; // also for who has got into another one just now
    if (!clan.IsObject())
        status = "DISBANDED";
    else if (clan["members"].Size() >= City::MOST_MEMBERS)
        status = "TOO_MANY_PLAYERS";
    else if (!city.OwnClan()) {
        if (clan["join_criteria"].AsText() != "E") throw Refusal("that clan chooses its members");
        NeedTrophies(call, clan);
        city.Join(id, call.Player().Id());
    }
    call.m_own.Set("status", status);
    PushClan(call, city);
}

static void RequestInvite(Call& call)
{
    City city = CityAround(call);
    const int clan = call.Number("clan_id");
    if (!city.OwnClan() && city.Clan(clan).IsObject()) {
        NeedTrophies(call, city.Clan(clan));
        city.Knock(clan);
    }
    TellNews(call, city);
}

static void LeaveClan(Call& call)
{
    City city = CityAround(call);
    EndSeason(call, city);
    const int left = city.OwnClan();
    city.Leave(call.Player().Id());
    city.ForgetNonces(City::EVERYBODY);
    if (city.Clan(left).IsObject()) PushClanData(call, city, left); // the game keeps what it knows of it
    PushClan(call, city);
}

// What leaders do. Who may no longer do it only learns how things stand.

static void ChangeMember(Call& call, const char* key, bool (*mayDoIt)(eClanRole own, eClanRole other),
                         void (*change)(City& city, int id, eClanRole role))
{
    City city = CityAround(call);
    const int clan = city.OwnClan(), player = call.Player().Id(), id = call.Number(key);
    if (clan && id != player && city.FindMember(clan, id) && mayDoIt(city.RoleIn(clan, player), city.RoleIn(clan, id)))
        change(city, id, city.RoleIn(clan, id));
    PushClan(call, city);
}

static void KickPlayer(Call& call)
{
    ChangeMember(
        call, "kick_id", [](eClanRole own, eClanRole other) { return own >= eClanRole::Leader && own > other; },
        [](City& city, int id, eClanRole) { city.Leave(id); });
}

static void PromotePlayer(Call& call)
{
    ChangeMember(
        call, "promote_id",
        [](eClanRole own, eClanRole other) { return own == eClanRole::Owner || (own == eClanRole::Leader && other == eClanRole::Member); },
        [](City& city, int id, eClanRole role) { city.SetRole(city.OwnClan(), id, eClanRole(int(role) + 1)); });
}

static void DemotePlayer(Call& call)
{
    ChangeMember(
        call, "demote_id",
        [](eClanRole own, eClanRole other) { return other >= eClanRole::Elder && own >= eClanRole::Leader && own > other; },
        [](City& city, int id, eClanRole role) { city.SetRole(city.OwnClan(), id, eClanRole(int(role) - 1)); });
}

static void RespondInvite(Call& call)
{
    City city = CityAround(call);
    const int player = call.Player().Id();
    if (city.OwnClan() && city.RoleIn(city.OwnClan(), player) >= eClanRole::Leader)
        city.AnswerKnock(call.Number("requesting_player_id"), player, call.m_body["accepted"].ToBool());
    PushClan(call, city);
}

static void GetLeagueData(Call& call)
{
    City city = CityAround(call);
    EndSeason(call, city);
    TellNews(call, city);
    if (city.OwnClan()) call.Push("setClanLeagueData", League(city, call.m_now).Describe(city.OwnClan()));
}

// Hands for buildings

static bool IsFor(const Value& help, const Value& builder)
{
    return builder["type"] == help["request"]["building_type"] && builder["index"] == help["request"]["index"];
}

void AskClanForHelp(Call& call, std::string_view building, int index, double finish)
{
    constexpr double WORTH_ASKING = 2 * MINUTE;
    if (finish - call.m_now < WORTH_ASKING || !HasCity(call)) return;
    City city = CityAround(call);
    if (city.OwnClan()) city.AskForHelp(call.Player().Id(), building, index, finish);
    TellNews(call, city);
}

void ShortenHelp(Call& call)
{
    if (!HasClan(call)) return;
    City city = CityAround(call);
    for (const Value& help : city.State()["helps"].Items()) {
        if (!(help["player_id"] == Value(call.Player().Id()))) continue;
        double finish = call.m_now;
        for (const Value& builder : call.State()["base"]["builders"].Items())
            if (IsFor(help, builder)) finish = builder["ts"].ToDouble();
        if (finish >= help["expire_ts"].ToDouble()) continue;
        help.Set("expire_ts", finish);
        help.Set("version", help["version"].ToInt32() + 1);
        call.Push("setClanHelp", help.Copy());
    }
    TellNews(call, city);
}

static void HelpMember(Call& call)
{
    City city = CityAround(call);
    if (city.LendHand(call.Text("help_uid"), call.Player().Id())) {
        call.Player().Count("clan_helps", 1);
        call.PushCounters();
    }
    TellNews(call, city);
}

// One hand's work is taken off what the builder has left.
static void CollectHelp(Call& call)
{
    City city = CityAround(call);
    const std::string uid = call.Text("help_uid");
    const Value help = city.FindHelp(uid) ? *city.FindHelp(uid) : Value();
    int bonus = 0;
    if (const int hands = help["help_collects"].ToInt32(); hands > 0 && help["player_id"] == Value(call.Player().Id())) {
        help.Set("help_collects", hands - 1);
        help.Set("version", help["version"].ToInt32() + 1);
        for (const Value& builder : call.State()["base"]["builders"].Items()) {
            if (!IsFor(help, builder)) continue;
            bonus = help["seconds"].ToInt32();
            builder.Set("ts", builder["ts"].ToDouble() - bonus);
            help.Set("expire_ts", builder["ts"]);
        }
        call.Push("setClanHelp", help.Copy());
        if (hands == 1 && help["help_required"].ToInt32() == 0) city.RemoveHelp(uid);
    }
    call.m_own.Set("time_bonus", bonus);
    TellNews(call, city);
    call.PushBase();
}

static void ExpireHelp(Call& call)
{
    City city = CityAround(call);
    const Value* help = city.FindHelp(call.Text("help_uid"));
    if (help && (*help)["player_id"] == Value(call.Player().Id())) city.RemoveHelp(call.Text("help_uid"));
    TellNews(call, city);
    call.m_own.Set("time_bonus", 0);
    call.PushBase();
}

const Rules& ClanRules()
{
    static const Rules RULES = {{"getPlayerClanData", GetPlayerClanData},
                                {"getClanData", GetClanData},
                                {"getRecruitingClans", GetRecruitingClans},
                                {"findClanByName", FindClanByName},
                                {"createClan", CreateClan},
                                {"clanSettings", ChangeSettings},
                                {"joinClan", JoinClan},
                                {"requestClanInvite", RequestInvite},
                                {"leaveClan", LeaveClan},
                                {"kickPlayerFromClan", KickPlayer},
                                {"promotePlayerInClan", PromotePlayer},
                                {"demotePlayerInClan", DemotePlayer},
                                {"respondClanInvite", RespondInvite},
                                {"getClanLeagueData", GetLeagueData},
                                {"helpClanMember", HelpMember},
                                {"collectClanBuildingHelp", CollectHelp},
                                {"expireClanBuildingHelp", ExpireHelp}};
    return RULES;
}
