// The game's own tables: every name in them leads somewhere, and nothing is missing that the game can't do without. Each fault is told with
// its table and row, and all of them in one run.
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "foundation/text/ByteReader.h"
#include "gamedata/GameEnums.h"
#include "gamedata/missions/MissionParams.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <set>

using engine::Value;

namespace {

enum eTo { Row, Picture, Text, Template, Scene };
constexpr const char* KINDS[] = {"row", "picture", "text", "template", "scene"};

// Where names stand in the tables, and what there is for each. "*" is each row of a list or object, "#" the key of each, and "?" at the end
// says that there may be no name. Rows are given by the place of their names, the others with "{}" for the name.
struct Rule {
    const char* m_from;
    eTo m_kind;
    const char* m_to;
};

constexpr const char* HEROES = "hero/heroes/*/id";
constexpr const char* CARS = "cars/cars/*/id";
constexpr const char* ENEMIES = "enemy/enemies/*/id";
constexpr const char* LOCALES = "mission/locales/*/id";
constexpr const char* STRUCTURES = "mission/structures/*/id";
constexpr const char* VISUALS = "attack_vfx/visuals/*/id";
constexpr const char* LOOT = "loot/loot_defs/*/id";
constexpr const char* REWARDS = "names/resources/*|hero/heroes/*/id|cars/cars/*/id|iap/subscriptions/*/type";

constexpr Rule RULES[] = {
    {"names/resources/*", Text, "TEXT_ResourceName_{}"},
    {"names/resources/*", Picture, "ResourceIcons/{}"},
    {"names/elements/*", Text, "TEXT_Colour_{}"},
    {"names/elements/*", Text, "TEXT_Colour_{}_Plural"},
    {"names/elements/*", Text, "TEXT_Colour_{}_NoStyle"},

    {"names/districts/*", Text, "TEXT_District_{}"},
    {"names/panels/*", Text, "TEXT_District{}"},
    {"names/achievement_tiers/*", Text, "TEXT_AchievementName_{}"},
    {"names/goals/*", Text, "TEXT_TutorialGoalDescription_{}"},
    {"names/goals/*", Text, "TEXT_TutorialGoalHint_{}"},
    {"names/war_buffs/*", Text, "TEXT_WarBuff_{}"},

    {"achievements/*/image?", Picture, "Achievements/{}"},

    {"attack_vfx/visuals/*/visuals/*/card_fire?", Template, "AttackEffects/{}"},
    {"attack_vfx/visuals/*/visuals/*/character_fire?", Template, "AttackEffects/{}"},
    {"attack_vfx/visuals/*/visuals/*/vehicle_fire?", Template, "AttackEffects/{}"},
    {"attack_vfx/visuals/*/visuals/*/card_land?", Template, "AttackEffects/{}"},
    {"attack_vfx/visuals/*/visuals/*/character_land?", Template, "AttackEffects/{}"},
    {"attack_vfx/visuals/*/visuals/*/vehicle_land?", Template, "AttackEffects/{}"},

    {"base/buildings/#", Picture, "Buildings/{}"},
    {"base/buildings/training_camp/levels/*/hero_icon", Row, HEROES},

    {"battle_items/items/*/visual", Row, VISUALS},

    {"black_market/items/#", Row, "black_market/items/*/*/group"},
    {"black_market/items/*/*/category?", Text, "{}"},
    {"black_market/event_definitions/*/theme?", Picture, "ContextualEventThemes/{}"},
    {"black_market/event_definitions/*/name", Text, "{}"},
    {"black_market/event_definitions/*/message", Text, "{}"},
    {"black_market_slots/standard_slots/*/id", Row, "black_market/slot_definitions/*/id"},
    {"black_market_slots/standard_slots/*/items/*/id", Row, "names/goods/*"},
    {"black_market_slots/events/*/id", Row, "black_market/event_definitions/*/id"},
    {"black_market_slots/events/*/slots/*/id", Row, "black_market/slot_definitions/*/id"},
    {"black_market_slots/events/*/slots/*/item_id", Row, "names/goods/*"},

    {"cars/cars/*/id", Text, "TEXT_CarName_{}"},
    {"cars/cars/*/vehicle_prefab", Picture, "Cars/{}"},
    {"cars/cars/*/vehicle_prefab", Template, "Actors/HeroVehicles/{}"},
    {"cars/cars/*/category", Row, "cars/categories/*"},
    {"cars/cars/*/manufacturer", Row, "cars/manufacturers/*"},
    {"cars/cars/*/slots/*/com_id", Row, "cars/components/*/id"},
    {"cars/cars/*/salvage_loot", Row, LOOT},
    {"cars/manufacturers/*", Picture, "VehicleManufacturers/{}"},
    {"cars/components/*/usage_desc", Text, "{}"},
    {"cars/components/*/location_desc", Text, "{}"},
    {"cars/levels/*/slot_components/*", Row, "cars/components/*/id"},
    {"cars/levels/*/salvage_loot_def", Row, LOOT},

    {"clan_buffs/categories/*/levels/*/type", Text, "TEXT_BuffType_{}"},

    {"cutscene/scripts/*/lines/*/character", Text, "TEXT_Character_{}"},
    {"cutscene/scripts/*/lines/*/character", Picture, "HerosCropped/{}"},
    {"cutscene/scripts/*/lines/*/character_visual?", Picture, "HerosCropped/{}"},
    {"cutscene/scripts/*/lines/*/background?", Picture, "Backgrounds/{}"},
    {"cutscene/scripts/*/lines/*/dialogue", Text, "{}"},

    {"enemy/enemies/*/vehicle_prefab", Template, "Actors/{}"},
    {"enemy/enemies/*/character_prefab?", Template, "Actors/{}"},
    {"enemy/enemies/*/name", Text, "{}"},
    {"enemy/enemies/*/image", Picture, "HerosCropped/{}"},
    {"enemy/enemies/*/vehicle_prefab", Template, "Actors/{}"},
    {"enemy/enemies/*/fe_image?", Picture, "TitanEnemies/{}"},
    {"enemy/enemies/*/special_name?", Text, "{}"},
    {"enemy/enemies/*/special_visual?", Row, VISUALS},
    {"enemy/enemies/*/mana_speed?", Text, "{}"},

    {"equipment/items/*/id", Picture, "Equipment/{}"},

    {"hero/heroes/*/id", Text, "TEXT_HeroName_{}"},
    {"hero/heroes/*/id", Text, "TEXT_HeroStory_{}"},
    {"hero/heroes/*/id", Picture, "HerosCropped/{}"},
    {"hero/heroes/*/pref_car_category?", Row, "cars/categories/*"},
    {"hero/heroes/*/special_image?", Picture, "Specials/{}"},
    {"hero/heroes/*/special_visual?", Row, VISUALS},
    {"hero/heroes/*/mana_speed?", Text, "{}"},
    {"hero/tutorial_hero", Row, HEROES},
    {"hero/tutorial_epic_hero", Row, HEROES},
    {"hero/tutorial_train_hero", Row, HEROES},

    {"iap/subscriptions/*/name", Text, "{}"},
    {"iap/subscriptions/*/icon", Picture, "ResourceIcons/{}"},

    {"loot/buckets/*/loot_scores/*/item", Row, "names/resources/*|hero/heroes/*/id|cars/cars/*/id|equipment/items/*/id"},
    {"loot/loot_defs/*/bucket_rolls/*/id", Row, "loot/buckets/*/id"},
    {"loot/loot_bonuses/*/bucket_id", Row, "loot/buckets/*/id"},

    {"mission/locales/*/environment", Scene, "{}"},
    {"mission/locales/*/lighting", Scene, "{}"},
    {"mission/locales/*/logic?", Scene, "{}"},
    {"mission/structures/*/banner", Picture, "Banners/{}"},
    {"mission/structures/*/stages/*/scene", Row, LOCALES},
    {"mission/chapters/*/districts/*/panels/*/image", Picture, "Banners/{}"},
    {"mission/chapters/*/districts/*/panels/*/character", Text, "TEXT_Character_{}"},
    {"mission/chapters/*/districts/*/decorations/*/image", Picture, "MapDioramas/{}"},
    {"mission/district_star_chests/*/chests/*/loot_bucket", Row, "loot/buckets/*/id"},
    {"mission/missions/*/structure", Row, STRUCTURES},
    {"mission/missions/*/enemies/*", Row, ENEMIES},
    {"mission/missions/*/boss_mob_enemies/*", Row, ENEMIES},
    {"mission/missions/*/bosses/*/id", Row, ENEMIES},
    {"mission/missions/*/completion_reward_type?", Row, REWARDS},
    {"mission/missions/*/3d_prefab?", Template, "RenderTextureCameras/{}"},
    {"mission/side_missions/*/structure", Row, STRUCTURES},
    {"mission/side_missions/*/enemies/*", Row, ENEMIES},
    {"mission/side_missions/*/boss_mob_enemies/*", Row, ENEMIES},
    {"mission/side_missions/*/bosses/*/id", Row, ENEMIES},
    {"mission/side_missions/*/completion_reward_type?", Row, REWARDS},
    {"mission/side_missions/*/3d_prefab?", Template, "RenderTextureCameras/{}"},
    {"mission/side_missions/*/offer?", Row, "offers/offers/*/def_id"},
    {"mission/side_missions/*/hero_restriction?", Text, "TEXT_CampaignStarDescription_{}"},
    {"mission/quest_missions/*/structure", Row, STRUCTURES},
    {"mission/quest_missions/*/enemies/*", Row, ENEMIES},
    {"mission/quest_missions/*/boss_mob_enemies/*", Row, ENEMIES},
    {"mission/quest_missions/*/bosses/*/id", Row, ENEMIES},
    {"mission/titans/*/id", Text, "TEXT_Titan_{}"},
    {"mission/titans/*/stages/*/locale", Row, LOCALES},
    {"mission/titans/*/stages/*/enemies/*/id", Row, ENEMIES},
    {"mission/tutorial/*/stages/*/locale", Row, LOCALES},
    {"mission/tutorial/*/stages/*/enemies/*/id", Row, ENEMIES},
    {"mission/tutorial_heros/*", Row, HEROES},
    {"mission/tutorial_cars/*?", Row, CARS},
    {"mission/raid_locations/*/m_scene", Row, LOCALES},

    {"offers/offers/*/product_id", Row, "iap/iaps/*/id"},
    {"offers/offers/*/screen_data/title", Text, "{}"},
    {"offers/offers/*/screen_data/sub_title", Text, "{}"},
    {"offers/offers/*/textures/*?", Picture, "{}"},
    {"offers/offers/*/items/*/type", Row, REWARDS},
    {"offers/offers/*/items/*/text", Text, "{}"},
    {"offers/offers/*/items/*/image", Picture, "{}"},
    {"offers/hotm/*/def_id", Row, HEROES},
    {"offers/hotm/*/theme?", Picture, "HOTMThemes/{}"},
    {"offers/hotm/*/title", Text, "{}"},
    {"offers/hotm/*/banner_title", Text, "{}"},
    {"offers/contextual_events/*/hero_id", Row, HEROES},
    {"offers/contextual_events/*/theme?", Picture, "ContextualEventThemes/{}"},
    {"offers/contextual_events/*/bg_image", Picture, "ContextualEventThemes/{}"},
    {"offers/summon_events/*/summon_id", Row, "summon/summons/*/id"},
    {"offers/summon_events/*/featured_heroes/*", Row, HEROES},
    {"offers/summon_events/*/left_banner_hero", Row, HEROES},
    {"offers/summon_events/*/right_banner_hero", Row, HEROES},
    {"offers/summon_events/*/widget_icon", Picture, "ContextualEventThemes/{}"},
    {"offers/summon_events/*/banner_bg_image", Picture, "ContextualEventThemes/{}"},

    {"periodic_tasks/daily_tasks/#", Text, "TEXT_TaskDescription_{}"},
    {"periodic_tasks/daily_tasks/#", Text, "TEXT_TaskToolTip_{}"},
    {"periodic_tasks/weekly_tasks/#", Text, "TEXT_TaskDescription_{}"},
    {"periodic_tasks/weekly_tasks/#", Text, "TEXT_TaskToolTip_{}"},

    {"quests/quests/*/id", Text, "TEXT_Quest_{}"},
    {"quests/quests/*/missions/*/mission_id", Row, "mission/quest_missions/*/id"},
    {"quests/quests/*/missions/*/name", Text, "{}"},

    {"raids/chest_tiers/*/loot_id", Row, LOOT},

    {"resource/asc_items/*/loot_start_prov", Row, "names/provinces/*"},
    {"resource/asc_items/*/loot_common_provs/*", Row, "names/provinces/*"},
    {"resource/crafting_items/*/loot_start_prov", Row, "names/provinces/*"},
    {"resource/crafting_items/*/loot_common_provs/*", Row, "names/provinces/*"},
    {"resource/general_items/*/location", Text, "{}"},

    {"names/summons/*", Row, "summon/summons/*/id"},
    {"summon/summons/*/name", Text, "{}"},
    {"summon/summons/*/description", Text, "{}"},
    {"summon/summons/*/event_id?", Row, "offers/summon_events/*/def_id"},
    {"summon/summons/*/carousel_priority/*", Row, "hero/heroes/*/id|cars/cars/*/id"},

    {"textures/critical_textures/*", Picture, "{}"},

    {"tweaks/clan_languages/*", Text, "TEXT_LanguageName_{}"},
    {"tweaks/most_popular_gems_iap", Row, "iap/iaps/*/id"},

    {"war_bots/players/*/team/*", Row, HEROES},
    {"war_bots/players/*/cars/*", Row, CARS},
    {"wars/buff_stats/*/visual", Row, VISUALS},
    {"wars/buff_stats/*/buff", Text, "TEXT_WarBuffDescription_{}"},
};

// Calls visit(place, name) for every place that the path leads to.
template <class F> void ForEach(const Value& value, std::string_view path, const std::string& place, F&& visit)
{
    if (path.empty()) return visit(place, value.AsText());
    const size_t end = std::min(path.find('/'), path.size());
    const std::string_view step = path.substr(0, end), rest = path.substr(std::min(end + 1, path.size()));
    if (step == "#") {
        for (const auto [key, item] : value.Entries()) visit(place, key);
    } else if (step == "*") {
        for (const auto [key, item] : value.Entries()) ForEach(item, rest, fmt::format("{}/{}", place, key), visit);
        for (size_t i = 0; i < value.Size() && value.IsList(); ++i) {
            const std::string_view id = value[i]["id"].AsText();
            ForEach(value[i], rest, fmt::format("{}/{}", place, id.empty() ? std::to_string(i) : id), visit);
        }
    } else
        ForEach(value[step], rest, fmt::format("{}{}{}", place, place.empty() ? "" : "/", step), visit);
}

class Content : public testing::Test {
protected:
    Content()
    {
        for (const std::string folder : {"content/tables", "content/tables/server"})
            for (const std::string& path : engine::ListFiles(folder, "*.json"))
                m_tables.Set(std::filesystem::path(path).stem().string(), engine::ReadJson(engine::ReadFile(path)));
        ListNames();
        m_texts = ZT::ByteReader(engine::ReadFile("content/texts/en.txt")).ReadDictionary();
    }
    ~Content() override { EXPECT_TRUE(m_faults.empty()) << m_faults; }
    template <class... A> void Expect(bool holds, fmt::format_string<A...> fault, A&&... arguments)
    {
        if (!holds) m_faults += fmt::format(fault, std::forward<A>(arguments)...) + "\n";
    }
    static int Size(const Value& row, std::string_view list) { return int(row[list].Size()); }

