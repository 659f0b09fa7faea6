#include "foundation/storage/PerPlayerPrefs.h"
#include "engine/core/TextNumbers.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"

namespace ZT {

static constexpr int NOBODY = -1;
static const engine::WorldLocal<std::function<int()>> g_playerIdSource;

static engine::Preferences& Store() { return engine::Preferences::Current(); }
static std::string OwnKey(int playerId, const std::string& key) { return fmt::format("{}:{}", playerId, key); }

void PerPlayerPrefs::SetPlayerIdSource(std::function<int()> source) { *g_playerIdSource = std::move(source); }

int PerPlayerPrefs::GetPlayerId()
{
    const int id = *g_playerIdSource ? (*g_playerIdSource)() : NOBODY;
    Assert::Test(id >= 0, "Player ID not yet set");
    return id;
}

std::string PerPlayerPrefs::FindGetKey(const std::string& key)
{
    const int id = GetPlayerId();
    if (id < 0) return key;
    for (const std::string& candidate : {OwnKey(id, key), fmt::format("{}:{}", key, id)})
        if (Store().Has(candidate)) return candidate;
    return key;
}

int PerPlayerPrefs::GetInt(const std::string& key, int defaultValue) { return Store().GetInt(FindGetKey(key), defaultValue); }
float PerPlayerPrefs::GetFloat(const std::string& key, float defaultValue) { return Store().GetFloat(FindGetKey(key), defaultValue); }

double PerPlayerPrefs::GetDouble(const std::string& key, double defaultValue)
{
    return engine::ParseDouble(Store().GetText(FindGetKey(key))).value_or(defaultValue);
}

std::string PerPlayerPrefs::GetString(const std::string& key, std::string_view defaultValue)
{
    return Store().GetText(FindGetKey(key), defaultValue);
}

bool PerPlayerPrefs::HasKey(const std::string& key) { return Store().Has(OwnKey(GetPlayerId(), key)); }

void PerPlayerPrefs::SetInt(const std::string& key, int value)
{
    if (const int id = GetPlayerId(); id >= 0) Store().SetInt(OwnKey(id, key), value);
}

void PerPlayerPrefs::SetFloat(const std::string& key, float value)
{
    if (const int id = GetPlayerId(); id >= 0) Store().SetFloat(OwnKey(id, key), value);
}

void PerPlayerPrefs::SetDouble(const std::string& key, double value) { SetString(key, engine::NumberText(value)); }

void PerPlayerPrefs::SetString(const std::string& key, std::string_view value)
{
    if (const int id = GetPlayerId(); id >= 0) Store().SetText(OwnKey(id, key), value);
}

void PerPlayerPrefs::DeleteKey(const std::string& key) { Store().Delete(FindGetKey(key)); }
void PerPlayerPrefs::Save() { Store().Save(); }
void PerPlayerPrefs::SaveNow() { Store().SaveNow(); }

}
