// The base: farms, buildings, builders, research, and what camps and forges make.
#include "gamedata/base/BaseParams.h"
#include "localserver/Call.h"

using engine::Value;

static Value& List(Call& call, std::string_view type)
{
    const Value& base = call.State()["base"];
    if (!base[type].IsList()) base.Set(type, Value::NewList());
    return *base.Find(type);
}

static Value Building(Call& call, std::string_view type, int index)
{
    const Value& list = List(call, type);
    if (size_t(index) >= list.Size()) throw std::runtime_error("there is no such building");
    return list[size_t(index)];
}

static eBuildingType TypeOf(std::string_view name)
{
    const auto type = engine::ParseEnum<eBuildingType>(name);
    if (!type || *type == eBuildingType::NUM) throw std::runtime_error("there is no such kind of building");
    return *type;
}

// A level is reached when its builder's time has come, however late the game asks.
static void FinishUpgrades(Call& call, bool (*isDue)(const Value& builder, const Call& call))
{
    const Value& builders = call.State()["base"]["builders"];
    for (size_t place = builders.Size(); place-- > 0;) {
        const Value builder = builders[place];
        if (!isDue(builder, call)) continue;
        const std::string type = builder["type"].ToText();
        const Value building = Building(call, type, builder["index"].ToInt32());
        const int level = building["level"].ToInt32() + 1;
        const bool isFirstFarm = type == "cash_farm" && builder["index"].ToInt32() == 0 && level == 0;
        building.Set("level", level);
        if (building.Contains("farm_ts")) building.Set("farm_ts", isFirstFarm ? 0. : builder["ts"].ToDouble());
        for (const char* queue : {"train_ts", "train_level", "train_num"}) building.Remove(queue);
        builders.RemoveAt(place);
    }
}

static void CollectFarm(Call& call)
{
    const std::string type = call.Text("building_type"), resource = call.Text("resource_type");
    const int index = call.Number("index");
    const Value farm = Building(call, type, index);
    const auto* definition = dynamic_cast<const FarmDefinition*>(&BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)));
    const auto level = definition ? definition->GetLevel(farm["level"].ToInt32()) : nullptr;
    if (level) {
        // The game says how much it took; more than the farm can have made isn't believed.
        const double hours = std::max(call.m_now - farm["farm_ts"].ToDouble(), 0.) / 3600;
        const int made = int(std::min(hours * double(level->m_farmRate) + 1, double(level->m_capacity)));
        call.Player().Add(resource, std::clamp(call.Number("collect_amount"), 0, made));
        farm.Set("farm_ts", std::min(call.m_body["farm_ts"].ToDouble(), call.m_now));
    }
    call.PushResources();
    call.Push("updateBuilding", Value::NewObject({{"type", type}, {"index", index}, {"building", farm}}));
}

static void AddBuilder(Call& call, std::string_view type, int index, double finish)
{
    call.State()["base"]["builders"].Add(Value::NewObject({{"ts", finish}, {"type", type}, {"index", index}}));
}

static void CreateBuilding(Call& call)
{
    const std::string type = call.Text("building_type");
    const auto& upgrades = BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)).m_upgrades;
    const double finish = std::floor(call.m_now + upgrades.at(0)->m_upgradeTime);
    Value& list = List(call, type);
    const Value building = Value::NewObject({{"plot", call.Number("plot_index")}, {"level", -1}});
    if (type == "cash_farm" || type == "metal_farm" || type == "scrapyard") building.Set("farm_ts", finish);
    list.Add(building);
    AddBuilder(call, type, int(list.Size()) - 1, finish);
    call.Player().Spend(upgrades.at(0)->m_cost);
    call.PushBase();
    call.PushResources();
}

static void StartBuildingUpgrade(Call& call)
{
    const std::string type = call.Text("building_type");
    const int index = call.Number("index");
    const Value building = Building(call, type, index);
    const auto step = BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)).m_upgrades.at(size_t(building["level"].ToInt32() + 1));
    const double finish = std::floor(call.m_now + step->m_upgradeTime);
    if (building.Contains("farm_ts")) building.Set("farm_ts", finish);
    AddBuilder(call, type, index, finish);
    call.Player().Spend(step->m_cost);
    call.PushBase();
    call.PushResources();
}

