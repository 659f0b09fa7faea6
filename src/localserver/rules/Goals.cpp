// Achievements, and the tasks of the day and the week.
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "localserver/rules/Clans.h"
#include "rules/WhatCounts.h"
#include "rules/XpClimb.h"

using engine::Value;

// Achievements

static int HighestLevel(const Call& call, std::string_view type)
{
    int highest = -1;
    for (const Value& building : call.State()["base"][type].Items()) highest = std::max(highest, building["level"].ToInt32());
    return highest;
}

static int CountBuilt(const Call& call, std::string_view type)
{
    return int(std::ranges::count_if(call.State()["base"][type].Items(), [](const Value& one) { return one["level"].ToInt32() >= 0; }));
}

static int HighestHeroLevel(const Call& call)
{
    int highest = 0;
    for (const auto entry : call.Player().Heroes().Entries()) {
        const Value& hero = entry.m_value;
        const auto definition = HeroParams::Instance()->GetHeroDef(hero["d"].ToText());
        const auto rarity = definition ? LevelingParams::Instance()->GetRarityDef(definition->m_rarity) : nullptr;
        if (rarity) highest = std::max(highest, XpClimb::GetHighestLevel(*rarity, hero["a"].ToInt32(), hero["x"].ToInt32()));
    }
    return highest;
}

static int HighestAscension(const Call& call)
{
    int highest = 0;
    for (const auto entry : call.Player().Heroes().Entries()) highest = std::max(highest, entry.m_value["a"].ToInt32());
    return highest;
}

static int Progress(const Call& call, AchievementParams::eAchievementId id)
{
    using enum WhatCounts::Measure::eKind;
    const WhatCounts::Measure measure = WhatCounts::GetMeasure(id);
    switch (measure.m_kind) {
    case BuildingLevel: return HighestLevel(call, engine::EnumText(measure.m_building));
    case NumBuildings: return CountBuilt(call, engine::EnumText(measure.m_building));
    case HeroLevel: return HighestHeroLevel(call);
    case HeroAscension: return HighestAscension(call);
    case Counter: return call.Player().Counted(engine::EnumText(measure.m_counter));
    case Campaign: return call.Player().GetNumber("campaign");
    }
    return 0;
}

static void CollectAchievement(Call& call)
{
    const std::string name = call.Text("id");
    const auto id = engine::ParseEnum<AchievementParams::eAchievementId>(name);
    if (!id || *id == AchievementParams::eAchievementId::NUM) throw Refusal("there is no such achievement");
    const Value& achievements = call.State()["achievements"];
    const auto& tiers = AchievementParams::Instance()->GetAchievement(*id).m_targets;
    const int level = achievements[name].ToInt32();
    if (level != call.Number("level") || size_t(level) >= tiers.size() || Progress(call, *id) < tiers[size_t(level)]->m_target) {
        call.PushCounters();
        call.Push("setPlayerStats", Value::NewObject({{"achievements", achievements}}));
        return call.PushResources();
    }
    achievements.Set(name, level + 1);
    call.Give(ToValue(tiers[size_t(level)]->m_rewards));
}

// Tasks

static constexpr const char* LISTS[] = {"daily_tasks", "weekly_tasks"};

// What the server counts itself; empty for the others, which the game counts and tells.
static std::string CounterOf(const Value& task)
{
    const auto type = engine::ParseEnum<eTaskType>(task["type"].AsText());
    const auto counter = type ? WhatCounts::GetCounter(*type) : std::nullopt;
    return counter ? engine::EnumText(*counter) : "";
}

// Without a clan there are neither titans nor flags.
static bool CanBeDone(const Call& call, std::string_view task)
{
    return (task != "attack_kingpins" && task != "donate_buffs") || HasClan(call);
}

