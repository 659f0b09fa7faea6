#include "gamedata/ServerGameParams.h"
#include "engine/content/TextFile.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/storage/Preferences.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/ServerGameParamsEntry.h"
#include "gamedata/TableHooks.h"

using engine::Preferences, engine::Ref, engine::Value;

static constexpr std::string_view SEGMENT = "GameDataSegment", COHORT = "cohort_", ALL_COHORTS = "cohorts_all";
static const engine::WorldLocal<Ref<ServerGameParams>> g_instance;

Ref<ServerGameParams> ServerGameParams::Instance() { return *g_instance; }

void ServerGameParams::Awake()
{
    *g_instance = this;
    for (const auto& entry : Owner().GetAllBelow<ServerGameParamsEntry>(true)) {
        if (GetParams(entry->GetGameDataId()))
            Debug::LogErrorFormat("There are two tables {}", entry->GetGameDataId());
        else
            m_entries.push_back(entry);
    }
}

void ServerGameParams::Start() { StartTask(ReadAtStart()); }

Ref<ServerGameParamsEntry> ServerGameParams::GetParams(std::string_view id) const
{
    for (const auto& entry : m_entries)
        if (entry->GetGameDataId() == id) return entry;
    return {};
}

static int BuiltInVersion(const Value& versions, std::string_view id)
{
    const Value& version = versions[id]["v"];
    return version.IsNull() ? -1 : version.ToInt32();
}

engine::Task ServerGameParams::ReadAtStart()
{
    m_preReadEvent();
    m_segment = Preferences::Current().GetInt(SEGMENT);
    const auto file = engine::Assets::Load<engine::TextFile>("Params/versions");
    const Value versions = file ? engine::ReadJson(file->Text()) : Value();
    for (const auto& entry : m_entries) {
        try {
            entry->ReadFromCache(m_segment, BuiltInVersion(versions, entry->GetGameDataId()));
        } catch (const std::exception& error) {
            Debug::LogErrorFormat("Caught error reading gameparams from cache {}", error.what());
        }
    }
    TableHooks& hooks = TableHooks::Current();
    co_await engine::Until([&hooks] { return bool(hooks.m_registerResponse); });
    hooks.m_registerResponse("setGameData", {this, &ServerGameParams::SetGameData});
    hooks.m_registerResponse("setGameDataSegment", {this, &ServerGameParams::SetGameDataSegment});
    m_isInitialised = true;
    m_postReadEvent();
}

void ServerGameParams::SetSegment(ZT::DictSerialiser& reader)
{
    reader.Serialise("segment", m_segment);
    Preferences::Current().SetInt(SEGMENT, m_segment);
}

void ServerGameParams::SetGameData(const std::string& json, TransactionLogic*)
{
    m_preReadEvent();
    ZT::DictReader reader(json);
    SetSegment(reader);
    const Value data = reader.GetValue("data");
    for (const auto [id, entry] : data.Entries()) {
        const auto table = GetParams(id);
        if (!table) continue;
        table->ReadEncryptedGameData(entry, true);
        // What was read of a damaged copy doesn't fit together: the built-in one takes its place.
        if (table->GetGameDataVersion() < 0) table->ReadFromCache(m_segment, std::numeric_limits<int>::max());
    }
    m_gameDataUpdatedEvents();
    m_postReadEvent();
}

// Picks the built-in copies at the next start.
void ServerGameParams::SetGameDataSegment(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    SetSegment(reader);
}

void ServerGameParams::SerialiseDataVersions(std::string_view key, ZT::DictSerialiser& writer) const
{
    writer.Push(key);
    for (const auto& entry : m_entries) writer.GetHashtable().Set(entry->GetGameDataId(), entry->GetGameDataVersion());
    writer.Pop();
}

void ServerGameParams::Clear()
{
    for (const auto& entry : m_entries) entry->ClearCache();
}

void ServerGameParams::SetCohort(std::string_view id, const std::string& cohort)
{
    const std::string key = fmt::format("{}{}", COHORT, id);
    if (cohort.empty())
        m_cohorts.erase(key);
    else
        m_cohorts[key] = cohort;

    m_cohorts.erase(std::string(ALL_COHORTS));
    std::string all;
    for (const auto& [name, value] : m_cohorts) all += fmt::format("{}{}={}", all.empty() ? "" : ",", name.substr(COHORT.size()), value);
    if (!all.empty()) m_cohorts[std::string(ALL_COHORTS)] = all;
}

void ServerGameParams::AddCohortParams(const Value& parameters)
{
    if (!Instance()) return;
    for (const auto& [name, value] : Instance()->m_cohorts) parameters.Set(name, value);
}

const bool ServerGameParams::g_described = engine::Describe<ServerGameParams>("ServerGameParams");
