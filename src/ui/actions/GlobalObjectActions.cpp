// How graphs reach objects that are registered under a key, and texts.
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/Animator.h"
#include "engine/motion/TimelinePlayer.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "foundation/text/Localization.h"
#include "ui/variables/FsmVariableUtils.h"
#include "ui/widgets/SimpleStateMachine.h"

namespace ZTGUI::Fsm {

using engine::Describe;
using engine::GraphAction;
using engine::Ref;
using ZT::GlobalSceneObjectDictionary;

// Sets the active flag of the object that is registered under the id. When the lookup gives no
// object, nothing is switched or logged and the graph simply goes on.
class ActivateGOD : public GraphAction {
    std::string m_id;
    bool m_value = false;
    void OnEnter() override
    {
        // Called before the object is touched, so the action ends whether or not one is found, and
        // has already ended if the switch has effects on this graph's own object.
        Finish();
        const Ref<engine::SceneObject> object = GlobalSceneObjectDictionary::Instance()->Get(m_id);
        if (object) object->SetActive(m_value);
    }
    static const bool g_described;
};
// The initialiser runs during static initialisation, so no other call here registers the class.
// The strings are the tag and attribute names that graphs are written with, as in the example
// above Localise; changing one breaks the graphs that use it.
const bool ActivateGOD::g_described =
    Describe<ActivateGOD>("ZTGUI.Fsm.ActivateGOD").Set<&ActivateGOD::m_id>("id").Set<&ActivateGOD::m_value>("active");

class SetGODAnimatorBool : public GraphAction {
    std::string m_id, m_variableName;
    bool m_value = false;
    void OnEnter() override
    {
        Finish();
        const Ref<engine::Animator> animator = GlobalSceneObjectDictionary::Instance()->GetComponent<engine::Animator>(m_id);
        // A wrong id passes in silence: the bool just isn't set.
        if (animator) animator->SetBool(m_variableName, m_value);
    }
    static const bool g_described;
};
const bool SetGODAnimatorBool::g_described = Describe<SetGODAnimatorBool>("ZTGUI.Fsm.SetGODAnimatorBool")
                                                 .Set<&SetGODAnimatorBool::m_id>("id")
                                                 .Set<&SetGODAnimatorBool::m_variableName>("parameter")
                                                 .Set<&SetGODAnimatorBool::m_value>("value");

class SetGODSimpleStateMachine : public GraphAction {
    std::string m_id, m_state;
    void OnEnter() override
    {
        Finish();
        const auto machine = GlobalSceneObjectDictionary::Instance()->GetComponent<ZT::SimpleStateMachine>(m_id);
        if (machine) machine->SetState(m_state);
    }
    static const bool g_described;
};
const bool SetGODSimpleStateMachine::g_described = Describe<SetGODSimpleStateMachine>("ZTGUI.Fsm.SetGODSimpleStateMachine")
                                                       .Set<&SetGODSimpleStateMachine::m_id>("id")
                                                       .Set<&SetGODSimpleStateMachine::m_state>("state");

class PlayGODTimeline : public GraphAction {
    std::string m_id;
    bool m_waitForFinish = false;
    // Looked up anew in each OnEnter and kept for OnUpdate to poll, so a second entry doesn't wait
    // for the player of the first.
    Ref<engine::TimelinePlayer> m_player;

    void OnEnter() override
    {
        const Ref<engine::SceneObject> object = GlobalSceneObjectDictionary::Instance()->Get(m_id);
        m_player = object ? object->Get<engine::TimelinePlayer>() : Ref<engine::TimelinePlayer>();
        // Only an object that is there but lacks the player is logged; an id without an object is
        // not.
        if (object && !m_player) LogError("the global object " + m_id + " has no timeline director");
        if (m_player) m_player->Play();
        // Stays open only with a player and "wait" set; OnUpdate then ends it.
        if (!m_player || !m_waitForFinish) Finish();
    }
    void OnUpdate() override
    {
        // The null test goes first, so IsPlaying isn't called through an empty reference, and an
        // empty one ends the wait.
        if (!m_player || !m_player->IsPlaying()) Finish();
    }
    static const bool g_described;
};
const bool PlayGODTimeline::g_described =
    Describe<PlayGODTimeline>("ZTGUI.Fsm.PlayGODTimeline").Set<&PlayGODTimeline::m_id>("id").Set<&PlayGODTimeline::m_waitForFinish>("wait");

// <ZTGUI.Fsm.Localise text="TEXT_HeroJoined" values="name level" result="$message"/>
class Localise : public GraphAction {
    // The id is input, while m_storeResult is output: OnUpdate writes the finished text there.
    std::string m_stringId, m_storeResult;
    std::vector<std::string> m_parameterNames; // of the graph's variables
    // When set, this action never calls Finish itself and makes the text anew on each update.
    bool m_everyFrame = false;

    void OnEnter() override
    {
        // Runs one update by hand, so the text is there on entry even when the action finishes
        // right after.
        OnUpdate();
        if (!m_everyFrame) Finish();
    }
    void OnUpdate() override
    {
        // Filled in the order of m_parameterNames, so values="name level" hands Format the name
        // first and the level second. Without names the text comes from Get and isn't formatted.
        std::vector<engine::Value> values;
        for (const std::string& name : m_parameterNames)
            values.push_back(ZT::FsmVariableUtils::GetVariableValue(GetGraph().FindVariable(name)));
        m_storeResult = values.empty() ? ZT::Localization::Get(m_stringId) : ZT::Localization::Format(m_stringId, values);
    }
    static const bool g_described;
};
const bool Localise::g_described = Describe<Localise>("ZTGUI.Fsm.Localise")
                                       .Set<&Localise::m_stringId>("text")
                                       .Set<&Localise::m_parameterNames>("values")
                                       .Set<&Localise::m_storeResult>("result")
                                       .Set<&Localise::m_everyFrame>("every_frame");

}
