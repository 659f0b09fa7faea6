#pragma once
// A little game server for tests, and a client that plays with it. The player has a number, and each request "add" makes it larger. The
// server keeps the account while it is down, and misbehaves when told to.
#include "../engine/net/LoopbackServer.h"
#include "engine/core/Value.h"
#include "engine/core/World.h"
#include <atomic>
#include <map>
#include <mutex>

class TransactionLogic;

struct Fault {
    enum eKind : uint8_t {
        None,
        DiesBefore, // nobody reads the request
        DiesAfter,  // it is carried out and not answered
        Late,       // likewise, but the server stays
        Half,
        BrokenJson,
        NoList,
        Empty,
        NoItems,
        OthersItem, // and none that answers the request
        Refuses,
        MovesClock
    };
    eKind m_kind = None;
    const char* m_path = "add";
    int m_number = 2; // of the requests to that path, from 1
    int m_times = 1;
    int m_detail = 0; // the status, or the seconds
};

class GameServer {
public:
    explicit GameServer(Fault fault = {});
    std::string Url() const { return m_loopback->Url("http"); }
    void Step(double utc); // its clock goes with the client's; a dead server comes back after a while
    int Total();
    double Clock() const { return m_utc + m_offset; }
    std::vector<engine::Value> Requests(const std::string& path); // their bodies, with their headers under "headers"

    std::map<std::string, std::string> m_replies; // to further paths; set before anything is sent

private:
    engine::ServerAnswer Answer(const engine::ServerAsked& asked);
    std::string CarryOut(const std::string& path, const engine::Value& body);

    const Fault m_fault;
    std::mutex m_lock;
    std::map<std::string, std::vector<engine::Value>> m_requests;
    std::map<int64_t, std::string> m_answered; // by the request's number: one that comes again isn't carried out again
    int m_total = 0;
    std::atomic<double> m_utc = 0, m_offset = 0;
    std::atomic<bool> m_isDying = false;
    double m_backAt = 0;
    uint16_t m_port = 0;
    std::unique_ptr<engine::LoopbackServer> m_loopback;
};

class GameClient {
public:
    explicit GameClient(GameServer& server, engine::WorldOptions options = {.content = "tests/server/content"},
                        const char* serverTemplate = "ImpatientServer");
    bool PlayUntil(const std::function<bool()>& isReached); // false when it takes far too long
    void LogIn();
    void Add(int amount);
    bool IsQuiet() const; // all is answered, and the player is logged in

    GameServer& m_server;
    engine::World m_world;
    int m_total = 0, m_failures = 0, m_answers = 0;
};

std::string ReplyItem(std::string_view id, const engine::Value& data = engine::Value::EmptyObject()); // as JSON
