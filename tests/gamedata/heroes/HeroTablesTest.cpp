/*
 * Checks the tables for levels, heroes, cars, summons and equipment with small JSON texts made for
 * each rule. The fixture owns one world per test and adds tables to it; this matters for heroes,
 * whose stats depend on the LevelingParams table in the same world. The lookups answer bad input
 * in three ways, which the tests keep apart: some hold it at the nearest entry, some return null
 * or NUM, and some throw. Rows are shared, so a row that is still held survives a new read of its
 * table.
 */
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/SummonParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::World, ZT::Localization;
using enum eElement;
using enum eRarity;

namespace {

// Each test gets a fresh world, in which several tables can stand side by side.
class HeroTables : public testing::Test {
protected:
    // The table belongs to the world, so the reference is good for the whole test and can be used
    // to read a second text into the same table.
    template <class T> T& Read(const char* json)
    {
        T& table = m_world.Create("table").Add<T>();
        table.ReadGameData(ReadJson(json));
        return table;
    }
    // Joins the ids in the order of the rows, so comparing the text checks the order as well.
    template <class T> static std::string Ids(const Rows<T>& rows)
    {
        std::string ids;
        for (const auto& row : rows) ids += (ids.empty() ? "" : " ") + row->m_id;
        return ids;
    }
    World m_world;
};

}

TEST_F(HeroTables, LevelsTakeMoreAndMoreExperience)
{
    int reports = 0;
    ZT::Assert::SetReporter([&](auto) { ++reports; });
    // The rarity has three ascensions, with 3, 2 and 5 levels. Only red and yellow have ascension
    // costs, to show what other colours get.
    LevelingParams& table = Read<LevelingParams>(R"({
        "rarity_defs": [{"rarity": "Rare", "cost_levels": [3, 4, 5], "max_levels": [3, 2, 5],
            "xp_level_params": [{"x": 2, "y": 10, "z": 100}, {"y": 1, "z": 2.5}, {"y": -4, "z": 6}],
            "ascension_costs_red": [{"cash": 1}], "ascension_costs_yellow": [{"cash": 5}]}],
        "max_xp_per_level": [30, 50, 75], "max_team_cost_per_level": [9]})");
    EXPECT_EQ(reports, 0);
    EXPECT_EQ(table.GetRarityDef(Common), nullptr);
    const std::shared_ptr<const RarityDefinition> rare = table.GetRarityDef(Rare);
    ASSERT_TRUE(rare);
    EXPECT_EQ(rare->GetMaxAscension(), 2);
    // The experience for a level is x * level² + y * level + z, with one entry per level. The
    // first curve gives 100, then 2 + 10 + 100 = 112, then 8 + 20 + 100 = 128, in total 340. The
    // second shows rounding to the nearest even number: 2.5 becomes 2 and 3.5 becomes 4. Negative
    // amounts are kept and summed as they are.
    const std::pair<std::vector<float>, int> curves[] = {{{100, 112, 128}, 340}, {{2, 4}, 6}, {{6, 2, -2, -6, -10}, -10}};
    for (int ascension = 0; const auto& [amounts, total] : curves) {
        std::vector<float> found;
        for (const auto& frame : rare->GetXpLevelGraph(ascension).m_keyFrames) found.push_back(frame.m_value);
        EXPECT_EQ(found, amounts) << ascension;
        EXPECT_EQ(rare->GetTotalXp(ascension++), total);
    }
    // A colour without costs of its own pays those of yellow.
    for (const auto& [element, cash] : {std::pair(Red, 1), {Yellow, 5}, {NUM, 5}, {Empty, 5}})
        EXPECT_EQ(rare->GetAscensionCost(element, 0).GetResourceCost(eResourceType::cash), cash);
    // Levels outside the list use its nearest end.
    for (const auto& [level, xp] : {std::pair(-1, 30), {0, 30}, {2, 75}, {1000, 75}}) EXPECT_EQ(table.GetMaxXp(level), xp);
    EXPECT_EQ(table.GetMaxTeamCost(7), 9);
    // Holding a level at the nearest entry needs at least one entry; the text has no roster
    // capacities, so this throws.
    EXPECT_THROW(table.GetRosterCapacity(0), std::out_of_range);

    // The mismatch is reported, but the row is still used: without a rarity it counts as Common,
    // and its two levels of 7 give 14.
    table.ReadGameData(ReadJson(R"({"rarity_defs": [{"cost_levels": [], "max_levels": [2], "xp_level_params": [{"z": 7}]}]})"));
    EXPECT_EQ(reports, 1) << "lists of different lengths";
    EXPECT_EQ(table.GetRarityDef(Common)->GetTotalXp(0), 14);
    EXPECT_EQ(rare->GetTotalXp(0), 340) << "whoever holds a row keeps it";
}

