// Listeners that switch things: states, tweeners, graphs, visibility and controls.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Toggle.h"
#include "foundation/Debug.h"
#include "ui/dd/Listeners.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include "ui/tween/UITweener.h"
#include "ui/variables/FsmVariableUtils.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Describe, engine::Ref, engine::Value, engine::Vector2;

class DD_SetTutorialMaskTargetName : public ZT::UIDataDictionaryListener {
    // Needs a TutorialMaskTarget on its object. With the prefix "Hero" and the text "Anna" the
    // target's name becomes "HeroAnna".
    void OnVariableUpdated(const Value& value) override { Get<TutorialMaskTarget>()->m_name = m_prefix + value.ToText(); }
    std::string m_prefix;
    static const bool g_described;
};
const bool DD_SetTutorialMaskTargetName::g_described =
    Describe<DD_SetTutorialMaskTargetName>("DD_SetTutorialMaskTargetName").Set<&DD_SetTutorialMaskTargetName::m_prefix>("prefix");

namespace ZT {

using Tweeners = std::vector<Ref<UITweener>>;

// States

// That of the value's row, else the one that is named like the value, else the default.
class DD_SetSimpleStateMachine : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        SimpleStateMachine& machine = *Get<SimpleStateMachine>();
        const StateRow<std::string>* row = FindRow(m_mappings, value);
        const std::string state = row ? row->m_value : value.ToText();
        // A row's state is set without asking the machine; only a state taken from the value's own
        // text must exist there. With a row that turns "1" into "ON", the value "1" sets ON, "OFF"
        // sets OFF if the machine has it, and an unknown text sets the default. A null value
        // without a row goes to the default too, whatever its text is.
        machine.SetState(row || (!value.IsNull() && machine.HasState(state)) ? state : m_default);
    }
    std::vector<StateRow<std::string>> m_mappings;
    std::string m_default;
    static const bool g_described;
};
const bool DD_SetSimpleStateMachine::g_described = Describe<DD_SetSimpleStateMachine>("ZT.DD_SetSimpleStateMachine")
                                                       .Set<&DD_SetSimpleStateMachine::m_mappings>("state")
                                                       .Set<&DD_SetSimpleStateMachine::m_default>("default");

// <test type="GreaterThan" than="10" state="HIGH"/>: the first that holds.
class DD_SetSimpleStateFromVariableTest : public UIDataDictionaryListener {
    // A new type has to be added here, in the list of names below and as a case in Holds; without
    // the case it would never hold.
    enum class TestType : int32_t { Equal, NotEqual, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual };
    friend ENUM_NAMES(TestType, Equal, NotEqual, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual);
    struct Test {
        TestType m_type = TestType::Equal;
        float m_targetThreshold = 0;
        std::string m_state;
        bool Holds(float value) const
        {
            switch (m_type) {
            // Compares floats exactly. Whole numbers of ordinary size match as written, but a
            // computed fraction can miss its threshold by the last digit.
            case TestType::Equal: return value == m_targetThreshold;
            case TestType::NotEqual: return value != m_targetThreshold;
            case TestType::GreaterThan: return value > m_targetThreshold;
            case TestType::GreaterThanOrEqual: return value >= m_targetThreshold;
            case TestType::LessThan: return value < m_targetThreshold;
            case TestType::LessThanOrEqual: return value <= m_targetThreshold;
            }
            // Reached only by a number that is none of the enumerators; such a test doesn't hold.
            return false;
        }
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        const float number = value.ToFloat();
        // The order of the tests matters. With "greater than 10" for HIGH before "greater than 5"
        // for MID, 12 gives HIGH and 7 gives MID; the other way round, 12 would give MID as well.
        const auto test = std::ranges::find_if(m_tests, [number](const Test& one) { return one.Holds(number); });
        // The end is tested first, as there is no test to read a state from when none holds.
        Get<SimpleStateMachine>()->SetState(test == m_tests.end() ? m_defaultState : test->m_state);
    }
    std::vector<Test> m_tests;
    std::string m_defaultState;
    static const bool g_described;
};
const bool DD_SetSimpleStateFromVariableTest::Test::g_described = Describe<Test>("ZT.DD_SetSimpleStateFromVariableTest.Test")
                                                                      .Set<&Test::m_type>("type")
                                                                      .Set<&Test::m_targetThreshold>("than")
                                                                      .Set<&Test::m_state>("state");
