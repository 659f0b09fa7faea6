/*
 * Finds out whether the game server can be reached and keeps the player's login and account key.
 * Start loads the key, registers the pushed commands and launches RunTest, a coroutine that pings
 * until the server accepts the client or calls it too old. Each ping carries the session data and,
 * once there is one, the login; ReadPing turns the answer into a PingReply, from which RunTest
 * picks the next state. SetState tells the listeners. A changed account key is stored, the one
 * before it is remembered, and the social controllers are informed.
 */
#include "server/ServerController.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Credentials.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "foundation/codecs/BaseEncoder.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/StringUtils.h"
#include "platform/social/SocialController.h"
#include "server/DeviceReport.h"
#include "server/http/HttpRequest.h"
#include "server/http/NTP.h"
#include "server/ServerSettings.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

using engine::RealSeconds, engine::Task, engine::Until, engine::Value;

// Seconds between two tries
static constexpr double SERVER_DOWN_PAUSE = 30, UNREACHABLE_PAUSE = 10, NO_INTERNET_PAUSE = 5;

static constexpr std::string_view FORMER_SECRET_KEY = "former_secret_key"; // or several, the one that was left first at the front
static constexpr std::string_view OLDER_SECRET_KEYS[] = {"ServerController:m_secretKey", "PRODUCTION:ServerController:m_secretKey",
                                                         "STAGING:ServerController:m_secretKey"};

static const engine::WorldLocal<engine::Ref<ServerController>> g_instance;

engine::Ref<ServerController> ServerController::Instance() { return *g_instance; }

// RunTest comes last because it relies on what is set up before it: the server's address, the time
// tester that WaitForInternet uses, and the instance.
void ServerController::Start()
{
    m_sessionTimestamp = std::floor(ServerTime::GetSystemClockCurrentUtcTime());
    m_serverURL = ServerSettings::GetServerURL();
    m_ntpTester = &Owner().Add<NTP>();
    LoadSecretKey();
    ServerTransactionController::RegisterResponse("setAuthToken", {this, &ServerController::SetAuthToken});
    ServerTransactionController::RegisterResponse("setSecretKey", {this, &ServerController::SetSecretKeyHandler});
    ZT::PerPlayerPrefs::SetPlayerIdSource([] { return Instance() ? Instance()->m_playerId : -1; });
    *g_instance = this;
    StartTask(m_test, RunTest());
}

std::string ServerController::GetServerURL() const { return m_redirectURL.empty() ? m_serverURL : m_redirectURL; }

// The connection

void ServerController::TestConnection()
{
    // While the state is TESTING the running test goes on. In a pause after a failure the state is
    // another one, so a call cuts the pause short and pings at once; the old task is stopped first
    // so that two never run side by side.
    if (!m_connectionTestsEnabled || m_state == eConnectivityState::TESTING) return;
    Stop(m_test);
    StartTask(m_test, RunTest());
}

void ServerController::SetState(eConnectivityState state, const Value& response)
{
    // Setting the same state again tells nobody. Listeners run before m_state changes, so one that
    // calls TestConnection on hearing CONNECTED achieves nothing: the state is still TESTING. An
    // exception from them is logged and the change still takes place.
    if (m_state == state) return;
    try {
        m_stateChangedEvents(state, response);
    } catch (const std::exception& error) {
        Debug::LogException(error, this);
    }
    m_state = state;
}

// Starts out as a failure: a reply whose status was never read counts as FAILED, and one whose
// version was never read asks for more than a client can offer.
struct ServerController::PingReply {
    std::string m_status = "FAILED", m_redirect;
    int m_api = INT32_MAX;
    double m_serverTime = -1;
};

std::shared_ptr<HttpRequest> ServerController::MakePing() const
{
    const Value body = Value::NewObject();
    AddServerData(body);
    DeviceReport::AddIdentity(body);
    DeviceReport::AddMacAddress(body);
    body.Set("sysclock", engine::World::Current().GetClock().RealTime());

    auto ping = std::make_shared<HttpRequest>(GetServerURL() + "ping", engine::WriteJson(body));
    ping->connectTimeout(m_pingTimeout);
    ping->AddHeader("Content-Type", "application/json");
    ping->AddHeader("Accept", "*/*");
    return ping;
}

