#pragma once
// All that the server knows about one player: the document "account-1". Its branches have the form in which they are pushed to the game, so that
// pushing one is one line, and the account's file can be read by people.
#include "engine/core/Value.h"
#include "gamedata/ResourceCollection.h"
#include <stdexcept>
#include <string>

// Thrown when the player may not have what the game asks for: nothing of the request happens then, and the game starts over from what the
// server knows.
class Refusal : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class ServerClock;

class Account {
public:
    using Value = engine::Value;
    static Value NewState(int id, double now, bool knowsTheGame = true); // with what every new player gets

    explicit Account(Value state) : m_state(std::move(state)) {}
    const Value& State() const { return m_state; }
    // What an older or newer game has written, or was spoilt: adds what is missing, and puts aside what makes no sense, and whom the tables
    // don't know until they do.
    static void BringUpToDate(int id, const Value& state, ServerClock& clock);
    int Id() const { return m_state["id"].ToInt32(); }

    int GetNumber(std::string_view key) const { return m_state[key].ToInt32(); }
    void SetNumber(std::string_view key, int number) { m_state.Set(key, number); }
    int Level() const { return GetNumber("level"); }
    void SetTime(double now) { m_now = now; } // of the request that is carried out

    // Resources, by name
    int Held(std::string_view resource) const { return m_state["resources"][resource].ToInt32(); }
    void Add(std::string_view resource, int amount);  // up to what can be stored; what lies above it already stays
    void Take(std::string_view resource, int amount); // refuses when there is less
    void Take(const ResourceCollection& cost);
    void Take(const Value& cost);                    // {"cash": 500}, as the game tells it
    int GetStorage(std::string_view resource) const; // with stores whose builders are done, though nobody has looked yet

    // What the player has done so far, for achievements and tasks
    int Counted(std::string_view counter) const { return m_state["counters"][counter].ToInt32(); }
    void Count(std::string_view counter, int amount);

    // The roster, and what heroes wear. What is new gets an uid.
    const Value& Heroes() const { return m_state["roster"]["heroes"]; }
    const Value& Cars() const { return m_state["roster"]["cars"]; }
    const Value& Equipment() const { return m_state["equipment"]["items"]; }
    std::string AddHero(std::string_view definition);
    std::string AddCar(std::string_view definition);
    std::string AddEquipment(std::string_view definition);
    void RemoveHero(std::string_view uid);

    bool HasSubscription(std::string_view type, double now) const;
    Value* FindSubscription(std::string_view type) const;

    // Lists of bytes, whose highest bit comes first: flags, or two bits for each index
    static bool Bit(const Value& bytes, int bit);
    static void SetBit(const Value& bytes, int bit, bool set = true);
    static int Level(const Value& bytes, int index);
    static void SetLevel(const Value& bytes, int index, int level);

private:
    static void PutSpoiltAside(const Value& state, const Value& complete); // and has what is complete in its place
    std::string NewUid(char kind);
    Value m_state;
    double m_now = 0;
};