const bool DD_SetSimpleStateFromVariableTest::g_described =
    Describe<DD_SetSimpleStateFromVariableTest>("ZT.DD_SetSimpleStateFromVariableTest")
        .Set<&DD_SetSimpleStateFromVariableTest::m_tests>("test")
        .Set<&DD_SetSimpleStateFromVariableTest::m_defaultState>("default");

// Nine states for a point of the screen, row by row from the top left: the one in the middle while it lies in the range.
class DD_SetStateIfPositionOutOfRange : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // A value of another kind, null included, leaves the state as it was.
        if (value.Kind() != engine::eKind::Vector2 && value.Kind() != engine::eKind::Vector3) return;
        const Vector2 point = value.Kind() == engine::eKind::Vector2 ? value.As<Vector2>() : Vector2(value.As<engine::Vector3>());
        // The borders aren't alike: x equal to the minimum still counts as left, while x equal to
        // the maximum is in the middle column.
        const size_t column = point.x > m_vpMax.x ? 2 : point.x > m_vpMin.x ? 1 : 0;
        // y grows upwards, so a point below the minimum is in the last row. Here the minimum
        // itself is in the middle row, and the maximum counts as above.
        const size_t row = point.y < m_vpMin.y ? 2 : point.y < m_vpMax.y ? 1 : 0;
        // For a range from 0 to 1, the point (0.5, 0.5) gives 1 * 3 + 1 = 4, the middle state, and
        // (1.2, -0.1) gives 2 * 3 + 2 = 8, the last. The list needs all nine entries, as at()
        // throws for an index beyond its end.
        Get<SimpleStateMachine>()->SetState(m_states.at(row * 3 + column));
    }
    Vector2 m_vpMin, m_vpMax{1, 1};
    std::vector<std::string> m_states;
    static const bool g_described;
};
const bool DD_SetStateIfPositionOutOfRange::g_described = Describe<DD_SetStateIfPositionOutOfRange>("ZT.DD_SetStateIfPositionOutOfRange")
                                                              .Set<&DD_SetStateIfPositionOutOfRange::m_vpMin>("min")
                                                              .Set<&DD_SetStateIfPositionOutOfRange::m_vpMax>("max")
                                                              .Set<&DD_SetStateIfPositionOutOfRange::m_states>("states");

// Clips

// <ZT.DD_StartClip variable="health" when="Falls" clip="PlateHit"/> plays the clip anew when the value changes so; "Is" when it becomes what "is"
// says, "Ends" and "Begins" when it reaches and leaves 0. The first value tells no change.
class DD_StartClip : public UIDataDictionaryListener {
    enum class eWhen : int32_t { Changes, Rises, Falls, Ends, Begins, Is };
    friend ENUM_NAMES(eWhen, Changes, Rises, Falls, Ends, Begins, Is);
    void OnVariableUpdated(const Value& value) override
    {
        // Stored before the tests, so a value that plays nothing is still what the next one is
        // compared with. With "Falls", the values 5, 8, 6 play the clip at 6, because it is less
        // than 8.
        const Value before = std::exchange(m_last, value);
        // Null before means a first value, or one that comes back after a null; neither plays the
        // clip. An equal value doesn't either, so "Is" plays on becoming the text and not on each
        // repeat.
        if (before.IsNull() || before == value || !IsMeant(before, value)) return;
        const auto player = Get<engine::ClipPlayer>();
        // A change that arrives while the player isn't running is dropped, not made up for later,
        // since m_last has moved on already.
        if (!player || !player->IsRunning()) return;
        // Stops before it plays, so a clip that is still under way starts over.
        player->Stop();
        player->Play(m_clip);
        player->Sample();
    }
    bool IsMeant(const Value& before, const Value& value) const
    {
        switch (m_when) {
        case eWhen::Changes: return true;
        case eWhen::Rises: return value.ToFloat() > before.ToFloat();
        case eWhen::Falls: return value.ToFloat() < before.ToFloat();
        // From 3 to 0 or to -1 is an end, from 0 to -1 is not: the value before must have been
        // above 0. "Begins" mirrors this, so 0 to 3 counts but 2 to 3 doesn't.
        case eWhen::Ends: return value.ToFloat() <= 0 && before.ToFloat() > 0;
        case eWhen::Begins: return value.ToFloat() > 0 && before.ToFloat() <= 0;
        // Compares as text, unlike the cases above that compare numbers.
        case eWhen::Is: return value.ToText() == m_is;
        }
        return false;
    }
    eWhen m_when = eWhen::Changes;
    std::string m_is, m_clip;
    Value m_last;
    static const bool g_described;
};
const bool DD_StartClip::g_described = Describe<DD_StartClip>("ZT.DD_StartClip")
                                           .Set<&DD_StartClip::m_when>("when")
                                           .Set<&DD_StartClip::m_is>("is")
                                           .Set<&DD_StartClip::m_clip>("clip");

