#pragma once
// What a clan's members keep up by donations, for all of them: a donation banks time, and the more time is left, the more effects are on.
#include "gamedata/GameEnums.h"
#include "rules/FlagBank.h"

namespace ZT {
class DictSerialiser;
}

class ClanBuff {
public:
    using eCategory = eClanBuffCategory;
    using eBuffTypes = eClanBuffType;

    static constexpr eCategory ALL_CATEGORIES[] = {eCategory::titan, eCategory::hq}; // that help outside of wars

    explicit ClanBuff(eCategory category) : m_category(category) {}
    bool IsActive() const;
    double ExpireTS() const { return m_bank.m_expires; } // by the server's clock
    int Activate() const { return m_bank.m_collected; }  // donations so far, while it is off
    int Lock() const { return m_lock; }                  // rises with all news of it
    int GetLevel() const;                                // up to which its effects are on; -1 while it is off
    bool IsEffectActive(eBuffTypes buffType) const;
    double GetEffectExpireTime(eBuffTypes buffType) const; // if nobody donates
    void _Donate(int tokens);
    void Serialise(ZT::DictSerialiser& serialiser); // it is only read

private:
    const eCategory m_category;
    int m_lock = -1; // of the last news, so that older ones that come late are ignored
    mutable FlagBank m_bank;
};
