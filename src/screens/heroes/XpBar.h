#pragma once
// How far a hero is on the way to its next level.

class RosterHero;

struct XpBar {
    XpBar(const RosterHero& hero, int xp); // as it would be with that much experience
    int m_level = 0;                       // from 0
    int m_xp = 0, m_max = 0;               // in this level; at the top one both are all that it took
    float m_fill = 0;                      // 0 to 1
};
