#pragma once
// One who asks the local server, without a game on the other side.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/codecs/hmac.h"
#include "localserver/GameHost.h"
#include <gtest/gtest.h>

// Keeps the latest that was pushed of each kind.
class Asker {
public:
    using Value = engine::Value;
    static constexpr const char* SECRET = "lanes";

    explicit Asker(const std::string& folder, std::function<double()> utc = {})
        : m_host({.folder = folder,
                  .content = "content",
                  .builtContent = engine::BuiltContentFolder(),
                  .secret = SECRET,
                  .utc = std::move(utc)},
                 "http://127.0.0.1:1/")
    {
        m_host.GetWorld().GetLog().RemoveSinks(); // what is refused on purpose
    }
    int Ask(const std::string& handler, const Value& data = Value::NewObject())
    {
        data.Set("session_ts", m_session);
        data.Set("nonce", ++m_nonce);
        data.Set("player_id", m_pushed["setAuthToken"]["player_id"]);
        data.Set("authtoken", m_pushed["setAuthToken"]["authtoken"]);
        return Send(handler, engine::WriteJson(data));
    }
    int Send(const std::string& handler, const std::string& body)
    {
        const std::string signature(ZT::hmac::MD5(SECRET, body + "7"));
        const GameHost::Answer answer = m_host.Handle({"/api/" + handler, body, "7", signature});
        if (answer.status != 200) return answer.status;
        const Value items = engine::ReadJson(answer.body);
        m_order.clear();
        for (const Value& item : items.Items()) {
            m_pushed.Set(item["ID"].AsText(), engine::ReadJson(item["data"].ToText()));
            m_order.emplace_back(item["ID"].AsText());
        }
        EXPECT_EQ(m_order.back(), handler) << "every request is answered by its own item";
        return answer.status;
    }
    void Login()
    {
        const Value key = m_pushed["setSecretKey"]["secretkey"];
        ASSERT_EQ(Ask("login", Value::NewObject({{"secretkey", key}})), 200);
        ASSERT_EQ(Pushed("login")["status"].AsText(), "SUCCESS");
    }
    const Value& Pushed(std::string_view command) const { return m_pushed[command]; }
    int Held(std::string_view resource) const
    {
        const Value& all =
            m_pushed["updatePlayerResources"].IsObject() ? m_pushed["updatePlayerResources"] : m_pushed["setPlayerResources"];
        return all[resource].ToInt32();
    }
    Account& Known() { return *m_host.FindAccount(m_pushed["setAuthToken"]["player_id"].ToInt32()); }
    int Win(const std::string& mission, const Value& crew = Value::NewList({"pepper", "moss", "nan", "luna", "bea"}), int alive = 5)
    {
        return Ask("completeLevel", Value::NewObject({{"mission_name", mission},
                                                      {"won", true},
                                                      {"enemies_killed", 12},
                                                      {"heroes_alive", alive},
                                                      {"heroes_used", crew},
                                                      {"items", Value::NewObject()}}));
    }

    GameHost m_host;
    Value m_pushed = Value::NewObject();
    std::vector<std::string> m_order;
    const double m_session = engine::World::Current().GetClock().RealTime(); // no other run of the game has the same
    int m_nonce = 0;
};

class LocalServerRules : public ::testing::Test {
protected:
    using Value = engine::Value;
    void SetUp() override { ASSERT_EQ(m_player.Ask("createAccount"), 200); }
    static Value Object(std::initializer_list<std::pair<std::string_view, Value>> entries) { return Value::NewObject(entries); }

    static constexpr double START = 1'800'000'000; // every run has the same days
    engine::World m_outer;
    const std::string m_folder = engine::PlayerFolder() + "/server";
    Asker m_player{m_folder, [this] { return START + m_outer.GetClock().RealTime(); }};
};
