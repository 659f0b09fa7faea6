#pragma once
// A moment of a timeline that others want to know of. It is told once in a playback, to every receiver on the player's object.
//
//     <mark at="0.5" send="OnHit" to="Car" with="3"/>
//
// A derived mark is a described class with an element of its own.
#include <string>

namespace engine {

class TimelineMark;
class TimelinePlayer;

class MarkReceiver {
public:
    virtual ~MarkReceiver() = default;
    virtual void OnNotify(const TimelineMark& mark, TimelinePlayer& player) = 0;
};

class TimelineMark {
public:
    virtual ~TimelineMark() = default;
    double m_at = 0;
    std::string m_message, m_to, m_with; // a message as well, to an object that the player resolves

private:
    static const bool g_described;
};

}
