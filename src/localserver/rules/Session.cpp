// Logging in, and what belongs to the player's account.
#include "gamedata/heroes/LevelingParams.h"
#include "localserver/Call.h"
#include <fmt/format.h>
#include <random>

using engine::Value;

static void Enter(Call& call, bool isNew)
{
    std::random_device random;
    call.Player().m_token = fmt::format("{:08x}{:08x}", random(), random());
    if (isNew) call.Push("setSecretKey", Value::NewObject({{"secretkey", call.State()["key"]}}));
    call.Push("setAuthToken", Value::NewObject({{"player_id", call.Player().Id()}, {"authtoken", call.Player().m_token}}));
    call.PushAll();
    if (!isNew) call.m_own.Set("status", "SUCCESS");
    call.m_own.Set("name", call.State()["name"]);
    call.m_own.Set("segment", 0);
    call.m_own.Set("bi_stream", 0);
    call.m_own.Set("create_time", call.State()["created"]);
}
static void CreateAccount(Call& call) { Enter(call, true); }
static void Login(Call& call) { Enter(call, false); }
static void ResumeGame(Call& call) { call.m_own.Set("name", call.State()["name"]); }

static void GetDevicePerformance(Call&) {} // the game judges its machine by itself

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
    bool isRich = false;
    for (const Value& tag : call.m_body["tags"].Items())
        for (size_t place = mails.Size(); place-- > 0;) {
            const Value mail = mails[place];
            if (!(mail["tag"] == tag)) continue;
            if (!mail["read"].ToBool()) {
                for (const auto [reward, amount] : mail["rewards"].Entries()) {
                    if (engine::ParseEnum<eResourceType>(reward)) call.Player().Add(reward, amount.ToInt32());
                    isRich = true;
                }
                for (const Value& hero : mail["new_heroes"].Items()) call.Player().AddHero(hero.AsText()), isRich = true;
                for (const Value& car : mail["new_cars"].Items()) call.Player().AddCar(car.AsText()), isRich = true;
            }
            mail.Set("read", true);
            if (call.m_body["delete_mail"].ToBool()) mails.RemoveAt(place);
        }
    if (!isRich) return;
    call.PushRoster();
    call.PushResources();
}

const Rules& SessionRules()
{
    static const Rules RULES = {{"createAccount", CreateAccount},
                                {"login", Login},
                                {"resumeGame", ResumeGame},
                                {"getDevicePerformance", GetDevicePerformance},
                                {"setPlayerName", SetPlayerName},
                                {"setPlayerAvatar", SetPlayerAvatar},
                                {"completeTutorialLesson", CompleteTutorialLesson},
                                {"playerLevelUp", PlayerLevelUp},
                                {"updateMail", UpdateMail}};
    return RULES;
}
