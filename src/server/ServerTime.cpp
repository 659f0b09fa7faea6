#include "server/ServerTime.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "report/AnalyticsTracker.h"
#include <limits>

using engine::Value;

static constexpr double EARLIEST_TIME = 10'000'000;
static constexpr double LONGEST_EXCHANGE = 30; // seconds; what took longer doesn't tell the time well enough

namespace {
struct State {
    engine::Ref<ServerTime> m_instance;
    double m_currentTime = 0;
    double m_serverDelta = std::numeric_limits<double>::max();
    double m_serverTimeAtStartup = 0; // plus the time since then gives the server's
    bool m_hasComplained = false;
};
const engine::WorldLocal<State> g_state;
}

static engine::Clock& DeviceClock() { return engine::World::Current().GetClock(); }

engine::Ref<ServerTime> ServerTime::Instance() { return g_state->m_instance; }

void ServerTime::Awake()
{
    g_state->m_instance = this;
    g_state->m_serverTimeAtStartup = GetSystemClockCurrentUtcTime() - DeviceClock().RealTime();
}

void ServerTime::Update()
{
    if (IsSynced()) g_state->m_currentTime = GetCurrentTimeInSecondsUnsafe();
}

bool ServerTime::SetServerTimestamp(double serverTS, double packetSendTS, double packetRecvTS, std::string_view transactionType)
{
    State& state = *g_state;
    const double now = GetSystemClockCurrentUtcTime();
    if (IsSynced() && std::abs(packetRecvTS - packetSendTS) > LONGEST_EXCHANGE) {
        if (const auto tracker = AnalyticsTracker::Instance()) {
            const Value facts = tracker->GetParamsDictionary();
            facts.Set("Transaction", transactionType);
            facts.Set("ServerTime", serverTS);
            facts.Set("PacketSend", packetSendTS);
            facts.Set("PacketRecv", packetRecvTS);
            facts.Set("PacketTripTime", packetRecvTS - packetSendTS);
            tracker->LogEvent("long_transaction_time", facts);
        }
        return false;
    }
    if (!(serverTS > EARLIEST_TIME && serverTS <= LATEST_TIME && packetRecvTS <= LATEST_TIME)) {
        if (!std::exchange(state.m_hasComplained, true))
            Debug::LogErrorFormat("The clocks make no sense: {:.0f} seconds since 1970 at the server, and {:.0f} here", serverTS,
                                  packetRecvTS);
        if (const auto tracker = AnalyticsTracker::Instance())
            tracker->LogEvent("server_time_error", Value::NewObject({
                                                       {"serverTS", serverTS},
                                                       {"packetSendTS", packetSendTS},
                                                       {"packetRecvTS", packetRecvTS},
                                                       {"transactionType", transactionType},
                                                       {"unixTime", now},
                                                       {"ServerTimeAtStartup", state.m_serverTimeAtStartup},
                                                       {"SystemClockCurrentUtcTime", now},
                                                       {"ServerDelta", state.m_serverDelta},
                                                       {"CurrentTime", state.m_currentTime},
                                                       {"ServerTimeState", engine::EnumText(m_state)},
                                                   }));
        return false;
    }
    state.m_serverDelta = serverTS - packetRecvTS;
    state.m_serverTimeAtStartup = now + state.m_serverDelta - DeviceClock().RealTime();
    state.m_currentTime = GetCurrentTimeInSecondsUnsafe();
    m_state = eState::SYNCED;
    return true;
}

double ServerTime::GetCurrentTimeInSeconds()
{
    const double time = g_state->m_currentTime;
    ZT::Assert::TestFormat(time > EARLIEST_TIME, "Time too small {}", time);
    ZT::Assert::TestFormat(time < LATEST_TIME, "Time too big {}", time);
    return time;
}

double ServerTime::GetCurrentTimeInSecondsUnsafe() { return g_state->m_serverTimeAtStartup + DeviceClock().RealTime(); }
double ServerTime::GetCurrentTimeInMilliSeconds() { return g_state->m_currentTime * 1000; }
double ServerTime::GetCurrentTimeInMinutes() { return ZT::MathUtils::SecondsToMinutes(g_state->m_currentTime); }
double ServerTime::GetCurrentTimeInDays() { return g_state->m_currentTime * double(ZT::MathUtils::SECONDS_TO_DAYS); }
double ServerTime::GetSecondsDelta() { return g_state->m_serverDelta; }
double ServerTime::GetSystemClockCurrentUtcTime() { return DeviceClock().UtcSeconds(); }

double ServerTime::GetSystemClockCurrentLocalTime()
{
    const double now = GetSystemClockCurrentUtcTime();
    const time_t seconds = time_t(now);
    tm local{};
    return localtime_r(&seconds, &local) ? now + double(local.tm_gmtoff) : now;
}

const bool ServerTime::g_described = engine::Describe<ServerTime>("ServerTime");
