#pragma once
// The titan that the player's clan fights together. One comes, stays for most of a day and is towed away when all of it is beaten; the others
// strike at times of their own, and sooner when they see somebody else do it. Every dent fills the clan's chest, also when a titan gets away.
//
//     TitanHunt hunt(city);
//     hunt.Strike(player, stage, damage);
//     Value told = hunt.Describe();
#include "engine/core/Random.h"
#include "engine/core/Value.h"
#include <vector>

class City;
struct TitanDefinition;

class TitanHunt {
public:
    using Value = engine::Value;
    explicit TitanHunt(City& city); // which has one from the moment that the player has a clan

    bool IsOn() const; // a titan is there, and may be hit
    bool IsOn(std::string_view titan) const { return IsOn() && m_state["titan_id"].AsText() == titan; }
    void Strike(int id, int stage, const std::vector<int>& damage); // to each enemy; no more than it has left counts
    Value Describe() const;                                         // as it is pushed
    std::vector<Value> TakeChests(); // those that have been filled since the last time, each with what its letter tells
    int TakeBeaten();                // how many titans have been towed since then that the player had hit

    // For the league
    static int64_t Since(const City& city);            // the day on which it began
    static int PointsIn(const City& city, int season); // what the player's clan has won since then
    static int PointsNow(const City& city);            // for the dents in the titan that is there

    // For the city, as time passes
    void PassMoment(engine::Random dice);
    void CarryOut(const Value& plan); // it comes, it leaves, somebody strikes

private:
    void Come();
    void Leave();
    void StrikeByItself(int id);
    std::vector<size_t> StagesLeft() const;
    bool IsForgotten() const; // nobody will see what happens to it now
    int ArmourNow() const;
    void AddScore(int id, int stage, int damage);
    void Remark(const char* occasion, double after);
    void CloseChest();

    City& m_city;
    Value m_state;
};
