#include "server/ServerSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/Settings.h"
#include "gamedata/TableHooks.h"

using engine::Settings;

static const engine::WorldLocal<engine::Ref<ServerSettings>> g_instance;

engine::Ref<ServerSettings> ServerSettings::Instance() { return *g_instance; }

void ServerSettings::Awake()
{
    *g_instance = this;
    TableHooks::Current().m_serverApiVersion = ServerAPIVersion;
}

int ServerSettings::ServerAPIVersion() { return Instance()->m_serverApiVersion; }
std::string ServerSettings::GameVersion() { return engine::World::Current().Options().version; }
std::string ServerSettings::DevToken() { return Settings::Current().Get("developer_token"); }
std::string ServerSettings::AppSecret() { return Settings::Current().Get("app_secret"); }

std::string ServerSettings::GetServerURL() { return AsFolder(Settings::Current().Get("server_host")); }
std::string ServerSettings::AsFolder(std::string url) { return url.ends_with('/') ? url : url + '/'; }

const bool ServerSettings::g_described =
    engine::Describe<ServerSettings>("ServerSettings").Set<&ServerSettings::m_serverApiVersion>("api_version");
