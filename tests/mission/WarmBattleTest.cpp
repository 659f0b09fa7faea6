// A battle that has run for a while asks the system for no more memory: it would stutter.
#include "../battle/CountedAllocations.h"
#include "battle/board/Match3Controller.h"
#include "BattleScreen.h"
#include <gtest/gtest.h>

static size_t Allocations(BattleScreen& battle, int seconds)
{
    const size_t before = g_allocations;
    for (int i = 0; i < seconds * 60; ++i) battle.m_world.Step(1 / 60.);
    return g_allocations - before;
}

// More of everything at once than a player will ever see.
static void FillPools(BattleScreen& battle)
{
    BattleActors everyone;
    for (const auto& hero : battle.Game().PlayerActors()) everyone.push_back(hero->GetBattleActor());
    for (const auto& enemy : battle.Game().GetEnemies()) everyone.push_back(enemy->GetBattleActor());
    for (const auto& actor : everyone) {
        using enum eActorBuffType;
        for (eActorBuffType type : {Attack, Defence, Poison, Burning, HealExactPerTurn, Mana}) actor->Buffs().ApplyTestBuff(type, 1, 2);
        for (const auto& [name, strength] : engine::EnumTable::Of<eAttackStrength>().Entries())
            for (int i = 0; i < 4; ++i) battle.Game().InstantDamage(*actor, nullptr, 1, eHitType::SPECIAL, eAttackStrength(strength), true);
    }
    for (const std::string row : {"RRRRRRR", "GGGGGGG", "BBBBBBB", "YYYYYYY", "PPPPPPP"}) { // bombs
        battle.Lay(row + "," + row + "," + row + "," + row + "," + row);
        battle.Board().OnClickSpecial(*battle.Board().FindTile({2, 3}));
        battle.WaitUntilReady();
    }
    battle.Board().AddGems();
    for (auto gem = battle.Board().FindSpecialTile(); gem; gem = battle.Board().FindSpecialTile()) {
        battle.Board().OnClickSpecial(*gem);
        battle.WaitUntilReady();
    }
}

TEST(WarmBattle, KeepsItsMemory)
{
    BattleScreen battle;
    const MissionEnemy enemy{"DocksMob1_G", 10, 100, 100000};
    battle.Show({enemy, enemy, enemy, enemy, enemy}, "front_5");
    battle.Board().HintsEnabled = false;
    battle.Wait(2);
    EXPECT_EQ(Allocations(battle, 1), 0u) << "while the player thinks";

    FillPools(battle);
    int specials = 0;
    for (const auto& hero : battle.Game().PlayerActors()) hero->GetBattleActor()->m_manaSpentEvent.Add(hero, [&specials] { ++specials; });
    M3Autoplay::Instance()->Toggle();
    // Now and then something is still more than ever before, but ever more rarely: a whole minute passes without.
    size_t allocations = 1;
    for (int minute = 0; minute < 10 && allocations > 0; ++minute) {
        specials = 0;
        allocations = Allocations(battle, 60);
    }
    EXPECT_EQ(allocations, 0u) << "while chains run";
    EXPECT_GT(specials, 0);
}
