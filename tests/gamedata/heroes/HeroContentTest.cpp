// The game's own heroes, cars and specials, read as the game reads them.
#include "../TableFile.h"
#include "foundation/text/Localization.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/SummonParams.h"
#include "gamedata/missions/EnemyParams.h"

using engine::World;

// Loads the game's own tables for tests that go through all rows. GoogleTest builds a new fixture
// for each test, so each one has its own world, and the Instance() calls find the tables loaded
// into it.
class HeroContent : public testing::Test {
protected:
    HeroContent()
    {
        // The step lets the tables load before they are used. The check for heroes matters because
        // loops over an empty table would pass without testing anything.
        m_world.Instantiate("GameParams");
        m_world.Step(0.1);
        EXPECT_FALSE(HeroParams::Instance()->m_heroes.empty());
        ZT::Localization::Set("en", engine::ReadFile("content/texts/en.txt"), false);
    }
    // Looks for the marks of a failed explanation: a key without a text, a placeholder that was
    // not filled, or a plural after a single turn. The blank before the 1 keeps "11 turns" from
    // being caught. Only an empty list of effects may have an empty text.
    static void ExpectExplained(const std::string& whose, const std::vector<ActorSpecial::Effect>& effects)
    {
        const std::string text = ActorSpecial::GetSpecialExplanation(effects, "Bea", true);
        EXPECT_TRUE(effects.empty() || !text.empty()) << whose;
        EXPECT_EQ(text.find("TEXT_"), std::string::npos) << whose << ": " << text;
        EXPECT_EQ(text.find('{'), std::string::npos) << whose << ": " << text;
        EXPECT_EQ(text.find(" 1 turns"), std::string::npos) << whose << ": " << text;
    }
    World m_world{{.content = "content", .builtContent = engine::BuiltContentFolder()}};
};

TEST_F(HeroContent, EverySpecialIsExplained)
{
    for (const auto& hero : HeroParams::Instance()->m_heroes) {
        std::vector<ActorSpecial::Effect> effects;
        // Hero specials are definitions with ranges and need a level to become effects, here 3.
        // Cars and enemies hold finished effects.
        for (const auto& definition : hero->m_specialEffects) effects.emplace_back(definition, 3);
        ExpectExplained(hero->m_id, effects);
    }
    for (const auto& car : CarParams::Instance()->m_cars)
        for (const BuffSlotDefinition& slot : car->m_buffSlots)
            if (slot.m_buffType == eCarBuffType::SpecialEffect) ExpectExplained(car->m_id, {slot.m_specialEffect});
    for (const auto& enemy : EnemyParams::Instance()->m_enemies) ExpectExplained(enemy->m_id, enemy->m_specials);

    const auto buff = [](eSpecialTarget target, eActorBuffType type) {
        return ActorSpecial::Effect(target, eSpecialEffect::ApplyBuff, 20, 2, type);
    };
    using enum eActorBuffType;
    // The first buff is explained alone for all allies, then both together on one hero, which
    // takes the text for shared buffs.
    for (const auto& [first, second] : {std::pair(AttackRed, DefenceBlue), std::pair(DefenceRed, AttackBlue)}) { // of heroes to come
        ExpectExplained("all", {buff(eSpecialTarget::AllAllies, first)});
        ExpectExplained("one", {buff(eSpecialTarget::Self, first), buff(eSpecialTarget::Self, second)});
    }
}

TEST_F(HeroContent, HeroesOnlyGetStronger)
{
    for (const auto& hero : HeroParams::Instance()->m_heroes) {
        // A trainer's power comes from its rarity, not from its level.
        if (hero->IsTrainer()) continue;
        const auto rarity = LevelingParams::Instance()->GetRarityDef(hero->m_rarity);
        // The last power is carried across ascensions, so level 0 of the next ascension may not be
        // weaker than the top level before it. Equal values are allowed.
        int last = 0;
        // Both bounds are included, so the rarity needs a maximum level for each ascension from 0
        // to the highest.
        for (int ascension = 0; ascension <= rarity->GetMaxAscension(); ++ascension)
            for (int level = 0; level <= rarity->m_maxLevelPerAscension[ascension]; ++level) {
                const int power = hero->GetPower(ascension, level, 0);
                EXPECT_GE(power, last) << hero->m_id << " " << ascension << " " << level;
                last = power;
            }
    }
}

TEST_F(HeroContent, EverySummonHasSomethingToGive)
{
    const auto summons = SummonParams::Instance();
    for (const auto& summon : summons->m_summons) {
        const auto heroes = summons->GetAvailableHeroes(summon->m_id, HeroParams::Instance()->m_heroes);
        const auto cars = summons->GetAvailableCars(summon->m_id, CarParams::Instance()->m_cars);
        // The comparison works both ways: scores that match no hero fail, and so do heroes offered
        // without any scores.
        EXPECT_EQ(heroes.empty(), summon->m_heroScores.empty()) << summon->m_id;
        EXPECT_EQ(cars.empty(), summon->m_carScores.empty()) << summon->m_id;
    }
}
