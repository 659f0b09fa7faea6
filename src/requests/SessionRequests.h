#pragma once
// Requests that frame the player's account and session: logging in, making an account, coming back after a pause, tying it to a social
// identity or finding it by one, and reaching a level.
#include "engine/core/Enum.h"
#include "server/TransactionLogic.h"
#include <vector>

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
    std::string m_storeURL;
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

class ResumeGameLogic : public TransactionLogic { // after a pause
public:
    ResumeGameLogic(float pauseTime, std::string gameState) : m_pauseTime(pauseTime), m_gameState(std::move(gameState)) {}
    std::string_view GetHandlerID() const override { return "resumeGame"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const float m_pauseTime; // seconds
    const std::string m_gameState;
};

class GetGameParamsLogic : public TransactionLogic { // newer copies of the design tables, which are pushed
public:
    std::string_view GetHandlerID() const override { return "getGameParams"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string&) override { return true; }
};

class RecordInstallReferrer : public TransactionLogic { // where the player heard of the game
public:
    explicit RecordInstallReferrer(const std::string& installReferrer) { m_data.Serialise("install_referrer", installReferrer); }
    std::string_view GetHandlerID() const override { return "recordInstallReferrer"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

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
