#include "localserver/Call.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include <fmt/format.h>
#include <unordered_map>

using engine::Value;

static const std::unordered_map<std::string_view, Rule>& AllRules()
{
    static const std::unordered_map<std::string_view, Rule> ALL = [] {
        std::unordered_map<std::string_view, Rule> all;
        for (const Rules& rules : {SessionRules(), BaseRules(), MissionRules(), HeroRules(), ShopRules()})
            all.insert(rules.begin(), rules.end());
        return all;
    }();
    return ALL;
}

void Call::CarryOut(const std::string& handler)
{
    const auto rule = AllRules().find(handler);
    if (rule != AllRules().end())
        rule->second(*this);
    else
        engine::LogInfo("The server has no rule for {}", handler);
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

void Call::PushAll()
{
    Push("setPlayerTutorial", Value::NewObject({{"tutorial_bits", State()["tutorial"]}}));
    Push("setPlayerLevel", Value::NewObject({{"level", State()["level"]}}));
    Push("setPlayerCampaign", Value::NewObject({{"campaign", State()["campaign"]}}));
    Push("setPlayerAvatar", Value::NewObject({{"avatar", State()["avatar"]}}));
    PushBase();
    PushRoster();
    Push("setPlayerResources", State()["resources"]);
    PushStats();
    Push("setDailyReward", State()["daily_reward"]);
    PushProgress();
    if (State()["equipment"].IsObject()) Push("setHeroEquipment", State()["equipment"]);
    if (State()["subscriptions"].Size()) Push("setAllSubscriptions", Value::NewObject({{"subscriptions", State()["subscriptions"]}}));
    PushMail();
}

void Call::PushResources()
{
    const Value balances = State()["resources"].Copy();
    balances.Set("update", true);
    Push("updatePlayerResources", balances);
}

void Call::PushStats()
{
    constexpr double DAY = 86400;
    const Value tasks = Value::NewObject(
        {{"expire_ts", (std::floor(m_now / DAY) + 1) * DAY}, {"tasks", Value::NewList()}, {"complete_all", Value::NewObject()}});
    const Value stats =
        Value::NewObject({{"achievements", State()["achievements"].IsObject() ? State()["achievements"] : Value::NewObject()},
                          {"daily_tasks", State()["daily_tasks"].IsObject() ? State()["daily_tasks"] : tasks},
                          {"weekly_tasks", State()["weekly_tasks"].IsObject() ? State()["weekly_tasks"] : tasks}});
    for (const auto [chest, state] : State()["chests"].Entries()) stats.Set(chest, state);
    for (const auto [counter, value] : State()["counters"].Entries()) stats.Set(counter, value);
    Push("setPlayerStats", stats);
}

void Call::PushDataBucket(std::string_view id, Value data)
{
    Push("setDataBucket", Value::NewObject({{"id", id}, {"tout", -1}, {"data", std::move(data)}}));
}

// Prizes travel as mail, which lies at a place of the game until it is opened there.
void Call::SendMail(std::string_view tag, std::string_view location, std::string_view screen, const Value& rewards)
{
    constexpr double MONTH = 30 * 86400;
    State()["mail"].Add(Value::NewObject({{"tag", tag},
                                          {"ts", m_now},
                                          {"expire", m_now + MONTH},
                                          {"read", false},
                                          {"locations", Value::NewList({Value(location)})},
                                          {"_screen", screen},
                                          {"rewards", rewards}}));
    PushMail();
}
