// What a login costs: the pushes of an account with 300 heroes, 300 cars and every building.
#include "../tests/player/Player.h"
#include "engine/core/Json.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/HeroParams.h"
#include <benchmark/benchmark.h>

using engine::Value;

static constexpr int MANY = 300;

static std::string RichRoster()
{
    const Value heroes = Value::NewObject(), cars = Value::NewObject();
    for (int i = 0; i < MANY; ++i) {
        const auto& hero = HeroParams::Instance()->m_heroes[size_t(i) % HeroParams::Instance()->m_heroes.size()];
        const auto& car = CarParams::Instance()->m_cars[size_t(i) % CarParams::Instance()->m_cars.size()];
        heroes.Set(fmt::format("h{}", i), Value::NewObject({{"d", hero->m_id}, {"a", 1}, {"x", i}, {"s", 2}}));
        cars.Set(fmt::format("c{}", i), Value::NewObject({{"d", car->m_id}, {"l", 2}, {"b", Value::NewList({"c1_1", ""})}}));
    }
    const Value teams = Value::NewObject({{"1", Value::NewList({"h1", "h2", "h3", "h4", "h5"})}, {"def", "1"}});
    return engine::WriteJson(Value::NewObject({{"capacity", 0}, {"heroes", heroes}, {"cars", cars}, {"teams", teams}}));
}

static std::string RichEquipment()
{
    const Value items = Value::NewObject(), slots = Value::NewObject();
    for (int i = 0; i < MANY; ++i) {
        const auto& item = EquipmentParams::Instance()->m_items[size_t(i) % EquipmentParams::Instance()->m_items.size()];
        items.Set(fmt::format("e{}", i), Value::NewObject({{"d", item->m_id}, {"x", i}, {"a", 1}}));
        slots.Set(fmt::format("h{}", i), Value::NewList({fmt::format("e{}", i), ""}));
    }
    return engine::WriteJson(Value::NewObject({{"items", items}, {"slots", slots}}));
}

static std::string FullBase()
{
    const Value base = Value::NewObject();
    int plot = 0;
    for (int type = 0; type < int(eBuildingType::NUM); ++type) {
        const Value list = Value::NewList();
        for (int i = 0; i < (type ? 3 : 1); ++i) list.Add(Value::NewObject({{"plot", plot++}, {"level", 3}, {"farm_ts", Player::START}}));
        base.Set(engine::EnumText(eBuildingType(type)), list);
    }
    return engine::WriteJson(base);
}

static std::string AllTasks()
{
    const Value tasks = Value::NewList();
    for (int type = 1; type < int(eTaskType::NUM); ++type)
        tasks.Add(
            Value::NewObject({{"type", engine::EnumText(eTaskType(type))}, {"target", 5}, {"reward", Value::NewObject({{"gems", 5}})}}));
    const Value list = Value::NewObject({{"expire_ts", int(Player::START) + 5}, {"tasks", tasks}});
    return engine::WriteJson(Value::NewObject({{"daily_tasks", list}, {"weekly_tasks", list}}));
}

static void RichLogin(benchmark::State& state)
{
    Player player;
    const std::string roster = RichRoster(), base = FullBase(), stats = AllTasks(), equipment = RichEquipment();
    for (auto _ : state) {
        player.Push("setPlayerLevel", R"({"level":20})");
        player.Push("setPlayerBase", base);
        player.Push("setRoster", roster);
        player.Push("setHeroEquipment", equipment);
        player.Push("setPlayerResources", R"({"gems":500,"cash":1000})");
        player.Push("setPlayerStats", stats);
    }
}
BENCHMARK(RichLogin)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
