#include "player/versus/PlayerRaidData.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/clan/RaidParams.h"
#include "gamedata/heroes/CarDefinition.h"
#include "player/Downloads.h"
#include "player/WhoPlays.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

using engine::Value, ZT::DictReader;

static constexpr const char* SEEN_RAIDS = "seen_raids"; // when the newest raid was that the player has seen, in milliseconds
static constexpr double LEADERBOARD_LASTS = 300;        // seconds

static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

// Records

template <class T> static void ReadTeam(DictReader& reader, const char* key, const char* idsKey, std::vector<std::shared_ptr<T>>& team)
{
    std::vector<std::string> ids;
    reader.Serialise(key, team);
    reader.Serialise(idsKey, ids);
    for (size_t place = 0; place < team.size(); ++place) {
        if (!reader.HasKey(idsKey)) ids.push_back(std::to_string(place));
        if (place < ids.size()) team[place]->m_id = ids[place];
    }
}

void PlayerRaidData::OpponentData::Serialise(DictReader& reader)
{
    reader.Serialise("name", m_name);
    reader.Serialise("player_id", m_playerId);
    reader.Serialise("avatar", m_avatar);
    reader.Serialise("score", m_score);
    reader.Serialise("rank", m_rank);
    reader.Serialise("level", m_level);
    reader.Serialise("clan_id", m_clanId);
    reader.Serialise("clan_name", m_clanName);
    reader.Serialise("clan_symbol", m_clanSymbol);
    reader.Serialise("win_points", m_winPoints);
    reader.Serialise("lose_points", m_losePoints);
    ReadTeam(reader, "team", "hero_ids", m_team);
    ReadTeam(reader, "cars", "car_ids", m_cars);
    for (auto& car : m_cars)
        if (car->m_defId.empty()) car = nullptr;
    LastUpdateTime = ServerTime::GetCurrentTimeInSeconds();
}

void PlayerRaidData::OpponentData::PrecacheAssetBundles() const
{
    for (size_t place = 0; place < m_team.size(); ++place)
        if (const auto& hero = m_team[place]; hero && !hero->m_defId.empty())
            Downloads::Current().PrecacheAsset(hero->GetAssetBundle(place < m_cars.size() ? m_cars[place].get() : nullptr));
}

void PlayerRaidData::RaidHistory::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("attacker_id", m_attackerId);
    serialiser.Serialise("defender_id", m_defenderId);
    serialiser.Serialise("avatar", m_avatar);
    serialiser.Serialise("level", m_level);
    serialiser.Serialise("points", m_points);
    serialiser.Serialise("ts", m_ts);
    serialiser.Serialise("is_revenged", m_isRevenged);
    serialiser.Serialise("is_revenge", m_isRevenge);
    serialiser.Serialise("note", m_note);
}

PlayerRaidData::RaidHistory::eAttackType PlayerRaidData::RaidHistory::GetAttackType() const
{
    const bool isOwn = m_attackerId == PlayerData::GetPlayerId();
    if (m_isRevenge) return isOwn ? eAttackType::YOUR_REVENGE : eAttackType::ENEMY_REVENGE;
    return isOwn ? eAttackType::YOUR_RAID : eAttackType::ENEMY_RAID;
}

bool PlayerRaidData::RaidHistory::CanRevenge() const
{
    return m_defenderId == PlayerData::GetPlayerId() && !m_isRevenge && !m_isRevenged && m_points > 0;
}

void PlayerRaidData::RaidScore::Serialise(ZT::DictSerialiser& serialiser)
{
    m_data = serialiser.GetHashtable();
    serialiser.Serialise("player_id", m_playerId);
    serialiser.Serialise("score", m_score);
    serialiser.Serialise("rank", m_rank);
    m_visualRank = m_rank;
}

// What the server pushes

PlayerRaidData::PlayerRaidData()
{
    Handle("setPlayerRaidData", &PlayerRaidData::SetPlayerRaidData);
    Handle("setPlayerRaidOpponent", &PlayerRaidData::SetPlayerRaidOpponent);
    Handle("addPlayerRaidHistory", &PlayerRaidData::AddPlayerRaidHistory);
    Handle("clearPlayerRaidOpponent", &PlayerRaidData::ClearPlayerRaidOpponent);
    Handle("expireRaidLeaderboard", &PlayerRaidData::ExpireRaidLeaderboard);
    Handle("setRaidLeaderboard", &PlayerRaidData::SetRaidLeaderboard);
    if (const auto transport = ServerTransactionController::Instance())
        transport->m_addGlobalTransactionData.Add(this, &PlayerRaidData::AddGlobalTransactionData);
}

