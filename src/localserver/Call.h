#pragma once
// One request while it is carried out. The rules read and change the player's account, and whatever other document the request concerns:
//
//     const Value clan = call.Document("clan-12"); // see Documents.h; an empty one is a new one
//     clan["members"].Add(call.Player().Id());
//     call.PushTo(leader, "setClanData", clan);
//
// When the rule returns, all of it is kept at once; when it throws, nothing of it has happened. Who asked hears what was pushed in the answer.
// News that anybody else should hear, or that belong among the lines of the chat, are told: at once to who has a lasting connection, else with
// the next answer to a request of his own.
#include "engine/core/Random.h"
#include "localserver/Account.h"
#include "localserver/GameHost.h"
#include <string_view>
#include <vector>

struct Call {
    using Value = engine::Value;
    static constexpr double CLOCKS_DIFFER = 2; // seconds that the game's clock may be ahead

    GameHost& m_host;
    Account* m_account; // who asks
    const Value& m_body;
    const double m_now;
    Value m_own = Value::NewObject(); // the answer to the request itself
    std::vector<std::pair<std::string, Value>> m_pushes{};
    Value m_noRoom = Value::NewObject(); // what was given and found no room in the stores

    void CarryOut(const std::string& handler); // throws when nobody knows it
    std::string Reply(const std::string& handler) const;

    Account& Player() const { return *m_account; }
    const Value& State() const { return m_account->State(); }
    Value Document(const std::string& name) const { return m_host.GetDocuments().Get(name); }
    int Number(std::string_view key) const { return m_body[key].ToInt32(); }
    std::string Text(std::string_view key) const { return m_body[key].ToText(); }
    engine::Random& Dice() const { return engine::World::Current().GetRandom(); }
    bool IsOver(double time) const { return time <= m_now + CLOCKS_DIFFER; }

    // Gives whatever can be won, by its name: resources, heroes, cars, equipment, days of "vip". The game learns of all of it.
    void Give(const Value& rewards);
    Value WithoutLost(const Value& rewards) const; // what of them found room
    // A mail lies at a place of the game until it is opened, by a screen that is told all the facts.
    void SendMail(std::string_view tag, std::string_view location, const Value& rewards, std::string_view screen = "CampaignRewardsScreen",
                  const Value& facts = {});

    // Pushes, in the order in which the game takes them
    void Push(std::string command, Value data) { m_pushes.emplace_back(std::move(command), std::move(data)); }
    void PushResources(); // all balances, and the screens show them
    void PushBase() { Push("setPlayerBase", State()["base"]); }
    void PushHero(std::string_view uid);
    void PushProgress() { Push("setProgress", State()["progress"]); }
    void PushEquipment() { Push("setHeroEquipment", State()["equipment"]); }
    void PushCounters(); // with the chests
    void PushActiveTime() { Push("setActiveTime", State()["played"]); }
    void PushMail() { Push("SetMail", Value::NewObject({{"mail", State()["mail"]}})); }
    void PushDataBucket(std::string_view id, Value data, double until = -1); // server time; -1 for ever

    // News, in their order. A line of the chat is "chat/msg"; only who has joined its room hears it, and who has no lasting connection asks for
    // the lines himself.
    void Tell(const std::string& command, Value data) { PushTo(Player().Id(), command, std::move(data)); }
    void PushTo(int account, const std::string& command, Value data); // nothing when there is no such account
};

engine::Value ToValue(const ResourceCollection& resources); // {"cash": 500}
