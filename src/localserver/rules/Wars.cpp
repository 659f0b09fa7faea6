// The war of the player's clan: who takes part, and whom the player attacks.
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "localserver/city/ClanWar.h"
#include "localserver/rules/Clans.h"

using engine::Value;

// What the game waits for stands in the answer; all else may come later.
static void PushWar(Call& call, City& city)
{
    for (auto& [command, data] : ClanWar(city).TakeNews()) call.Push(command, std::move(data));
    TellNews(call, city);
}

static void GetWarState(Call& call)
{
    City city = CityAround(call);
    TellNews(call, city);
    if (city.OwnClan()) call.Push("setWarData", ClanWar(city).Describe());
}

// Who has no car drives one that anybody can have.
static Value CarFor(const Value& hero)
{
    const auto definition = HeroParams::Instance()->GetHeroDef(hero["d"].ToText());
    const auto car = definition ? CarParams::Instance()->GetDefaultCarDef(definition->m_element, eRarity::Common) : nullptr;
    return car ? Value::NewObject({{"i", "-1"}, {"d", car->m_id}, {"l", 0}, {"b", Value::NewList()}}) : Value::NewObject();
}

static void SetWarTeam(Call& call)
{
    constexpr size_t TEAM_SIZE = 5;
    City city = CityAround(call);
    const Value heroes = Value::NewList(), cars = Value::NewList();
    const auto named = [](const Value& owned, const Value& uid) {
        const Value one = owned[uid.AsText()].IsObject() ? owned[uid.AsText()].Copy() : Value::NewObject();
        if (one.Size()) one.Set("i", uid);
        return one;
    };
    for (const Value& uid : call.m_body["team"].Items()) {
        const size_t place = heroes.Size();
        if (place == TEAM_SIZE) break;
        const Value hero = named(call.Player().Heroes(), uid);
        const Value car = place < call.m_body["cars"].Size() ? named(call.Player().Cars(), call.m_body["cars"][place]) : Value::NewObject();
        heroes.Add(hero);
        cars.Add(car.Size() || !hero.Size() ? car : CarFor(hero));
    }
    if (city.OwnClan() && !ClanWar(city).SetTeam(heroes, cars)) call.Push("setWarData", ClanWar(city).Describe()); // too late
    PushWar(call, city);
}

static void OptOutOfWar(Call& call)
{
    City city = CityAround(call);
    if (city.OwnClan() && ClanWar(city).Leave())
        call.Push("removeWarPlayer", Value::NewObject({{"player_id", call.Player().Id()}, {"clan_id", city.OwnClan()}}));
    else if (city.OwnClan())
        call.Push("setWarData", ClanWar(city).Describe());
    PushWar(call, city);
}

// Attacks

static void ReserveWarOpponent(Call& call)
{
    City city = CityAround(call);
    const bool isFree = city.OwnClan() && ClanWar(city).Reserve(call.Number("opponent_id"));
    call.m_own.Set("result", isFree ? "SUCCESS" : "OPPONENT_UPDATED");
    call.m_own.Set("buff_level", isFree ? ClanWar(city).OpponentBuff() : 0);
    if (!isFree && city.OwnClan()) call.Push("setWarData", ClanWar(city).Describe()); // the game believes something else
    PushWar(call, city);
}

static void ReleaseWarOpponent(Call& call)
{
    City city = CityAround(call);
    if (city.OwnClan()) ClanWar(city).Release(call.Number("opponent_id"));
    PushWar(call, city);
}

static void StartWarAttack(Call& call)
{
    City city = CityAround(call);
    std::vector<std::string> heroes;
    for (const Value& uid : call.m_body["attack_team"].Items()) heroes.push_back(uid.ToText());
    const bool isOn = city.OwnClan() && ClanWar(city).HasTimeToAttack();
    const bool hasBegun = isOn && ClanWar(city).StartAttack(call.Number("opponent_id"), heroes);
    if (hasBegun) SetOut(call);
    call.m_own.Set("result", hasBegun ? "SUCCESS" : isOn ? "OPPONENT_UPDATED" : "TIME_UP");
    PushWar(call, city);
}

static void FinishWarAttack(Call& call)
{
    ComeHome(call);
    City city = CityAround(call);
    std::vector<int> damage;
    for (const Value& one : call.m_body["damage"].Items()) damage.push_back(one.ToInt32());
    if (city.OwnClan()) ClanWar(city).FinishAttack(call.Number("opponent_id"), damage);
    SendWarLetters(call, city);
    PushWar(call, city);
}

// Letters

void SendWarLetters(Call& call, City& city)
{
    if (!city.OwnClan()) return;
    const auto draw = [&](const char* loot) { return call.m_host.GetLoot().Draw(loot); };
    for (const Value& letter : ClanWar(city).TakeLetters())
        if (letter["kind"].AsText() == "chest") // who has filled none of it gets less
            call.SendMail(fmt::format("war_chest:{:.0f}", letter["at"].ToDouble()), "war_chest",
                          draw(letter["own"].ToInt32() > 0 ? "war_chest" : "war_lost"));
        else
            call.SendMail(fmt::format("war:{}", letter["week"].ToInt32()), "war",
                          draw(letter["result"].AsText() == "WON" ? "war_won" : "war_lost"), "WarRewardScreen", letter);
}

const Rules& WarRules()
{
    static const Rules RULES = {{"getWarState", GetWarState},
                                {"setWarTeam", SetWarTeam},
                                {"optOutOfWar", OptOutOfWar},
                                {"reserveWarOpponent", ReserveWarOpponent},
                                {"releaseWarOpponent", ReleaseWarOpponent},
                                {"startWarAttack", StartWarAttack},
                                {"finishWarAttack", FinishWarAttack}};
    return RULES;
}
