/*
 * Sends queued records one at a time and carries the queue over a pause in the preferences.
 * StartBiService appends what an earlier run stored and starts SendAll, which loops for good.
 * OnApplicationPause writes the queue out when the game pauses and drops the stored copy when it
 * resumes.
 */
#include "server/bi/BIService.h"
#include "engine/core/Describe.h"
#include "engine/storage/Preferences.h"
#include "server/http/HttpRequest.h"

using engine::Preferences, engine::Until;

static constexpr int OK = 200, BAD_REQUEST = 400;
static constexpr double PAUSE_AFTER_FAILURE = 2; // seconds

// While the game sleeps, its preferences hold the queue: it may never wake up.
static std::string KeyOf(size_t place) { return fmt::format("biqueue{}", place); }

// Deletes as it reads, up to the first empty place: with biqueue0 to biqueue2 filled it returns
// three records and stops at biqueue3. So the places must be filled without gaps.
static std::vector<std::string> TakeStored()
{
    constexpr size_t MOST = 1000;
    Preferences& preferences = Preferences::Current();
    std::vector<std::string> stored;
    for (size_t place = 0; place < MOST; ++place) {
        std::string record = preferences.GetText(KeyOf(place));
        if (record.empty()) break;
        preferences.Delete(KeyOf(place));
        stored.push_back(std::move(record));
    }
    return stored;
}

void BIService::OnApplicationPause(bool paused)
{
    // m_queue still holds these records, so a copy left after waking would be sent again at the
    // next start. Before a pause this clears old places: with five stored and three queued,
    // biqueue3 and biqueue4 would stay behind.
    TakeStored();
    if (!paused) return;
    for (size_t place = 0; place < m_queue.size(); ++place) Preferences::Current().SetText(KeyOf(place), m_queue[place]);
    Preferences::Current().Save();
}

void BIService::StartBiService(std::string url, std::string devToken)
{
    m_url = std::move(url);
    m_devToken = std::move(devToken);
    std::ranges::move(TakeStored(), std::back_inserter(m_queue));
    StartTask(SendAll());
}

engine::Task BIService::SendAll()
{
    for (;;) {
        co_await Until([this] { return !m_paused && !m_queue.empty(); });
        // The record stays at the front while it is on its way, so a pause in the meantime still
        // stores it.
        const auto request = std::make_shared<HttpRequest>(m_url, m_queue.front());
        request->AddHeader("Content-Type", "application/json");
        request->AddHeader("X-R2-Developer", m_devToken);
        request->Send();
        co_await Until([&] { return request->isDone(); });
        const bool isTaken = request->status() == OK || request->status() == BAD_REQUEST; // what makes no sense there never will
        // With A, B, C queued, a failure of A leaves B, C, A.
        if (!isTaken) m_queue.push_back(m_queue.front());                                 // the others may fare better
        m_queue.pop_front();
        if (!isTaken) co_await engine::RealSeconds(PAUSE_AFTER_FAILURE);
    }
}

const bool BIService::g_described = engine::Describe<BIService>("BIService");
