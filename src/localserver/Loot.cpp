#include "localserver/Loot.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"

Loot::Loot(const engine::Value& table)
{
    ZT::DictReader reader(table);
    m_params.Serialise(reader);
}

// The place of one of them, drawn by their weights; -1 when there is nothing to draw.
template <class T, class F> static int DrawOne(const std::vector<T>& list, F weightOf)
{
    int all = 0;
    for (const T& one : list) all += std::max(weightOf(one), 0);
    int left = engine::World::Current().GetRandom().Range(0, all);
    for (size_t place = 0; place < list.size(); ++place)
        if ((left -= std::max(weightOf(list[place]), 0)) < 0) return int(place);
    return -1;
}

engine::Value Loot::Draw(std::string_view definition, const Filter& filter) const
{
    engine::Value drawn = engine::Value::NewObject();
    const auto found = std::ranges::find(m_params.m_lootDefs, definition, &LootParams::LootDefinition::m_id);
    if (found == m_params.m_lootDefs.end()) {
        Debug::LogErrorFormat("There is no loot {}", definition);
        return drawn;
    }
    for (const auto& roll : found->m_bucketRolls) {
        const int chosen = DrawOne(roll.m_rollScores, [](const auto& score) { return score.m_score; });
        const auto bucket = std::ranges::find(m_params.m_buckets, roll.m_bucketId, &LootParams::BucketDefinition::m_id);
        if (chosen < 0 || bucket == m_params.m_buckets.end()) continue;
        for (int i = 0; i < roll.m_rollScores[size_t(chosen)].m_numRolls; ++i) {
            const int place =
                DrawOne(bucket->m_lootScores, [&](const auto& score) { return score.m_score * (filter ? filter(score.m_item) : 1); });
            if (place < 0) break; // the filter leaves nothing
            const std::string& item = bucket->m_lootScores[size_t(place)].m_item;
            drawn.Set(item, drawn[item].ToInt32() + 1);
        }
    }
    return drawn;
}
