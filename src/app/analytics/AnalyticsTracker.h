#pragma once
// Makes the records of what players do and hands them to the BI worker, which is added to its object.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <string_view>

class AnalyticsTracker : public engine::Component {
public:
    static engine::Ref<AnalyticsTracker> Instance();

    void LogEvent(std::string_view eventName, const engine::Value& parameters = {}); // none: GetParamsDictionary()
    engine::Value GetParamsDictionary() const;                                       // who plays and where; a new object each time

    // A low-level event of the path that a player takes. The server names those that are recorded, so far none; only then are its
    // facts asked for.
    void LogUserPathEvent(std::string_view eventName, const engine::Action<const engine::Value&>& populate);

    int m_streamID = 0; // tells which players are recorded together; the login brings it

    void Awake() override;

private:
    static const bool g_described;
};
