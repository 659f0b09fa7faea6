#pragma once
// What the ready listeners (DD_...) share. Three kinds cover most of them: one that sets something to the value, one that looks up the value
// among named states, and one that maps a range of numbers onto another.
//
//     <ZT.DD_SetWidgetColorByState variable="result" default="#FFFFFF"> <state is="WON" value="#4CD964"/> </ZT.DD_SetWidgetColorByState>
//     <ZT.DD_SetImageFillAmount variable="fuel" source_to="20"/>
#include "engine/core/Vectors.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include <vector>

namespace ZT {

// The first whose state is the value's text; none for null.
template <class Row> const Row* FindRow(const std::vector<Row>& rows, const engine::Value& value)
{
    if (value.IsNull()) return nullptr;
    const std::string text = value.ToText();
    for (const Row& row : rows)
        if (row.m_state == text) return &row;
    return nullptr;
}

template <class T> T UsualState() { return {}; }
template <> inline engine::Color UsualState() { return engine::Color::White(); }

template <class T> struct StateRow {
    std::string m_state;
    T m_value = UsualState<T>();

private:
    static const bool g_described;
};

// Shows what belongs to the state that the value names, or else the default.
template <class T> class ByStateListener : public UIDataDictionaryListener {
protected:
    virtual void Show(const T& chosen) = 0;

private:
    void OnVariableUpdated(const engine::Value& value) override
    {
        const StateRow<T>* row = FindRow(m_states, value);
        Show(row ? row->m_value : m_default);
    }
    std::vector<StateRow<T>> m_states;
    T m_default = UsualState<T>();
    static const bool g_described;
};

// Maps the value from its source range onto another one, and keeps it there.
class RangeListener : public UIDataDictionaryListener {
protected:
    float Map(const engine::Value& value) const;

private:
    float m_from = 0, m_to = 1, m_sourceFrom = 0, m_sourceTo = 1;
    static const bool g_described;
};

// Moves a shown number to a new one within some time, whatever the distance. The first value after each enabling shows at once.
class MovingNumber {
public:
    float m_increaseTime = 0.5f, m_decreaseTime = 0.5f;
    double m_target = 0, m_current = 0;
    bool m_hasStarted = false;
    double Speed() const;    // units a second towards the target; 0: at once
    bool Step(double speed); // a frame's part of the way; false when it arrives
};

double ServerNow(); // in seconds; goes on while the connection is tested

}
