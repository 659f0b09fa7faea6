#pragma once
// Asks for the account that belongs to a login at a social network or games service.
#include "server/TransactionLogic.h"

class RestoreSocialAccountLogic : public TransactionLogic {
public:
    enum class eResult { INVALID, SUCCESS, LINK_ACCOUNT_NOT_FOUND, FAILED_AUTH, PLAYER_NOT_FOUND };

    RestoreSocialAccountLogic(const std::string& userId, const std::string& serverAuthCode, const std::string& accessToken);
    std::string_view GetHandlerID() const override { return "restoreSocialAccount"; }
    eResult GetResult() const { return m_result; }
    const std::string& SecretKey() const { return m_secretKey; } // of the account; empty unless it was found

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::INVALID;
    std::string m_secretKey;
};
ENUM_NAMES(RestoreSocialAccountLogic::eResult, INVALID, SUCCESS, LINK_ACCOUNT_NOT_FOUND, FAILED_AUTH, PLAYER_NOT_FOUND)
