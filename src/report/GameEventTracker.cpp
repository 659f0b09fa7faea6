/*
 * Records game events by stream, and only for streams that have been switched on.
 * SetEnabledStreams() fills the list, Log() checks it and passes a "game_events" record to
 * AnalyticsTracker, and the click component feeds Log() from its attributes. Without an instance
 * or a ready tracker, events are dropped and not kept for later.
 */
#include "report/GameEventTracker.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/pointer/Handlers.h"
#include "foundation/text/StringUtils.h"
#include "report/AnalyticsTracker.h"

namespace ZT {

using engine::Value;

static const engine::WorldLocal<engine::Ref<GameEventTracker>> g_instance;

void GameEventTracker::Awake() { *g_instance = this; }

void GameEventTracker::SetEnabledStreams(std::string_view list)
{
    // An empty list leaves the enabled streams as they are.
    if (!*g_instance || list.empty()) return;
    auto& streams = (*g_instance)->m_streams;
    streams.clear();
    for (const std::string& part : StringUtils::Split(list, ',')) {
        // Log() compares in lower case, so names are stored that way: " Home,home" leaves a single
        // "home".
        const std::string name = engine::LowerCase(std::string(engine::Trimmed(part)));
        if (!name.empty() && !std::ranges::count(streams, name)) streams.push_back(name);
    }
}

void GameEventTracker::Log(std::string_view stream, const Value& data)
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!*g_instance || !tracker || !std::ranges::count((*g_instance)->m_streams, engine::LowerCase(std::string(stream)))) return;
    const Value facts = tracker->GetParamsDictionary();
    facts.Set("area", stream);
    // Comes last, so an entry of the data replaces a general fact of the same name, even "area".
    for (const auto [key, value] : data.Entries()) facts.Set(key, value);
    tracker->LogEvent("game_events", facts);
}

// <ZT.LogGameEventOnClick stream="home" action="wave" data="who=cat,where=roof"/>
class LogGameEventOnClick : public engine::Component, public engine::IPointerClickHandler {
public:
    void OnPointerClick(engine::PointerEventData&) override { OnClick(); }
    void OnClick()
    {
        const Value facts = Value::NewObject({{"action", m_action}});
        // Parts that do not split into exactly a key and a value are skipped: "who=cat" is added,
        // a lone "who" is not.
        for (const std::string& part : StringUtils::Split(m_data, ','))
            if (const auto pair = StringUtils::Split(part, '='); pair.size() == 2) facts.Set(pair[0], pair[1]);
        GameEventTracker::Log(m_stream, facts);
    }

private:
    std::string m_stream = "stream_name", m_action = "action", m_data = "key=value,key2=value2";
    static const bool g_described;
};

const bool GameEventTracker::g_described = engine::Describe<GameEventTracker>("ZT.GameEventTracker");
const bool LogGameEventOnClick::g_described = engine::Describe<LogGameEventOnClick>("ZT.LogGameEventOnClick")
                                                  .Set<&LogGameEventOnClick::m_stream>("stream")
                                                  .Set<&LogGameEventOnClick::m_action>("action")
                                                  .Set<&LogGameEventOnClick::m_data>("data")
                                                  .On<&LogGameEventOnClick::OnClick>("OnClick");

}
