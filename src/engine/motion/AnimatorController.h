#pragma once
// What an animator can do: states that each play a clip, the parameters that game code sets, and the ways from state to state.
//
//     <animator start="Idle">
//         <parameter name="IS_MOVING" type="Bool"/>
//         <parameter name="IdleSpeed" type="Float" value="1"/>
//         <parameter name="hit" type="Trigger"/>
//         <state name="Idle" clip="Car/idle" speed="IdleSpeed" offset="IdleOffset"> <to state="Drive" when="IS_MOVING"/> </state>
//         <state name="Drive" clip="Car/drive"> <to state="Idle" when="!IS_MOVING"/> <ResetTriggerOnExit trigger="hit"/> </state>
//         <state name="Hit" clip="Car/hit"> <to state="Idle" at_end="true"/> </state>
//         <to state="Hit" when="hit IdleSpeed&gt;0.5"/>
//     </animator>
//
// All conditions of a way must hold: "name", "!name", or a comparison with <, > or =. Ways beside the states lead there from any of them,
// and are looked at first. States follow each other at once, without a blend; what the next clip doesn't move goes back to where it was.
#include "engine/core/Asset.h"
#include "engine/core/Enum.h"
#include "engine/motion/Clip.h"

namespace engine {

class Animator;
class Element;

// Something that happens when a state is entered or left. A described class; its element stands in the state.
class AnimatorBehaviour {
public:
    virtual ~AnimatorBehaviour() = default;
    virtual void OnEnter(Animator& animator) { (void)animator; }
    virtual void OnExit(Animator& animator) { (void)animator; }
};

class AnimatorController : public Asset {
public:
    enum class eParameter { Bool, Float, Int, Trigger };
    struct Parameter {
        std::string m_name;
        eParameter m_type = eParameter::Bool;
        double m_value = 0;
    };
    struct Condition {
        int m_parameter = 0;
        char m_compare = '!'; // '!' is not equal, for bools and triggers too
        double m_value = 0;
    };
    struct Way {
        int m_state = -1;
        bool m_isAtEnd = false; // only once the clip has played
        std::vector<Condition> m_conditions;
    };
    struct State {
        std::string m_name;
        std::shared_ptr<const Clip> m_clip; // none: the state only decides where to go on
        int m_speed = -1, m_offset = -1;    // parameters
        std::vector<Way> m_ways;
        std::vector<std::shared_ptr<AnimatorBehaviour>> m_behaviours;
    };

    const std::vector<Parameter>& Parameters() const { return m_parameters; }
    const std::vector<State>& States() const { return m_states; }
    const std::vector<Way>& WaysFromAnyState() const { return m_ways; }
    int Start() const { return m_start; }
    int FindParameter(std::string_view name) const; // -1: none
    std::vector<std::shared_ptr<const Clip>> Clips() const;

private:
    static std::shared_ptr<AnimatorController> FromFile(const std::string& file);
    void ReadParameter(const Element& element);
    void ReadState(const Element& element);
    Way ReadWay(const Element& element) const;
    int NeededParameter(const Element& element, std::string_view name) const;
    int NeededState(const Element& element, std::string_view name) const;
    std::vector<Parameter> m_parameters;
    std::vector<State> m_states;
    std::vector<Way> m_ways;
    int m_start = 0;
    static const bool g_kind;
};
ENUM_NAMES(AnimatorController::eParameter, Bool, Float, Int, Trigger)

}
