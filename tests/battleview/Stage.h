#pragma once
// A battle on the road of one of its places, and a graph that stages it.
#include "../battle/Battle.h"
#include "engine/graph/Graph.h"

class Stage : public Battle {
public:
    explicit Stage(engine::ePicture picture = engine::ePicture::None, int width = 540);
    ~Stage();
    void Enter(const std::string& place);          // its scene, and a light
    engine::Graph& Run(const std::string& states); // a graph that begins in its state "Start"; from then on it acts with each step

private:
    explicit Stage(std::string folder, engine::ePicture picture, int width);
    const std::string m_folder; // of the graphs
};