static void FinishBuildingUpgrades(Call& call)
{
    constexpr double CLOCKS_DIFFER = 2; // seconds
    FinishUpgrades(call, [](const Value& builder, const Call& asking) { return builder["ts"].ToDouble() <= asking.m_now + CLOCKS_DIFFER; });
    call.PushBase();
}

static void SkipBuildingUpgrade(Call& call)
{
    call.Player().SpendClientCost(call.m_body["client_cost"]);
    FinishUpgrades(call, [](const Value& builder, const Call& asking) {
        return builder["type"].AsText() == asking.Text("building_type") && builder["index"].ToInt32() == asking.Number("index");
    });
    call.PushBase();
    call.PushResources();
}

// Research and production are the same in camps and forges.

struct Workshop {
    const char *m_type, *m_research;
    const ResearchCraftingBuildingDefinition& Definition() const
    {
        return dynamic_cast<const ResearchCraftingBuildingDefinition&>(BaseParams::Instance()->GetBuildingDefinition(TypeOf(m_type)));
    }
};
static constexpr Workshop CAMP{"training_camp", "training_research"}, FORGE{"forge", "crafting_research"};

template <const Workshop& WORKSHOP> static void StartResearch(Call& call)
{
    const int level = call.Number("research_level");
    const Value building = Building(call, WORKSHOP.m_type, call.Number("building_index"));
    const auto definition = WORKSHOP.Definition().GetLevel(level);
    building.Set("research_level", level);
    building.Set("research_ts", call.m_now + definition->m_researchTime);
    call.Player().Spend(definition->m_researchCost);
    call.PushBase();
    call.PushResources();
}

template <const Workshop& WORKSHOP> static void CompleteResearch(Call& call, const Value& building)
{
    if (building["research_level"].ToInt32() > 0)
        Account::SetBit(*call.State()["base"].Find(WORKSHOP.m_research), building["research_level"].ToInt32());
    building.Remove("research_level");
    building.Remove("research_ts");
}

template <const Workshop& WORKSHOP> static void FinishResearch(Call& call)
{
    for (const Value& building : List(call, WORKSHOP.m_type).Items())
        if (building["research_level"].ToInt32() > 0 && building["research_ts"].ToDouble() <= call.m_now + 2)
            CompleteResearch<WORKSHOP>(call, building);
    call.PushBase();
}

template <const Workshop& WORKSHOP> static void SkipResearch(Call& call)
{
    CompleteResearch<WORKSHOP>(call, Building(call, WORKSHOP.m_type, call.Number("building_index")));
    call.Player().SpendClientCost(call.m_body["client_cost"]);
    call.PushBase();
    call.PushResources();
}

template <const Workshop& WORKSHOP> static void StartMaking(Call& call)
{
    const Value building = Building(call, WORKSHOP.m_type, call.Number("building_index"));
    const int queued = building["train_num"].ToInt32();
    if (queued == 0) {
        building.Set("train_ts", std::min(call.m_body["train_time"].ToDouble(), call.m_now));
        building.Set("train_level", call.Number("train_level"));
    }
    building.Set("train_num", queued + std::max(call.Number("train_num"), 0));
    call.Player().SpendClientCost(call.m_body["cost"]);
    call.PushResources();
}

static void EmptyQueue(const Value& building)
{
    for (const char* key : {"train_ts", "train_level", "train_num"}) building.Remove(key);
}

template <const Workshop& WORKSHOP> static void DecreaseMaking(Call& call)
{
    const Value building = Building(call, WORKSHOP.m_type, call.Number("building_index"));
    const int removed = std::clamp(call.Number("decrease_num"), 0, building["train_num"].ToInt32());
    building.Set("train_num", building["train_num"].ToInt32() - removed);
    const auto level = WORKSHOP.Definition().GetLevel(call.Number("train_level"));
    for (const auto& item : level->m_trainingCost.m_items)
        call.Player().Add(engine::EnumText(item.m_resourceType), item.m_amount * removed);
    if (building["train_num"].ToInt32() <= 0) EmptyQueue(building);
    call.PushResources();
}

