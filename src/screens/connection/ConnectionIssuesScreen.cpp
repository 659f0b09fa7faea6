/*
 * Turns the server controller's state into a message, and starts a new connection test whenever
 * the pause since the last has run out. Each update reads the state, remembers a failure, chooses
 * the text and then either shows that a test is running or counts down to the next.
 */
#include "screens/connection/ConnectionIssuesScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/text/Localization.h"
#include "server/ServerTime.h"

using eConnectivityState = ServerController::eConnectivityState;

static constexpr float TEST_PAUSE = 5; // seconds

void ConnectionIssuesScreen::Awake() { m_message = GetBelow<engine::Label>(true); }

void ConnectionIssuesScreen::OnTransitionInStarted()
{
    // Forgets the failure of an earlier showing, then runs one update at once so that the text is
    // right from the start.
    m_connectionState = eConnectivityState::UNINITIALISED;
    m_whyNothingIsKept = engine::WhyNothingIsKept();
    OnUpdateCurrent();
}

void ConnectionIssuesScreen::OnUpdateCurrent()
{
    ServerController& server = *ServerController::Instance();
    const eConnectivityState state = server.GetState();
    const bool isTesting = state == eConnectivityState::TESTING;
    // Only failures are remembered. While a test runs the last one stays, so its message doesn't
    // vanish with every attempt.
    if (state == eConnectivityState::FAILED_TO_CONNECT_TO_SERVER || state == eConnectivityState::NO_INTERNET_CONNECTION)
        m_connectionState = state;
    switch (m_connectionState) {
    case eConnectivityState::FAILED_TO_CONNECT_TO_SERVER:
        // The most particular cause wins: a wrong clock first, then the reason why nothing can be
        // kept, and maintenance only when neither applies.
        if (!ServerTime::IsSystemClockSound())
            m_message->SetKey("TEXT_ClockIsWrong");
        else if (m_whyNothingIsKept.empty())
            m_message->SetKey("TEXT_Server_Down_For_Maintenance");
        else
            m_message->SetText(ZT::Localization::Format("TEXT_NothingIsKept", m_whyNothingIsKept));
        break;
    case eConnectivityState::NO_INTERNET_CONNECTION: m_message->SetKey("TEXT_No_Internet_Connection"); break;
    default: m_message->SetText("");
    }
    m_testingGO->SetActive(isTesting);
    // The pause stands still during a test, so it isn't used up by a slow one.
    if (isTesting) return;
    m_wait -= engine::World::Current().DeltaTime();
    // Zero still waits: from 5 with frames of 0.5 seconds, the tenth reaches 0 and the eleventh
    // starts the test.
    if (m_wait >= 0) return;
    // Asked again before each test, so a reason that has gone or changed shows from the next
    // update on.
    m_whyNothingIsKept = engine::WhyNothingIsKept();
    server.TestConnection();
    m_wait = TEST_PAUSE;
}

const bool ConnectionIssuesScreen::g_described = engine::Describe<ConnectionIssuesScreen>("ConnectionIssuesScreen")
                                                     .Set<&ConnectionIssuesScreen::m_testingGO>("testing")
                                                     .Set<&ConnectionIssuesScreen::m_wait>("wait")
                                                     .On<&ConnectionIssuesScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                     .On<&ConnectionIssuesScreen::OnUpdateCurrent>("OnUpdateCurrent");
