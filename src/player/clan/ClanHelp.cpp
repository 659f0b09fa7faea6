#include "player/clan/ClanHelp.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "player/SoundNumbers.h"

void ClanHelp::Serialise(ZT::DictSerialiser& serialiser)
{
    int version = 0;
    serialiser.Serialise("version", version);
    if (m_version >= 0 && version < m_version) return;
    m_version = version;
    double updated = -1;
    serialiser.Serialise("ts", updated);
    if (updated > 0) {
        if (updated <= m_updatedTS) return;
        m_updatedTS = updated;
    }
    serialiser.Serialise("help_uid", m_helpId);
    serialiser.Serialise("player_id", m_playerId);
    serialiser.Serialise("helpers", m_helpers);
    SerialiseWithin(serialiser, "help_required", m_helpRequired, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "help_collects", m_numToCollect, 0, LARGEST_AMOUNT);
    serialiser.Serialise("expire_ts", m_expireTS);
    serialiser.Serialise("request", m_request);
}
