#pragma once
// Requests that frame the player's account and session: logging in, making an account, coming back after a pause, tying it to a social
// identity or finding it by one, and reaching a level.
#include "engine/core/Enum.h"
#include "server/TransactionLogic.h"
#include <vector>

class LoginLogic : public Request<"login"> {
public:
    enum class eResult { INVALID, SUCCESS, INVALID_CLIENT_VERSION, ACCOUNT_NOT_FOUND, INVALID_SECRET_KEY, BANNED };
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

class CreateAccountLogic : public Request<"createAccount"> {
public:
protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;
};

class LinkSocialAccountLogic : public Request<"linkSocialAccount"> {
public:
    enum class eResult { SUCCESS, FAILED_AUTH, LINK_CONFLICT, UNKNOWN };
    LinkSocialAccountLogic(const std::string& userId, const std::string& serverAuthToken, const std::string& accessToken,
                           const std::string& accountName, bool overwriteExisting);
    eResult Result() const { return m_result; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::UNKNOWN;
};
ENUM_NAMES(LinkSocialAccountLogic::eResult, SUCCESS, FAILED_AUTH, LINK_CONFLICT, UNKNOWN)

class ResumeGameLogic : public Request<"resumeGame"> { // after a pause
public:
    ResumeGameLogic(float pauseTime, std::string gameState) : m_pauseTime(pauseTime), m_gameState(std::move(gameState)) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const float m_pauseTime; // seconds
    const std::string m_gameState;
};

class GetGameParamsLogic : public Request<"getGameParams"> { // newer copies of the design tables, which are pushed
public:
protected:
    void GetData(ZT::DictWriter& writer) override;
};

class RecordInstallReferrer : public Request<"recordInstallReferrer"> { // where the player heard of the game
public:
    explicit RecordInstallReferrer(const std::string& installReferrer) { m_data.Serialise("install_referrer", installReferrer); }
};

class RestoreSocialAccountLogic : public Request<"restoreSocialAccount"> {
public:
    enum class eResult { INVALID, SUCCESS, LINK_ACCOUNT_NOT_FOUND, FAILED_AUTH, PLAYER_NOT_FOUND };
    RestoreSocialAccountLogic(const std::string& userId, const std::string& serverAuthCode, const std::string& accessToken);
    eResult GetResult() const { return m_result; }
    const std::string& SecretKey() const { return m_secretKey; } // of the account; empty unless it was found

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::INVALID;
    std::string m_secretKey;
};
ENUM_NAMES(RestoreSocialAccountLogic::eResult, INVALID, SUCCESS, LINK_ACCOUNT_NOT_FOUND, FAILED_AUTH, PLAYER_NOT_FOUND)
