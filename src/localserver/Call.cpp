#include "localserver/Call.h"
#include "engine/core/Json.h"
#include "foundation/Debug.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "localserver/rules/Rules.h"
#include <unordered_map>

using engine::Value;

static const std::unordered_map<std::string_view, Rule>& AllRules()
{
    static const std::unordered_map<std::string_view, Rule> ALL = [] {
        std::unordered_map<std::string_view, Rule> all;
        for (const Rules& rules : {SessionRules(), BaseRules(), WorkshopRules(), MissionRules(), QuestRules(), HeroRules(), CarRules(),
                                   EquipmentRules(), SummonRules(), GoalRules(), ChestRules(), MarketRules(), ShopRules(), ClanRules(),
                                   WarRules(), TitanRules(), FlagRules(), ChatRules(), RaidRules()})
            all.insert(rules.begin(), rules.end());
        return all;
    }();
    return ALL;
}

// Whoever asks for something is playing. After a longer silence he was away.
static void CountPlayTime(Call& call)
{
    constexpr double MINUTE = 60, AWAY = 10 * MINUTE;
    const Value& played = call.State()["played"];
    const double until = played["until"].ToDouble(), silence = call.m_now - until;
    if (silence < MINUTE) return;
    if (silence < AWAY) played.Set("play_time", played["play_time"].ToDouble() + silence);
    if (std::floor(call.m_now / DAY) > std::floor(until / DAY)) played.Set("days_active", played["days_active"].ToInt32() + 1);
    played.Set("until", call.m_now);
    call.PushActiveTime();
}

// What a request has earned and spent
static void PushChanges(Call& call, const Value& before, const std::string& reason)
{
    const Value changes = Value::NewList();
    for (const auto [name, balance] : call.State()["resources"].Entries()) {
        if (!engine::ParseEnum<eResourceType>(name)) continue; // the time of a fuel
        if (const int change = balance.ToInt32() - before[name].ToInt32())
            changes.Add(Value::NewObject({{"type", name}, {"amount", change}, {"reason", reason}, {"balance", balance}}));
    }
    if (changes.Size()) call.Push("logResourcesChanged", Value::NewObject({{"resources", changes}}));
}

void Call::CarryOut(const std::string& handler)
{
    const auto rule = AllRules().find(handler);
    if (rule == AllRules().end()) throw std::runtime_error("there is no rule for " + handler);
    const Value before = State()["resources"].Copy();
    rule->second(*this);
    PushChanges(*this, before, handler);
    CountPlayTime(*this);
}

// Data travels as JSON text inside JSON. The request's own item comes last: by then all state is there.
std::string Call::Reply(const std::string& handler) const
{
    const Value items = Value::NewList();
    for (const auto& [command, data] : m_pushes) items.Add(Value::NewObject({{"ID", command}, {"data", engine::WriteJson(data)}}));
    items.Add(Value::NewObject({{"ID", handler}, {"data", engine::WriteJson(m_own)}}));
    return engine::WriteJson(items);
}

Value ToValue(const ResourceCollection& resources)
{
    const Value value = Value::NewObject();
    for (const auto& item : resources.m_items) value.Set(engine::EnumText(item.m_resourceType), item.m_amount);
    return value;
}

void Call::Give(const Value& rewards)
{
    const Value heroes = Value::NewObject(), cars = Value::NewObject();
    bool hasEquipment = false;
    for (const auto [reward, number] : rewards.Entries()) {
        const std::string name(reward);
        const int amount = number.ToInt32();
        const auto add = [&](const Value& list, std::string (Account::*addOne)(std::string_view), const Value& owned) {
            for (int i = 0; i < amount; ++i) {
                const std::string uid = (Player().*addOne)(name);
                list.Set(uid, owned[uid]);
            }
        };
        if (engine::ParseEnum<eResourceType>(reward)) {
            const int before = Player().Held(reward);
            Player().Add(reward, amount);
            if (const int lost = before + amount - Player().Held(reward); lost > 0) m_noRoom.Set(name, lost);
        } else if (reward == "vip")
            ExtendSubscription(*this, reward, amount);
        else if (HeroParams::Instance()->GetHeroDef(name))
            add(heroes, &Account::AddHero, Player().Heroes());
        else if (CarParams::Instance()->GetCarDef(name))
            add(cars, &Account::AddCar, Player().Cars());
        else if (EquipmentParams::Instance()->GetItemDef(name))
            add(Value::NewObject(), &Account::AddEquipment, Player().Equipment()), hasEquipment = true;
        else
            Debug::LogErrorFormat("Nobody can win {}", reward);
    }
    if (heroes.Size() || cars.Size()) Push("updateRoster", Value::NewObject({{"heroes", heroes}, {"cars", cars}}));
    if (hasEquipment) PushEquipment();
    PushResources();
}

Value Call::WithoutLost(const Value& rewards) const
{
    const Value kept = Value::NewObject();
    for (const auto [name, amount] : rewards.Entries())
        if (const Value& lost = m_noRoom[name]; lost.IsNull())
            kept.Set(name, amount);
        else if (const int rest = amount.ToInt32() - lost.ToInt32(); rest > 0)
            kept.Set(name, rest);
    return kept;
}

void Call::SendMail(std::string_view tag, std::string_view location, const Value& rewards, std::string_view screen, const Value& facts)
{
    const Value mail = Value::NewObject({{"tag", tag},
                                         {"ts", m_now},
                                         {"expire", m_now + MONTH},
                                         {"read", false},
                                         {"locations", Value::NewList({Value(location)})},
                                         {"_screen", screen},
                                         {"rewards", rewards}});
    for (const auto [fact, value] : facts.Entries()) mail.Set(fact, value);
    State()["mail"].Add(mail);
    PushMail();
}

void Call::PushResources()
{
    const Value balances = State()["resources"].Copy();
    balances.Set("update", true);
    Push("updatePlayerResources", balances);
}

void Call::PushHero(std::string_view uid)
{
    Push("updateRoster", Value::NewObject({{"heroes", Value::NewObject({{uid, Player().Heroes()[uid]}})}}));
}

void Call::PushCounters()
{
    const Value stats = State()["counters"].Copy();
    for (const auto [chest, state] : State()["chests"].Entries()) stats.Set(chest, state);
    Push("setPlayerStats", stats);
}

void Call::PushDataBucket(std::string_view id, Value data, double until)
{
    Push("setDataBucket", Value::NewObject({{"id", id}, {"tout", until}, {"data", std::move(data)}}));
}

void Call::PushTo(int id, const std::string& command, Value data)
{
    constexpr size_t MOST_WAITING = 100; // who has missed more logs in anew, which tells him everything
    if (m_host.IsListening(id)) return m_host.TellOnceKept(id, command, data.Copy());
    if (command.starts_with("chat/")) return;
    if (m_account && id == Player().Id()) return Push(command, std::move(data));
    const Account* account = m_host.FindAccount(id);
    if (!account) return;
    const Value& state = account->State();
    if (!state.Contains("waiting")) state.Set("waiting", Value::NewList());
    state["waiting"].Add(Value::NewObject({{"ID", command}, {"data", data.Copy()}}));
    if (state["waiting"].Size() > MOST_WAITING) state.Remove("waiting"), state.Remove("token");
}
