#include "gamedata/goals/PeriodicTaskParams.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/serialiser/DictSerialiser.h"

using Definitions = std::vector<PeriodicTaskParams::TaskDefinition>;

void PeriodicTaskParams::TaskDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("target", m_target);
    serialiser.Serialise("min_player_level", m_minPlayerLevel);
    serialiser.Serialise("max_player_level", m_maxPlayerLevel);
    serialiser.Serialise("reward", m_reward);
}

void PeriodicTaskParams::ReadGameData(const engine::Value&) { ZT::Assert::LogError("Cant read PeriodicTaskParams. Server only!"); }

// A list for each type of task, and the order in which the types first appeared.
static void WriteByType(ZT::DictSerialiser& writer, const std::string& id, const Definitions& definitions)
{
    std::map<eTaskType, Definitions> groups;
    std::vector<eTaskType> order;
    for (const auto& definition : definitions) {
        Definitions& group = groups[definition.m_type];
        if (group.empty() && definition.m_type != eTaskType::complete_all) order.push_back(definition.m_type);
        group.push_back(definition);
    }
    writer.Serialise(id, [&groups](ZT::DictSerialiser& types) {
        for (auto& [type, group] : groups) {
            ZT::ListExtensions::SortAscending(group, &PeriodicTaskParams::TaskDefinition::m_minPlayerLevel);
            types.Serialise(engine::EnumText(type), group);
        }
    });
    writer.Serialise(id + "_order", order);
}

void PeriodicTaskParams::Serialise(ZT::DictSerialiser& serialiser)
{
    if (serialiser.IsReading()) return;
    WriteByType(serialiser, "daily_tasks", m_dailyDefinitions);
    WriteByType(serialiser, "weekly_tasks", m_weeklyDefinitions);
}

const bool PeriodicTaskParams::g_described = engine::Describe<PeriodicTaskParams>("PeriodicTaskParams");
