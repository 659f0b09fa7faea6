#include "player/clan/ClanInvite.h"
#include "foundation/serialiser/DictSerialiser.h"

void ClanInvite::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("data", [this](ZT::DictSerialiser& data) {
        data.Serialise("player_id", m_playerId);
        data.Serialise("msg", m_message);
        data.Serialise("accepted", m_accepted);
        data.Serialise("response", m_responseFrom);
        data.Serialise("ts", m_responseTs);
        data.Serialise("status", m_acceptStatus);
    });
    if (m_responseFrom > 0 && m_acceptStatus.empty()) m_acceptStatus = m_accepted ? "SUCCESS" : "REJECTED";
}
