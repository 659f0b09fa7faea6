/*
 * Checks the life of a special's effect: reading it from JSON, growing it from a definition to a
 * given level, and explaining it in words. Reading also completes an effect, so the tests compare
 * the whole written text and not single fields. Growth depends on a LevelingParams table in the
 * current world, and explanations depend on the texts set in Localization, so both are put in
 * place before the effects are built or explained.
 */
#include "gamedata/effects/ActorSpecial.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/LevelingParams.h"
#include <gtest/gtest.h>

// One Serialise method works in both directions, depending on whether it is handed a reader or a
// writer. The result therefore shows every default and every correction made while reading.
template <class T> static std::string ReadAndWrite(const char* json)
{
    T record;
    ZT::DictReader reader(json);
    record.Serialise(reader);
    ZT::DictWriter writer;
    record.Serialise(writer);
    return writer.ToJSON();
}

TEST(ActorSpecial, EffectsAreReadyForBattleOnceRead)
{
    // Fields that do not belong to the kind of effect are dropped: Damage loses its turns and
    // buff. What is missing is filled in: the target becomes Enemy, ResetIfHealed gets [4], the
    // same as the turns, and GainManaForCounterAttack gains an ActivationsPerTurn modifier whose
    // [2,2] matches the secondary power. Undispellable stays without values.
    struct {
        const char *read, *written;
    } cases[] = {
        {R"({"target":"AllEnemies","effect":"Damage","turns":3,"buff":"Attack","power":120})",
         R"({"target":"AllEnemies","effect":"Damage","power":120,"secondary_power":0})"},
        {R"({"effect":"ApplyBuff","turns":4,"buff":"Poison","buff_modifiers":[{"modifier":"ResetIfHealed"},{"modifier":"Undispellable"}]})",
         R"({"target":"Enemy","effect":"ApplyBuff","turns":4,"buff":"Poison","buff_modifiers":[{"modifier":"ResetIfHealed","values":[4]},)"
         R"({"modifier":"Undispellable"}],"power":0,"secondary_power":0})"},
        {R"({"target":"Self","effect":"ApplyBuff","turns":1,"buff":"GainManaForCounterAttack","secondary_power":2})",
         R"({"target":"Self","effect":"ApplyBuff","turns":1,"buff":"GainManaForCounterAttack",)"
         R"("buff_modifiers":[{"modifier":"ActivationsPerTurn","values":[2,2]}],"power":0,"secondary_power":2})"},
        {R"({"target":"RandomEnemy","effect":"ReduceMana","special_modifiers":[{"modifier":"NumTargets","threshold":3}]})",
         R"({"target":"RandomEnemy","effect":"ReduceMana","special_modifiers":[{"modifier":"NumTargets","threshold":3}],)"
         R"("power":0,"secondary_power":0})"},
    };
    for (const auto& [read, written] : cases) {
        EXPECT_EQ(ReadAndWrite<ActorSpecial::Effect>(read), written);
        // Reading the completed form must change nothing more. If the added modifier were appended
        // on each read, it would show up twice here.
        EXPECT_EQ(ReadAndWrite<ActorSpecial::Effect>(written), written);
    }
}

TEST(ActorSpecial, EffectsGrowWithTheLevelOfTheirSpecial)
{
    engine::World world;
    // The highest skill level is the point where a range reaches its maximum, so level 5 of 10
    // lies halfway. The table has to exist before an Effect is made from a definition.
    world.Create("table").Add<LevelingParams>().m_maxSpecialSkill = 10;
    ActorSpecial::EffectDefinition definition;
    ZT::DictReader reader(R"({"effect": "ApplyBuff", "turns": 3, "range": {"min": 10, "max": 30}, "buff_modifiers": [
        {"modifier": "IncreaseWhenHit", "values": [2, 5]}, {"modifier": "ActivationsPerTurn", "values": [4]}]})");
    definition.Serialise(reader);
    // At level 5 the power is 10 + 20 * 5 / 10 = 20, and the value per hit is 2 + 3 * 5 / 10 =
    // 3.5, cut to 3. Level 12 is held at 10.
    for (const auto& [level, power, perHit] : {std::tuple(0, 10, 2), {5, 20, 3}, {10, 30, 5}, {12, 30, 5}}) {
        const ActorSpecial::Effect effect(definition, level);
        EXPECT_EQ(effect.m_power, power);
        EXPECT_EQ(effect.m_buffModifiers[0].m_values, std::vector{perHit});
        // The two values of IncreaseWhenHit are a range and become one number, whereas the single
        // value of ActivationsPerTurn does not grow and is doubled into a pair.
        EXPECT_EQ(effect.m_buffModifiers[1].m_values, (std::vector{4, 4}));
    }
}