// Tweeners

class DD_TriggerTweenersByState : public UIDataDictionaryListener {
    struct State {
        std::string m_state;
        Tweeners m_tweens;
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        const std::string text = value.ToText();
        for (const State& state : m_states)
            for (const Ref<UITweener>& tweener : state.m_tweens) {
                if (state.m_state != text) {
                    // Stays where it is, as it isn't reset; a value that matches no row stops all
                    // tweeners in this way.
                    tweener->SetEnabled(false);
                    continue;
                }
                // Also done when the same state is passed again, so its tweeners then start from
                // the beginning once more.
                tweener->ResetToBeginning();
                tweener->PlayForward();
            }
    }
    std::vector<State> m_states;
    static const bool g_described;
};
const bool DD_TriggerTweenersByState::State::g_described =
    Describe<State>("ZT.DD_TriggerTweenersByState.State").Set<&State::m_state>("is").Set<&State::m_tweens>("tweeners");
const bool DD_TriggerTweenersByState::g_described =
    Describe<DD_TriggerTweenersByState>("ZT.DD_TriggerTweenersByState").Set<&DD_TriggerTweenersByState::m_states>("state");

// Plays so that it ends at a moment of game time, also when it shows only later.
class DD_RunTweenerToTime : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        m_time = value.ToFloat();
        Run();
    }
    void OnEnable() override
    {
        // 0 stands for no time given yet. A moment that has passed isn't played again when the
        // object is enabled, whereas a new value runs the tweener even then, with a duration of 0.
        if (m_time != 0 && double(m_time) > engine::World::Current().Time()) Run();
    }
    void Run()
    {
        // Without the attribute the tweener of its own object is taken, looked up when first
        // needed and then kept.
        if (!m_tweener) m_tweener = Get<UITweener>();
        if (!m_tweener) return Debug::LogError("No UITweener on " + Name(), this);
        // At game time 127.5 a value of 130 gives 2.5 seconds. A moment in the past would give a
        // negative length, so it is held at 0. This replaces the duration the tweener was set up
        // with.
        m_tweener->duration = std::max(0.0f, float(double(m_time) - engine::World::Current().Time()));
        // Goes back to the start after the duration is set, so the whole way is spread over the
        // time that is left.
        m_tweener->ResetToBeginning();
        m_tweener->PlayForward();
    }
    Ref<UITweener> m_tweener;
    float m_time = 0;
    static const bool g_described;
};
const bool DD_RunTweenerToTime::g_described =
    Describe<DD_RunTweenerToTime>("ZT.DD_RunTweenerToTime").Set<&DD_RunTweenerToTime::m_tweener>("tweener");

class DD_SampleTween : public UIDataDictionaryListener {
    // The tweener has to be set by the attribute; unlike DD_RunTweenerToTime, this doesn't look
    // for one on its object.
    void OnVariableUpdated(const Value& value) override { m_tween->SampleAt(value.ToFloat(), m_isNormalised); }
    Ref<UITweener> m_tween;
    bool m_isNormalised = false; // the value goes from 0 to 1, else it is in seconds
    static const bool g_described;
};
const bool DD_SampleTween::g_described = Describe<DD_SampleTween>("ZT.DD_SampleTween")
                                             .Set<&DD_SampleTween::m_tween>("tweener")
                                             .Set<&DD_SampleTween::m_isNormalised>("normalised");

