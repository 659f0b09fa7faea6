#include "player/clan/ClanBuff.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "server/ServerTime.h"

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
static ClanBuffParams::Category Definition(ClanBuff::eCategory category)
{
    return ClanBuffParams::Instance()->GetCategoryDefinition(category);
}

bool ClanBuff::IsActive() const { return m_expireTS > Now(); }

int ClanBuff::GetLevel() const
{
    if (!IsActive()) return m_level = -1;
    const int segment = Definition(m_category)->GetLevelSegment(m_expireTS - Now());
    return m_level = std::clamp(m_level, segment - 1, segment);
}

bool ClanBuff::IsEffectActive(eBuffTypes buffType) const
{
    const auto definition = Definition(m_category);
    const auto level = std::ranges::find(definition->m_levels, buffType, &ClanBuffParams::CategoryDefinition::Level::m_buffType);
    return level != definition->m_levels.end() && GetLevel() >= int(level - definition->m_levels.begin());
}

double ClanBuff::GetEffectExpireTime(eBuffTypes buffType) const
{
    const auto level = Definition(m_category)->GetLevel(buffType);
    return m_expireTS - (level ? double(level->StartTime) : 0);
}

void ClanBuff::_Donate(int tokens)
{
    const auto definition = Definition(m_category);
    if (definition->m_levels.empty()) return;
    if (Now() > m_expireTS) {
        const auto& first = definition->m_levels.front();
        m_activate += tokens;
        if (m_activate < first.m_tokens) return;
        m_expireTS = Now() + double(first.m_activeTime);
        m_level = 0;
        tokens = std::exchange(m_activate, 0) - first.m_tokens;
    }
    for (; tokens > 0; --tokens) m_expireTS += double(definition->GetSecondsPerDontation(m_expireTS - Now()));
}

void ClanBuff::Serialise(ZT::DictSerialiser& serialiser)
{
    constexpr int64_t RESTARTED = 1000; // so much lower isn't late, but counted anew
    int lock = -1;
    serialiser.Serialise("lock", lock);
    if (lock < m_lock && int64_t(m_lock) - lock < RESTARTED) return;
    m_lock = lock;
    serialiser.Serialise("expire_ts", m_expireTS);
    serialiser.Serialise("level", m_level);
    serialiser.Serialise("activate", m_activate);
}
