#pragma once
// Requests by which a clan's leaders deal with its members, and members collect the help that they got.
#include "player/clan/ClanHelp.h"
#include "player/clan/ClanMember.h"
#include "server/TransactionLogic.h"

class KickPlayerFromClanLogic : public Request<"kickPlayerFromClan"> {
public:
    KickPlayerFromClanLogic(int playerId, std::string message) : m_kickId(playerId), m_message(std::move(message)) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_kickId;
    const std::string m_message;
};

class PromotePlayerInClanLogic : public Request<"promotePlayerInClan"> { // by one role
public:
    explicit PromotePlayerInClanLogic(int playerId) : m_promoteId(playerId) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_promoteId;
    ClanMember::eRole m_newRole = ClanMember::eRole::MEMBER;
};

class DemotePlayerInClanLogic : public Request<"demotePlayerInClan"> { // by one role
public:
    explicit DemotePlayerInClanLogic(int playerId) : m_demoteId(playerId) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_demoteId;
    ClanMember::eRole m_newRole = ClanMember::eRole::MEMBER;
};

class CollectClanBuildingHelpLogic : public Request<"collectClanBuildingHelp"> { // one help
public:
    explicit CollectClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help);
    int TimeBonus() const { return m_timeBonus; } // seconds that the building will be finished sooner, once it is answered

protected:
    void Apply() override { m_help->_CollectHelp(); }
    bool HandleResponse(const std::string& json) override;

private:
    const std::shared_ptr<ClanHelp> m_help;
    int m_timeBonus = 0;
};

class ExpireClanBuildingHelpLogic : public Request<"expireClanBuildingHelp"> { // the building is finished without it
public:
    explicit ExpireClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help);

protected:
    void Apply() override;

private:
    const std::shared_ptr<ClanHelp> m_help;
};
