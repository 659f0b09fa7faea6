// Flags for the clan, and what they bring to each of its members.
#include "gamedata/clan/ClanBuffParams.h"
#include "localserver/city/FlagPoles.h"
#include "localserver/rules/Buildings.h"
#include "localserver/rules/Clans.h"

using engine::Value;

void PushOwnBuffs(Call& call) { call.Push("updatePlayerBuffData", call.State()["clan_buffs"].Copy()); }

bool IsFlagUp(Call& call, eClanBuffCategory category, eClanBuffType effect)
{
    if (!HasClan(call)) return false;
    City city = CityAround(call);
    TellNews(call, city);
    return FlagPoles(city).IsOn(category, effect);
}

static void DonateToClanBuff(Call& call)
{
    City city = CityAround(call);
    const auto category = engine::ParseEnum<eClanBuffCategory>(call.Text("category"));
    if (!city.OwnClan() || !category || *category == eClanBuffCategory::INVALID) throw Refusal("there is no such flag pole");
    const bool isSmall = call.m_body["is_small"].ToBool();
    call.Player().Take(isSmall ? "clan_buff_tokens" : "clan_buff_tokens_lg", 1);
    const int flags = isSmall ? 1 : ClanBuffParams::Instance()->m_largeTokenValue;
    FlagPoles poles(city);
    poles.Give(*category, call.Player().Id(), flags);
    call.Player().Count("buffs_donated", flags);
    call.Push("updateClanBuff", poles.Describe(*category));
    call.PushResources();
    call.PushCounters();
    TellNews(call, city);
}

// What the game shows has gone by a moment ago may have been taken already, or a flag is down: then it only learns how things stand.
static bool Collect(Call& call, eClanBuffType effect, const char* timer, double cooldown)
{
    const Value& own = call.State()["clan_buffs"];
    const bool mayTake = IsFlagUp(call, eClanBuffCategory::hq, effect) && call.IsOver(own[timer].ToDouble() + cooldown);
    if (mayTake) own.Set(timer, call.m_now);
    PushOwnBuffs(call);
    return mayTake;
}

static void CollectCashVan(Call& call)
{
    const ClanBuffParams& params = *ClanBuffParams::Instance();
    const int level = FindBuilding(call, "stronghold", 0)["level"].ToInt32();
    if (Collect(call, eClanBuffType::cash_van, "cash_van", double(params.m_cashVanCooldown)))
        call.Player().Add("cash", params.GetCashVanReward(level));
    call.PushResources();
}

static void CollectBuildTime(Call& call)
{
    const ClanBuffParams& params = *ClanBuffParams::Instance();
    if (Collect(call, eClanBuffType::build_time, "build_time", double(params.m_buildTimeCooldown)))
        for (const Value& builder : call.State()["base"]["builders"].Items()) {
            const Value building = FindBuilding(call, builder["type"].AsText(), builder["index"].ToInt32());
            builder.Set("ts", builder["ts"].ToDouble() - double(params.GetBuildTimeSaved(building["level"].ToInt32())));
        }
    call.PushBase();
    ShortenHelp(call);
}

const Rules& FlagRules()
{
    static const Rules RULES = {
        {"donateToClanBuff", DonateToClanBuff}, {"collectCashVanBuff", CollectCashVan}, {"collectBuildTimeBuff", CollectBuildTime}};
    return RULES;
}
