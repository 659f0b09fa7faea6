#pragma once
// The chat of the player's clan: he is in it as long as he is in the clan.
#include "foundation/Around.h"

class ClanChat : public Around<ClanChat> {
public:
    virtual ~ClanChat() = default;

    virtual void JoinClanChatRoom() {}
    virtual void LeaveClanChat() {}
};