    // Names that are put together from the tables or fixed in the game, as one more table.
    void ListNames()
    {
        const Value names = m_tables.Set("names", Value::NewObject());
        const auto add = [&names]<class... A>(const char* list, fmt::format_string<A...> format, A&&... arguments) {
            if (!names.Contains(list)) names.Set(list, Value::NewList());
            names[list].Add(fmt::format(format, std::forward<A>(arguments)...));
        };
        for (int i = 0; i < int(eResourceType::NUM); ++i) add("resources", "{}", engine::EnumText(eResourceType(i)));
        for (int i = 0; i < int(eElement::NUM); ++i) add("elements", "{}", engine::EnumText(eElement(i)));
        for (const char* kind : {"daily", "epic_hero", "epic_car", "elemental"}) add("summons", "summon_{}", kind);

        int chapters = 0, districts = 0;
        for (const Value& chapter : m_tables["mission"]["chapters"].Items()) {
            ++chapters;
            for (int i = 0; i < Size(chapter, "districts"); ++i, ++districts) {
                add("provinces", "{}-{}", chapters, i + 1);
                add("districts", "{}", districts);
                for (int panel = 0; panel < Size(chapter["districts"][size_t(i)], "panels"); ++panel)
                    add("panels", "{}Panel{}", districts, panel);
            }
        }
        for (const auto [id, achievement] : m_tables["achievements"].Entries())
            for (int tier = 1; tier <= Size(achievement, "targets"); ++tier) add("achievement_tiers", "{}_{}", id, tier);
        for (const Value& goal : m_tables["achievements"]["tutorial_goals"].Items())
            add("goals", "{}_{}", goal["id"].AsText(), goal["index"].AsInt());
        for (const auto [group, items] : m_tables["black_market"]["items"].Entries())
            for (const Value& item : items.Items()) add("goods", "{}:{}", group, item["level"].AsInt());
        for (const Value& buff : m_tables["wars"]["buff_stats"].Items())
            for (int level = 0; level < Size(buff, "levels"); ++level) add("war_buffs", "{}_{}", buff["buff"].AsText(), level);
    }

