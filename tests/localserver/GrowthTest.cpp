// How the crew and its things grow on the server.
#include "Asker.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"

using engine::Value;

TEST_F(LocalServerRules, TheSpecialRisesAsOftenAsTheHeroCardSays)
{
    constexpr int MEALS = 100;
    // The parameter tables and the random numbers below are looked up through the current world,
    // so the host's world has to be the current one. The seed makes the draws repeatable.
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    engine::World::Current().GetRandom().Seed(1);
    const auto hero = FullyGrownHero("moss"), other = FullyGrownHero("dummy_green");
    // One meal is a single hero of the same kind, the other is two dummies, so the chance is tried
    // both for a twin and for several feeders.
    for (const auto& [fed, count] : {std::pair(hero, 1), std::pair(other, 2)}) {
        // The chance is cut at 100 because the share counted below can't be higher.
        const int shown = std::min(HeroLevelUpScreen::GetSpecialIncreaseChance(*hero, RosterData::Heroes(size_t(count), fed)), 100);
        int risen = 0;
        for (int meal = 0; meal < MEALS; ++meal) {
            Account& account = m_player.Known();
            // The hero is written anew before each meal, so that what earlier meals taught doesn't
            // change the chance; the cash is filled up so that no meal fails for its price.
            account.Heroes().Set("h2", Object({{"d", hero->m_defId}, {"a", hero->m_ascension}, {"x", hero->m_xp}, {"s", 0}}));
            account.State()["resources"].Set("cash", 100'000);
            const Value feeders = Value::NewList();
            for (int i = 0; i < count; ++i) feeders.Add(account.AddHero(fed->m_defId));
            ASSERT_EQ(m_player.Ask("levelUpHero", Object({{"hero_uid", "h2"}, {"feeder_uids", feeders}})), 200);
            risen += m_player.Pushed("levelUpHero")["special_upgraded"].ToBool();
        }
        // At a chance of 50 percent, 100 meals scatter by about 5 points, so a margin of 22
        // forgives bad luck but not a wrong formula.
        EXPECT_NEAR(risen * 100 / MEALS, shown, 22) << fed->m_defId;
    }
}

TEST_F(LocalServerRules, EachTurnOfTheWheelGivesMore)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    engine::World::Current().GetRandom().Seed(1);
    ASSERT_EQ(m_player.Ask("levelUpHero", Object({{"hero_uid", "h2"}, {"feeder_uids", Value::NewList({"h6"})}})), 200);
    int bonus = m_player.Pushed("levelUpHero")["xp_bonus_percent"].ToInt32();
    // Taken after the feeding and before the turns: both turns are reckoned from this same amount.
    const Value taught = m_player.Known().State()["last_feeding"];
    // The first turn costs nothing and the second costs gems; a further free one is refused after
    // the loop.
    for (const int gems : {0, EconomyParams::Instance()->m_bonusXpRerollCost}) {
        const int held = m_player.Known().Held("gems");
        ASSERT_EQ(m_player.Ask("rerollLevelUpBonus", Object({{"hero_uid", "h2"}, {"gems_spent", gems}})), 200);
        const int next = m_player.Pushed("rerollLevelUpBonus")["xp_bonus_percent"].ToInt32();
        EXPECT_GE(next, bonus + LevelingParams::Instance()->m_minBonusXpPercentIncrease);
        bonus = next;
        EXPECT_EQ(m_player.Known().Held("gems"), held - gems);
        // The new bonus replaces the old one instead of being added on top: 200 fed with a bonus
        // of 25 percent make 200 * 125 / 100 = 250, rounded down where it doesn't divide.
        EXPECT_EQ(m_player.Known().Heroes()["h2"]["x"].ToInt32(), taught["fed"].ToInt32() * (100 + bonus) / 100);
    }
    EXPECT_EQ(m_player.Ask("rerollLevelUpBonus", Object({{"hero_uid", "h2"}, {"gems_spent", 0}})), 400) << "one film was seen";
}

// Whoever presses twice would pay twice, and lose the levels between.
TEST_F(LocalServerRules, NothingRisesTwiceInARow)
{
    Account& account = m_player.Known();
    // There is far more than one step costs, so that an empty purse isn't what refuses the second
    // request.
    for (const char* resource : {"cash", "a1_1", "a1_2", "a1_3", "a1_4", "a2_1"}) account.State()["resources"].Set(resource, 1'000'000);
    const std::string bruno = account.AddHero("bruno"), gloves = account.AddEquipment("gloves_uncommon");
    for (const char* price : {"gloves_common", "gloves_uncommon", "gloves_common", "gloves_uncommon"}) account.AddEquipment(price);
    // The values refer to the account's own tree, so setting them here changes the account itself.
    for (const Value& grown : {account.Heroes()[bruno], account.Equipment()[gloves]}) grown.Set("x", 1'000'000);
    for (const auto& [handler, key, uid] : {std::tuple("ascendHero", "hero_uid", bruno), {"ascendEquipment", "item_uid", gloves}}) {
        EXPECT_EQ(m_player.Ask(handler, Object({{key, uid}})), 200) << handler;
        EXPECT_EQ(m_player.Ask(handler, Object({{key, uid}})), 400) << handler;
    }
}

TEST_F(LocalServerRules, AStoreBeyondTheTableHoldsWhatItsLastLevelDoes)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto& levels = BaseParams::Instance()->m_cashStore.m_levels;
    const Account& account = m_player.Known();
    // The list of cash stores is replaced by a single store each time, so that nothing adds up
    // between calls. Level -1 gives what is held without a finished store.
    const auto storage = [&](int level) {
        account.State()["base"].Set("cash_store", Value::NewList({Object({{"plot", 3}, {"level", level}})}));
        return account.GetStorage("cash");
    };
    const int without = storage(-1);
    EXPECT_EQ(storage(0), without + levels.front()->m_capacity);
    // Levels count from 0, so size() is one past the end: with 10 levels the last is 9, and a
    // store of level 10 must hold as much as that one.
    EXPECT_EQ(storage(int(levels.size())), without + levels.back()->m_capacity);
}
