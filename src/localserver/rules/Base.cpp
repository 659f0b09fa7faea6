// The base: farms, buildings and who works on them.
#include "gamedata/base/BaseParams.h"
#include "localserver/rules/Buildings.h"
#include "localserver/rules/Clans.h"
#include "rules/BaseWork.h"
#include "rules/SkipPrice.h"

using engine::Value;

const Value& BuildingsOf(Call& call, std::string_view type)
{
    const Value& base = call.State()["base"];
    return base[type].IsList() ? base[type] : base.Set(type, Value::NewList());
}

Value FindBuilding(Call& call, std::string_view type, int index)
{
    const Value& list = BuildingsOf(call, type);
    if (size_t(index) >= list.Size()) throw Refusal("there is no such building");
    return list[size_t(index)];
}

static eBuildingType TypeOf(std::string_view name)
{
    const auto type = engine::ParseEnum<eBuildingType>(name);
    if (!type || *type == eBuildingType::NUM) throw Refusal("there is no such kind of building");
    return *type;
}

void PayToSkip(Call& call, int gems, int price)
{
    if (gems < price && Account::Bit(call.State()["tutorial"], FORGE_LESSON)) throw Refusal("not waiting costs more");
    call.Player().Take("gems", gems);
}

// A level is reached when its builder's time has come, however late the game asks.
static void FinishUpgrade(Call& call, size_t place)
{
    const Value& builders = call.State()["base"]["builders"];
    const Value builder = builders[place];
    const std::string type = builder["type"].ToText();
    const Value building = FindBuilding(call, type, builder["index"].ToInt32());
    const int level = building["level"].ToInt32() + 1;
    const bool isFirstFarm = type == "cash_farm" && builder["index"].ToInt32() == 0 && level == 0; // it is full at once
    building.Set("level", level);
    if (building.Contains("farm_ts"))
        building.Set("farm_ts", isFirstFarm ? 0. : builder["ts"].ToDouble()); // what was made inside stays there
    builders.RemoveAt(place);
}

static void FinishBuildingUpgrades(Call& call)
{
    const Value& builders = call.State()["base"]["builders"];
    for (size_t place = builders.Size(); place-- > 0;)
        if (call.IsOver(builders[place]["ts"].ToDouble())) FinishUpgrade(call, place);
    call.PushBase();
}

static void SkipBuildingUpgrade(Call& call)
{
    const Value& builders = call.State()["base"]["builders"];
    for (size_t place = builders.Size(); place-- > 0;) {
        const Value builder = builders[place];
        if (!(builder["type"] == call.m_body["building_type"] && builder["index"] == call.m_body["index"])) continue;
        PayToSkip(call, call.m_body["client_cost"]["gems"].ToInt32(),
                  GetSkipPrice(TypeOf(builder["type"].AsText()), builder["ts"].ToDouble(), call.m_now + PRICE_IS_SHOWN));
        FinishUpgrade(call, place);
    }
    call.PushBase();
    call.PushResources();
    ShortenHelp(call);
}

// Tells when it will be finished.
static double StartWork(Call& call, std::string_view type, int index, const BuildingDefinition::Upgrade& step, bool isFree = false)
{
    const Value& base = call.State()["base"];
    const auto isBusy = [&](const Value& builder) { return !call.IsOver(builder["ts"].ToDouble()); };
    const int most = BaseWork::GetBuilders(call.Player().HasSubscription("vip", call.m_now));
    if (std::ranges::count_if(base["builders"].Items(), isBusy) >= most) throw Refusal("every builder is busy");
    if (base["stronghold"][0]["level"].ToInt32() < step.m_strongholdLevel) throw Refusal("the stronghold is too small");
    if (!isFree) call.Player().Take(step.m_cost);
    const double finish = std::floor(call.m_now + step.m_upgradeTime);
    base["builders"].Add(Value::NewObject({{"ts", finish}, {"type", type}, {"index", index}}));
    return finish;
}

static void CreateBuilding(Call& call)
{
    const std::string type = call.Text("building_type");
    const auto& upgrades = BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)).m_upgrades;
    for (const auto entry : call.State()["base"].Entries())
        for (const Value& building : entry.m_value.Items())
            if (building["plot"] == call.m_body["plot_index"]) throw Refusal("something stands there");
    const Value& list = BuildingsOf(call, type);
    const bool isFree = type == "forge" && !Account::Bit(call.State()["tutorial"], FORGE_LESSON);
    const double finish = StartWork(call, type, int(list.Size()), *upgrades.at(0), isFree);
    const Value building = Value::NewObject({{"plot", call.Number("plot_index")}, {"level", -1}});
    if (type == "cash_farm" || type == "metal_farm" || type == "scrapyard") building.Set("farm_ts", finish);
    list.Add(building);
    call.PushBase();
    call.PushResources();
    AskClanForHelp(call, type, int(list.Size()) - 1, finish);
}

// Takes out what the farm can have made by then, up to so much. False when the building is no farm, or doesn't stand yet.
static bool Harvest(Call& call, const std::string& type, const Value& farm, int most, double time)
{
    const auto* definition = dynamic_cast<const FarmDefinition*>(&BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)));
    const auto level = definition ? definition->GetLevel(farm["level"].ToInt32()) : nullptr;
    if (!level) return false;
    const int taken = std::clamp(BaseWork::GetFarmed(*level, time - farm["farm_ts"].ToDouble()), 0, std::max(most, 0));
    const std::string resource = engine::EnumText(definition->m_resourceType);
    call.Player().Add(resource, taken);
    call.Player().Count(resource + "_farmed", taken);
    return true;
}

static void StartBuildingUpgrade(Call& call)
{
    const std::string type = call.Text("building_type");
    const int index = call.Number("index");
    const Value building = FindBuilding(call, type, index);
    const auto& upgrades = BaseParams::Instance()->GetBuildingDefinition(TypeOf(type)).m_upgrades;
    const size_t level = size_t(building["level"].ToInt32() + 1);
    if (level >= upgrades.size()) throw Refusal("it can't grow any further");
    const double finish = StartWork(call, type, index, *upgrades[level]);
    Harvest(call, type, building, std::numeric_limits<int>::max(), call.m_now); // the price has made room for what is still in it
    if (building.Contains("farm_ts")) building.Set("farm_ts", finish);
    call.PushBase();
    call.PushResources();
    AskClanForHelp(call, type, index, finish);
}

static void CollectFarm(Call& call)
{
    const std::string type = call.Text("building_type");
    const int index = call.Number("index");
    const Value farm = FindBuilding(call, type, index);
    // The game says how much it took; more than the farm can have made isn't believed.
    if (Harvest(call, type, farm, call.Number("collect_amount"), call.m_now + Call::CLOCKS_DIFFER))
        farm.Set("farm_ts", std::min(call.m_body["farm_ts"].ToDouble(), call.m_now));
    call.PushResources();
    call.Push("updateBuilding", Value::NewObject({{"type", type}, {"index", index}, {"building", farm}}));
    call.PushCounters();
}

const Rules& BaseRules()
{
    static const Rules RULES = {{"collectFarm", CollectFarm},
                                {"createBuilding", CreateBuilding},
                                {"startBuildingUpgrade", StartBuildingUpgrade},
                                {"finishBuildingUpgrades", FinishBuildingUpgrades},
                                {"skipBuildingUpgrade", SkipBuildingUpgrade}};
    return RULES;
}
