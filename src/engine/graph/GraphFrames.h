#pragma once
// The graphs that have something to do in the frames to come. The others, waiting for an event or asleep, cost nothing.
#include "engine/core/Object.h"
#include <vector>

namespace engine {

class Graph;

class GraphFrames {
public:
    GraphFrames();
    static void Add(Graph& graph);

private:
    void Run();
    std::vector<Ref<Graph>> m_graphs;
};

}
