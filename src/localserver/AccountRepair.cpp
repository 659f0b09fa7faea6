// An account whose file was spoilt: what can't be what it stands for is put aside, so that the player plays on with all the rest.
#include "engine/core/Json.h"
#include "foundation/Debug.h"
#include "gamedata/base/BaseParams.h"
#include "localserver/Account.h"
#include <fmt/format.h>
#include <set>

using engine::Value;

// What a new account doesn't show by itself. 0 is a whole number, 0.5 any number; a list shows one of its items, and "*" stands for all other
// keys.
static const Value& Shape()
{
    static constexpr const char *HERO = R"({"d":"","a":0,"x":0,"s":0})", *ITEM = R"({"d":"","x":0,"a":0})",
                                *CAR = R"({"d":"","l":0,"b":[""]})",
                                *BUILDING = R"([{"plot":0,"level":0,"farm_ts":0.5,"research_level":0,"research_ts":0.5,
                                                 "train_level":0,"train_ts":0.5,"train_num":0}])",
                                *CHEST = R"({"count":0,"target":0,"ts":0.5,"color":""})",
                                *TASK = R"({"type":"","target":0,"reward":{"*":0},"collected":false,"progress":0,"start":0})",
                                *BUILDERS = R"([{"ts":0.5,"type":"","index":0}])";
    static const Value SHAPE = [] {
        const std::string tasks = fmt::format(R"({{"expire_ts":0.5,"tasks":[{0}],"complete_all":{0}}})", TASK);
        const std::string goods =
            fmt::format(R"({{"heroes":{{"*":{}}},"cars":{{"*":{}}},"equipment":{{"*":{}}},"builders":{}}})", HERO, CAR, ITEM, BUILDERS);
        return engine::ReadJson(fmt::format(
            R"({{"key":"","token":"","created_by":"","slogan":"","install_referrer":"","last_active":0.5,"undone_leap":0.5,"on_the_road":false,
            "was_towed":false,"tutorial":[0],"resources":{{"*":0.5}},"counters":{{"*":0}},"achievements":{{"*":0}},
            "base":{{"stronghold":{0},"cash_farm":{0},"metal_farm":{0},"builders":{1},"training_research":[0],"crafting_research":[0],"*":{0}}},
            "roster":{{"capacity":0,"heroes":{{"*":{2}}},"cars":{{"*":{3}}},
                       "teams":{{"def":"","items":{{"*":[""]}},"cars":{{"*":[""]}},"*":[""]}}}},
            "equipment":{{"items":{{"*":{4}}},"slots":{{"*":[""]}}}},
            "last_feeding":{{"hero":"","before":0,"fed":0,"bonus":0,"was_free":false}},
            "progress":{{"campaign_stars":[0],"side_mission_stars":[0],"star_chests_claimed":[0]}},
            "chests":{{"hero_chest":{5},"enemy_chest":{5}}},"tasks":{{"daily_tasks":{6},"weekly_tasks":{6}}},
            "raid":{{"score":0,"until":0.5,"notes":0}},"opponent":{{"opponent":{{"team":[{2}],"cars":[{{}}],"*":null}},"since":0.5,"avenged":0.5}},
            "raids":[{{"name":"","attacker_id":0,"defender_id":0,"avatar":0,"level":0,"points":0,"ts":0.5,"is_revenged":false,"is_revenge":false}}],
            "daily_reward":{{"daily_reward":0,"daily_reward_ts":0.5}},"clan_buffs":{{"*":0.5}},"offers_taken":{{"*":0}},
            "quests":[{{"id":0,"def_id":"","start_time":0.5,"finish_time":0.5,"progress":0}}],
            "market":{{"blackmarket_store":{{"*":0}},"blackmarket_ts":0.5,"event_store":{{"*":0}},"event_ts":0.5,"event_id":""}},
            "subscriptions":[{{"type":"","collect_time":0.5,"finish_time":0.5,"days":0}}],
            "mail":[{{"tag":"","ts":0.5,"expire":0.5,"read":false,"locations":[""],"rewards":{{"*":0}}}}],
            "waiting":[{{"ID":""}}],"reports":[{{}}],"unknown":{7}}})",
            BUILDING, BUILDERS, HERO, CAR, ITEM, CHEST, tasks, goods));
    }();
    return SHAPE;
}

