#include "platform/prefs/OrvanePlayerPrefs.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "platform/core/OrvaneCore.h"

namespace {
struct State {
    std::unique_ptr<Prefs> m_local;
    std::shared_ptr<OrvanePlayerPrefs::ICloudPrefsProvider> m_cloud;
    bool m_useCloud = true, m_useLocalFallThru = true, m_isConflictInProgress = false;

    bool HasCloud() const { return m_cloud && m_cloud->IsAvailable(); }
};
const engine::WorldLocal<State> g_state;
}

using Provider = OrvanePlayerPrefs::ICloudPrefsProvider;

static void Note(const std::string& line) { OrvaneCore::Log("OrvanePlayerPrefs: " + line, {OrvanePlayerPrefs::k_sPlayerPrefsChannel}); }

static Provider* Cloud(bool bUseCloudIfAvailable)
{
    return bUseCloudIfAvailable && g_state->m_useCloud && g_state->HasCloud() ? g_state->m_cloud.get() : nullptr;
}

void OrvanePlayerPrefs::Awake()
{
    g_state->m_local = std::make_unique<Prefs>(k_sLocalPrefsName);
    StartTask(AutoSave());
    (*RequestCloudPrefsInstance)();
    Note(std::string("Cloud storage is ") + (g_state->HasCloud() ? "AVAILABLE" : "UNAVAILABLE"));
}

engine::Task OrvanePlayerPrefs::AutoSave()
{
    while (true) {
        co_await engine::EndOfFrame();
        if (g_state->m_local->Dirty()) g_state->m_local->Save(false);
    }
}

void OrvanePlayerPrefs::OnApplicationPause(bool paused)
{
    if (paused) g_state->m_local->Save(true);
}

Prefs* OrvanePlayerPrefs::LocalPrefs() { return Get() ? g_state->m_local.get() : nullptr; }

template <class T>
static void Store(const std::string& key, const T& value, bool bUseCloudIfAvailable, void (Provider::*toCloud)(const std::string&, T),
                  void (Prefs::*toLocal)(const std::string&, T))
{
    Prefs* local = OrvanePlayerPrefs::LocalPrefs();
    if (!local) return;
    if (Provider* cloud = Cloud(bUseCloudIfAvailable); cloud && cloud->IsValidKey(key)) (cloud->*toCloud)(key, value);
    (local->*toLocal)(key, value);
}

template <class T>
static std::remove_cvref_t<T> Read(const std::string& key, T otherwise, bool bUseCloudIfAvailable,
                                   std::remove_cvref_t<T> (Provider::*fromCloud)(const std::string&, T) const,
                                   std::remove_cvref_t<T> (Prefs::*fromLocal)(std::string_view, T) const)
{
    const Prefs* local = OrvanePlayerPrefs::LocalPrefs();
    if (!local) return otherwise;
    const Provider* cloud = Cloud(bUseCloudIfAvailable);
    if (cloud && (!g_state->m_useLocalFallThru || cloud->HasKey(key))) return (cloud->*fromCloud)(key, otherwise);
    return (local->*fromLocal)(key, otherwise);
}

void OrvanePlayerPrefs::SetInt(const std::string& key, int value, bool bUseCloudIfAvailable)
{
    Store<int>(key, value, bUseCloudIfAvailable, &Provider::SetInt, &Prefs::SetInt);
}
void OrvanePlayerPrefs::SetBool(const std::string& key, bool value, bool bUseCloudIfAvailable)
{
    Store<bool>(key, value, bUseCloudIfAvailable, &Provider::SetBool, &Prefs::SetBool);
}
void OrvanePlayerPrefs::SetFloat(const std::string& key, float value, bool bUseCloudIfAvailable)
{
    Store<float>(key, value, bUseCloudIfAvailable, &Provider::SetFloat, &Prefs::SetFloat);
}
void OrvanePlayerPrefs::SetString(const std::string& key, const std::string& value, bool bUseCloudIfAvailable)
{
    Store<const std::string&>(key, value, bUseCloudIfAvailable, &Provider::SetString, &Prefs::SetString);
}
int OrvanePlayerPrefs::GetInt(const std::string& key, int nDefaultValue, bool bUseCloudIfAvailable)
{
    return Read<int>(key, nDefaultValue, bUseCloudIfAvailable, &Provider::GetInt, &Prefs::GetInt);
}
bool OrvanePlayerPrefs::GetBool(const std::string& key, bool bDefaultValue, bool bUseCloudIfAvailable)
{
    return Read<bool>(key, bDefaultValue, bUseCloudIfAvailable, &Provider::GetBool, &Prefs::GetBool);
}
float OrvanePlayerPrefs::GetFloat(const std::string& key, float fDefaultValue, bool bUseCloudIfAvailable)
{
    return Read<float>(key, fDefaultValue, bUseCloudIfAvailable, &Provider::GetFloat, &Prefs::GetFloat);
}
std::string OrvanePlayerPrefs::GetString(const std::string& key, const std::string& sDefaultValue, bool bUseCloudIfAvailable)
{
    return Read<const std::string&>(key, sDefaultValue, bUseCloudIfAvailable, &Provider::GetString, &Prefs::GetString);
}