void PlayerRaidData::Destroy()
{
    PlayerModel::Destroy();
    ServerTransactionController::Instance()->m_addGlobalTransactionData.Remove(this, &PlayerRaidData::AddGlobalTransactionData);
}

void PlayerRaidData::AddGlobalTransactionData(const Value& body)
{
    body.Set("last_raid_ts", m_history.empty() ? int64_t(0) : m_history.front().m_ts);
}

void PlayerRaidData::SetPlayerRaidData(ZT::DictReader& reader)
{
    reader.Serialise("score", m_score);
    reader.Serialise("rank", m_rank);
}

void PlayerRaidData::SetPlayerRaidOpponent(ZT::DictReader& reader)
{
    const auto opponent = std::make_shared<OpponentData>();
    reader.Push("opponent");
    opponent->Serialise(reader);
    reader.Pop();
    m_opponent = opponent;
    AssetKeys keys;
    for (const auto& car : opponent->m_cars)
        if (const auto definition = car ? car->GetDefinition() : nullptr) definition->GetRequiredAssetBundles(keys);
    Downloads::Current().CheckAssetBundles(keys);
}

void PlayerRaidData::ClearPlayerRaidOpponent() { m_opponent = nullptr; }

void PlayerRaidData::AddPlayerRaidHistory(ZT::DictReader& reader)
{
    History raids;
    reader.Serialise("history", raids);
    for (const RaidHistory& raid : raids) {
        std::erase_if(m_history,
                      [&](const RaidHistory& known) { return known.m_attackerId == raid.m_attackerId && known.m_ts == raid.m_ts; });
        m_history.push_back(raid);
    }
    std::ranges::stable_sort(m_history, std::greater(), &RaidHistory::m_ts);
    UpdateUnseenRaids();
}

void PlayerRaidData::UpdateUnseenRaids()
{
    m_unseenRaids.clear();
    const int64_t lastSeen = engine::ParseInteger(ZT::PerPlayerPrefs::GetString(SEEN_RAIDS)).value_or(0);
    if (!lastSeen) { // what was before the first look is no news
        ZT::PerPlayerPrefs::SetString(SEEN_RAIDS, std::to_string(int64_t(ServerTime::GetCurrentTimeInSeconds()) * 1000));
        return;
    }
    for (const RaidHistory& raid : m_history)
        if (raid.m_ts > lastSeen && raid.m_defenderId == PlayerData::GetPlayerId()) m_unseenRaids.push_back(raid);
}

void PlayerRaidData::SetAllRaidsSeen()
{
    if (m_unseenRaids.empty()) return;
    ZT::PerPlayerPrefs::SetString(SEEN_RAIDS, std::to_string(m_unseenRaids.front().m_ts));
    m_unseenRaids.clear();
}

int PlayerRaidData::GetChestTier() const { return RaidParams::Instance()->GetChestTier(m_score); }
int PlayerRaidData::GetBountyTier() const { return RaidParams::Instance()->GetBountyTier(m_score); }

// The best players

void PlayerRaidData::SetRaidLeaderboard(ZT::DictReader& reader)
{
    reader.Serialise("scores", m_leaderboard);
    m_leaderboardExpireTime = RealTime() + LEADERBOARD_LASTS;
    for (size_t i = 0; i < m_leaderboard.size(); ++i) {
        RaidScore& score = m_leaderboard[i];
        if (score.m_playerId == PlayerData::GetPlayerId()) m_score = score.m_score;
        if (i && score.m_score == m_leaderboard[i - 1].m_score) {
            score.m_visualRank = m_leaderboard[i - 1].m_visualRank;
            const std::string shared = fmt::format("={}", int64_t(score.m_visualRank) + 1);
            score.m_data.Set("rank_string", shared);
            m_leaderboard[i - 1].m_data.Set("rank_string", shared);
        } else {
            score.m_data.Set("rank_string", std::to_string(int64_t(score.m_visualRank) + 1));
        }
    }
    m_raidLeaderboardUpdated();
}

void PlayerRaidData::ExpireRaidLeaderboard()
{
    m_leaderboardExpireTime = 0;
    m_leaderboard.clear();
}

bool PlayerRaidData::IsLeaderboardValid() const { return !m_leaderboard.empty() && RealTime() < m_leaderboardExpireTime; }
