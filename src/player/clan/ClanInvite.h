#pragma once
// Somebody asks to join the player's clan, and what he was answered.
#include <string>

namespace ZT {
class DictSerialiser;
}

class ClanInvite {
public:
    int m_playerId = 0;
    std::string m_message;
    bool m_accepted = false;
    int m_responseFrom = -1;    // the member who answered; -1 while nobody has
    int m_responseTs = -1;      // server time
    std::string m_acceptStatus; // "SUCCESS", "REJECTED" or what kept him from joining; empty while nobody has answered

    void Serialise(ZT::DictSerialiser& serialiser); // it is only read
};