    const std::set<std::string>& NamesAt(const std::string& paths)
    {
        const auto [found, isNew] = m_names.try_emplace(paths);
        if (isNew)
            for (const auto path : std::views::split(paths, '|'))
                ForEach(m_tables, std::string_view(path.begin(), path.end()), "",
                        [&](auto&, std::string_view name) { found->second.emplace(name); });
        return found->second;
    }
    bool Exists(eTo kind, const char* to, std::string_view name)
    {
        const std::string target = kind == Row ? "" : fmt::format(fmt::runtime(to), name);
        switch (kind) {
        case Row: return NamesAt(to).contains(std::string(name));
        case Picture: return !engine::Assets::FindFile("pictures/", target, {".svg", ".png"}).empty();
        case Text: return m_texts.contains(target);
        case Template: return !engine::Assets::FindFile("templates/", target, {".xml"}).empty();
        case Scene: return !engine::Assets::FindFile("scenes/", target, {".xml"}).empty();
        }
        return false;
    }

    engine::World m_world{{.content = "content"}};
    Value m_tables = Value::NewObject();
    std::map<std::string, std::set<std::string>> m_names;
    std::unordered_map<std::string, std::string> m_texts;
    std::string m_faults; // a line for each
};

}

TEST_F(Content, EveryNameLeadsSomewhere)
{
    for (const Rule& rule : RULES) {
        std::string_view from = rule.m_from;
        const bool isOptional = from.ends_with('?');
        if (isOptional) from.remove_suffix(1);
        int count = 0;
        ForEach(m_tables, from, "", [&](const std::string& place, std::string_view name) {
            ++count;
            const bool isThere = name.empty() ? isOptional : Exists(rule.m_kind, rule.m_to, name);
            Expect(isThere, "{}: \"{}\" has no {} {}", place, name, KINDS[rule.m_kind], rule.m_to);
        });
        Expect(count || isOptional, "{}: nothing is there", from);
    }
}