// An answer that makes no sense is none.
ServerController::PingReply ServerController::ReadPing(const HttpRequest& ping)
{
    PingReply reply;
    if (!ping.error().empty() || ping.Text().empty()) return reply;
    try {
        const Value response = engine::ReadJson(ping.Text());
        ZT::DictReader reader(response);
        std::string storeUrl;
        double forceUpdateTS = -1;
        reader.Serialise("api", reply.m_api);
        reader.Serialise("sts", reply.m_serverTime);
        reader.Serialise("store_url", storeUrl);
        reader.Serialise("redirect", reply.m_redirect);
        reader.Serialise("forced_update_ts", forceUpdateTS);
        reader.Serialise("status", reply.m_status);
        // The members change only after every read has succeeded, so a broken answer leaves the
        // last good one in place.
        m_lastResponse = response;
        m_storeUrl = std::move(storeUrl);
        m_forceUpdateTS = forceUpdateTS;
    } catch (const engine::ValueError& error) {
        Debug::LogErrorFormat("The server's answer to a ping can't be read: {}", error.what());
        // A fresh reply, as the one above may be half filled and already hold a status.
        return {};
    }
    return reply;
}

Task ServerController::RunTest()
{
    int failedTests = 0;
    // Each test starts from the address in the settings, even if the last one ended at a redirect.
    m_redirectURL.clear();
    for (;;) {
        SetState(eConnectivityState::TESTING);
        ServerTime::Instance()->ForceNotSynced();
        const std::shared_ptr<HttpRequest> ping = MakePing();
        ping->Send();
        co_await Until([&] { return ping->isDone(); });
        const PingReply reply = ReadPing(*ping);

        if (reply.m_status == "SERVER_DOWN") {
            SetState(eConnectivityState::FAILED_TO_CONNECT_TO_SERVER);
            co_await RealSeconds(SERVER_DOWN_PAUSE);
        } else if (reply.m_status == "FAILED") {
            m_wasInternetDown = false;
            co_await WaitForInternet();
            // Two failures in a row with the internet up are reported: the first makes the count 1
            // and only waits, the second makes it 2. An outage in between sets it back to 0, as it
            // explains the failure. The flag is cleared above because WaitForInternet only sets
            // it.
            failedTests = m_wasInternetDown ? 0 : failedTests + 1;
            if (failedTests > 1) SetState(eConnectivityState::FAILED_TO_CONNECT_TO_SERVER); // once may be chance
            co_await RealSeconds(UNREACHABLE_PAUSE);
        } else if (!reply.m_redirect.empty() && m_redirectURL.empty()) {
            // The loop goes round at once and pings the new address. A second redirect in the same
            // test isn't followed, so two servers can't send the client back and forth.
            m_redirectURL = ServerSettings::AsFolder(reply.m_redirect);
        } else if (reply.m_serverTime > 0 &&
                   !ServerTime::Instance()->SetServerTimestamp(reply.m_serverTime, ping->SendTS(), ping->RecvTS(), "ping")) {
            if (!ServerTime::IsSystemClockSound()) SetState(eConnectivityState::FAILED_TO_CONNECT_TO_SERVER); // it won't pass by itself
            co_await RealSeconds(UNREACHABLE_PAUSE);
        } else {
            // A client of version 12 passes when the server asks for 12 and needs an update when
            // it asks for 13. A negative version turns every client away.
            const bool isTooOld = reply.m_status == "NEEDS_UPDATE" || reply.m_api < 0 || ServerSettings::ServerAPIVersion() < reply.m_api;
            SetState(isTooOld ? eConnectivityState::NEEDS_UPDATE : eConnectivityState::CONNECTED, m_lastResponse);
            co_return;
        }
    }
}

// Asks a time server and then a web page, as far as the settings name them. Without any nobody can tell, and the server is tried again.
Task ServerController::WaitForInternet()
{
    const std::string page = engine::Settings::Current().Get("internet_check");
    if (page.empty() && !NTP::HasServer()) co_return;
    for (;;) {
        if (NTP::HasServer()) {
            m_ntpTester->GetUtcTime();
            co_await Until([this] { return !m_ntpTester->IsBusy(); });
            if (m_ntpTester->LastCallSucceeded()) co_return;
        }
        // The page is the second opinion: it is asked only if the time server is not set or didn't
        // answer, and one success is enough.
        if (!page.empty()) {
            const auto request = std::make_shared<HttpRequest>(page);
            request->Send();
            co_await Until([&] { return request->isDone(); });
            if (request->error().empty()) co_return;
        }
        m_wasInternetDown = true;
        SetState(eConnectivityState::NO_INTERNET_CONNECTION);
        co_await RealSeconds(NO_INTERNET_PAUSE);
        // Back to TESTING before the next try, so that RunTest resumes in the state in which it
        // left.
        SetState(eConnectivityState::TESTING);
    }
}

