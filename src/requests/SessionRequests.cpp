/*
 * Builds the payloads of the session requests and acts on their answers. Small static writers add
 * the data versions, the secret key, the identity and the device facts, so that requests which
 * share these send them under the same keys. Requests that describe the device write in GetData,
 * while the two for social accounts fill m_data from their constructor arguments. Login and
 * account creation both end in Enter, which hands the account to PlayerData and submits follow-up
 * requests; resuming only refreshes the name.
 */
#include "requests/SessionRequests.h"
#include "device/Device.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Locale.h"
#include "gamedata/ServerGameParams.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "report/AnalyticsTracker.h"
#include "requests/AccountRequests.h"
#include "requests/SessionTracker.h"
#include "server/DeviceReport.h"
#include "server/ServerController.h"

static void WriteDataVersions(ZT::DictWriter& writer) { ServerGameParams::Instance()->SerialiseDataVersions("data_versions", writer); }

static void WriteSecretKey(ZT::DictWriter& writer) { writer.Serialise("secretkey", ServerController::Instance()->GetSecretKey()); }

static void WriteIdentity(ZT::DictWriter& writer)
{
    DeviceReport::AddIdentity(writer.GetHashtable());
    writer.Serialise("device_country", ZT::Locale::GetCountry());
}

// Leaves out the secret key, which LoginLogic adds itself, because an account still to be created
// has none to send. Login asks for the model as well, account creation does not.
static void WriteNewSession(ZT::DictWriter& writer, bool withModel)
{
    WriteIdentity(writer);
    writer.Serialise("emu", Device::Instance().IsEmulator());
    WriteDataVersions(writer);
    DeviceReport::AddDevice(writer.GetHashtable(), withModel);
}

// What both ways into the game answer.
static void Enter(ZT::DictReader& reader)
{
    std::string name;
    // These values stand when the answer lacks the key, so a segment of -1 reaches _Login if none
    // was given.
    int segment = -1, stream = 0;
    double createTime = 0;
    reader.Serialise("name", name);
    reader.Serialise("segment", segment);
    reader.Serialise("bi_stream", stream);
    reader.Serialise("create_time", createTime);
    if (const auto tracker = AnalyticsTracker::Instance()) tracker->m_streamID = stream;
    PlayerData::Instance()->_Login(name, segment, createTime);
    const std::string offeredName = SetPlayerNameLogic::OfferedName();
    // An offered name is submitted only while the account has none, so it cannot replace a name
    // that the answer brought.
    if (name.empty() && !offeredName.empty()) std::make_shared<SetPlayerNameLogic>(offeredName, true)->Submit();
    std::make_shared<GetDevicePerformanceLogic>()->Submit();
}

void LoginLogic::GetData(ZT::DictWriter& writer)
{
    WriteSecretKey(writer);
    WriteNewSession(writer, true);
}

// Only SUCCESS enters the game. ACCOUNT_NOT_FOUND and INVALID_SECRET_KEY leave nothing but
// m_result behind, so the caller has to check GetResult and decide how to go on.
bool LoginLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    reader.Serialise("status", m_result);
    if (m_result == eResult::BANNED) {
        std::string message;
        reader.Serialise("message", message);
        PlayerData::Instance()->BannedMessage = message;
    } else if (m_result == eResult::INVALID_CLIENT_VERSION) {
        reader.Serialise("store_urL", m_storeURL);
    } else if (m_result == eResult::SUCCESS) {
        Enter(reader);
    }
    return true;
}

void CreateAccountLogic::GetData(ZT::DictWriter& writer) { WriteNewSession(writer, false); }

bool CreateAccountLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    const auto sessions = ZT::SessionTracker::Instance();
    // Two kinds of absence differ here: without a tracker the referrer is empty text, while a
    // tracker that knows of none says "null".
    Analytics::Log("account_created", engine::Value::NewObject({{"referrer", sessions ? sessions->Referrer() : ""}}));
    Enter(reader);
    return true;
}

LinkSocialAccountLogic::LinkSocialAccountLogic(const std::string& userId, const std::string& serverAuthToken,
                                               const std::string& accessToken, const std::string& accountName, bool overwriteExisting)
{
    m_data.Serialise("user_id", userId);
    m_data.Serialise("access_token", accessToken);
    m_data.Serialise("account_name", accountName);
    m_data.Serialise("server_auth_code", serverAuthToken);
    m_data.Serialise("overwrite_existing", overwriteExisting);
    m_data.Serialise("platform", DeviceBase::PLATFORM);
}

bool LinkSocialAccountLogic::HandleResponse(const std::string& json)
{
    // The result stays UNKNOWN when the answer has no status.
    ZT::DictReader(json).Serialise("status", m_result);
    return true;
}

void ResumeGameLogic::GetData(ZT::DictWriter& writer)
{
    WriteSecretKey(writer);
    WriteIdentity(writer);
    DeviceReport::AddDevice(writer.GetHashtable(), true);
    writer.Serialise("pause_time", m_pauseTime);
    writer.Serialise("game_state", m_gameState);
    WriteDataVersions(writer);
}

bool ResumeGameLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    std::string name;
    reader.Serialise("name", name);
    // Without this check an answer that leaves the name out would set an empty one.
    if (reader.HasKey("name")) PlayerData::Instance()->_SetName(name);
    return true;
}

void GetGameParamsLogic::GetData(ZT::DictWriter& writer)
{
    DeviceReport::AddIdentity(writer.GetHashtable());
    WriteDataVersions(writer);
    DeviceReport::AddModel(writer.GetHashtable());
    DeviceReport::AddPlace(writer.GetHashtable());
}

RestoreSocialAccountLogic::RestoreSocialAccountLogic(const std::string& userId, const std::string& serverAuthCode,
                                                     const std::string& accessToken)
{
    m_data.Serialise("user_id", userId);
    m_data.Serialise("access_token", accessToken);
    m_data.Serialise("server_auth_code", serverAuthCode);
    m_data.Serialise("platform", DeviceBase::PLATFORM);
}

bool RestoreSocialAccountLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    // Success is told by the absence of a status: an answer without the key gives SUCCESS, one
    // with FAILED_AUTH starts as INVALID and then becomes FAILED_AUTH. The default must be chosen
    // before the status is read, as reading overwrites it.
    m_result = reader.HasKey("status") ? eResult::INVALID : eResult::SUCCESS; // a status that nobody knows is no success
    reader.Serialise("status", m_result);
    if (m_result == eResult::SUCCESS) reader.Serialise("secret_key", m_secretKey);
    return true;
}
