#pragma once
// Where controls send the events that content gives them ("ON_CAMPAIGN"). The game's flow takes them; without it they go nowhere.
#include <functional>
#include <string>

namespace engine {

class SceneObject;

class FlowEvents {
public:
    using Sender = std::function<void(SceneObject& source, const std::string& event)>;
    static void SetSender(Sender sender);
    static void Send(SceneObject& source, const std::string& event); // nothing for an empty one
};

}
