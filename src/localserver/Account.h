#pragma once
// All that the server knows about one player, as one tree. Its branches have the form in which they are pushed to the game, so that pushing
// one is one line, and the account's file can be read by people.
#include "engine/core/Value.h"
#include "gamedata/ResourceCollection.h"
#include <string>

class Account {
public:
    using Value = engine::Value;
    static Value NewState(int id, double now); // with what every new player gets

    Account(std::string path, Value state) : m_path(std::move(path)), m_state(std::move(state)) {}
    const Value& State() const { return m_state; }
    void SetState(Value state) { m_state = std::move(state); }
    void Save() const;
    int Id() const { return m_state["id"].ToInt32(); }

    int GetNumber(std::string_view key) const { return m_state[key].ToInt32(); }
    void SetNumber(std::string_view key, int number) { m_state.Set(key, number); }

    // Resources, by name
    int Held(std::string_view resource) const { return m_state["resources"][resource].ToInt32(); }
    void Add(std::string_view resource, int amount); // no more than can be stored, no less than nothing
    void Add(const ResourceCollection& resources);
    void Spend(const ResourceCollection& cost);
    void SpendClientCost(const Value& cost); // {"cash": 500}, as the game tells it
    int GetStorage(std::string_view resource) const;

    // The roster
    const Value& Heroes() const { return m_state["roster"]["heroes"]; }
    const Value& Cars() const { return m_state["roster"]["cars"]; }
    std::string AddHero(std::string_view definition); // its uid
    std::string AddCar(std::string_view definition);

    // Two bits for each index, as a list of bytes
    static int Level(const Value& bytes, int index);
    static void SetLevel(const Value& bytes, int index, int level);
    static void SetBit(const Value& bytes, int index);

    std::string m_token; // of the session, from login to login

private:
    const std::string m_path;
    Value m_state;
};
