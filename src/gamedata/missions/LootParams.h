/*
 * Holds the loot data as plain rows in three lists that refer to each other by bucket id. Buckets
 * say what can be drawn, definitions say which buckets are rolled and how often, and bonuses carry
 * a multiplier for a bucket. Nothing is linked by pointer, so a list can be changed without
 * leaving the others dangling.
 */
#pragma once
// The table of what chests and rewards may hold. The server draws from it; the game only keeps it.
#include "gamedata/GameTable.h"
#include <vector>

class LootParams : public GameTable<LootParams> {
public:
    struct LootScore {
        std::string m_item;
        int m_score = 0; // its weight in the bucket

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct BucketDefinition {
        // Rolls and bonuses name the bucket by this, so renaming it means changing them too.
        std::string m_id;
        std::vector<LootScore> m_lootScores;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct RollScore {
        // With entries of 1 roll at score 3 and 2 rolls at score 1, a single roll weighs three
        // times as much as two.
        int m_numRolls = 0;
        int m_score = 0; // its weight

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct BucketRoll {
        std::string m_bucketId;
        std::vector<RollScore> m_rollScores;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct LootDefinition {
        std::string m_id;
        // One definition can roll several buckets, each with its own weighted numbers of rolls.
        std::vector<BucketRoll> m_bucketRolls;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct LootBonus {
        std::string m_bucketId;
        // The default of 1 is neutral for a factor.
        int m_rollMultiplier = 1;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    std::vector<BucketDefinition> m_buckets;
    std::vector<LootDefinition> m_lootDefs;
    std::vector<LootBonus> m_lootBonuses;

    std::string_view GetGameDataId() const override { return "loot"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
