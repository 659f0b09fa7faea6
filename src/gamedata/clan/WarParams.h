#pragma once
// The table of clan wars: how long each phase takes, how often the game asks for news, and the buffs that defend a clan.
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class WarParams : public GameTable<WarParams> {
public:
    enum class eBuff { None, AttackBoost, DamageAttacker, MassDispel };

    struct BuffLevel {
        int m_strength = 0; // power of the effect
        int m_numTurns = 0; // from one activation to the next

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct Buff {
        static constexpr const char* TABLE = "wars/buff_stats";
        eBuff m_buff = eBuff::None;
        std::vector<BuffLevel> m_levels; // by the defending clan's buff level
        ActorSpecial::Effect m_effect;
        bool m_multiplyEffectByActivations = false;
        std::string m_visual;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    float m_warHours = 48; // of fighting
    float m_preparationHours = 24;
    float m_matchmakeHours = 24;      // before the start
    float m_fuelRefillHours = 24;     // after it
    float m_setTeamReminderHours = 1; // before matchmaking
    float m_baseRespawnHours = 6;
    float m_respawnHoursPerDefeat = 2;
    float m_pollingUpdateFrequency = 60;   // seconds between requests for news
    float m_socketUpdateFrequency = 300;   // the same while the socket is connected
    float m_pointsPercentageForWin = 0.5f; // the share of a defender's points that a win takes
    Rows<Buff> m_buffStats;                // a war has one of them
    int m_targetChestPoints = 25;
    int m_minimumKingpinLevel = 3; // of the clan's titan, to enter
    float m_delayFinishedKPEntryHours = 12;
    float m_finishedToInactiveHours = 48;
    float m_attackTime = 300; // seconds

    std::string_view GetGameDataId() const override { return "wars"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};

ENUM_NAMES(WarParams::eBuff, None, AttackBoost, DamageAttacker, MassDispel)