class DD_SetTweenerStartDelay : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Null is no number to count with, so the delays stay as they are.
        if (value.IsNull()) return;
        // Filled by the first value that finds tweeners and kept from then on, so those added to
        // the object later keep their own delay.
        if (m_tweeners.empty()) m_tweeners = Owner().GetAll<UITweener>();
        for (const Ref<UITweener>& tweener : m_tweeners) {
            // With an offset of 0.2 and a scale of 0.1, the value 3 gives 0.2 + 0.3 = 0.5 seconds.
            // Passing each row of a list its index in this way makes the rows start one after
            // another.
            tweener->delay = m_offset + m_scale * value.ToFloat();
            // Without the reset only the delay changes and the tweener stays where it is.
            if (m_resetTweeners) tweener->ResetToBeginning();
        }
    }
    float m_offset = 0, m_scale = 1;
    bool m_resetTweeners = true;
    Tweeners m_tweeners; // all on its object unless set
    static const bool g_described;
};
const bool DD_SetTweenerStartDelay::g_described = Describe<DD_SetTweenerStartDelay>("ZT.DD_SetTweenerStartDelay")
                                                      .Set<&DD_SetTweenerStartDelay::m_offset>("offset")
                                                      .Set<&DD_SetTweenerStartDelay::m_scale>("scale")
                                                      .Set<&DD_SetTweenerStartDelay::m_resetTweeners>("resets")
                                                      .Set<&DD_SetTweenerStartDelay::m_tweeners>("tweeners");

// Variables

class DD_SetVariableFromCurve : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Writes to the dictionary it listens to, so the target should be another variable than
        // its own, or the write may call this listener again. A null value leaves the target as it
        // was.
        if (!value.IsNull()) m_dataDictionary->SetVariable(m_targetVariable, m_curve.Evaluate(value.ToFloat()));
    }
    engine::Curve m_curve;
    std::string m_targetVariable;
    static const bool g_described;
};
const bool DD_SetVariableFromCurve::g_described = Describe<DD_SetVariableFromCurve>("ZT.DD_SetVariableFromCurve")
                                                      .Set<&DD_SetVariableFromCurve::m_curve>("curve")
                                                      .Set<&DD_SetVariableFromCurve::m_targetVariable>("target");

// Passes the value to the graphs on its object.
class DD_SetFsmVariable : public UIDataDictionaryListener {
    enum class eEnableBehaviour : int32_t { SetVariable, DoNothing };
    friend ENUM_NAMES(eEnableBehaviour, SetVariable, DoNothing);
    void OnVariableUpdated(const Value& value) override
    {
        // Kept so that OnEnable can pass the value again.
        m_val = value;
        // The graph's variable has the same name as the dictionary's unless "name" says otherwise.
        const std::string& name = m_fsmVariableName.empty() ? m_variableName : m_fsmVariableName;
        for (const Ref<engine::Graph>& graph : Owner().GetAll<engine::Graph>()) {
            // The variable is set before the event is sent, so whatever the event starts in the
            // graph finds the new value.
            if (graph) FsmVariableUtils::SetVaraibleFromObject(*graph, name, value);
            if (graph && !m_eventName.empty()) graph->SendEvent(m_eventName);
        }
    }
    void OnEnable() override
    {
        // Sends the event again too, not just the variable. The copy matters: OnVariableUpdated
        // assigns its argument to m_val, and without the copy the argument would be m_val itself.
        if (!m_val.IsNull() && m_onEnable == eEnableBehaviour::SetVariable) OnVariableUpdated(Value(m_val));
    }
    std::string m_fsmVariableName, m_eventName;
    eEnableBehaviour m_onEnable = eEnableBehaviour::SetVariable;
    Value m_val;
    static const bool g_described;
};
const bool DD_SetFsmVariable::g_described = Describe<DD_SetFsmVariable>("ZT.DD_SetFsmVariable")
                                                .Set<&DD_SetFsmVariable::m_fsmVariableName>("name")
                                                .Set<&DD_SetFsmVariable::m_eventName>("event")
                                                .Set<&DD_SetFsmVariable::m_onEnable>("on_enable");

// Visibility

class DD_ActivateIfCountPositive : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Relies on the integer kinds standing next to each other in eKind, from Byte to Int64; a
        // kind put between them would count as an integer here.
        const bool isInteger = value.Kind() >= engine::eKind::Byte && value.Kind() <= engine::eKind::Int64;
        // Shows its object for the integer 3 or a list of one item, and hides it for 0, a negative
        // count or an empty list. A value that is neither integer nor list hides it as well.
        Owner().SetActive(isInteger ? value.AsInt() > 0 : value.IsList() && value.Size() > 0);
    }
    static const bool g_described;
};
const bool DD_ActivateIfCountPositive::g_described = Describe<DD_ActivateIfCountPositive>("ZT.DD_ActivateIfCountPositive");