TEST_F(HeroTables, HeroesGrowWithinTheirAscension)
{
    // Heroes take their highest levels from here, so this table is read first. Epic has 30 levels
    // in ascension 0 and none in ascension 1; Rare is left out.
    Read<LevelingParams>(R"({"rarity_defs": [
        {"rarity": "Epic", "power_per_skill_level": 5, "cost_levels": [1, 1], "max_levels": [30, 0], "xp_level_params": [{}, {}]}]})");
    HeroParams& table = Read<HeroParams>(R"({"heroes": {
        "vesper": {"id": "vesper", "element": "Purple", "rarity": "Epic", "summon_types": "std trainer", "tile_factor": 3,
            "power_range": [{"min": 100, "max": 200}, {"min": 210, "max": 300}], "attack_ranges": [{"min": 10, "max": 15}, {"min": 20, "max": 30}],
            "defence_ranges": [{"min": 1, "max": 2}, {"min": 3, "max": 4}], "health_ranges": [{"min": 5, "max": 6}, {"min": 7, "max": 8}]},
        "dummy": {"id": "dummy", "element": "Pink", "rarity": "Rare", "summon_types": "trainer", "attack_ranges": [{"min": 9, "max": 9}]}}})");
    const auto vesper = table.GetHeroDef("vesper"), dummy = table.GetHeroDef("dummy");
    struct {
        // Level 15 of 30 lies halfway: power 150 plus 2 skill levels of 5 each is 160, and attack
        // 12.5 is cut to 12. Level 99 is held at 30. Ascension 1 has no levels, so level 4 gives
        // the lower end of its ranges, 210 and 20.
        int ascension, level, skill, power, attack;
    } cases[] = {{0, 0, 0, 100, 10}, {0, 15, 2, 160, 12}, {0, 30, 0, 200, 15}, {0, 99, 0, 200, 15}, {1, 4, 0, 210, 20}};
    for (const auto& [ascension, level, skill, power, attack] : cases) {
        EXPECT_EQ(vesper->GetPower(ascension, level, skill), power) << ascension << " " << level;
        EXPECT_EQ(vesper->GetAttackStat(ascension, level), attack) << ascension << " " << level;
    }
    // Unlike the level, the ascension is not held within its range.
    EXPECT_THROW(vesper->GetHealthStat(2, 0), std::out_of_range);
    int attack = 0, defence = 0, health = 0;
    // The highest stats are those of the last ascension, even though it has no levels here.
    vesper->GetMaxStats(attack, defence, health);
    EXPECT_EQ(std::tuple(attack, defence, health), std::tuple(20, 3, 7)) << "an ascension without levels stays at its lowest";
    // Having "trainer" among other summon types is not enough to be one.
    EXPECT_FALSE(vesper->IsTrainer());

    // Ascension, level and skill make no difference to this power.
    EXPECT_EQ(dummy->GetPower(4, 7, 3), 2) << "its rarity";
    EXPECT_EQ(dummy->GetAttackStat(0, 0), 0);
    EXPECT_EQ(dummy->m_element, Red) << "no colour that we know";
    for (const auto& [rarity, slots] : {std::pair(Common, 1), {Rare, 1}, {Epic, 2}, {Legendary, 3}})
        EXPECT_EQ(HeroDefinition{.m_rarity = rarity}.GetMaxSlots(), slots);

    // The tile factor of 3 in the text is not taken over when reading, although the field is
    // written out.
    EXPECT_EQ(vesper->m_tileFactor, 0);
    EXPECT_TRUE(table.WriteGameData()["heroes"]["vesper"].Contains("tile_factor"));
    // Heroes are replaced as a whole: a text that does not mention them empties the list.
    table.ReadGameData(ReadJson(R"({"tutorial_hero": "dummy"})"));
    EXPECT_EQ(table.GetHeroDef("dummy"), nullptr);
}