// How many are ready, or with the price paid all of them; they leave the queue.
template <const Workshop& WORKSHOP> static int TakeMade(Call& call, const Value& building, bool isPaid)
{
    const int queued = building["train_num"].ToInt32();
    if (queued <= 0) return 0;
    const int time = std::max(WORKSHOP.Definition().GetLevel(building["train_level"].ToInt32())->m_trainingTime, 1);
    const int ready = int((call.m_now + 1 - building["train_ts"].ToDouble()) / time);
    const int taken = isPaid ? queued : std::clamp(ready, 0, queued);
    building.Set("train_num", queued - taken);
    building.Set("train_ts", building["train_ts"].ToDouble() + double(taken) * time);
    return taken;
}

static void GiveHeroes(Call& call, bool isPaid)
{
    const Value building = Building(call, CAMP.m_type, call.Number("building_index"));
    const int level = building["train_level"].ToInt32(), count = TakeMade<CAMP>(call, building, isPaid);
    const auto definition = std::dynamic_pointer_cast<const TrainingCampDefinition::Level>(CAMP.Definition().GetLevel(level));
    const Value heroes = Value::NewObject();
    for (int i = 0; i < count && definition; ++i) {
        const std::string uid = call.Player().AddHero(definition->m_heroIcon);
        heroes.Set(uid, call.Player().Heroes()[uid]);
    }
    if (building["train_num"].ToInt32() <= 0) EmptyQueue(building);
    if (isPaid) call.Player().SpendClientCost(call.m_body["client_cost"]);
    call.m_own.Set("new_heroes", heroes);
    call.Push("updateRoster", Value::NewObject({{"heroes", heroes}}));
    call.PushBase();
    call.PushResources();
}
static void CollectTraining(Call& call) { GiveHeroes(call, false); }
static void SkipTraining(Call& call) { GiveHeroes(call, true); }

static void GiveItems(Call& call, bool isPaid)
{
    const Value building = Building(call, FORGE.m_type, call.Number("building_index"));
    const int level = building["train_level"].ToInt32(), count = TakeMade<FORGE>(call, building, isPaid);
    const auto definition = std::dynamic_pointer_cast<const ForgeDefinition::Level>(FORGE.Definition().GetLevel(level));
    const Value items = Value::NewObject();
    if (definition && count > 0) {
        const std::string item = engine::EnumText(definition->m_craftedItem);
        call.Player().Add(item, count);
        items.Set(item, count);
    }
    if (building["train_num"].ToInt32() <= 0) EmptyQueue(building);
    if (isPaid) call.Player().SpendClientCost(call.m_body["client_cost"]);
    call.m_own.Set("crafted_items", items);
    call.PushBase();
    call.PushResources();
}
static void CollectCrafting(Call& call) { GiveItems(call, false); }
static void SkipCrafting(Call& call) { GiveItems(call, true); }

const Rules& BaseRules()
{
    static const Rules RULES = {{"collectFarm", CollectFarm},
                                {"createBuilding", CreateBuilding},
                                {"startBuildingUpgrade", StartBuildingUpgrade},
                                {"finishBuildingUpgrades", FinishBuildingUpgrades},
                                {"skipBuildingUpgrade", SkipBuildingUpgrade},
                                {"startResearch", StartResearch<CAMP>},
                                {"startCraftingResearch", StartResearch<FORGE>},
                                {"finishResearch", FinishResearch<CAMP>},
                                {"finishCraftingResearch", FinishResearch<FORGE>},
                                {"skipResearch", SkipResearch<CAMP>},
                                {"skipCraftingResearch", SkipResearch<FORGE>},
                                {"startTraining", StartMaking<CAMP>},
                                {"startCrafting", StartMaking<FORGE>},
                                {"decreaseTraining", DecreaseMaking<CAMP>},
                                {"decreaseCrafting", DecreaseMaking<FORGE>},
                                {"collectTraining", CollectTraining},
                                {"skipTraining", SkipTraining},
                                {"collectCrafting", CollectCrafting},
                                {"skipCrafting", SkipCrafting}};
    return RULES;
}
