// Camps train heroes and forges craft items, each kind once it has been researched. Both work the same way.
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "localserver/rules/Buildings.h"
#include "rules/BaseWork.h"
#include "rules/SkipPrice.h"

using engine::Value;

struct Workshop {
    const char *m_type, *m_research;
    std::shared_ptr<const ResearchableProductionLevel> Level(int level) const
    {
        const BaseParams& base = *BaseParams::Instance();
        const ResearchCraftingBuildingDefinition& definition = m_type == std::string_view("forge")
                                                                   ? static_cast<const ResearchCraftingBuildingDefinition&>(base.m_forge)
                                                                   : base.m_trainingCamp;
        const auto found = definition.GetLevel(level);
        if (!found) throw Refusal("nobody can make that");
        return found;
    }
};
static constexpr Workshop CAMP{"training_camp", "training_research"}, FORGE{"forge", "crafting_research"};

template <const Workshop& WORKSHOP> static Value Find(Call& call)
{
    return FindBuilding(call, WORKSHOP.m_type, call.Number("building_index"));
}

// Research

template <const Workshop& WORKSHOP> static void StartResearch(Call& call)
{
    const int level = call.Number("research_level");
    const Value building = Find<WORKSHOP>(call);
    const auto definition = WORKSHOP.Level(level);
    if (building["research_level"].ToInt32() > 0) throw Refusal("it is busy with other research");
    call.Player().Take(definition->m_researchCost);
    building.Set("research_level", level);
    building.Set("research_ts", call.m_now + definition->m_researchTime);
    call.PushBase();
    call.PushResources();
}

template <const Workshop& WORKSHOP> static void CompleteResearch(Call& call, const Value& building)
{
    Account::SetBit(call.State()["base"][WORKSHOP.m_research], building["research_level"].ToInt32());
    building.Remove("research_level");
    building.Remove("research_ts");
}

template <const Workshop& WORKSHOP> static void FinishResearch(Call& call)
{
    for (const Value& building : BuildingsOf(call, WORKSHOP.m_type).Items())
        if (building["research_level"].ToInt32() > 0 && call.IsOver(building["research_ts"].ToDouble()))
            CompleteResearch<WORKSHOP>(call, building);
    call.PushBase();
}

static void Pay(Call& call, EconomyParams::eTimerType timer, double end)
{
    PayToSkip(call, call.m_body["client_cost"]["gems"].ToInt32(), GetSkipPrice(timer, end, call.m_now + PRICE_IS_SHOWN));
}

template <const Workshop& WORKSHOP> static void SkipResearch(Call& call)
{
    const Value building = Find<WORKSHOP>(call);
    if (building["research_level"].ToInt32() > 0) {
        Pay(call, EconomyParams::eTimerType::TrainingCampResearch, building["research_ts"].ToDouble());
        CompleteResearch<WORKSHOP>(call, building);
    }
    call.PushBase();
    call.PushResources();
}

// The queue: all that is in it is of one kind.

void EmptyQueue(const Value& workshop)
{
    for (const char* key : {"train_ts", "train_level", "train_num"}) workshop.Remove(key);
}

// The game has changed its own already, but the answer to an earlier request may have undone that.
template <const Workshop& WORKSHOP> static void PushQueue(Call& call, const Value& building)
{
    call.Push("updateBuilding",
              Value::NewObject({{"type", WORKSHOP.m_type}, {"index", call.Number("building_index")}, {"building", building}}));
}

template <const Workshop& WORKSHOP> static void StartMaking(Call& call)
{
    const Value building = Find<WORKSHOP>(call);
    const int queued = building["train_num"].ToInt32(), level = call.Number("train_level"), number = call.Number("train_num");
    if (number <= 0 || (queued > 0 && building["train_level"].ToInt32() != level)) throw Refusal("that can't join the queue");
    const bool isLesson = &WORKSHOP == &FORGE && !Account::Bit(call.State()["tutorial"], FORGE_LESSON);
    const bool isFirstCraft = isLesson && !call.Player().Counted("items_crafted"); // which costs nothing
    const auto definition = WORKSHOP.Level(level);
    for (const auto& item : definition->m_trainingCost.m_items)
        call.Player().Take(engine::EnumText(item.m_resourceType), item.m_amount * (number - isFirstCraft));
    if (&WORKSHOP == &FORGE) call.Player().Count("items_crafted", number);
    if (queued == 0) {
        building.Set("train_ts", std::clamp(call.m_body["train_time"].ToDouble(), call.m_now - 60, call.m_now));
        building.Set("train_level", level);
    }
    building.Set("train_num", queued + number);
    PushQueue<WORKSHOP>(call, building);
    call.PushResources();
}

