#pragma once
// Requests about a clan's war: who defends, whom the player attacks, and an attack that begins. And the answer to who wants to join.
#include "player/versus/WarData.h"
#include "server/TransactionLogic.h"

class SetWarTeamLogic : public Request<"setWarTeam"> { // by place, with an empty text for an empty one
public:
    SetWarTeamLogic(const RosterData::Uids& heroIds, const RosterData::Uids& carIds);
};

class ReserveWarOpponentLogic : public Request<"reserveWarOpponent"> { // so that nobody else attacks him
public:
    enum class eResult { SUCCESS, OPPONENT_UPDATED };
    ReserveWarOpponentLogic(const WarData::WarPlayer& player, const WarData::WarPlayer& opponent);
    eResult GetResult() const { return m_result; }
    int BuffLevel() const { return m_buffLevel; } // of what helps the defenders

protected:
    bool HandleResponse(const std::string& json) override;

private:
    eResult m_result = eResult::SUCCESS;
    int m_buffLevel = 0;
};
ENUM_NAMES(ReserveWarOpponentLogic::eResult, SUCCESS, OPPONENT_UPDATED)

class StartWarAttackLogic : public Request<"startWarAttack"> {
public:
    enum class eResult { SUCCESS, OPPONENT_UPDATED, TIME_UP };
    StartWarAttackLogic(const WarData::WarPlayer& player, const WarData::WarPlayer& opponent, const RosterData::Uids& attackTeam);
    eResult GetResult() const { return m_result; }

protected:
    void Apply() override; // who attacks can't do so again in this war
    bool HandleResponse(const std::string& json) override;

private:
    const RosterData::Uids m_attackTeam;
    eResult m_result = eResult::SUCCESS;
};
ENUM_NAMES(StartWarAttackLogic::eResult, SUCCESS, OPPONENT_UPDATED, TIME_UP)

class RespondClanInviteLogic : public Request<"respondClanInvite"> {
public:
    RespondClanInviteLogic(int requestingPlayerId, bool accepted);
};
