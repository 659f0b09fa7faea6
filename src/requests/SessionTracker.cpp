/*
 * Measures play sessions and reports them, together with the install referrer, through
 * AnalyticsTracker. Start launches Begin, which waits for the services it needs, sets m_isReady
 * and opens the first session. From then on a pause closes the current stretch and a return either
 * resumes the session or opens a new one. ReportReferrer waits for the same flag, so a referrer
 * may arrive at any time before that.
 */
#include "requests/SessionTracker.h"
#include "device/Device.h"
#include "device/GLExtManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "report/AnalyticsTracker.h"
#include "requests/SessionRequests.h"
#include "server/location/GPSController.h"

namespace ZT {

using engine::Preferences, engine::Until, engine::Value, engine::World;

static constexpr const char* INSTALLED = "app_installed";
static constexpr std::string_view INVITE = "invite_";

static const engine::WorldLocal<engine::Ref<SessionTracker>> g_instance;

static double Now() { return World::Current().GetClock().RealTime(); }

engine::Ref<SessionTracker> SessionTracker::Instance() { return *g_instance; }

void SessionTracker::Awake() { *g_instance = this; }
void SessionTracker::Start() { StartTask(Begin()); }

engine::Task SessionTracker::Begin()
{
    co_await Until([] {
        return AnalyticsTracker::Instance() && !AnalyticsTracker::Instance()->IsInitialising() && AnalyticsTracker::Instance()->HasAuth();
    });
    // A game without a GPS controller does not wait; otherwise the status has to be past
    // INITIALISING, whatever the outcome.
    co_await Until(
        [] { return !GPSController::Instance() || GPSController::Instance()->GetStatus() > GPSController::eStatus::INITIALISING; });
    m_isReady = true;
    StartSession();
    if (Preferences::Current().Has(INSTALLED)) co_return;
    // The mark is stored before the install is reported, so later starts leave the task above and
    // report no second install.
    Preferences::Current().SetInt(INSTALLED, 1);
    AnalyticsTracker::Instance()->NewInstall(Referrer());
    if (const auto driver = GLExtManager::Instance()) driver->LogToBI();
}

Value SessionTracker::Facts() const
{
    const Value facts = AnalyticsTracker::Instance()->GetParamsDictionary();
    facts.Set("reachability", Device::Instance().GetReachability());
    facts.Set("session_count", m_sessionCount);
    return facts;
}

void SessionTracker::StartSession()
{
    constexpr double SAME_SESSION = 300; // seconds away
    m_startTime = Now();
    m_isPlaying = true;
    // With a session ended at 1000, a start at 1250 is 250 seconds later and only counts as a
    // resume, while one at 1400 opens a new session. A resume keeps the play time and the first
    // start.
    if (m_started && m_startTime - m_sessionEndTime <= SAME_SESSION) {
        ++m_resumeCount;
        return;
    }
    // Raised before Facts reads it, so session_start carries its own number; the first session is
    // 0.
    if (m_started) ++m_sessionCount;
    const Value facts = Facts();
    facts.Set("start_time", AnalyticsTracker::Instance()->GetTimestamp());
    facts.Set("total_ram", Device::Instance().GetTotalRAM());
    facts.Set("screen_width", engine::Picture::Instance().Width());
    facts.Set("screen_height", engine::Picture::Instance().Height());
    facts.Set("gles_ver", Device::Instance().GetGlesVersion());
    if (const auto driver = GLExtManager::Instance()) facts.Set("tex_comp", engine::EnumText(driver->GetTextureCompression()));
    AnalyticsTracker::Instance()->LogEvent("session_start", facts);
    m_started = true;
    m_totalPlayTime = 0;
    m_resumeCount = 0;
    m_firstStartTime = m_startTime;
}

void SessionTracker::EndSession()
{
    if (!std::exchange(m_isPlaying, false)) return; // a pause before the end has told it already
    const double now = Now();
    // Adds only the stretch since the last start or resume. Play from 0 to 100 and from 150 to 250
    // gives a playtime of 200, an elapsed duration of 250 and one resume. Each pause sends such an
    // event with the totals so far.
    m_totalPlayTime += now - m_startTime;
    const Value facts = Facts();
    AnalyticsTracker& tracker = *AnalyticsTracker::Instance();
    facts.Set("end_time", tracker.GetTimestamp());
    facts.Set("playtime_duration", float(m_totalPlayTime));
    facts.Set("elapsed_duration", float(now - m_firstStartTime));
    facts.Set("resume_count", m_resumeCount);
    facts.Set("_doc_id",
              fmt::format("{}-{}-{}", Device::Instance().GetDeviceID(), Value(tracker.GetSessionTimestamp()).ToText(), m_sessionCount));
    tracker.LogEvent("session_end", facts);
    m_sessionEndTime = now;
}

void SessionTracker::OnApplicationPause(bool paused)
{
    if (paused)
        EndSession();
    else if (m_isReady)
        StartSession();
}

// "invite_ABC" gives "ABC"; a bare "invite_" gives empty text, which counts as no invitation.
std::string SessionTracker::GetInviteCode() const { return m_referrer.starts_with(INVITE) ? m_referrer.substr(INVITE.size()) : ""; }

void SessionTracker::InstallReceiver(const std::string& referrer)
{
    // An empty referrer does not erase one known earlier, but a report is still started.
    if (!referrer.empty()) m_referrer = referrer;
    StartTask(ReportReferrer());
}

engine::Task SessionTracker::ReportReferrer()
{
    co_await Until([this] { return m_isReady; });
    AnalyticsTracker& tracker = *AnalyticsTracker::Instance();
    const Value facts = tracker.GetParamsDictionary();
    facts.Set("referrer", Referrer());
    tracker.LogEvent("install_referrer", facts);
    if (const std::string code = GetInviteCode(); !code.empty()) {
        // The invite's two keys go onto a copy, apart from the facts already logged for the
        // referrer.
        const Value invite = facts.Copy();
        invite.Set("action", "accept_invite");
        invite.Set("invite_code", code);
        tracker.LogEvent("invite", invite);
    }
    if (!m_referrer.empty()) std::make_shared<RecordInstallReferrer>(m_referrer)->Submit();
}

const bool SessionTracker::g_described = engine::Describe<SessionTracker>("ZT.SessionTracker");

}