TEST_F(Content, EveryStageHasRoomForItsEnemies)
{
    const Value mission = m_tables["mission"];
    std::map<std::string_view, Value> structures;
    for (const Value& structure : mission["structures"].Items()) structures[structure["id"].AsText()] = structure;
    for (const char* list : {"missions", "side_missions", "quest_missions"})
        for (const auto [id, row] : mission[list].Entries()) {
            const Value stages = structures[row["structure"].AsText()]["stages"];
            const int bosses = Size(row, "bosses") + Size(row, "boss_mob_enemies");
            bool hasRoom = false;
            for (const Value& stage : stages.Items())
                for (const Value& layout : stage["layouts"].Items()) {
                    const int places = MissionParams::GetNumEnemiesFromLayoutPrefix(layout.AsText());
                    Expect(places > 0, "mission/{}/{}: layout {} has no places", list, id, layout.AsText());
                    if (&stage == &stages.Items().back()) hasRoom |= places == bosses;
                }
            Expect(hasRoom, "mission/{}/{}: the last stage has no layout for {} enemies", list, id, bosses);
        }
    for (const std::string list : {"mission/titans", "mission/tutorial"})
        ForEach(m_tables, list + "/*/stages/*/layout", "", [&](const std::string& place, std::string_view layout) {
            Expect(MissionParams::GetNumEnemiesFromLayoutPrefix(layout) > 0, "{}: {} has no places", place, layout);
        });
}

