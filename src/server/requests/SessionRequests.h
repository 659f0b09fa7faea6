#pragma once
// Requests that frame the player's account: logging in, making an account, tying it to a social identity, and reaching a level.
#include "engine/core/Enum.h"
#include "server/TransactionLogic.h"

class LoginLogic : public TransactionLogic {
public:
    enum class eResult { INVALID, SUCCESS, INVALID_CLIENT_VERSION, ACCOUNT_NOT_FOUND, INVALID_SECRET_KEY, BANNED };
    std::string_view GetHandlerID() const override { return "login"; }
    eResult GetResult() const { return m_result; }
    const std::string& GetStoreURL() const { return m_storeURL; } // of a newer version of the game

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::INVALID;
    std::string m_storeURL, m_message;
};
ENUM_NAMES(LoginLogic::eResult, INVALID, SUCCESS, INVALID_CLIENT_VERSION, ACCOUNT_NOT_FOUND, INVALID_SECRET_KEY, BANNED)

class CreateAccountLogic : public TransactionLogic {
public:
    std::string_view GetHandlerID() const override { return "createAccount"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;
};

class LinkSocialAccountLogic : public TransactionLogic {
public:
    enum class eResult { SUCCESS, FAILED_AUTH, LINK_CONFLICT, UNKNOWN };
    LinkSocialAccountLogic(const std::string& userId, const std::string& serverAuthToken, const std::string& accessToken,
                           const std::string& accountName, bool overwriteExisting);
    std::string_view GetHandlerID() const override { return "linkSocialAccount"; }
    eResult Result() const { return m_result; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::UNKNOWN;
};
ENUM_NAMES(LinkSocialAccountLogic::eResult, SUCCESS, FAILED_AUTH, LINK_CONFLICT, UNKNOWN)

class PlayerLevelUpLogic : public TransactionLogic {
public:
    static void SubmitWhenDue(); // the player has the experience, and no such request waits or is on its way
    PlayerLevelUpLogic();
    std::string_view GetHandlerID() const override { return "playerLevelUp"; }

protected:
    bool HandleResponse(const std::string& json) override;
};
