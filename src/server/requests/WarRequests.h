#pragma once
// Requests about a clan's war: who defends, and an attack that begins.
#include "player/versus/WarData.h"
#include "server/TransactionLogic.h"

class SetWarTeamLogic : public TransactionLogic { // by place, with an empty text for an empty one
public:
    SetWarTeamLogic(const RosterData::Uids& heroIds, const RosterData::Uids& carIds);
    std::string_view GetHandlerID() const override { return "setWarTeam"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class StartWarAttackLogic : public TransactionLogic {
public:
    enum class eResult { SUCCESS, OPPONENT_UPDATED, TIME_UP };
    StartWarAttackLogic(const WarData::WarPlayer& player, const WarData::WarPlayer& opponent, const RosterData::Uids& attackTeam);
    std::string_view GetHandlerID() const override { return "startWarAttack"; }
    eResult GetResult() const { return m_result; }

protected:
    void Apply() override; // who attacks can't do so again in this war
    bool HandleResponse(const std::string& json) override;

private:
    const RosterData::Uids m_attackTeam;
    eResult m_result = eResult::SUCCESS;
};
ENUM_NAMES(StartWarAttackLogic::eResult, SUCCESS, OPPONENT_UPDATED, TIME_UP)
