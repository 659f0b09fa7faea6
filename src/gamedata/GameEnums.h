#pragma once
// Enumerations that the tables, the player's state and the battle share. They travel by name. A class that owns one has an alias for it:
// HeroParams::eElement is eElement.
#include "engine/core/Enum.h"

// Whatever the player holds an amount of. NUM is an empty slot.
// clang-format off
NAMED_ENUM(eResourceType,
    gems, cash, metal, recruits, summon_tokens, epic_hero_tokens, xp,
    a1_1, a1_2, a1_3, a1_4, a2_1, a2_2, a2_3, a2_4, a2_5, a2_6,
    a3_1, a3_2, a3_3, a3_4, a3_5, a3_6, a3_7, a3_8, a3_9, a3_10, a3_11, a4_1, a4_2, a4_3, a4_4, a4_5, a4_6, a4_7,
    hero_common, hero_uncommon, car_common, car_uncommon,
    b1_1, b1_2, b1_3, b1_4, b1_5, b2_1, b2_2, b2_3, b2_4, b2_5, b3_1, b3_2, b3_3, b3_4, b4_1, b4_2, b4_3, b4_4, b4_5, b4_6,
    c1_1, c1_2, c1_3, c1_4, c1_5, c1_6, c1_7, c2_1, c2_2, c2_3, c2_4, c2_5, c2_6, c3_1, c3_2, c3_3, c3_4, c4_1, c4_2, c4_3,
    p2_1, p2_2, p2_3, p2_4, p2_5, p2_6, p3_1, p3_2, p3_3,
    loot_tickets, campaign_flasks, raid_flasks, titan_flasks, clan_buff_tokens, clan_buff_tokens_lg, keys, cubes,
    p3_4, p3_5, p3_6, p3_7, p3_8, p3_9, p3_10, p4_1, p4_2, p4_3, p4_4, p4_5, epic_car_tokens, jailbreak_tokens,
    NUM)
// clang-format on

// Colours of heroes, cars, enemies, tiles and equipment. As a filter NUM takes any colour and Empty any car.
NAMED_ENUM(eElement, Red, Green, Blue, Purple, Yellow, NUM, Empty)

// Shown as stars: its number + 1.
NAMED_ENUM(eRarity, Common, Uncommon, Rare, Epic, Legendary)

NAMED_ENUM(eBuildingType, stronghold, cash_farm, metal_farm, cash_store, metal_store, recruits_store, training_camp, forge, scrapyard, NUM)

// What a building researches: heroes to train, or items to craft.
NAMED_ENUM(eResearchType, Training, Crafting)

NAMED_ENUM(eClanBuffCategory, titan, hq, war, INVALID)

// What the levels of a clan's buffs switch on.
NAMED_ENUM(eClanBuffType, titan_extra_damage_tiles, titan_extra_mana_tiles, titan_fuel_bonus, titan_time, titan_attack_bonus, build_time,
           cash_van, training_xp, training_special_chance, ingame_hero_xp, war_defence_1, war_defence_2, war_defence_3, war_defence_4,
           war_defence_5, INVALID)

// What a daily or weekly task counts.
enum class eTaskType {
    invalid = -1,
    complete_all,
    collect_farm_metal,
    collect_farm_cash,
    collect_farm,
    earn_metal,
    earn_cash,
    campaign_missions,
    levelup_crew,
    start_building_upgrade,
    train_crew,
    find_recruits,
    attack_kingpins,
    contact_crew,
    finish_raids,
    win_raids,
    use_battle_items,
    donate_buffs,
    heist_missions,
    kill_enemies,
    kill_crew,
    complete_all_daily_tasks,
    NUM
};
ENUM_NAMES(eTaskType, invalid, complete_all, collect_farm_metal, collect_farm_cash, collect_farm, earn_metal, earn_cash, campaign_missions,
           levelup_crew, start_building_upgrade, train_crew, find_recruits, attack_kingpins, contact_crew, finish_raids, win_raids,
           use_battle_items, donate_buffs, heist_missions, kill_enemies, kill_crew, complete_all_daily_tasks, NUM)

// How a clan's boss is fought.
NAMED_ENUM(eTitanMode, NONE, KILL_ALL)

// How well the device performs, worst first.
NAMED_ENUM(eDevicePerformance, UNKNOWN, LOW, MED, HIGH, BEST, NUM)

// How an actor is shown in a battle.
NAMED_ENUM(eActorVisual, HERO_CARD, ENEMY_VEHICLE, ENEMY_CHARACTER)

// What a buff changes on the actor that carries it: ActorBuffs::eBuffType.
NAMED_ENUM(eActorBuffType, None, Attack, Defence, CounterAttack, Poison, Mana, ShareDamage, Accuracy, InaccurateAttack, Burning,
           HealPerTurn, HealExactPerTurn, HealDamageDealt, Healing, Silence, StealHealthPerTurn, StealHealthExactPerTurn, StealManaPerTurn,
           GainManaPerTurn, AttackRed, AttackGreen, AttackBlue, AttackPurple, AttackYellow, DefenceRed, DefenceGreen, DefenceBlue,
           DefencePurple, DefenceYellow, TitanAttack, ReduceDamageToOne, Taunt, ImmuneToBuff, ImmuneToDebuff, ImmuneToManaAttack,
           GainManaForCounterAttack, DamageAfterTurns, ReflectDebuff, ChangeColour, ResurrectOnDeath, Dodge, ResurrectPending, NUM)
