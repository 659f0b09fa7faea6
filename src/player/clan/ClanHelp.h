#pragma once
// A member of the clan has asked the others to help with a building. Each help waits until the one who asked collects it.
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class ClanHelp {
public:
    int m_version = -1;     // of the last news, so that older ones that come late are ignored
    double m_updatedTS = 0; // likewise
    std::string m_helpId;
    int m_playerId = 0;         // who asked
    std::vector<int> m_helpers; // in the order in which they helped
    int m_helpRequired = 0;     // still wanted
    int m_numToCollect = 0;     // given, and not collected yet
    double m_expireTS = 0;      // server time
    engine::Value m_request;    // {"building_type": "cash_farm", "index": 0}

    void _CollectHelp() { --m_numToCollect; }
    void Serialise(ZT::DictSerialiser& serialiser); // it is only read
};