TEST_F(Content, EveryLayoutStandsInItsScene)
{
    std::map<std::string_view, std::string> scenes; // by locale
    for (const Value& locale : m_tables["mission"]["locales"].Items())
        scenes[locale["id"].AsText()] = engine::ReadFile(fmt::format("content/scenes/{}.xml", locale["logic"].AsText()));
    const auto check = [&](const Value& locale, const Value& layout) {
        const int last = MissionParams::GetNumEnemiesFromLayoutPrefix(layout.AsText()) - 1;
        const bool isThere = scenes[locale.AsText()].find(fmt::format("\"{}_{}\"", layout.AsText(), last)) != std::string::npos;
        Expect(isThere, "{}: has no place {} of layout {}", locale.AsText(), last, layout.AsText());
    };
    const Value mission = m_tables["mission"];
    for (const Value& structure : mission["structures"].Items())
        for (const Value& stage : structure["stages"].Items())
            for (const Value& layout : stage["layouts"].Items()) check(stage["scene"], layout);
    for (const auto [id, titan] : mission["titans"].Entries())
        for (const Value& stage : titan["stages"].Items()) check(stage["locale"], stage["layout"]);
    for (const Value& tutorial : mission["tutorial"].Items())
        for (const Value& stage : tutorial["stages"].Items()) check(stage["locale"], stage["layout"]);
    for (const Value& raid : mission["raid_locations"].Items()) check(raid["m_scene"], raid["m_layout"]);
}

