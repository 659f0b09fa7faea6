/*
 * Holds the clan's titan event as the server tells it and answers questions about it. Serialise
 * takes in the whole event and makes the mode data on demand, while AddAttack reads news of one
 * attack into the same object and then keeps the scores in order and the history free of repeats.
 * The health checks go from the stages down to their enemies. GetArmorBuff joins the stages with
 * the definition that is found through the titan's id.
 */
#include "player/versus/TitanData.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/missions/MissionParams.h"
#include "player/SoundNumbers.h"

using ZT::DictSerialiser;

void TitanData::TitanEnemy::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("health", m_health);
    serialiser.Serialise("max_health", m_maxHealth);
}

void TitanData::TitanStage::Serialise(DictSerialiser& serialiser) { serialiser.Serialise("enemies", m_enemies); }

// A stage without enemies has nobody alive, so it counts as defeated.
bool TitanData::TitanStage::IsAlive() const
{
    return std::ranges::any_of(m_enemies, [](const TitanEnemy& enemy) { return enemy.m_health > 0; });
}

void TitanData::KillAllTitansMode::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("titan_id", m_titanId);
    serialiser.Serialise("stages", m_stages);
}

// True as well when there are no stages, as in mode data that was just made and not yet read.
bool TitanData::KillAllTitansMode::IsDefeated() const { return std::ranges::all_of(m_stages, &TitanStage::IsDefeated); }

int TitanData::KillAllTitansMode::GetTotalRemainingHealth() const
{
    // Summed in 64 bits, as several int values together may not fit an int. Health below 0 isn't
    // cut off first: enemies with 200 and -50 give 150.
    int64_t health = 0;
    for (const TitanStage& stage : m_stages)
        for (const TitanEnemy& enemy : stage.m_enemies) health += enemy.m_health;
    return int(std::clamp<int64_t>(health, -LARGEST_AMOUNT, LARGEST_AMOUNT));
}

void TitanData::History::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("pid", m_playerId);
    serialiser.Serialise("i", m_enemyIndex);
    serialiser.Serialise("d", m_damage);
    serialiser.Serialise("t", m_ts);
}

void TitanData::Score::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("pid", m_playerId);
    serialiser.Serialise("d", m_totalDamage);
}

void TitanData::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("state", m_state);
    serialiser.Serialise("finish_ts", m_finishTS);
    serialiser.Serialise("next_ts", m_nextTS);
    serialiser.Serialise("mode", m_mode);
    serialiser.Serialise("history", m_history);
    serialiser.Serialise("scores", m_scores);
    serialiser.Serialise("titan_chest", m_chest);
    serialiser.Serialise("chest_participation", m_chestParticipation);
    serialiser.Serialise("chest_target", m_chestTarget);
    // The mode must have been read by now, since it decides whether the titan's own fields are
    // looked for in this dictionary.
    if (m_mode == eMode::NONE) return; // what was there of a titan stays
    if (!m_modeData) m_modeData = std::make_shared<KillAllTitansMode>();
    m_modeData->Serialise(serialiser);
}

void TitanData::AddAttack(ZT::DictReader& reader)
{
    // Comes first because it may replace m_scores and m_history, which would leave an iterator
    // found earlier pointing nowhere.
    reader.Serialise("titan", *this);
    int playerId = 0;
    reader.Serialise("player_id", playerId);
    auto score = std::ranges::find(m_scores, playerId, &Score::m_playerId);
    // Inserting may move the whole vector, so the iterator that it returns has to be used from
    // here on.
    if (score == m_scores.end()) score = m_scores.insert(score, Score{playerId});
    reader.Serialise("score", *score);
    // Players with equal damage keep their order. After this, the iterator above may point to
    // another player's score.
    std::ranges::stable_sort(m_scores, std::greater(), &Score::m_totalDamage);

    History attack;
    reader.Serialise("history", attack);
    // Player and time together identify an attack. The history read with the titan may already
    // hold this one.
    const auto isSame = [&](const History& known) { return known.m_playerId == attack.m_playerId && known.m_ts == attack.m_ts; };
    if (std::ranges::none_of(m_history, isSame)) m_history.push_back(attack);
}

std::shared_ptr<const TitanDefinition> TitanData::GetTitanDefinition() const
{
    return m_modeData ? FindRow(MissionParams::Instance()->m_titanDefinitions, &TitanDefinition::m_id, m_modeData->m_titanId) : nullptr;
}

void TitanData::GetArmorBuff(float& armor, float& max) const
{
    armor = max = 0;
    const auto definition = GetTitanDefinition();
    // A definition is found only through m_modeData, so past this line m_modeData can't be null.
    if (!definition) return;
    const auto& buffs = definition->m_minionBuffs;
    for (size_t i = 0; i < buffs.size() && i + 1 < m_modeData->m_stages.size(); ++i) { // the first stage is the titan's own
        if (buffs[i].m_type != TitanDefinition::eTitanBuff::ARMOR) continue;
        // Buff i belongs to stage i + 1. With armor buffs of 10 and 20 and the second minion
        // beaten, max is 30 and armor is 10.
        max += buffs[i].m_amount;
        if (m_modeData->m_stages[i + 1].IsAlive()) armor += buffs[i].m_amount;
    }
}