TEST_F(HeroTables, CarsOpenSlotsAsTheyGrow)
{
    CarParams& table = Read<CarParams>(R"({
        "cars": {
            "a": {"id": "a", "element": "Red", "rarity": "Rare", "vehicle_prefab": "A", "slots": [
                {"com_id": "p2_1", "buff_type": "Defence", "num_coms": 3, "amount": 8, "special": {"power": 50}},
                {"com_id": "p2_2", "buff_type": "SpecialEffect", "special": {"effect": "Heal", "target": "Self", "power": 30, "chance": 20}},
                {"com_id": "p2_2", "buff_type": "SpecialEffect"}]},
            "b": {"id": "b", "element": "Purple", "rarity": "Common", "vehicle_prefab": "B"},
            "c": {"id": "c", "element": "Purple", "rarity": "Uncommon", "vehicle_prefab": "C"}},
        "components": {"p2_1": {"id": "p2_1", "power": 12}},
        "levels": {"Common": {"rarity": "Common", "salvage_cubes": [2, 5]},
            "Rare": {"rarity": "Rare", "level_costs": [{}, {"cash": 100}], "unlock_levels": [0, 5, 9]}}})");
    const auto& slots = table.GetCarDef("a")->m_buffSlots;
    // A special is only kept in a slot of type SpecialEffect; the power of 50 on the Defence slot
    // is dropped.
    EXPECT_EQ(slots[0].m_specialEffect.m_power, 0) << "no slot for specials";
    EXPECT_EQ(std::pair(slots[1].m_specialEffect.m_power, slots[1].m_chance), std::pair(30, 20));
    // The one "chance" in the text ends up both in the slot and in its effect, where explanations
    // read it.
    EXPECT_EQ(slots[1].m_specialEffect.ActivationChance, 20);
    // Without a special the chance is 0, not 100.
    EXPECT_EQ(std::pair(slots[2].m_specialEffect.m_power, slots[2].m_chance), std::pair(0, 0));
    EXPECT_EQ(table.GetCarDef("a")->GetComponentsRequired(0), 3);

    const auto common = table.GetCarLevelDef(Common), rare = table.GetCarLevelDef(Rare);
    EXPECT_EQ(table.GetCarLevelDef(Epic), nullptr);
    // Levels past the end of the cube list get its last entry.
    EXPECT_EQ(std::pair(common->GetCubes(0), common->GetCubes(9)), std::pair(2, 5));
    // Common has no unlock levels, which leaves its slots open from the start.
    EXPECT_TRUE(common->IsSlotUnlocked(3, 0));
    // The number of levels is the length of the cost list, and the number of slots that of the
    // unlock list.
    EXPECT_EQ(std::pair(rare->GetNumLevels(), rare->GetNumBuffSlots()), std::pair(2, 3));
    // A slot opens on reaching its level: slot 1 needs 5, so 4 is not enough.
    for (const auto& [slot, level, isOpen] : {std::tuple(0, 0, true), {1, 4, false}, {1, 5, true}})
        EXPECT_EQ(rare->IsSlotUnlocked(slot, level), isOpen);
    EXPECT_EQ(table.GetCarComponentDef(eResourceType::p2_1)->m_power, 12);
    // A resource that is not a component gives null.
    EXPECT_EQ(table.GetCarComponentDef(eResourceType::cash), nullptr);

    // Colour and rarity together find c. No purple car is Legendary, so the purple b is taken, and
    // with no green car at all the answer is a. The hero thus still gets a car when nothing fits.
    for (const auto& [element, rarity, car] : {std::tuple(Purple, Uncommon, "c"), {Purple, Legendary, "b"}, {Green, Common, "a"}})
        EXPECT_EQ(table.GetIdealCarMatch({.m_element = element, .m_rarity = rarity})->m_id, car);
    // This lookup has no such fallback: the only red car is Rare, so asking for a Common one gives
    // null.
    EXPECT_EQ(table.GetDefaultCarDef(Red, Common), nullptr);
    AssetKeys keys;
    table.GetRequiredAssetBundles(keys);
    // Prefab names are put behind a fixed folder. The Rare car a is not in the list.
    EXPECT_EQ(keys, (AssetKeys{"Actors/HeroVehicles/B", "Actors/HeroVehicles/C"}));
}

