#pragma once
// Where the game server is and how the game shows it who is asking. Whoever runs the game sets "server_host", "developer_token" and
// "app_secret" in the settings file; the program sets them too when it starts a server of its own.
#include "engine/core/Component.h"
#include <string>

class ServerSettings : public engine::Component {
public:
    static engine::Ref<ServerSettings> Instance();
    static int ServerAPIVersion(); // of the protocol that this game speaks
    static std::string GameVersion();
    static std::string DevToken();
    static std::string AppSecret();               // signs the requests; never logged
    static std::string GetServerURL();            // ends with "/"
    static std::string AsFolder(std::string url); // with a "/" at its end
    static bool UseProductionServers() { return true; }

    void Awake() override;

private:
    int m_serverApiVersion = 1;
    static const bool g_described;
};
