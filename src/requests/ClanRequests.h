#pragma once
// Requests by which a clan's leaders deal with its members, and members collect the help that they got.
#include "player/clan/ClanHelp.h"
#include "player/clan/ClanMember.h"
#include "server/TransactionLogic.h"

class KickPlayerFromClanLogic : public TransactionLogic {
public:
    KickPlayerFromClanLogic(int playerId, std::string message) : m_kickId(playerId), m_message(std::move(message)) {}
    std::string_view GetHandlerID() const override { return "kickPlayerFromClan"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_kickId;
    const std::string m_message;
};

class PromotePlayerInClanLogic : public TransactionLogic { // by one role
public:
    explicit PromotePlayerInClanLogic(int playerId) : m_promoteId(playerId) {}
    std::string_view GetHandlerID() const override { return "promotePlayerInClan"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_promoteId;
    ClanMember::eRole m_newRole = ClanMember::eRole::MEMBER;
};

class DemotePlayerInClanLogic : public TransactionLogic { // by one role
public:
    explicit DemotePlayerInClanLogic(int playerId) : m_demoteId(playerId) {}
    std::string_view GetHandlerID() const override { return "demotePlayerInClan"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    const int m_demoteId;
    ClanMember::eRole m_newRole = ClanMember::eRole::MEMBER;
};

class CollectClanBuildingHelpLogic : public TransactionLogic { // one help
public:
    explicit CollectClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help);
    std::string_view GetHandlerID() const override { return "collectClanBuildingHelp"; }
    int TimeBonus() const { return m_timeBonus; } // seconds that the building will be finished sooner, once it is answered

protected:
    void Apply() override { m_help->_CollectHelp(); }
    bool HandleResponse(const std::string& json) override;

private:
    const std::shared_ptr<ClanHelp> m_help;
    int m_timeBonus = 0;
};

class ExpireClanBuildingHelpLogic : public TransactionLogic { // the building is finished without it
public:
    explicit ExpireClanBuildingHelpLogic(std::shared_ptr<ClanHelp> help);
    std::string_view GetHandlerID() const override { return "expireClanBuildingHelp"; }

protected:
    void Apply() override;
    bool HandleResponse(const std::string&) override { return true; }

private:
    const std::shared_ptr<ClanHelp> m_help;
};
