#pragma once
// The flags of the player's clan. Whoever gives some keeps effects on for all of them, in three fields: against titans, at home and in wars.
#include "engine/core/Random.h"
#include "engine/core/Value.h"
#include "rules/FlagBank.h"

class City;

class FlagPoles {
public:
    using Value = engine::Value;
    explicit FlagPoles(City& city); // they stand from the moment that the player has a clan

    void Give(eClanBuffCategory category, int id, int flags);    // and the clan hears of it
    bool IsOn(eClanBuffCategory category, eClanBuffType effect); // for the player, whom they don't help on his first day
    Value Describe(eClanBuffCategory category) const;            // as it is pushed
    Value DescribeAll() const;                                   // likewise

    void PassMoment(engine::Random dice); // the others give, too

private:
    FlagBank Read(eClanBuffCategory category) const;
    void Write(eClanBuffCategory category, const FlagBank& bank);
    void Announce(eClanBuffCategory category, int id, bool areMany, const std::string& effect);
    City& m_city;
    Value m_state;
};
