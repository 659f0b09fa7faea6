// How graphs read, write and count the variables of data dictionaries.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/variables/FsmVariableUtils.h"

namespace ZTGUI::Fsm {

using engine::Describe;
using engine::GraphAction;
using engine::Ref;
using engine::Value;
using ZT::Variables;
namespace FsmVariableUtils = ZT::FsmVariableUtils;

// The dictionary is the one on the graph's object when content names none.
class DataDictionaryVariableBaseAction : public GraphAction {
protected:
    void OnEnter() override
    {
        // Found once and then kept. Derived actions call this before anything else, since they use
        // the dictionary without testing it.
        if (!m_dataDictionary) m_dataDictionary = Owner()->Get<Variables>();
    }

public:
    virtual std::string ErrorCheck() // what content has wrong; a line for each
    {
        if (!Owner()) return {};
        // Falls back to the owner's dictionary just as OnEnter does, but stores nothing, so
        // checking leaves the action unchanged.
        const Ref<Variables> dictionary = m_dataDictionary ? m_dataDictionary : Owner()->Get<Variables>();
        if (!dictionary) return "No Data Dictionary found";
        const auto& names = dictionary->VariableNames();
        if (names.empty()) return "Data Dictionary has no variables";
        return std::ranges::count(names, m_dictionaryVariable) ? "" : "Dictionary Variable not found";
    }

protected:
    std::string ErrorCheck(const std::string& fsmVariable)
    {
        // Named with its class on purpose: the derived ErrorCheck() calls this overload, so a
        // virtual call would lead back there and never end.
        const std::string error = DataDictionaryVariableBaseAction::ErrorCheck();
        if (!Owner() || GetGraph().FindVariable(fsmVariable)) return error;
        // If both names are wrong, the text has two lines: "Dictionary Variable not found" and
        // "Fsm Variable not found".
        return error + (error.empty() ? "" : "\n") + "Fsm Variable not found";
    }
    Ref<Variables> m_dataDictionary;
    std::string m_dictionaryVariable;
    static const bool g_described;
};
using Base = DataDictionaryVariableBaseAction;
// Setting up this constant is what describes the class and ties the names used in content to its
// fields. A new field needs its own Set here before content can fill it.
const bool Base::g_described = Describe<Base>("ZTGUI.Fsm.DataDictionaryVariableBaseAction")
                                   .Set<&Base::m_dataDictionary>("dictionary")
                                   .Set<&Base::m_dictionaryVariable>("variable");

// <ZTGUI.Fsm.GetDataDictionaryVariable variable="hero_id" to="hero"/>
class GetDataDictionaryVariable : public Base {
    std::string m_fsmVariableName;
    bool m_everyFrame = false, m_ignoreMissingVariable = false;

    void OnEnter() override
    {
        Base::OnEnter();
        // Only the first try is reported. Misses in later frames pass silently, as OnUpdate
        // ignores the result.
        if (!Copy() && !m_ignoreMissingVariable) Debug::LogError("Couldn't find variable in dictionary " + m_dictionaryVariable, Owner());
        // With every_frame the action never finishes by itself and goes on copying at each update.
        if (!m_everyFrame) Finish();
    }
    void OnUpdate() override { Copy(); }
    std::string ErrorCheck() override { return Base::ErrorCheck(m_fsmVariableName); }
    bool Copy()
    {
        const Value value = m_dataDictionary->GetVariable(m_dictionaryVariable);
        // A missing value leaves the graph's variable as it was instead of emptying it.
        if (!value.IsNull()) FsmVariableUtils::SetVaraibleFromObject(GetGraph(), m_fsmVariableName, value);
        return !value.IsNull();
    }
    static const bool g_described;
};
const bool GetDataDictionaryVariable::g_described = Describe<GetDataDictionaryVariable>("ZTGUI.Fsm.GetDataDictionaryVariable")
                                                        .Set<&GetDataDictionaryVariable::m_fsmVariableName>("to")
                                                        .Set<&GetDataDictionaryVariable::m_everyFrame>("every_frame")
                                                        .Set<&GetDataDictionaryVariable::m_ignoreMissingVariable>("may_miss");

// <ZTGUI.Fsm.SetDataDictionaryVariable variable="hero_id" from="hero"/>
class SetDataDictionaryVariable : public Base {
    std::string m_fsmVariableName;
    bool m_updateListeners = true;

