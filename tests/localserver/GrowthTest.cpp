// How the crew and its things grow on the server.
#include "Asker.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"

using engine::Value;

TEST_F(LocalServerRules, TheSpecialRisesAsOftenAsTheHeroCardSays)
{
    constexpr int MEALS = 100;
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto hero = FullyGrownHero("moss"), other = FullyGrownHero("dummy_green");
    for (const auto& [fed, count] : {std::pair(hero, 1), std::pair(other, 2)}) {
        const int shown = std::min(HeroLevelUpScreen::GetSpecialIncreaseChance(*hero, RosterData::Heroes(size_t(count), fed)), 100);
        int risen = 0;
        for (int meal = 0; meal < MEALS; ++meal) {
            Account& account = m_player.Known();
            account.Heroes().Set("h2", Object({{"d", hero->m_defId}, {"a", hero->m_ascension}, {"x", hero->m_xp}, {"s", 0}}));
            account.State()["resources"].Set("cash", 100'000);
            const Value feeders = Value::NewList();
            for (int i = 0; i < count; ++i) feeders.Add(account.AddHero(fed->m_defId));
            ASSERT_EQ(m_player.Ask("levelUpHero", Object({{"hero_uid", "h2"}, {"feeder_uids", feeders}})), 200);
            risen += m_player.Pushed("levelUpHero")["special_upgraded"].ToBool();
        }
        EXPECT_NEAR(risen * 100 / MEALS, shown, 22) << fed->m_defId;
    }
}