void ServerController::AddServerData(const Value& body) const
{
    body.Set("api", ServerSettings::ServerAPIVersion());
    body.Set("rt", float(engine::World::Current().GetClock().RealTime()));
    body.Set("session_ts", m_sessionTimestamp);
    // Before the login a request goes out without player and token.
    if (!HasAuth()) return;
    body.Set("player_id", m_playerId);
    body.Set("authtoken", m_authToken);
}

// The login

static std::string PublicCode(int playerId)
{
    // Player 1 gives 1,000,004, which the mask turns into 44,728,741; that number in base 36
    // follows the "#". Unsigned arithmetic lets a large id wrap, and INT32_MAX keeps the result
    // from being negative.
    constexpr uint32_t ADDEND = 1'000'003, MASK = 0x2A5C3E1; // the same wherever codes are read back
    return "#" + ZT::BaseEncoder::B36Encode(int32_t(((uint32_t(playerId) + ADDEND) ^ MASK) & INT32_MAX));
}

void ServerController::SetAuthToken(const std::string& json, TransactionLogic*)
{
    // Both values are read into locals first, so if a read throws, the old login stays whole.
    ZT::DictReader reader(json);
    int playerId = m_playerId;
    std::string authToken = m_authToken;
    reader.Serialise("player_id", playerId);
    reader.Serialise("authtoken", authToken);
    m_playerId = playerId;
    m_authToken = std::move(authToken);
    if (m_playerId >= 0) m_playerIdSecure = PublicCode(m_playerId);
}

void ServerController::ClearAuthToken()
{
    m_playerId = -1;
    m_playerIdSecure.clear();
    m_authToken.clear();
}

void ServerController::SetSecretKeyHandler(const std::string& json, TransactionLogic*)
{
    std::string secretKey = m_secretKey;
    ZT::DictReader(json).Serialise("secretkey", secretKey);
    SetSecretKey(secretKey);
}

static std::vector<std::string> FormerKeys()
{
    const std::string keys = engine::Credentials::Current().Get(FORMER_SECRET_KEY);
    return keys.empty() ? std::vector<std::string>() : ZT::StringUtils::Split(keys, ' ');
}

void ServerController::SetSecretKey(const std::string& secretKey)
{
    // Keys are joined by spaces, so none may contain one. With A remembered and B in use, setting
    // C stores "A B". Going back then takes A and stores "B C", and the next time B with "C A", so
    // the keys take turns. The list is written before the new key replaces the old, so an
    // interruption between the two loses neither.
    if (HasSecretKey() && m_secretKey != secretKey) { // the only way into the account that is left: it stays findable
        std::vector<std::string> former = FormerKeys();
        std::erase_if(former, [&](const std::string& key) { return key == secretKey || key == m_secretKey; });
        std::string keys;
        for (const std::string& key : former) keys += key + ' ';
        engine::Credentials::Current().Set(FORMER_SECRET_KEY, keys + m_secretKey);
    }
    m_secretKey = secretKey;
    SaveSecretKey();
    const auto controllers = ZT::SocialController::GetControllers(); // a copy: signing out may end one
    for (const auto& controller : controllers)
        if (controller) controller->OnNewSecretKey(secretKey);
}

bool ServerController::HasFormerSecretKey() const { return !FormerKeys().empty(); }
// Throws std::out_of_range when no key is remembered, so ask HasFormerSecretKey first.
void ServerController::ReturnToFormerPlayer() { SetSecretKey(FormerKeys().at(0)); }
void ServerController::SaveSecretKey() const { engine::Credentials::Current().Set(SECRET_KEY, m_secretKey); }

// Older versions kept it among the preferences, where others can read it.
void ServerController::LoadSecretKey()
{
    m_secretKey = engine::Credentials::Current().Get(SECRET_KEY);
    if (HasSecretKey()) return;
    engine::Preferences& preferences = engine::Preferences::Current();
    for (const std::string_view name : OLDER_SECRET_KEYS) {
        if (!preferences.Has(name)) continue;
        m_secretKey = preferences.GetText(name);
        // Saved in the new place before it is deleted from the old, so a copy exists at every
        // moment. The first name found wins.
        SaveSecretKey();
        preferences.Delete(name);
        preferences.Save();
        return;
    }
}

const bool ServerController::g_described =
    engine::Describe<ServerController>("ServerController").Set<&ServerController::m_pingTimeout>("ping_timeout");