// Decides whether the value is among the listed states and leaves what follows from it to Switch,
// so subclasses share the "states" attribute and the rule for null.
class IfEqualsStateListener : public UIDataDictionaryListener {
    virtual void Switch(bool isOn) = 0;
    void OnVariableUpdated(const Value& value) override
    {
        // Null is ruled out first, so it never matches, even if its text stood in the list.
        Switch(!value.IsNull() && std::ranges::find(m_states, value.ToText()) != m_states.end());
    }
    std::vector<std::string> m_states;
    static const bool g_described;
};
const bool IfEqualsStateListener::g_described =
    Describe<IfEqualsStateListener>("ZT.IfEqualsStateListener").Set<&IfEqualsStateListener::m_states>("states");

class DD_ActivateIfEqualsState : public IfEqualsStateListener {
    void Switch(bool isOn) override { Owner().SetActive(isOn); }
    static const bool g_described;
};
const bool DD_ActivateIfEqualsState::g_described = Describe<DD_ActivateIfEqualsState>("ZT.DD_ActivateIfEqualsState");

// Only ever switches its object on, whatever the value is, null included; switching it off again
// is left to others.
class DD_ActivateWhenChanged : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value&) override { Owner().SetActive(true); }
    static const bool g_described;
};
const bool DD_ActivateWhenChanged::g_described = Describe<DD_ActivateWhenChanged>("ZT.DD_ActivateWhenChanged");

class DD_EnableMask : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const bool isOn = value.ToBool();
        // The RectMask goes first: if the object has both kinds, only that one is switched and the
        // Mask keeps its state. With neither, nothing happens.
        if (const auto area = Get<engine::RectMask>())
            area->SetEnabled(isOn);
        else if (const auto shape = Get<engine::Mask>())
            shape->SetEnabled(isOn);
    }
    static const bool g_described;
};
const bool DD_EnableMask::g_described = Describe<DD_EnableMask>("ZT.DD_EnableMask");

// Controls

class DD_SetButtonInteractable : public UIDataDictionaryListener {
    // Needs a Button on the same object, since the result of Get is used at once.
    void OnVariableUpdated(const Value& value) override { Get<engine::Button>()->SetInteractable(value.ToBool()); }
    static const bool g_described;
};
const bool DD_SetButtonInteractable::g_described = Describe<DD_SetButtonInteractable>("ZT.DD_SetButtonInteractable");

// Differs from DD_SetButtonInteractable in what it asks: the value's text must be among the
// states, where the other takes the value as a bool.
class DD_SetButtonInteractableIfEqualsState : public IfEqualsStateListener {
    void Switch(bool isOn) override { Get<engine::Button>()->SetInteractable(isOn); }
    static const bool g_described;
};
const bool DD_SetButtonInteractableIfEqualsState::g_described =
    Describe<DD_SetButtonInteractableIfEqualsState>("ZT.DD_SetButtonInteractableIfEqualsState");

// <toggle is="heroes" toggle="Heroes"/>: the first of the value goes on, all others off.
class DD_SetToggle : public UIDataDictionaryListener {
    struct Mapping {
        std::string m_state;
        Ref<engine::Toggle> m_toggle;
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        // Points to a row of m_mappings, or is null when no row fits; null equals no row's
        // address, so every toggle then goes off.
        const Mapping* chosen = FindRow(m_mappings, value);
        // Compares addresses, not texts, so of two rows with the same text just the found one goes
        // on. Toggles are set in the order of the rows: with the second of three chosen, the first
        // goes off, the second on, and the third off last, so two can be on for a moment.
        for (const Mapping& mapping : m_mappings) mapping.m_toggle->SetOn(&mapping == chosen);
    }
    std::vector<Mapping> m_mappings;
    static const bool g_described;
};
const bool DD_SetToggle::Mapping::g_described =
    Describe<Mapping>("ZT.DD_SetToggle.Mapping").Set<&Mapping::m_state>("is").Set<&Mapping::m_toggle>("toggle");
const bool DD_SetToggle::g_described = Describe<DD_SetToggle>("ZT.DD_SetToggle").Set<&DD_SetToggle::m_mappings>("toggle");

}
