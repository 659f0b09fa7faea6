// Battles against the clan's titan.
#include "localserver/city/TitanHunt.h"
#include "localserver/rules/Clans.h"

using engine::Value;

// The clan's flags give one battle a day on top, and that goes first.
static bool TakeBonusFuel(Call& call)
{
    if (!call.m_body["use_bonus_fuel"].ToBool()) return false;
    static constexpr FuelTank TANK{.m_max = 1, .m_refill = DAY};
    const Value& own = call.State()["clan_buffs"];
    float wait = 0;
    const double timer = own["titan_fuel"].ToDouble();
    if (!IsFlagUp(call, eClanBuffCategory::titan, eClanBuffType::titan_fuel_bonus) ||
        TANK.Count(timer, call.m_now + Call::CLOCKS_DIFFER, wait) <= 0)
        return false;
    own.Set("titan_fuel", TANK.Spend(timer, call.m_now, 1));
    PushOwnBuffs(call);
    return true;
}

static void StartTitanBattle(Call& call)
{
    if (!TakeBonusFuel(call)) SpendFuel(call, eFuelType::titan_fuel, 1);
    SetOut(call);
}

// Who comes too late has fought for nothing: the titan is gone, or is another one.
static void FinishTitanBattle(Call& call)
{
    const bool hasFought = call.State()["on_the_road"].ToBool() && HasClan(call);
    EndBattle(call);
    call.Player().Count("titans_completed", hasFought);
    call.PushResources();
    call.PushCounters();
    if (!hasFought) return;
    City city = CityAround(call);
    TitanHunt hunt(city);
    std::vector<int> damage;
    for (const Value& one : call.m_body["damage"].Items()) damage.push_back(one.ToInt32());
    if (hunt.IsOn(call.Text("titan_id"))) hunt.Strike(call.Player().Id(), call.Number("stage"), damage);
    RewardTitans(call, city);
    call.Push("setTitanData", hunt.Describe());
    TellNews(call, city);
}

static void QuitTitan(Call& call)
{
    EndBattle(call);
    call.PushResources();
    call.PushCounters();
}

const Rules& TitanRules()
{
    static const Rules RULES = {{"startTitanBattle", StartTitanBattle}, {"finishTitanBattle", FinishTitanBattle}, {"quitTitan", QuitTitan}};
    return RULES;
}