static Value DealList(Call& call, std::string_view list)
{
    const Value& table = call.m_host.GetTable("periodic_tasks");
    const int level = call.Player().Level();
    const auto find = [&](std::string_view type) {
        for (const Value& task : table[list][type].Items())
            if (level >= task["min_player_level"].ToInt32() && level <= task["max_player_level"].ToInt32()) return task;
        return Value();
    };
    const auto deal = [&](const Value& task) {
        const Value dealt =
            Value::NewObject({{"type", task["type"]}, {"target", task["target"]}, {"reward", task["reward"]}, {"collected", false}});
        const std::string counter = CounterOf(task);
        counter.empty() ? dealt.Set("progress", 0) : dealt.Set("start", call.Player().Counted(counter));
        return dealt;
    };
    const Value tasks = Value::NewList(), all = find("complete_all");
    for (const Value& type : table[std::string(list) + "_order"].Items())
        if (const Value task = find(type.AsText()); task.IsObject() && CanBeDone(call, type.AsText())) tasks.Add(deal(task));
    while (int(tasks.Size()) > all["target"].ToInt32()) tasks.RemoveAt(size_t(call.Dice().Range(0, int(tasks.Size()))));
    const Value completeAll = deal(all);
    completeAll.Set("target", tasks.Size());

    const double day = std::floor((call.m_now + Call::CLOCKS_DIFFER) / DAY);
    const double days = list == LISTS[0] ? 1 : 7 - std::fmod(day + 3, 7); // weeks begin on Monday
    return Value::NewObject({{"expire_ts", int64_t(DAY * (day + days))}, {"tasks", tasks}, {"complete_all", completeAll}});
}

static bool IsRenewed(Call& call, std::string_view list)
{
    const Value& tasks = call.State()["tasks"];
    if (!call.IsOver(tasks[list]["expire_ts"].ToDouble())) return false;
    tasks.Set(list, DealList(call, list));
    return true;
}

void DealGoals(Call& call)
{
    for (const char* list : LISTS) IsRenewed(call, list);
    const Value& tasks = call.State()["tasks"];
    call.Push("setPlayerStats",
              Value::NewObject({{"achievements", call.State()["achievements"]}, {LISTS[0], tasks[LISTS[0]]}, {LISTS[1], tasks[LISTS[1]]}}));
}

// What the game has counted is lost when a list is pushed, so only new ones are. It never gets none: it would not ask again.
static void RefreshDailyTasks(Call& call)
{
    const Value stats = Value::NewObject();
    for (const char* list : LISTS)
        if (IsRenewed(call, list)) stats.Set(list, call.State()["tasks"][list]);
    stats.Size() ? call.Push("setPlayerStats", stats) : DealGoals(call);
}

static const Value& FindList(Call& call)
{
    const Value& list = call.State()["tasks"][call.Text("list_id")];
    if (!list.IsObject()) throw Refusal("there is no such list of tasks");
    return list;
}

static void BulkUpdateTaskProgress(Call& call)
{
    for (const Value& task : FindList(call)["tasks"].Items()) {
        const Value& told = call.m_body["progress"][task["type"].AsText()];
        if (task.Contains("progress") && told.IsNumber()) task.Set("progress", std::max(task["progress"].ToInt32(), told.ToInt32()));
    }
}

static bool IsDone(const Call& call, const Value& task)
{
    const std::string counter = CounterOf(task);
    const int progress = counter.empty() ? task["progress"].ToInt32() : call.Player().Counted(counter) - task["start"].ToInt32();
    return progress >= task["target"].ToInt32();
}

static void CollectTask(Call& call)
{
    const Value& list = FindList(call);
    const std::string type = call.Text("task_type");
    const auto tasks = list["tasks"].Items();
    const bool isForAll = type == "complete_all";
    const auto found = std::ranges::find_if(tasks, [&](const Value& task) { return task["type"].AsText() == type; });
    if (!isForAll && found == tasks.end()) throw Refusal("there is no such task");
    const Value task = isForAll ? list["complete_all"] : *found;
    const bool isDone =
        isForAll ? std::ranges::all_of(tasks, [](const Value& one) { return one["collected"].ToBool(); }) : IsDone(call, task);
    if (!isDone || task["collected"].ToBool()) {
        call.Push("setPlayerStats", Value::NewObject({{call.Text("list_id"), list}}));
        return call.PushResources();
    }
    task.Set("collected", true);
    call.Give(task["reward"]);
}

const Rules& GoalRules()
{
    static const Rules RULES = {{"collectAchievement", CollectAchievement},
                                {"refreshDailyTasks", RefreshDailyTasks},
                                {"bulkUpdateTaskProgress", BulkUpdateTaskProgress},
                                {"collectTask", CollectTask}};
    return RULES;
}