TEST_F(Content, TheCampaignIsWhole)
{
    const Value mission = m_tables["mission"];
    int index = 0, district = 0, districts = 0;
    for (const auto [id, row] : mission["missions"].Entries()) {
        Expect(row["index"].AsInt() == index++, "mission/missions/{}: its place and its index differ", id);
        const int next = int(row["district"].AsInt());
        Expect(next == district || next == district + 1, "mission/missions/{}: district {} follows {}", id, next, district);
        district = next;
    }
    for (const Value& chapter : mission["chapters"].Items()) districts += Size(chapter, "districts");
    Expect(districts == district + 1, "mission/chapters: {} districts, the missions are in {}", districts, district + 1);
    Expect(Size(mission, "district_star_chests") == districts, "mission/district_star_chests: not one for each district");
    const auto isForAll = [](const Value& raid) { return raid["min_campaign"].AsInt() == 0 && raid["min_level"].AsInt() == 0; };
    Expect(std::ranges::any_of(mission["raid_locations"].Items(), isForAll), "mission/raid_locations: a new player has none");
}

TEST_F(Content, HeroesAndCarsHaveAllTheirLevels)
{
    std::map<std::string_view, int> ranks; // of a rarity
    for (const Value& rarity : m_tables["leveling"]["rarity_defs"].Items()) {
        const std::string_view name = rarity["rarity"].AsText();
        ranks[name] = Size(rarity, "max_levels");
        for (const char* list : {"cost_levels", "xp_level_params", "ascension_costs_red", "ascension_costs_green", "ascension_costs_blue",
                                 "ascension_costs_purple", "ascension_costs_yellow"})
            Expect(Size(rarity, list) == ranks[name], "leveling/rarity_defs/{}: {} and max_levels differ in length", name, list);
    }
    Expect(ranks.size() == 5, "leveling/rarity_defs: not one for each rarity");
    for (const auto [id, hero] : m_tables["hero"]["heroes"].Entries()) {
        if (hero["summon_types"].AsText() == "trainer") continue; // has no stats
        for (const char* list : {"power_range", "attack_ranges", "defence_ranges", "health_ranges"})
            Expect(Size(hero, list) == ranks[hero["rarity"].AsText()], "hero/heroes/{}: {} has not one entry for each rank", id, list);
    }

    std::set<std::string> commonCars, equipment;
    for (const auto [id, car] : m_tables["cars"]["cars"].Entries()) {
        const std::string_view rarity = car["rarity"].AsText();
        const Value& levels = m_tables["cars"]["levels"][rarity];
        if (rarity == "Common") commonCars.insert(car["element"].ToText());
        Expect(Size(levels, "level_costs") && Size(levels, "salvage_cubes"), "cars/levels: nothing for {}", rarity);
        Expect(Size(car, "slots") >= Size(levels, "unlock_levels"), "cars/cars/{}: fewer slots than its levels unlock", id);
    }
    for (const auto [id, item] : m_tables["equipment"]["items"].Entries())
        equipment.insert(item["element"].ToText() + item["rarity"].ToText());
    Expect(commonCars.size() == 5, "cars/cars: not every colour has a common car");
    Expect(equipment.size() == 25, "equipment/items: not one for each colour and rarity");
}

TEST_F(Content, BuildingsHaveAllTheirLevelsAndCraftFromEverything)
{
    const Value buildings = m_tables["base"]["buildings"];
    for (const auto [type, building] : buildings.Entries())
        Expect(Size(building, "levels") && Size(building, "levels") == Size(building, "upgrades"),
               "base/buildings/{}: levels and upgrades differ", type);
    std::set<std::string_view> used;
    for (const char* list : {"levels", "other_items"})
        for (const Value& item : buildings["forge"][list].Items())
            for (const auto [resource, amount] : item["crafting_cost"].Entries()) used.insert(resource);
    for (const Value& item : m_tables["resource"]["crafting_items"].Items())
        Expect(used.contains(item["id"].AsText()), "resource/crafting_items/{}: nothing is crafted from it", item["id"].AsText());
}
