#pragma once
// A clan would like to have a player who has none. The server recommends it, and it is offered once.
#include "engine/core/Component.h"
#include "engine/core/Value.h"

class ClanUpsellDialog : public engine::Component {
public:
    void OnJoin();
    void OnBack();
    void OnNameSet(); // the player has said who he is

private:
    void OnTransitionInStarted();
    void LogAnswer(bool joins) const;
    void Join();
    engine::Value m_clanData;
    int m_clanId = -1, m_titan = 0;
    int m_seenCount = 0; // since the player last joined a clan
    static const bool g_described;
};
