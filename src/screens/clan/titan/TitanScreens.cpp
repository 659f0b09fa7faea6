// Screens about the clan's titan: who has hit it how hard, what a battle has done to it, and what is won when it is gone.
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/GenericScreenData.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "sound/AudioMixerManager.h"
#include "ui/dd/Variables.h"

using engine::Describe, engine::Value, ZT::StringUtils;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

// A player, and whether the clan has him.
static Value DescribeRow(int playerId, int damage, const ClanMember* member)
{
    const Value row = Value::NewObject(
        {{"is_active_member", bool(member)}, {"id", playerId}, {"damage", damage}, {"is_player", playerId == PlayerData::GetPlayerId()}});
    if (!member) return row;
    row.Set("name", member->m_name);
    row.Set("level", member->m_level);
    row.Set("avatar_id", member->m_avatar);
    return row;
}

class TitanLeaderboardScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        auto scores = Clan().GetTitanData().m_scores;
        std::vector<Value> rows;
        if (const auto clan = Clan().GetPlayerClan())
            for (const auto& member : clan->m_members) {
                const auto score = std::ranges::find(scores, member->m_playerId, &TitanData::Score::m_playerId);
                rows.push_back(DescribeRow(member->m_playerId, score != scores.end() ? score->m_totalDamage : 0, member.get()));
                if (score != scores.end()) scores.erase(score);
            }
        for (const auto& left : scores) rows.push_back(DescribeRow(left.m_playerId, left.m_totalDamage, nullptr));
        std::ranges::stable_sort(rows, std::greater(), [](const Value& row) { return row["damage"].AsInt(); });
        for (size_t place = 0; place < rows.size(); ++place) rows[place].Set("pos", int(place) + 1);
        Get<ZT::Variables>()->SetVariable("players", Value::NewList(rows));
    }
    static const bool g_described;
};
const bool TitanLeaderboardScreen::g_described = Describe<TitanLeaderboardScreen>("TitanLeaderboardScreen")
                                                     .On<&TitanLeaderboardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                     .Requires<ZT::Variables>();

class TitanResultsScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        if (const auto mixer = AudioMixerManager::Instance()) mixer->TransitionToSnapshot("no_sfx", 1);
        const TitanData& titan = Clan().GetTitanData();
        const auto definition = titan.GetTitanDefinition();
        const auto game = M3Game::Instance();
        if (!definition || !game) return; // the clan has none any more
        const int start = game->GetTitanStartHealth(), end = game->GetTitanEndHealth(), total = GetFullHealth(*titan.m_modeData);
        const auto share = [total](int health) { return total > 0 ? float(health) / float(total) : 0.f; };
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("titan_name", definition->m_id);
        ShowEnemy(dd, *definition);
        dd.SetVariable("difficulty", definition->m_difficulty + 1);
        dd.SetVariable("total_health", total);
        dd.SetVariable("remaining_health", end);
        dd.SetVariable("health_string", StringUtils::GetNiceNumber(end) + " / " + StringUtils::GetNiceNumber(total));
        dd.SetVariable("health_portion", share(end));
        dd.SetVariable("health_before", share(start));
        dd.SetVariable("damage_dealt", start - end);
        dd.SetVariable("titan_time", titan.m_finishTS);
        dd.SetVariable("top_player", GetTopPlayer(titan));
    }
    // The titan itself, or the gang on one of its flanks.
    static void ShowEnemy(ZT::Variables& dd, const TitanDefinition& titan)
    {
        const int stage = MissionController::Instance()->GetCurrentStageIndex();
        const std::string& id = titan.m_stages.at(size_t(stage)).m_enemies.at(0).m_id;
        const EnemyDefinition& enemy = NeedRow(EnemyParams::Instance()->FindEnemyDefinition(id), id);
        dd.SetVariable("is_guard", stage > 0);
        dd.SetVariable("name", stage > 0 ? fmt::format("Guard{}", stage) : titan.m_id);
        dd.SetVariable("image", enemy.m_frontendImage);
        dd.SetVariable("element", enemy.m_element);
    }
    static int GetFullHealth(const TitanData::KillAllTitansMode& titan)
    {
        const size_t stage = size_t(MissionController::Instance()->GetCurrentStageIndex());
        int total = 0;
        if (stage < titan.m_stages.size())
            for (const auto& enemy : titan.m_stages[stage].m_enemies) total += enemy.m_maxHealth;
        return total;
    }
    static std::string GetTopPlayer(const TitanData& titan)
    {
        const auto top = std::ranges::max_element(titan.m_scores, {}, &TitanData::Score::m_totalDamage);
        if (top == titan.m_scores.end()) return PlayerData::Instance()->GetPlayerName();
        const auto member = Clan().FindPlayerData(top->m_playerId);
        return member ? member->m_name : "Ex-Member";
    }
    static const bool g_described;
};
const bool TitanResultsScreen::g_described = Describe<TitanResultsScreen>("TitanResultsScreen")
                                                 .On<&TitanResultsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .Requires<ZT::Variables>();

class TitanRewardScreen : public engine::Component {
    void OnGenericScreenInit(std::shared_ptr<const ZT::GenericScreenData> data)
    {
        const Value& mail = data->m_variables;
        const int health = mail["health"].ToInt32(), full = mail["max_health"].ToInt32();
        ZT::Variables& dd = *Get<ZT::Variables>();
        ShowTitan(dd, mail["titan_id"].ToText());
        dd.SetVariable("health_string", fmt::format("{}/{}", health, full));
        dd.SetVariable("health_percent", full > 0 ? float(health) / float(full) : 0.f);
        ShowScores(dd, mail["scores"]);
    }
    // An older letter may tell of one that is no longer in the tables.
    void ShowTitan(ZT::Variables& dd, const std::string& id) const
    {
        const auto titan = FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, id);
        const bool hasEnemy = titan && !titan->m_stages.empty() && !titan->m_stages.front().m_enemies.empty();
        const auto enemy =
            hasEnemy ? EnemyParams::Instance()->FindEnemyDefinition(titan->m_stages.front().m_enemies.front().m_id) : nullptr;
        if (!enemy) return Debug::LogError("A letter tells of a titan that nobody knows: " + id, this);
        dd.SetVariable("image", enemy->m_frontendImage);
        dd.SetVariable("element", enemy->m_element);
        dd.SetVariable("difficulty", titan->m_difficulty + 1);
    }
    // Under a headline for each tier
    static void ShowScores(ZT::Variables& dd, const Value& scores)
    {
        const Value rows = Value::NewList();
        int tier = -1, rank = 0, own = 0;
        for (const Value& score : scores.Items()) {
            const int id = score["i"].ToInt32(), damage = score["s"].ToInt32(), itsTier = score["t"].ToInt32();
            if (std::exchange(tier, itsTier) != itsTier) rows.Add(Value::NewObject({{"item_type", "tier"}, {"tier", itsTier}}));
            const Value row = DescribeRow(id, damage, Clan().FindPlayerData(id).get());
            row.Set("rank", rank++);
            rows.Add(row);
            if (id == PlayerData::GetPlayerId()) own = damage;
        }
        dd.SetVariable("damage_dealt", own);
        dd.SetVariable("scores", rows);
    }
    static const bool g_described;
};
const bool TitanRewardScreen::g_described = Describe<TitanRewardScreen>("TitanRewardScreen")
                                                .On<&TitanRewardScreen::OnGenericScreenInit>("OnGenericScreenInit")
                                                .Requires<ZT::Variables>();