TEST(ActorSpecial, ExplainsItself)
{
    engine::World world;
    // The keys show how a text is chosen. A suffix names the number of shared buffs, a single turn
    // or a modifier, and a _V2 text wins over the plain one. _V4 is not reached, because the
    // search stops at the missing _V3. In the effect texts {0} is the hero's name, and {3} may be
    // a third buff, a colour or a threshold.
    ZT::Localization::Set("en",
                          ZT::Localization::Texts{
                              {"TEXT_SpecialBuff_Attack", "{0} attack"},
                              {"TEXT_SpecialBuff_Attack_SingleTarget", "{0} attack"},
                              {"TEXT_SpecialBuffMod_IncreaseWhenHit", " ({0} for each hit)"},
                              {"TEXT_SpecialBuff_Defence_NoPrefix", "{0} defence"},
                              {"TEXT_SpecialBuff_DefenceVersusY_NoPrefix", "{0} against {1}"},
                              {"TEXT_Colour_Red_Plural", "reds"},
                              {"TEXT_SpecialEffect_CommonBuffX_AllAllies_3", "{1}, {2}, {3} for {4} turns"},
                              {"TEXT_SpecialEffect_CommonBuffX_Self", "{0}: {1} for {2} turns"},
                              {"TEXT_SpecialBuffMod_Undispellable", "for good"},
                              {"TEXT_SpecialEffect_ApplyBuff_Poison_Enemy", "{1} poison"},
                              {"TEXT_SpecialEffect_ApplyBuff_Poison_Enemy_OneTurn", "{1} poison at once"},
                              {"TEXT_SpecialEffect_Damage_AllEnemies_ColourOnly", "old"},
                              {"TEXT_SpecialEffect_Damage_AllEnemies_ColourOnly_V2", "{1}% to all {3}"},
                              {"TEXT_SpecialEffect_Damage_AllEnemies_ColourOnly_V4", "unreached"},
                              {"TEXT_SpecialEffect_Heal_Self_NumTargets", "heals {0} {3} times"},
                              {"TEXT_SpecialMod_OnlyCastAsAttacker", "Attacking:"},
                              {"TEXT_SpecialMod_Piercing", ", piercing"},
                              {"TEXT_XChanceToActivate", "{0}%:"},
                          },
                          false);
    // Buffs with the same target and number of turns share one bullet, as the three for AllAllies
    // do. Poison is shown as its total, 100 * 3 turns = 300, and with one turn as 100 from the
    // _OneTurn text. A chance below 100 is put in front; at 100 nothing is said about it.
    struct {
        const char *effects, *text;
        int chance = 100;
    } cases[] = {
        {"[]", ""},
        {R"([{"target": "AllAllies", "effect": "ApplyBuff", "buff": "Attack", "turns": 2, "power": 20},
             {"target": "AllAllies", "effect": "ApplyBuff", "buff": "Defence", "turns": 2, "power": -20},
             {"target": "AllAllies", "effect": "ApplyBuff", "buff": "DefenceRed", "turns": 2, "power": 5},
             {"effect": "ApplyBuff", "buff": "Poison", "turns": 3, "power": 100}])",
         "•\u00A0+20% attack, -20% defence, +5% against reds for 2 turns\n•\u00A0300 poison"},
        {R"([{"effect": "ApplyBuff", "buff": "Poison", "turns": 1, "power": 100}])", "•\u00A025%: 100 poison at once", 25},
        {R"([{"target": "Self", "effect": "ApplyBuff", "buff": "Attack", "turns": 4, "power": 10, "buff_modifiers": [
             {"modifier": "IncreaseWhenHit", "values": [-3]}, {"modifier": "Undispellable"}]}])",
         "•\u00A0Bea: +10% attack (-3% for each hit) for 4 turns for good"},
        {R"([{"target": "AllEnemies", "effect": "Damage", "power": 150, "special_modifiers": [
             {"modifier": "OnlyCastAsAttacker"}, {"modifier": "RedOnly"}, {"modifier": "Piercing"}]}])",
         "•\u00A0Attacking: 150% to all reds, piercing"},
        {R"([{"target": "Self", "effect": "Heal", "special_modifiers": [{"modifier": "NumTargets", "threshold": 3}]}])",
         "•\u00A0heals Bea 3 times"},
    };
    for (const auto& [json, text, chance] : cases) {
        std::vector<ActorSpecial::Effect> effects;
        // The reader looks values up by key, so the bare list is wrapped in an object first.
        // Doubled braces are how fmt writes single ones.
        ZT::DictReader reader(fmt::format(R"({{"effects": {}}})", json));
        reader.Serialise("effects", effects);
        // The chance is not part of the effect's JSON in these cases, so it is set after reading.
        for (ActorSpecial::Effect& effect : effects) effect.ActivationChance = chance;
        EXPECT_EQ(ActorSpecial::GetSpecialExplanation(effects, "Bea", true), text);
    }
}
