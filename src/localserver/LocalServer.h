#pragma once
// The game server that runs inside the game, so that it can be played on one machine. It speaks real HTTP on a free port of this machine
// only, on a thread of its own.
//
//     LocalServer server({.folder = PlayerFolder() + "/server", .secret = secret});
//     Settings::Current().Set("server_host", server.Url());
//
// LocalServer.cpp carries the requests, GameHost knows the accounts, and what each request does stands in rules/: a short function for each.
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// What can happen to a request. One that comes again was already answered, and others may have come between.
enum class eMishap { None, IsRefused, RequestIsLost, AnswerIsLost, AnswerIsLate, AnswerLacksItsItem, ComesTwice, ComesAgainLater };

struct LocalServerOptions {
    std::string folder;                // of the accounts
    std::string content, builtContent; // where the game's tables lie
    std::string secret;                // signs the requests; empty: nobody asks
    uint16_t port = 0;                 // 0 for any that is free
    bool teachesNewcomers = false;     // else new players know the game
    double speed = 1;                  // of its clock, so that a building of hours is there in seconds
    std::function<double()> utc{};     // the clock that it goes by, from its own thread; the machine's when there is none
    std::function<eMishap(std::string_view path)> mishap{}; // for tests, from its own thread: "/api/login"
};

class LocalServer {
public:
    explicit LocalServer(LocalServerOptions options);
    ~LocalServer();          // once the request at work is done, whose client may not hear of it
    std::string Url() const; // "http://127.0.0.1:PORT/"
    uint16_t Port() const;
    static std::string KeyOfLastPlayer(const std::string& folder); // who played there; empty when nobody did

private:
    class Inner;
    std::unique_ptr<Inner> m_inner;
};
