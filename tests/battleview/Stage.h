#pragma once
// A battle on the road of one of its places, and graphs that direct it.
#include "../battle/Battle.h"
#include "engine/graph/Graph.h"

class Stage : public Battle {
public:
    explicit Stage(engine::ePicture picture = engine::ePicture::None, int width = 540);
    ~Stage();
    void Enter(const std::string& place);                         // its scene, and a light
    void Write(const std::string& file, const std::string& text); // of its own content: "clips/Arrival.xml"
    // A graph that begins in its state "Start", on an object of its own or a given one. It acts with each step.
    engine::Graph& Direct(const std::string& states, engine::SceneObject* object = nullptr);

private:
    explicit Stage(std::string folder, engine::ePicture picture, int width);
    const std::string m_folder; // of its own content
    int m_graphCount = 0;
};
