/*
 * Finds out from the flow graphs which screens an event could open next, and prepares them in
 * short slices while the player rests. Update measures the rest, and when the place in the flow
 * has changed it has Next follow the transitions of the current graphs. Shaders go before the
 * templates, and a place that changes replaces what is still waiting.
 */
#include "ui/flow/ScreensAhead.h"
#include "engine/content/Documents.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/device/OwnMemory.h"
#include "engine/graph/Graph.h"
#include "engine/input/Input.h"
#include "engine/picture/Picture.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/screens/FEScreenProxy.h"

namespace ZT {

using engine::GraphAsset, engine::GraphState, engine::GraphTransition;

// From a state that shows nothing itself it goes on at once.
static void AddScreens(const GraphAsset& graph, const GraphTransition& way, std::vector<size_t>& seen, std::vector<std::string>& names)
{
    // A flow can lead back to where it was; visiting each state once ends the recursion.
    if (std::ranges::find(seen, way.m_target) != seen.end()) return;
    seen.push_back(way.m_target);
    const GraphState& state = graph.m_states[way.m_target];
    // Actions append, so a longer list means that this state shows something and the search stops
    // here. With 2 names before and 3 after, its transitions are not followed.
    const size_t before = names.size();
    for (const engine::GraphActionPlan& action : state.m_actions)
        if (const auto* shown = dynamic_cast<const ShowsScreens*>(action.m_original.get())) shown->AddScreensTo(names);
    if (names.size() > before) return;
    for (const GraphTransition& next : state.m_transitions) AddScreens(graph, next, seen, names);
}

void ScreensAhead::AddFrom(const GraphAsset& graph, std::string_view event, std::vector<std::string>& names)
{
    std::vector<size_t> seen;
    // A graph that is not running has no active state, so only the transitions that hold in every
    // state count.
    for (const GraphTransition& way : graph.m_transitions)
        if (way.m_event == event) AddScreens(graph, way, seen, names);
}

static constexpr std::string_view STACKS[] = {"", "overlay"};

std::vector<std::string> ScreensAhead::Next()
{
    std::vector<std::string> names;
    for (const std::string_view stack : STACKS) {
        const engine::Ref<engine::Graph> graph = FEFlowController::Instance()->GetCurrentFsm(stack);
        if (!graph || !graph->Asset()) continue;
        // One for each graph, since the targets are indices into that graph's own states.
        std::vector<size_t> seen;
        for (const auto& ways : {graph->ActiveTransitions(), graph->GlobalTransitions()})
            for (const GraphTransition& way : ways) AddScreens(*graph->Asset(), way, seen, names);
    }
    return names;
}

static bool IsAtRest()
{
    return engine::Picture::Instance().IsReal() && FEScreenManager::Instance() && !FEScreenManager::Instance()->IsTransitioning() &&
           !engine::Input::Instance().IsDown(engine::eMouse::Left);
}

static bool HardlyMoves()
{
    const engine::Picture& picture = engine::Picture::Instance();
    // Less than a tenth of the picture: at 1920 by 1080, fewer than 207360 pixels.
    return picture.GetCounts().m_changedPixels < int64_t(picture.Width()) * picture.Height() / 10;
}

// What the way here has needed; it would make frames longer that somebody waits for.
void ScreensAhead::TidyUp(double rest)
{
    constexpr double LONG_REST = 6; // seconds
    // The exchange gives the former value and stores the new one, so only the update in which the
    // rest first exceeds 6 seconds gets past this line.
    if (std::exchange(m_isTidy, rest > LONG_REST) || !m_isTidy) return;
    engine::Picture::Instance().ForgetCompiler();
    engine::GiveBackFreeMemory();
}

void ScreensAhead::Update()
{
    constexpr double REST = 0.5;                         // seconds
    constexpr auto SLICE = std::chrono::milliseconds(1); // of a frame, from which on it is enough
    const double now = engine::World::Current().GetClock().RealTime();
    // While the player is active the mark moves along with the time, so the distance to it is the
    // length of the rest.
    if (!IsAtRest()) m_restsSince = now;
    if (!IsAtRest() || !HardlyMoves()) m_quietSince = now;
    TidyUp(now - m_quietSince);
    if (now < m_restsSince + REST || !HardlyMoves()) return; // a battle has no time for this
    std::string place;
    for (const std::string_view stack : STACKS) place.append(FEFlowController::Instance()->GetCurrentStateName(stack)).append("/");
    if (place != m_place) {
        m_place = std::move(place);
        m_waiting = Next();
        // The first one found is then at the back, where it can be taken off cheaply.
        std::ranges::reverse(m_waiting);
        m_needsShaders = true;
    }
    engine::Picture& picture = engine::Picture::Instance();
    // Once neither has work left, the flag stays down until the place changes.
    m_needsShaders = m_needsShaders && (picture.PrepareCanvases() || picture.PrepareWorld(false));
    if (m_needsShaders || m_waiting.empty() || now < m_quietSince + REST) return;
    const auto start = std::chrono::steady_clock::now();
    // The time is looked at between screens: one that takes 5 milliseconds is completed, but no
    // other begins in this frame.
    while (!m_waiting.empty() && std::chrono::steady_clock::now() - start < SLICE) {
        FEScreenManager::Instance()->PrepareScreen(m_waiting.back());
        m_waiting.pop_back();
    }
    engine::Documents::Release(); // all of them together would take much memory
}

const bool ScreensAhead::g_described = engine::Describe<ScreensAhead>("ZT.ScreensAhead");

}
