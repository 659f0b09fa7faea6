#pragma once
// Reads the templates of the screens that can open next, one after the other while nothing happens, so that nobody waits for them. Which
// these are say the flow's graphs: what the states show to which an event leads from here. Shaders come before, as soon as the
// player rests: the map never stands still, and later a driver would first have to bring its compiler back.
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace engine {
class GraphAsset;
}

namespace ZT {

// An action that does so when its state is entered.
class ShowsScreens {
public:
    virtual void AddScreensTo(std::vector<std::string>& names) const = 0;

protected:
    ~ShowsScreens() = default;
};

class ScreensAhead : public engine::Component {
public:
    void Update() override;
    static std::vector<std::string> Next(); // the names of these screens

    static void AddFrom(const engine::GraphAsset& graph, std::string_view event, std::vector<std::string>& names); // likewise, in any state

private:
    std::string m_place;                       // in the flow, for which this was found out
    std::vector<std::string> m_waiting;        // the next one last
    bool m_needsShaders = false;               // some may still be missing
    double m_restsSince = 0, m_quietSince = 0; // the player; what is seen too
    bool m_isTidy = false;
    void TidyUp(double rest);
    static const bool g_described;
};

}
