/*
 * Builds the records of a session and of the player's path through the game, and hands them to
 * Deliver(), which a derived tracker overrides. Begin() publishes the instance once initialising
 * is over, then waits for the login before it looks for a crash. That check relies on a mark in
 * the preferences: it holds the session's timestamp while the game runs, and is emptied on pause
 * and quit.
 */
#include "report/AnalyticsTracker.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/device/Machine.h"
#include "engine/storage/Preferences.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Locale.h"
#include <cmath>

using engine::Preferences, engine::Until, engine::Value, engine::World;

static constexpr const char *EXIT = "gracefull_exit", *NONCE = "prev_nonce";

static const engine::WorldLocal<engine::Ref<AnalyticsTracker>> g_instance;

engine::Ref<AnalyticsTracker> AnalyticsTracker::Instance() { return *g_instance; }

void AnalyticsTracker::Start() { StartTask(Begin()); }

engine::Task AnalyticsTracker::Begin()
{
    m_sessionTimestamp = GetTimestamp();
    // Read before Init(), so that nothing an override stores there can replace the value of the
    // last run.
    const int lastNonce = Preferences::Current().GetInt(NONCE, -1);
    co_await Until([this] { return !IsInitialising(); });
    *g_instance = this;
    Init();
    co_await Until([this] { return HasAuth(); });
    // Has to come before KeepExit(), which overwrites the mark of the last session with this
    // one's.
    CheckForCrash(lastNonce);
    KeepExit(Value(GetSessionTimestamp()).ToText());
}

void AnalyticsTracker::KeepExit(const std::string& session) const { Preferences::Current().SetText(EXIT, session); }

// Whoever neither slept nor ended last time has crashed.
void AnalyticsTracker::CheckForCrash(int lastNonce)
{
    const std::string last = Preferences::Current().GetText(EXIT);
    // An empty mark means a proper end or a first run. This session's own timestamp can be there
    // already, when the game was resumed before the login came.
    if (last.empty() || last == Value(GetSessionTimestamp()).ToText()) return;
    const auto tellSession = [&](const Value& facts) {
        facts.Set("c_prev_nonce", lastNonce);
        // With no nonce kept, lastNonce is -1 and this one becomes 0.
        facts.Set("c_nonce", lastNonce + 1);
        // Replaces the current session's timestamp, so that the crash is booked on the session
        // that crashed.
        facts.Set("session_ts", Value(last).ToDouble());
    };
    // Forced past the path rules, though m_userPathBI must still be on. The separate "crash"
    // record below does not depend on it.
    LogUserPathEvent("crash", tellSession, true);
    const Value facts = GetParamsDictionary();
    tellSession(facts);
    AddDeviceFacts(facts);
    LogEvent("crash", facts);
}

void AnalyticsTracker::OnApplicationPause(bool paused)
{
    LogUserPathEvent(paused ? "paused" : "resumed");
    // A sleeping game may be ended by the system without a quit, so the mark is cleared here and
    // set again on return.
    if (paused)
        KeepExit("");
    else if (GetSessionTimestamp() > 0)
        KeepExit(Value(GetSessionTimestamp()).ToText());
}

void AnalyticsTracker::OnApplicationQuit()
{
    LogUserPathEvent("quit");
    KeepExit("");
}

double AnalyticsTracker::GetTimestamp() const { return std::floor(World::Current().GetClock().UtcSeconds()); }

Value AnalyticsTracker::GetBaseParamsDictionary() const
{
    return Value::NewObject({{"session_ts", GetSessionTimestamp()}, {"stream_id", m_streamID}});
}

Value AnalyticsTracker::GetParamsDictionary() const
{
    const Value parameters = GetBaseParamsDictionary();
    parameters.Set("language", ZT::Locale::GetLanguage());
    parameters.Set("country", ZT::Locale::GetCountry());
    parameters.Set("platform", engine::Machine::PLATFORM);
    return parameters;
}

void AnalyticsTracker::LogEvent(std::string_view eventName, const Value& parameters)
{
    Deliver(eventName, parameters.IsNull() ? GetParamsDictionary() : parameters);
}

// The player's path

void AnalyticsTracker::UserPathRule::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("tutorial", m_tutorial);
    serialiser.Serialise("screens", m_screens);
    serialiser.Serialise("states", m_states);
    serialiser.Serialise("force", m_force);
    serialiser.Serialise("include", m_include);
    serialiser.Serialise("cull", m_cull);
}

bool AnalyticsTracker::IsUserPathLocationEnabled(std::string_view eventName) const
{
    const auto names = [&](const std::vector<std::string>& list) {
        return std::ranges::any_of(list, [&](const std::string& one) { return one == "all" || one == eventName; });
    };
    const auto isShown = [this](const std::string& screen) { return IsShown(screen); };
    bool isIncluded = false;
    for (const UserPathRule& rule : m_userPathRules) {
        // An empty list of states or screens fits everywhere; a filled one needs the active scene,
        // or at least one shown screen, to match.
        if (!rule.m_states.empty() && !std::ranges::count(rule.m_states, World::Current().ActiveScene().Name())) continue;
        if (!rule.m_screens.empty() && !std::ranges::any_of(rule.m_screens, isShown)) continue;
        // Cull and force settle the matter at once, cull first within a rule, so the order of
        // rules counts. An include is only remembered: if rule one includes "paused" and rule two
        // culls "all", the answer is no.
        if (names(rule.m_cull)) return false;
        if (names(rule.m_force)) return true;
        isIncluded |= names(rule.m_include);
    }
    return isIncluded;
}

void AnalyticsTracker::LogUserPathEvent(std::string_view eventName, const engine::Action<const Value&>& populate, bool forceLog)
{
    if (!m_userPathBI || (!forceLog && !IsUserPathLocationEnabled(eventName))) return;
    const Value facts = GetBaseParamsDictionary();
    facts.Set("low_level", 1);
    if (const std::string state = GetFlowState(); !state.empty()) facts.Set("flow_state", state);
    facts.Set("rt", float(World::Current().GetClock().RealTime()));
    facts.Set("frame", int(World::Current().Frame()));
    populate(facts);
    // Set after populate, so the caller's facts cannot replace the name.
    facts.Set("event_name", eventName);
    LogEvent("user_path", facts);
}

const bool AnalyticsTracker::g_described = engine::Describe<AnalyticsTracker>("AnalyticsTracker");