template <const Workshop& WORKSHOP> static void DecreaseMaking(Call& call)
{
    const Value building = Find<WORKSHOP>(call);
    const int queued = building["train_num"].ToInt32(), removed = std::clamp(call.Number("decrease_num"), 0, queued);
    if (removed > 0)
        for (const auto& item : WORKSHOP.Level(building["train_level"].ToInt32())->m_trainingCost.m_items)
            call.Player().Add(engine::EnumText(item.m_resourceType), item.m_amount * removed);
    building.Set("train_num", queued - removed);
    if (removed == queued) EmptyQueue(building);
    PushQueue<WORKSHOP>(call, building);
    call.PushResources();
}

// How many leave the queue: those that are ready, or for gems all of them.
template <const Workshop& WORKSHOP> static int TakeMade(Call& call, const Value& building, bool isPaid)
{
    const int queued = building["train_num"].ToInt32();
    if (queued <= 0) return 0;
    const int time = WORKSHOP.Level(building["train_level"].ToInt32())->m_trainingTime;
    const double start = building["train_ts"].ToDouble();
    if (isPaid) Pay(call, EconomyParams::eTimerType::TrainingCampTrain, start + double(queued) * time);
    const int taken = isPaid ? queued : std::min(queued, BaseWork::GetMade(time, call.m_now + Call::CLOCKS_DIFFER - start));
    building.Set("train_num", queued - taken);
    building.Set("train_ts", start + double(taken) * time);
    if (taken == queued) EmptyQueue(building);
    return taken;
}

static void GiveHeroes(Call& call, bool isPaid)
{
    const Value building = Find<CAMP>(call);
    const int level = building["train_level"].ToInt32(), count = TakeMade<CAMP>(call, building, isPaid);
    const Value heroes = Value::NewObject();
    for (int i = 0; i < count; ++i) {
        const bool isFirst = !call.Player().Counted("heroes_trained"); // whom everybody gets
        call.Player().Count("heroes_trained", 1);
        const std::string uid =
            call.Player().AddHero(isFirst ? HeroParams::Instance()->m_tutorialTrainHero
                                          : BaseParams::Instance()->m_trainingCamp.m_levels.at(size_t(level))->m_heroIcon);
        heroes.Set(uid, call.Player().Heroes()[uid]);
    }
    call.m_own.Set("new_heroes", heroes);
    call.Push("updateRoster", Value::NewObject({{"heroes", heroes}}));
    call.PushBase();
    call.PushResources();
    call.PushCounters();
}
static void CollectTraining(Call& call) { GiveHeroes(call, false); }
static void SkipTraining(Call& call) { GiveHeroes(call, true); }

static void GiveItems(Call& call, bool isPaid)
{
    const Value building = Find<FORGE>(call);
    const int level = building["train_level"].ToInt32(), count = TakeMade<FORGE>(call, building, isPaid);
    const auto definition = std::dynamic_pointer_cast<const ForgeDefinition::Level>(FORGE.Level(level));
    const std::string item = engine::EnumText(definition->m_craftedItem);
    call.Player().Add(item, count); // also when none is ready yet: the game, which thought so, hears how many there are
    const Value items = Value::NewObject();
    if (count > 0) items.Set(item, count);
    call.m_own.Set("crafted_items", items);
    call.PushBase();
    call.PushResources();
}
static void CollectCrafting(Call& call) { GiveItems(call, false); }
static void SkipCrafting(Call& call) { GiveItems(call, true); }

const Rules& WorkshopRules()
{
    static const Rules RULES = {{"startResearch", StartResearch<CAMP>},     {"startCraftingResearch", StartResearch<FORGE>},
                                {"finishResearch", FinishResearch<CAMP>},   {"finishCraftingResearch", FinishResearch<FORGE>},
                                {"skipResearch", SkipResearch<CAMP>},       {"skipCraftingResearch", SkipResearch<FORGE>},
                                {"startTraining", StartMaking<CAMP>},       {"startCrafting", StartMaking<FORGE>},
                                {"decreaseTraining", DecreaseMaking<CAMP>}, {"decreaseCrafting", DecreaseMaking<FORGE>},
                                {"collectTraining", CollectTraining},       {"skipTraining", SkipTraining},
                                {"collectCrafting", CollectCrafting},       {"skipCrafting", SkipCrafting}};
    return RULES;
}