TEST_F(HeroTables, TheElementalSummonTurnsThroughTheColours)
{
    constexpr double HOUR = 3600;
    // An empty text keeps the default order and the default turn of 47 hours.
    SummonParams& table = Read<SummonParams>("{}");
    // Five colours of 47 hours make a round of 235. A turn ends exactly on its hour: at 47 Blue
    // has begun, and at 235 Red is back with its full time. A time before the start counts as the
    // start.
    struct {
        double time;
        eElement element;
        float remaining;
    } cases[] = {{0, Red, 47 * HOUR},
                 {46 * HOUR, Red, HOUR},
                 {47 * HOUR, Blue, 47 * HOUR},
                 {234 * HOUR, Purple, HOUR},
                 {235 * HOUR - 0.01, Purple, 0.01f},
                 {235 * HOUR, Red, 47 * HOUR},
                 {-5, Red, 47 * HOUR}};
    for (const auto& [time, element, remaining] : cases) {
        float found = 0;
        EXPECT_EQ(table.GetElementalSummon(time, found), element) << time;
        EXPECT_NEAR(found, remaining, 0.001) << time;
    }
    // An unknown colour in the order throws, whereas a hero's unknown element falls back to Red.
    EXPECT_THROW(table.ReadGameData(ReadJson(R"({"elemental_order": ["Red", "Pink"]})")), engine::ValueError);
    // A round without colours or without length cannot be divided into turns, so NUM is the
    // answer.
    for (const char* nothing : {R"({"elemental_order": []})", R"({"elemental_order": ["Red"], "elemental_time": 0})"}) {
        table.ReadGameData(ReadJson(nothing));
        float remaining = 0;
        EXPECT_EQ(table.GetElementalSummon(5, remaining), NUM) << nothing;
    }
}

