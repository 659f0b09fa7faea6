#pragma once
// One request while it is carried out. The rules change the account and push to the game what it can't know by itself.
#include "engine/core/Random.h"
#include "localserver/Account.h"
#include "localserver/GameHost.h"
#include <string_view>
#include <vector>

struct Call {
    using Value = engine::Value;
    GameHost& m_host;
    Account* m_account; // who asks
    const Value& m_body;
    const double m_now;
    Value m_own = Value::NewObject(); // the answer to the request itself
    std::vector<std::pair<std::string, Value>> m_pushes{};

    void CarryOut(const std::string& handler); // one that nobody knows is only answered
    std::string Reply(const std::string& handler) const;

    Account& Player() const { return *m_account; }
    const Value& State() const { return m_account->State(); }
    int Number(std::string_view key) const { return m_body[key].ToInt32(); }
    std::string Text(std::string_view key) const { return m_body[key].ToText(); }
    engine::Random& Dice() const { return engine::World::Current().GetRandom(); }

    // Pushes, in the order in which the game takes them
    void Push(std::string command, Value data) { m_pushes.emplace_back(std::move(command), std::move(data)); }
    void PushAll();       // everything, after a login
    void PushResources(); // all balances, and the screens show them
    void PushBase() { Push("setPlayerBase", State()["base"]); }
    void PushRoster() { Push("setRoster", State()["roster"]); }
    void PushProgress() { Push("setProgress", State()["progress"]); }
    void PushStats();
    void PushMail() { Push("SetMail", Value::NewObject({{"mail", State()["mail"]}})); }
    void PushDataBucket(std::string_view id, Value data);
    void SendMail(std::string_view tag, std::string_view location, std::string_view screen, const Value& rewards);
};

// The rules: a function for each request, by topic.
using Rule = void (*)(Call&);
using Rules = std::vector<std::pair<std::string_view, Rule>>;
const Rules& SessionRules();
const Rules& BaseRules();
const Rules& MissionRules();
const Rules& HeroRules();
const Rules& ShopRules();

engine::Value ToValue(const ResourceCollection& resources); // {"cash": 500}