static bool IsOfKind(const Value& value, const Value& shape)
try {
    if (shape.IsNull()) return true;
    if (shape.IsList() || shape.IsObject()) return value.Kind() == shape.Kind();
    if (value.IsList() || value.IsObject()) return false;
    if (shape.Kind() == engine::eKind::Bool) return value.ToBool(), true;
    if (shape.IsNumber()) return shape.Kind() == engine::eKind::Double ? value.ToDouble() : value.ToInt32(), true;
    return true;
} catch (const engine::ValueError&) {
    return false;
}

namespace {

class Repair {
public:
    Value m_aside = Value::NewObject(); // by where it stood

    void Mend(const Value& tree, const Value& shape, const Value& complete, const std::string& place)
    {
        if (tree.IsList()) return MendList(tree, shape[size_t(0)], complete, place);
        std::vector<std::string> spoilt;
        for (const auto [key, value] : tree.Entries()) {
            const Value& part = shape.Contains(key) ? shape[key] : shape.Contains("*") ? shape["*"] : complete[key];
            const std::string where = fmt::format("{}{}", place, key);
            if (!IsOfKind(value, part))
                m_aside.Set(where, value), spoilt.emplace_back(key);
            else if (part.Size() && value.Size()) {
                Mend(value, part, complete[key], where + "/");
                if (value.Size() == 0) spoilt.emplace_back(key); // nobody can do without a stronghold or any hero
            }
        }
        for (const std::string& key : spoilt) tree.Remove(key);
        for (const auto [key, value] : complete.Entries())
            if (!tree.Contains(key) && (shape.Contains(key) || !shape.Contains("*"))) tree.Set(key, value);
    }

private:
    // The place of a number or a text among the others has a meaning.
    void MendList(const Value& list, const Value& shape, const Value& complete, const std::string& place)
    {
        for (size_t at = list.Size(); at-- > 0;) {
            const std::string where = fmt::format("{}{}", place, at);
            if (IsOfKind(list[at], shape)) {
                if (shape.Size()) Mend(list[at], shape, {}, where + "/");
                continue;
            }
            m_aside.Set(where, list[at]);
            if (shape.IsObject())
                list.RemoveAt(at);
            else
                list[at] = at < complete.Size() ? complete[at] : shape;
        }
    }
};

}

// A building that has lost its place gets a free one, or it would stand unseen beneath the stronghold.
static void PlaceBuildings(const Value& base)
{
    std::set<int> taken = {0};
    std::vector<Value> homeless;
    for (const auto [type, buildings] : base.Entries())
        for (const Value& building : buildings.Items()) {
            if (!building.IsObject() || type == "stronghold" || type == "builders") continue;
            for (const auto& special : BaseParams::Instance()->m_specialPlots) // where nothing else can stand
                if (type == engine::EnumText(special.m_buildingType)) building.Set("plot", special.m_plotIndex);
            building["plot"].IsNull() ? homeless.push_back(building) : void(taken.insert(building["plot"].ToInt32()));
        }
    for (const Value& building : homeless) {
        int plot = 1;
        while (!taken.insert(plot).second) ++plot;
        building.Set("plot", plot);
    }
}

void Account::PutSpoiltAside(const Value& state, const Value& complete)
{
    Repair repair;
    repair.Mend(state, Shape(), complete, "/"); // no name of what lies aside for other reasons
    for (const auto [place, value] : repair.m_aside.Entries()) {
        Debug::LogErrorFormat("{} of account {} makes no sense and is put aside: {}", place, complete["id"].AsInt(),
                              engine::WriteJson(value));
        state["unknown"].Set(place, value);
    }
    PlaceBuildings(state["base"]);
}