bool OrvanePlayerPrefs::HasKey(const std::string& key, bool bUseCloudIfAvailable)
{
    const Prefs* local = LocalPrefs();
    if (!local) return false;
    const Provider* cloud = Cloud(bUseCloudIfAvailable);
    return cloud ? cloud->HasKey(key) : local->HasKey(key);
}

void OrvanePlayerPrefs::DeleteKey(const std::string& key, bool bUseCloudIfAvailable)
{
    Prefs* local = LocalPrefs();
    if (!local) return;
    if (Provider* cloud = Cloud(bUseCloudIfAvailable)) cloud->Delete(key);
    local->DeleteKey(key);
}

void OrvanePlayerPrefs::DeleteAll(bool bUseCloudIfAvailable)
{
    Prefs* local = LocalPrefs();
    if (!local) return;
    if (Provider* cloud = Cloud(bUseCloudIfAvailable)) cloud->DeleteAll();
    local->Clear();
}

void OrvanePlayerPrefs::BackupTo(const std::string& prefsName)
{
    const Prefs* local = LocalPrefs();
    if (!local) return;
    Prefs backup(prefsName);
    backup.Copy(*local);
    backup.Save(false);
}

void OrvanePlayerPrefs::RestoreFrom(const std::string& prefsName)
{
    Prefs* local = LocalPrefs();
    if (!local) return;
    const Prefs backup(prefsName);
    if (!backup.Exists() || backup.WasRefused())
        return Debug::LogErrorFormat("OrvanePlayerPrefs: there is no usable backup {}; the preferences stay as they are", prefsName);
    local->Copy(backup);
    local->Save(false);
}

void OrvanePlayerPrefs::SetCloudPrefsInstance(std::shared_ptr<ICloudPrefsProvider> instance) { g_state->m_cloud = std::move(instance); }

void OrvanePlayerPrefs::CloudSync()
{
    Prefs* local = LocalPrefs();
    if (!local) return;
    Note("CloudSync called");
    local->Save(false);
    if (Provider* cloud = Cloud(true)) cloud->Sync();
}

void OrvanePlayerPrefs::MarkUnresolved()
{
    if (!Get()) return;
    Note("cloud-local prefs conflict - disabling cloud until resolved.");
    g_state->m_useCloud = false;
    g_state->m_isConflictInProgress = true;
}

void OrvanePlayerPrefs::MarkResolved()
{
    if (!Get()) return;
    Note("conflict resolved - re-enabling cloud.");
    g_state->m_useCloud = true;
    g_state->m_isConflictInProgress = false;
}

void OrvanePlayerPrefs::ResolveConflictTakeCloudPrefs()
{
    if (!Get()) return;
    Note("resolving conflict by taking CLOUD prefs.");
    MarkResolved();
    if (g_state->HasCloud()) g_state->m_cloud->ResolveConflictTakeCloudPrefs();
}

void OrvanePlayerPrefs::ResolveConflictTakeLocalPrefs()
{
    if (!Get()) return;
    Note("resolving conflict by taking LOCAL prefs.");
    MarkResolved();
    if (g_state->HasCloud()) g_state->m_cloud->ResolveConflictTakeLocalPrefs();
}

bool OrvanePlayerPrefs::UseCloud() { return g_state->m_useCloud; }
void OrvanePlayerPrefs::UseCloud(bool isUsed) { g_state->m_useCloud = isUsed; }
bool OrvanePlayerPrefs::UseLocalFallThru() { return g_state->m_useLocalFallThru; }
void OrvanePlayerPrefs::UseLocalFallThru(bool isUsed) { g_state->m_useLocalFallThru = isUsed; }
bool OrvanePlayerPrefs::ConflictInProgress() { return g_state->m_isConflictInProgress; }
void OrvanePlayerPrefs::ConflictInProgress(bool isInProgress) { g_state->m_isConflictInProgress = isInProgress; }

const bool OrvanePlayerPrefs::g_described = engine::Describe<OrvanePlayerPrefs>("OrvanePlayerPrefs");
