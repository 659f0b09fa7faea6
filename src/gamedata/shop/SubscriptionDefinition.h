#pragma once
// The terms of a subscription: what each day of it brings.
#include <string>

namespace ZT {
class DictSerialiser;
}

struct SubscriptionDefinition {
    bool m_enabled = true;
    std::string m_id;           // of its product in the store
    std::string m_type = "vip"; // the player has one of each type
    int m_days = 0;

    // A day's
    int m_gems = 0;
    int m_lootTickets = 0;
    int m_summonTokens = 0;

    std::string m_name;
    std::string m_icon;

    void Serialise(ZT::DictSerialiser& serialiser);
};