    void OnEnter() override
    {
        Base::OnEnter();
        const engine::GraphVariable* variable = GetGraph().FindVariable(m_fsmVariableName);
        ZT::Assert::TestFormat(variable, Owner(), "Couldn't find variable {}", m_fsmVariableName);
        m_dataDictionary->SetVariable(m_dictionaryVariable, FsmVariableUtils::GetVariableValue(variable), m_updateListeners);
        Finish();
    }
    std::string ErrorCheck() override { return Base::ErrorCheck(m_fsmVariableName); }
    static const bool g_described;
};
const bool SetDataDictionaryVariable::g_described = Describe<SetDataDictionaryVariable>("ZTGUI.Fsm.SetDataDictionaryVariable")
                                                        .Set<&SetDataDictionaryVariable::m_fsmVariableName>("from")
                                                        .Set<&SetDataDictionaryVariable::m_updateListeners>("update");

// <ZTGUI.Fsm.SetStateOnScreenDictionary screen="ShopScreen" variable="tab" value="gems"/>
class SetStateOnScreenDictionary : public GraphAction {
    std::string m_screenName, m_dictionaryVariable, m_value;
    void OnEnter() override
    {
        // The action is finished whether or not the screen has a dictionary, so a missing one does
        // not hold up the graph.
        Finish();
        const Ref<Variables> dictionary = ZT::FEScreenManager::Instance()->GetComponentOnScreen<Variables>(m_screenName);
        // The value is stored as text, even if content wrote a number.
        if (dictionary) dictionary->SetVariable(m_dictionaryVariable, m_value, true);
    }
    static const bool g_described;
};
const bool SetStateOnScreenDictionary::g_described = Describe<SetStateOnScreenDictionary>("ZTGUI.Fsm.SetStateOnScreenDictionary")
                                                         .Set<&SetStateOnScreenDictionary::m_screenName>("screen")
                                                         .Set<&SetStateOnScreenDictionary::m_dictionaryVariable>("variable")
                                                         .Set<&SetStateOnScreenDictionary::m_value>("value");

// Counts a variable up or down: <ZTGUI.Fsm.IntTicker variable="cash" start="0" target="$reward" time="2"/>
template <class T> class Ticker : public Base {
protected:
    void OnEnter() override
    {
        Base::OnEnter();
        m_start = m_useVariableForStart ? m_dataDictionary->GetVariable(m_dictionaryVariable).template To<T>() : m_startNumber;
        // A start given as a number is written at once, so listeners show it before the first
        // update. One read from the variable is there already.
        if (!m_useVariableForStart) Store(m_start);
        // Needs m_start to be set, because IntTicker works out its duration from the way to go. A
        // time of 0 makes the speed infinite, and the first update with time passed reaches the
        // target.
        m_speed = 1 / Duration();
        m_t = 0;
    }
    void OnUpdate() override
    {
        // m_t runs from 0 to 1. For 0 to 100 in 2 seconds the speed is 0.5; a frame of 0.5 seconds
        // brings m_t to 0.25 and stores 25.
        m_t += m_speed * engine::World::Current().DeltaTime();
        if (m_t < 1) return Store(Round(engine::Lerp(float(m_start), float(m_targetNumber), m_t)));
        // Stores the target itself and not a blend, so the last number is exact even when the
        // frame overshoots or a large whole number does not fit a float.
        Store(m_targetNumber);
        Finish();
    }
    virtual float Duration() const { return m_time; }
    static T Round(float number)
    {
        // Rounds to the nearest whole number where a plain cast would cut off: 24.7 becomes 25,
        // not 24.
        if constexpr (std::integral<T>) return T(std::nearbyint(number));
        return T(number);
    }
    void Store(T number) { m_dataDictionary->SetVariable(m_dictionaryVariable, number, true); }

    // Describes the derived class with the fields shared by all tickers and returns the
    // description, so that a class such as IntTicker can add its own.
    template <class D> static Describe<D> DescribeAs(std::string_view name)
    {
        return Describe<D>(name)
            .template Set<&Ticker::m_useVariableForStart>("from_variable")
            .template Set<&Ticker::m_startNumber>("start")
            .template Set<&Ticker::m_targetNumber>("target")
            .template Set<&Ticker::m_time>("time");
    }
    bool m_useVariableForStart = false;
    T m_startNumber = 0, m_targetNumber = 0, m_start = 0;
    float m_time = 1, m_speed = 0, m_t = 0;
};

class FloatTicker : public Ticker<float> {
    static const bool g_described;
};
const bool FloatTicker::g_described = DescribeAs<FloatTicker>("ZTGUI.Fsm.FloatTicker");

class IntTicker : public Ticker<int> {
    float m_minIncrementPerSecond = 0; // a short way takes less time
    float Duration() const override
    {
        const float way = std::abs(float(m_targetNumber) - float(m_start));
        // The time is the upper limit. With 2 seconds and a least speed of 100, a way of 50 takes
        // 0.5 seconds, while a way of 1000 would need 10 and is held to 2. With no way to go the
        // full time applies, which also keeps the duration from becoming 0 here.
        return m_minIncrementPerSecond > 0 && way > 0 ? std::min(m_time, way / m_minIncrementPerSecond) : m_time;
    }
    static const bool g_described;
};
const bool IntTicker::g_described = DescribeAs<IntTicker>("ZTGUI.Fsm.IntTicker").Set<&IntTicker::m_minIncrementPerSecond>("least_speed");

}
