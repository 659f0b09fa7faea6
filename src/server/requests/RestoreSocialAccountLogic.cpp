#include "server/requests/RestoreSocialAccountLogic.h"
#include "app/device/DeviceBase.h"
#include "foundation/serialiser/DictReader.h"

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
    m_result = reader.HasKey("status") ? eResult::INVALID : eResult::SUCCESS; // a status that nobody knows is no success
    reader.Serialise("status", m_result);
    if (m_result == eResult::SUCCESS) reader.Serialise("secret_key", m_secretKey);
    return true;
}
