#pragma once
// Requests by which players found a clan, look for one, and come and go. What changes comes by push.
#include "player/clan/ClanData.h"
#include "server/TransactionLogic.h"

struct ClanProfile {
    std::string m_name, m_motto;
    ClanData::eJoinCriteria m_joinCriteria = ClanData::eJoinCriteria::EVERYONE;
    int m_symbol = 0;
    int m_reqTrophies = 0;
    std::string m_languageCode;
};

class ClanSettingsLogic : public Request<"clanSettings"> {
public:
    enum class eResult {
        INVALID,
        SUCCESS,
        NAME_NOT_AVAILABLE,
        NAME_NOT_PERMITTED,
        NAME_NEEDS_CONFIRM,
        MOTTO_NOT_PERMITTED,
        MOTTO_NEEDS_CONFIRM
    };
    explicit ClanSettingsLogic(const ClanProfile& profile);
    eResult GetResult() const { return m_result; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::INVALID;
};
ENUM_NAMES(ClanSettingsLogic::eResult, INVALID, SUCCESS, NAME_NOT_AVAILABLE, NAME_NOT_PERMITTED, NAME_NEEDS_CONFIRM, MOTTO_NOT_PERMITTED,
           MOTTO_NEEDS_CONFIRM)

class CreateClanLogic : public Request<"createClan", ClanSettingsLogic> { // the server takes the gems
public:
    CreateClanLogic(const ClanProfile& profile, bool rejectBadWords);
    int GetClanID() const { return m_clanId; } // -1 until it is founded

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const ClanProfile m_profile;
    int m_clanId = -1;
};

class JoinClanLogic : public Request<"joinClan"> {
public:
    enum class eResult { SUCCESS, DISBANDED, TOO_MANY_PLAYERS };
    explicit JoinClanLogic(int clanId) : m_clanId(clanId) { m_data.Serialise("clan_id", clanId); }
    eResult GetResult() const { return m_result; }

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const int m_clanId;
    eResult m_result = eResult::SUCCESS;
};
ENUM_NAMES(JoinClanLogic::eResult, SUCCESS, DISBANDED, TOO_MANY_PLAYERS)

class LeaveClanLogic : public Request<"leaveClan"> {
public:
    LeaveClanLogic();

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const int m_clanId;
};

class FindClanByNameLogic : public Request<"findClanByName"> {
public:
    explicit FindClanByNameLogic(const std::string& clanName) { m_data.Serialise("clan_name", clanName); }
    const engine::Value& GetClanDatas() const { return m_clanDatas; } // the list of what was found

protected:
    bool HandleResponse(const std::string& json) override;

private:
    engine::Value m_clanDatas = engine::Value::NewList();
};

class GetClanDataLogic : public Request<"getClanData"> { // of any clan
public:
    explicit GetClanDataLogic(int clanId) { m_data.Serialise("clan_id", clanId); }
};

class RequestClanInviteLogic : public Request<"requestClanInvite"> { // to a clan that doesn't take everybody
public:
    RequestClanInviteLogic(int clanId, const std::string& message);
};
