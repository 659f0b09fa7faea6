#pragma once
// What special effects can do, to whom, and under which conditions. An effect of a new kind gets a name here, a case in
// src/battle/rules/M3GameEffects.cpp, and a text for each target that it is used on: TEXT_SpecialEffect_<Effect>_<Target>.
#include "engine/core/Enum.h"

NAMED_ENUM(eSpecialEffect, Damage, Heal, ReduceMana, DispelNegative, DispelPositive, HealDamageDealt, GainMana, HealExact, DamageExact,
           ShuffleBoard, Revive, DelayAttack, ApplyBuff, StealBuffs, StealBuffsForTeam, StealMana, DamagePercentRemainingHealth, ResetBoard,
           DispelAll, NUM)

// Seen from whoever casts it
NAMED_ENUM(eSpecialTarget, Enemy, EnemyAndAdjacent, AllEnemies, Self, SelfAndAdjacent, AllAllies, RedEnemies, GreenEnemies, BlueEnemies,
           PurpleEnemies, YellowEnemies, RedAllies, GreenAllies, BlueAllies, PurpleAllies, YellowAllies, FlankEnemies, FlankAllies,
           RandomEnemy, RandomAlly, OtherAllies)

NAMED_ENUM(eSpecialModifier, None, IfHealthAbove, IfHealthBelow, IfManaAbove, IfManaBelow, CancelPreviousEffect, RedOnly, GreenOnly,
           BlueOnly, PurpleOnly, YellowOnly, MinorEffectToNonTarget, DoublePowerIfOneTarget, OnlyCastAsAttacker, OnlyCastAsDefender,
           Piercing, NumTargets, NumTargetsNoRepeat, ScalePowerByPreviousTargetCount, IncreasePowerPerPreviousTarget, CapDamage, NotRed,
           NotGreen, NotBlue, NotPurple, NotYellow)

NAMED_ENUM(eBuffModifier, None, Undispellable, ResetIfHealed, IncreaseWhenHit, ActivationsPerTurn)
