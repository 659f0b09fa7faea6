#pragma once
// The table of a clan's buffs. What members donate banks time, and the more time is left, the more effects are on. It also holds how strong
// each effect is.
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include <optional>

class ClanBuffParams : public GameTable<ClanBuffParams> {
public:
    struct CategoryDefinition {
        struct Level {
            eClanBuffType m_buffType = eClanBuffType::titan_extra_damage_tiles; // what it switches on
            int m_tokens = 0;                                                   // donations that fill it
            float m_activeTime = 0;                                             // seconds that it adds to the bank
            float m_secondsPerDonation = 0;                                     // while the time left lies within it
            float StartTime = 0;                                                // seconds of all levels below it

            void Serialise(ZT::DictSerialiser& serialiser);
        };
        std::vector<Level> m_levels;

        int GetLevelSegment(double secondsToExpire) const; // the level in which the time left lies, their number when it is beyond all
        float GetSecondsPerDontation(double secondsToExpire) const;
        std::optional<Level> GetLevel(eClanBuffType buffType) const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using Category = std::shared_ptr<const CategoryDefinition>;

    Category m_titanDefinition = std::make_shared<CategoryDefinition>();
    Category m_hqDefinition = std::make_shared<CategoryDefinition>();
    Category m_warDefinition = std::make_shared<CategoryDefinition>();

    double m_clanJoinNoBuffTime = 86'400; // seconds without effects for a new member
    int m_largeTokenValue = 5;            // small ones that a large one counts for

    float m_buildTimeCooldown = 14'400;
    std::vector<float> m_buildTimeSecondsPerLevel; // by the level that is being built
    float m_cashVanCooldown = 14'400;
    std::vector<int> m_cashPerHQ;
    float m_trainingXp = 1.1f;
    float m_trainingSpecialChance = 1.1f;

    float m_titanAttackStatMultiplier = 1;
    float m_extraDamageMultiplier = 2, m_extraManaMultiplier = 2;     // of a bonus tile
    int m_titanDamageTileFrequency = 3, m_titanManaTileFrequency = 3; // one each so many moves
    int m_extraTitanTime = 10;                                        // seconds
    int m_titanFuelCooldown = 86'400;
    int m_xpPerFuel = 1;

    Category GetCategoryDefinition(eClanBuffCategory category) const; // none for INVALID, which is logged
    int GetCashVanReward(int hqLevel) const;                          // the last amount for higher levels
    float GetBuildTimeSaved(int level) const;                         // seconds, for what is being built above that level; likewise

    // A sentence with the effect's numbers, or the key of its text when there are none.
    std::string GetBuffDescription(eClanBuffType buffType) const;

    std::string_view GetGameDataId() const override { return "clan_buffs"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
