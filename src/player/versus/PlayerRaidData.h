#pragma once
// The player's raids: trophies, the opponent whom the server has chosen, who raided whom, and the best players.
#include "engine/core/Enum.h"
#include "engine/core/Value.h"
#include "player/PlayerModel.h"
#include "player/roster/RosterData.h"

class PlayerRaidData : public PlayerModel {
public:
    struct OpponentData {
        std::string m_name;
        int m_playerId = 0, m_avatar = 0, m_level = 0;
        int m_score = 0, m_rank = 0; // trophies, and the place that they give
        int m_clanId = 0, m_clanSymbol = 0;
        std::string m_clanName;
        int m_winPoints = 0, m_losePoints = 0; // by which the player's trophies change
        RosterData::Heroes m_team;
        RosterData::Cars m_cars; // by place, with none for a hero without a car
        double LastUpdateTime = 0;
        void Serialise(ZT::DictReader& reader);
        void PrecacheAssetBundles() const; // of the cars that they drive
    };
    struct RaidHistory {
        enum class eAttackType { YOUR_RAID, ENEMY_RAID, YOUR_REVENGE, ENEMY_REVENGE };
        std::string m_name; // the other player's
        std::string m_note; // that the visitors have left on the door
        int m_attackerId = 0, m_defenderId = 0, m_avatar = 0, m_level = 0;
        int m_points = 0; // trophies that moved
        int64_t m_ts = 0; // milliseconds
        bool m_isRevenged = false, m_isRevenge = false;
        eAttackType GetAttackType() const;
        bool CanRevenge() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct RaidScore {
        engine::Value m_data; // all that the server tells of the player, and "rank_string"
        int m_playerId = 0, m_score = 0;
        int m_rank = 0, m_visualRank = 0; // from 0; players with equal scores show the same one
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using History = std::vector<RaidHistory>;

    PlayerRaidData();
    void Destroy() override;
    engine::Event<> m_raidLeaderboardUpdated;

    int Score() const { return m_score; }
    int Rank() const { return m_rank; }
    int GetChestTier() const;
    int GetBountyTier() const;
    const std::shared_ptr<OpponentData>& Opponent() const { return m_opponent; } // none until one was found
    const History& GetHistory() const { return m_history; }                      // the newest first
    const History& UnseenRaids() const { return m_unseenRaids; }                 // against the player
    bool HasUnseenRaids() const { return !m_unseenRaids.empty(); }
    void SetAllRaidsSeen();
    const std::vector<RaidScore>& RaidLeaderboardScores() const { return m_leaderboard; }
    bool IsLeaderboardValid() const;

private:
    void SetPlayerRaidData(ZT::DictReader& reader);
    void SetPlayerRaidOpponent(ZT::DictReader& reader);
    void AddPlayerRaidHistory(ZT::DictReader& reader);
    void ClearPlayerRaidOpponent();
    void ExpireRaidLeaderboard();
    void SetRaidLeaderboard(ZT::DictReader& reader);
    void AddGlobalTransactionData(const engine::Value& body);
    void UpdateUnseenRaids();

    int m_score = 0, m_rank = 0;
    std::shared_ptr<OpponentData> m_opponent;
    History m_history, m_unseenRaids;
    std::vector<RaidScore> m_leaderboard;
    double m_leaderboardExpireTime = 0; // seconds since the start
};
ENUM_NAMES(PlayerRaidData::RaidHistory::eAttackType, YOUR_RAID, ENEMY_RAID, YOUR_REVENGE, ENEMY_REVENGE)

namespace PlayerData {
PlayerRaidData* GetRaidData();
}
