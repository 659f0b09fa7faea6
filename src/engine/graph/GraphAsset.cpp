#include "engine/graph/GraphAsset.h"
#include "engine/graph/GraphReader.h"
#include <fmt/format.h>

namespace engine {

std::shared_ptr<GraphAsset> GraphAsset::FromFile(const std::string& file)
{
    auto graph = std::make_shared<GraphAsset>();
    GraphReader(file, *graph).Read();
    return graph;
}

const GraphState* GraphAsset::FindState(std::string_view name) const
{
    const auto found = std::ranges::find(m_states, name, &GraphState::m_name);
    return found == m_states.end() ? nullptr : &*found;
}

bool GraphAsset::Answers(std::string_view event) const
{
    auto answer = [&](const std::vector<GraphTransition>& transitions) {
        return std::ranges::find(transitions, event, &GraphTransition::m_event) != transitions.end();
    };
    return answer(m_transitions) || std::ranges::find(m_ignored, event) != m_ignored.end() ||
           std::ranges::any_of(m_states, answer, &GraphState::m_transitions);
}

std::string GraphAsset::Check(std::string_view path, std::span<const std::string_view> eventsOfCode)
{
    std::string faults;
    try {
        const std::shared_ptr<GraphAsset> graph = Assets::Load<GraphAsset>(path);
        if (!graph) return fmt::format("no graph {}\n", path);
        for (const std::string_view event : eventsOfCode)
            if (!graph->Answers(event)) faults += fmt::format("graph {}: nothing answers {}\n", path, event);
    } catch (const ContentError& error) {
        faults = fmt::format("{}\n", error.what());
    }
    return faults;
}

const bool GraphAsset::g_kind = Assets::AddKind<GraphAsset>({{"", "graphs/", {".xml"}}}, &GraphAsset::FromFile);

}
