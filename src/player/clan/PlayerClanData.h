#pragma once
// The player's clan, its titan and its war. So far nobody is in a clan.
#include "engine/core/Event.h"
#include "gamedata/GameEnums.h"
#include "player/clan/ClanMember.h"
#include "player/versus/TitanData.h"
#include "player/versus/WarData.h"

class PlayerClanData : public engine::Object {
public:
    struct ClanLeagueData {
        double m_finishTime = -1; // of the season, in the server's time; -1 while it isn't known
    };
    PlayerClanData();
    void Destroy();
    void Login(int playerId);
    void Update(); // each frame while the transport is idle

    engine::Event<> m_playerUpdatedEvents; // the player has joined or left
    engine::Event<> m_clanHelpUpdated;
    engine::Event<> m_titanUpdatedEvents;

    const ClanLeagueData& LeagueData() const { return m_leagueData; }

    int GetClanId() const { return -1; }
    bool IsPlayerInClan() const { return false; }
    ClanMember::eRole GetOwnRole() const { return ClanMember::eRole::MEMBER; }
    ClanMember::eRole GetMemberRole(int playerId) const { return (void)playerId, ClanMember::eRole::MEMBER; } // in the player's clan
    bool HasTitanChest() const;
    bool HasWarChest() const;

    void SetClanInviteResponse(int playerId, bool accepted) { (void)playerId, (void)accepted; } // nobody asks to join yet

    // Buffs that the clan keeps up for its members
    bool IsBuffEffectActive(eClanBuffCategory category, eClanBuffType buffType) const { return (void)category, (void)buffType, false; }
    bool AreBuffsDisabled(double& enableTime) const { return enableTime = 0, false; } // for those who have just joined
    int GetBuffTitanFuel(float& waitTime) const { return waitTime = 0, 0; }

    const TitanData& GetTitanData() const { return m_titanData; }
    WarData& GetWarData() { return m_warData; }

private:
    void SetTitanData(const std::string& json, TransactionLogic* logic);
    void AddTitanAttack(const std::string& json, TransactionLogic* logic);
    ClanLeagueData m_leagueData;
    TitanData m_titanData;
    WarData m_warData;
};