TEST_F(HeroTables, SummonsGiveWhatTheirScoresName)
{
    Localization::Set("en", Localization::Texts{{"N", "{0} hour"}, {"D", "only {0}"}, {"M", "call"}, {"TEXT_Colour_Blue_NoStyle", "Blue"}},
                      false);
    // Hour 50 lies in the second turn, from 47 to 94. The hook must be set before heroes or texts
    // are asked for, as both depend on the current colour.
    TableHooks::Current().m_timeSinceInstall = [] { return 50 * 3600.; }; // blue
    // Written exactly as the table writes it, with the same order of fields, so that the two texts
    // can be compared. The gold summon has no description, and an empty one is left out when
    // writing.
    const char* summons = R"([{"id":"summon_elemental","cost_one":1,"cost_ten":0,"cost_thirty":0,"element":"","name":"N",)"
                          R"("description":"D","hero_scores":[{"rarity":"Rare","bucket_id":"std","score":5,"featured_prob":0.25}],)"
                          R"("car_scores":[]},{"id":"gold","cost_one":0,"cost_ten":0,"cost_thirty":0,"element":"","name":"M",)"
                          R"("hero_scores":[{"rarity":"Rare","bucket_id":"std","score":5,"featured_prob":0},)"
                          R"({"rarity":"Rare","bucket_id":"new","score":5,"featured_prob":0}],)"
                          R"("car_scores":[{"rarity":"Rare","bucket_id":"car","score":0,"featured_prob":0},)"
                          R"({"rarity":"Epic","bucket_id":"car","score":1,"featured_prob":0}]}])";
    // The formatted text lives until the end of this statement, which is long enough because Read
    // parses it before returning.
    SummonParams& table = Read<SummonParams>(fmt::format(R"({{"summons": {}}})", summons).c_str());
    EXPECT_EQ(engine::WriteJson(table.WriteGameData()["summons"]), summons);

    Rows<HeroDefinition> heroes;
    // Each hero tests one reason to be in or out: red has the wrong colour for the elemental
    // summon, epic the wrong rarity, and trainer the wrong type. "nonstd" does match the bucket
    // "std", as the id is searched for within the text and not as a whole word.
    for (const auto& [id, element, rarity, types] : {std::tuple("red", Red, Rare, "std new"),
                                                     {"blue", Blue, Rare, "nonstd"},
                                                     {"epic", Blue, Epic, "std"},
                                                     {"trainer", Blue, Rare, "trainer"}})
        heroes.push_back(
            std::make_shared<HeroDefinition>(HeroDefinition{.m_id = id, .m_element = element, .m_rarity = rarity, .m_summonTypes = types}));
    EXPECT_EQ(Ids(table.GetAvailableHeroes("summon_elemental", heroes)), "blue");
    // Red fits both scores of this summon, "std" and "new", but is listed once, and the order of
    // the heroes is kept.
    EXPECT_EQ(Ids(table.GetAvailableHeroes("gold", heroes)), "red blue");
    EXPECT_THROW(table.GetAvailableHeroes("none", heroes), std::out_of_range);
    Rows<CarDefinition> cars;
    // The gold summon scores Rare cars with 0, which keeps them out, so only the Epic one remains.
    for (eRarity rarity : {Epic, Rare})
        cars.push_back(std::make_shared<CarDefinition>(CarDefinition{.m_id = engine::EnumText(rarity), .m_rarity = rarity}));
    EXPECT_EQ(Ids(table.GetAvailableCars("gold", cars)), "Epic");

    // The name is put in capitals as a whole, but in the description only the colour is. The
    // colour is the one of the current turn. A summon without a description gives an empty text,
    // not a key.
    for (const auto& [id, name, description] : {std::tuple("summon_elemental", "BLUE HOUR", "only BLUE"), {"gold", "CALL", ""}}) {
        std::string foundName, foundDescription;
        table.GetSummonText(*table.GetSummonDef(id), foundName, foundDescription);
        EXPECT_EQ(foundName, name);
        EXPECT_EQ(foundDescription, description);
    }
}

TEST_F(HeroTables, EquipmentIsFoundByColourAndRarity)
{
    EquipmentParams& table = Read<EquipmentParams>(R"({"items": {
        "b": {"id": "b", "element": "Blue", "rarity": "Rare", "category": "Health", "stat_min": 2, "stat_max": 9},
        "a": {"id": "a", "element": "Blue", "rarity": "Rare"}, "c": {"id": "c", "element": "Blue", "rarity": "Shiny"}}})");
    // Both a and b are Blue and Rare; the answer is b, which stands first in the text.
    EXPECT_EQ(table.GetItemDef(Blue, Rare)->m_id, "b");
    EXPECT_EQ(table.GetItemDef("b")->m_category, EquipmentParams::eCategory::Health);
    // The unknown rarity "Shiny" is read as Common, and the item stays in the table.
    EXPECT_EQ(table.GetItemDef("c")->m_rarity, Common);
    EXPECT_EQ(table.GetItemDef(Red, Rare), nullptr);
    EXPECT_EQ(table.GetItemDef("d"), nullptr);
}
