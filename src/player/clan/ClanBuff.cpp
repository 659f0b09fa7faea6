#include "player/clan/ClanBuff.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "server/ServerTime.h"

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
static ClanBuffParams::Category Definition(ClanBuff::eCategory category)
{
    return ClanBuffParams::Instance()->GetCategoryDefinition(category);
}

bool ClanBuff::IsActive() const { return m_bank.m_expires > Now(); }
int ClanBuff::GetLevel() const { return m_bank.UpdateLevel(*Definition(m_category), Now()); }

bool ClanBuff::IsEffectActive(eBuffTypes buffType) const
{
    const auto definition = Definition(m_category);
    const auto level = std::ranges::find(definition->m_levels, buffType, &ClanBuffParams::CategoryDefinition::Level::m_buffType);
    return level != definition->m_levels.end() && GetLevel() >= int(level - definition->m_levels.begin());
}

double ClanBuff::GetEffectExpireTime(eBuffTypes buffType) const
{
    const auto level = Definition(m_category)->GetLevel(buffType);
    return m_bank.m_expires - (level ? double(level->StartTime) : 0);
}

void ClanBuff::_Donate(int tokens) { m_bank.Give(*Definition(m_category), tokens, Now()); }

void ClanBuff::Serialise(ZT::DictSerialiser& serialiser)
{
    constexpr int64_t RESTARTED = 1000; // so much lower isn't late, but counted anew
    int lock = -1;
    serialiser.Serialise("lock", lock);
    if (lock < m_lock && int64_t(m_lock) - lock < RESTARTED) return;
    m_lock = lock;
    serialiser.Serialise("expire_ts", m_bank.m_expires);
    serialiser.Serialise("level", m_bank.m_level);
    serialiser.Serialise("activate", m_bank.m_collected);
}
