#pragma once
// The registry of the design tables: loads them all at the start, takes the newer copies that the server pushes, and tells which it holds.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include <map>
#include <string>
#include <string_view>
#include <vector>

class ServerGameParamsEntry;
class TransactionLogic;
namespace ZT {
class DictSerialiser;
}

class ServerGameParams : public engine::Component {
public:
    static engine::Ref<ServerGameParams> Instance();
    engine::Ref<ServerGameParamsEntry> GetParams(std::string_view id) const;
    // All tables are read, which the first frame does, and the transport brings newer ones: without one this stays false (see TableHooks).
    bool IsInitialised() const { return m_isInitialised; }
    void SerialiseDataVersions(std::string_view key, ZT::DictSerialiser& writer) const;
    void Clear(); // the cached copies; the tables keep what they hold

    // The groups of players that the tables' copies are meant for, as parameters of every analytics event.
    void SetCohort(std::string_view id, const std::string& cohort);
    static void AddCohortParams(const engine::Value& parameters);

    engine::Event<> m_preReadEvent, m_postReadEvent, m_gameDataUpdatedEvents;

    // Pushed commands
    void SetGameData(const std::string& json, TransactionLogic* logic);
    void SetGameDataSegment(const std::string& json, TransactionLogic* logic);

    void Awake() override;
    void Start() override;

private:
    engine::Task ReadAtStart();
    void SetSegment(ZT::DictSerialiser& reader);

    std::vector<engine::Ref<ServerGameParamsEntry>> m_entries;
    std::map<std::string, std::string> m_cohorts;
    int m_segment = 0;
    bool m_isInitialised = false;
    static const bool g_described;
};
