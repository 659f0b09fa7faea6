#pragma once
// Answers requests: knows who asks, lets the rules carry out what is asked, and keeps what they changed before it answers. A request that comes
// again, because its answer got lost or the line is slow, gets the same answer and isn't carried out twice. While nothing can be saved, the game
// waits.
#include "engine/core/World.h"
#include "localserver/Account.h"
#include "localserver/Bundles.h"
#include "localserver/Documents.h"
#include "localserver/LocalServer.h"
#include "localserver/Loot.h"
#include "localserver/ServerClock.h"
#include <map>
#include <optional>
#include <unordered_map>

class Listener;

class GameHost {
public:
    struct Asked {
        std::string target, body, nonce, signature;
    };
    struct Answer {
        int status = 200;
        std::string body, type = "application/json";
        std::vector<std::pair<std::string, std::string>> headers{};
        bool isForPlayer = false; // who has shown who he is
    };

    GameHost(LocalServerOptions options, std::string url); // on the thread that will ask it
    ~GameHost();
    Answer Handle(const Asked& asked);

    // Lasting connections. What comes through one is carried out by a rule, as a request is: "chat/join_room", "chat/msg" and "ping". See
    // Call::Tell for the other direction.
    int WhoWantsToListen(const std::string& target); // the player whose token the address shows; 0 for nobody
    void LetListen(Listener& listener, int account); // in place of his earlier one
    void Hear(Listener& listener, const std::string& event, const engine::Value& data);
    void Forget(Listener& listener);
    bool IsListening(int account) const { return m_listeners.contains(account); }
    void TellOnceKept(int account, std::string command, engine::Value data)
    {
        m_news.push_back({account, std::move(command), std::move(data)});
    }

    double Now() { return m_clock->Now(); } // Unix seconds by the server's clock
    void LetPass(double seconds) { m_clock->LetPass(seconds); }
    Documents& GetDocuments() { return *m_documents; }
    Account* FindAccount(int id); // nobody when there is none
    const std::string& GetUrl() const { return m_url; }
    engine::World& GetWorld() { return m_world; } // with the tables
    const Loot& GetLoot() const { return m_loot; }
    const engine::Value& GetTable(const std::string& name) const { return m_tables.at(name); } // of those that only the server has
    std::string GetText(const std::string& key);                                               // in the only language that there is

private:
    int IdForNewAccount(const std::string& number);
    Answer Ping();
    Answer Page(const std::string& textKey);
    Answer Bundle(const std::string& name);
    Answer CarryOut(const std::string& handler, const Asked& asked);
    Answer LetIn(const engine::Value& body);
    Answer LetInSomehow(int id, const engine::Value& body);
    Answer CarryOutOnce(int id, const std::string& handler, const engine::Value& body);
    std::string Apply(int id, const std::string& handler, const engine::Value& body);
    Account* FindPlayer(int id, std::string_view token);
    void AllOrNothing(const std::function<void()>& action);
    void TellNews();

    const LocalServerOptions m_options;
    const std::string m_url;
    mutable engine::World m_world;                       // holds the game's tables
    bool m_isFull = false;                               // nothing could be saved lately
    const std::map<std::string, engine::Value> m_tables; // a fault in one ends the start
    const Loot m_loot;
    std::optional<Bundles> m_bundles; // since somebody asked
    std::unordered_map<std::string, std::string> m_texts;
    std::optional<Documents> m_documents;
    std::optional<ServerClock> m_clock;
    std::map<int, Account> m_accounts; // that somebody has asked for
    std::map<int, Listener*> m_listeners;
    struct News {
        int account;
        std::string command;
        engine::Value data;
    };
    std::vector<News> m_news; // for listeners
};
