// An account that an older or newer game has written
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "localserver/Account.h"
#include "localserver/ServerClock.h"
#include <fmt/format.h>
#include <functional>

using engine::Value;

static void AddMissing(const Value& state, const Value& complete)
{
    for (const auto [key, value] : complete.Entries())
        if (!state.Contains(key)) state.Set(key, value);
}

static void Move(const Value& from, const Value& to, const std::function<bool(const std::string& definition)>& isMoved)
{
    const Value all = from.Copy();
    for (const auto [uid, one] : all.Entries())
        if (isMoved(one["d"].ToText())) {
            to.Set(uid, one);
            from.Remove(uid);
        }
}

// What ended only because the machine's clock was ahead for a while goes on.
static void UndoLeap(const Value& state, const ServerClock::Leap& leap)
{
    if (state["undone_leap"].ToDouble() == leap.to) return;
    state.Set("undone_leap", leap.to);
    for (const Value& subscription : state["subscriptions"].Items())
        if (const double finish = subscription["finish_time"].ToDouble(); finish > leap.from && finish <= leap.to)
            subscription.Set("finish_time", finish + leap.by);
}

static bool HasLevel(const ResearchCraftingBuildingDefinition& workshop, const Value& level)
{
    try {
        return bool(workshop.GetLevel(level.ToInt32()));
    } catch (const std::out_of_range&) {
        return false;
    }
}

// What a workshop makes or learns and the tables don't know waits beside it.
static void SortWork(const Value& base)
{
    static constexpr std::initializer_list<const char*> WORKS[] = {{"research_level", "research_ts"},
                                                                   {"train_level", "train_ts", "train_num"}};
    const std::pair<const char*, const ResearchCraftingBuildingDefinition&> workshops[] = {
        {"training_camp", BaseParams::Instance()->m_trainingCamp}, {"forge", BaseParams::Instance()->m_forge}};
    for (const auto& [type, definition] : workshops)
        for (const Value& workshop : base[type].Items())
            for (const auto& keys : WORKS) {
                const std::string aside = fmt::format("unknown_{}", *keys.begin());
                if (const Value waiting = workshop[aside]; waiting.IsObject() && HasLevel(definition, waiting[*keys.begin()])) {
                    for (const auto [key, value] : waiting.Entries()) workshop.Set(key, value);
                    workshop.Remove(aside);
                }
                if (!workshop.Contains(*keys.begin()) || HasLevel(definition, workshop[*keys.begin()])) continue;
                const Value waiting = workshop.Set(aside, Value::NewObject());
                for (const char* key : keys) {
                    waiting.Set(key, workshop[key]);
                    workshop.Remove(key);
                }
            }
}

// A builder without a building would never be done.
static void SortBuilders(const Value& base, const Value& unknown)
{
    const Value all = base["builders"], waiting = unknown["builders"];
    const Value busy = base.Set("builders", Value::NewList()), idle = unknown.Set("builders", Value::NewList());
    for (const Value& list : {all, waiting})
        for (const Value& builder : list.Items()) {
            const std::string_view type = builder["type"].AsText();
            const bool hasBuilding = engine::ParseEnum<eBuildingType>(type) && size_t(builder["index"].ToInt32()) < base[type].Size();
            (hasBuilding ? busy : idle).Add(builder);
        }
}

void Account::BringUpToDate(int id, const Value& state, ServerClock& clock)
{
    clock.NotBefore(state["last_active"].AsDouble()); // as older servers kept the time
    const Value complete = NewState(id, clock.Now());
    complete.Remove("key"); // nobody could show a new one
    PutSpoiltAside(state, complete);
    AddMissing(state, complete);
    state.Set("id", id);
    UndoLeap(state, clock.FalseLeap());
    AddMissing(state["roster"]["teams"], complete["roster"]["teams"]);
    const auto sort = [&](const char* kind, const Value& owned, const auto& isKnown) {
        Move(state["unknown"][kind], owned, isKnown);
        Move(owned, state["unknown"][kind], std::not_fn(isKnown));
    };
    sort("heroes", state["roster"]["heroes"], [](const std::string& id) { return bool(HeroParams::Instance()->GetHeroDef(id)); });
    sort("cars", state["roster"]["cars"], [](const std::string& id) { return bool(CarParams::Instance()->GetCarDef(id)); });
    sort("equipment", state["equipment"]["items"], [](const std::string& id) { return bool(EquipmentParams::Instance()->GetItemDef(id)); });
    SortWork(state["base"]);
    SortBuilders(state["base"], state["unknown"]);
}
