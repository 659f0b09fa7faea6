#include "engine/graph/GraphFrames.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"

namespace engine {

static const WorldLocal<GraphFrames> g_frames;

GraphFrames::GraphFrames()
{
    World::Current().AddToFrame(ePhase::Graphs, [this] { Run(); });
}

void GraphFrames::Add(Graph& graph)
{
    if (!std::exchange(graph.m_isInFrames, true)) g_frames->m_graphs.push_back(&graph);
}

void GraphFrames::Run()
{
    size_t kept = 0;
    for (size_t i = 0; i < m_graphs.size(); ++i) { // by number: graphs that are started meanwhile join in
        Graph* graph = m_graphs[i];
        if (!graph) continue;
        graph->m_isInFrames = graph->RunFrame(World::Current().Frame());
        if (graph->m_isInFrames) m_graphs[kept++] = graph;
    }
    m_graphs.resize(kept);
}

}
