#pragma once
// What a clan gets for its flags. They bank time, which runs out; the more is left, the more effects are on. A level comes when its own time
// is full, and goes when that is used up.
#include "gamedata/clan/ClanBuffParams.h"

struct FlagBank {
    using Definition = ClanBuffParams::CategoryDefinition;
    double m_expires = 0; // by the server's clock
    int m_collected = 0;  // flags so far, while it is empty
    int m_level = -1;     // as it was last seen; -1 while it is empty

    int UpdateLevel(const Definition& definition, double now);
    void Give(const Definition& definition, int flags, double now);
};
