#pragma once
// The player's clan: who is in it, what they help each other with, its titan and its war. The server that the game brings along has no
// clans yet.
#include "gamedata/GameEnums.h"
#include "player/clan/ClanData.h"
#include "player/clan/ClanHelp.h"
#include "player/PlayerModel.h"
#include "player/versus/TitanData.h"
#include "player/versus/WarData.h"
#include <map>
#include <set>

class PlayerClanData : public PlayerModel {
public:
    struct ClanLeagueData {
        double m_finishTime = -1; // of the season, in the server's time; -1 while it isn't known
    };
    PlayerClanData();
    void Destroy() override;
    void Login(int playerId);
    void Update(); // each frame while the transport is idle

    engine::Event<> m_playerUpdatedEvents; // the player has joined or left
    engine::Event<> m_clanHelpUpdated;
    engine::Event<> m_titanUpdatedEvents;

    const ClanLeagueData& LeagueData() const { return m_leagueData; }

    int GetClanId() const { return m_playerClanData ? m_playerClanData->m_clanId : -1; }
    bool IsPlayerInClan() const { return bool(m_playerClanData); }
    const std::shared_ptr<ClanData>& GetPlayerClan() const { return m_playerClanData; } // none outside a clan
    std::shared_ptr<ClanMember> FindPlayerData(int playerId) const;                     // in the player's clan; none when he isn't
    ClanMember::eRole GetOwnRole() const;
    ClanMember::eRole GetMemberRole(int playerId) const; // in the player's clan
    bool HasTitanChest() const;
    bool HasWarChest() const;

    void SetClanInviteResponse(int playerId, bool accepted) { (void)playerId, (void)accepted; } // nobody asks to join yet

    // Help with buildings
    using Help = std::shared_ptr<ClanHelp>;
    Help GetHelpData(std::string_view uid) const;
    Help GetNextPlayerHelp() const;   // with something to collect for the player; none without one
    void _ExpireHelp(ClanHelp& help); // there is nothing left to help with
    void _UpdateClanHelp() { m_clanHelpUpdated(); }

    // Buffs that the clan keeps up for its members
    bool IsBuffEffectActive(eClanBuffCategory category, eClanBuffType buffType) const { return (void)category, (void)buffType, false; }
    bool AreBuffsDisabled(double& enableTime) const { return enableTime = 0, false; } // for those who have just joined
    int GetBuffTitanFuel(float& waitTime) const { return waitTime = 0, 0; }

    const TitanData& GetTitanData() const { return m_titanData; }
    WarData& GetWarData() { return m_warData; }

private:
    void SetClanData(ZT::DictReader& reader);
    void SetClanMemberData(ZT::DictReader& reader);
    void SetAllClanHelps(ZT::DictReader& reader);
    void SetClanHelp(ZT::DictReader& reader);
    void DeleteClanHelp(ZT::DictReader& reader);
    void SetTitanData(ZT::DictReader& reader);
    void AddTitanAttack(ZT::DictReader& reader);
    std::map<int, std::shared_ptr<ClanData>> m_clanDatas; // all that the server has told of, by id
    std::shared_ptr<ClanData> m_playerClanData;           // one of these; none outside a clan
    std::vector<Help> m_helps;                            // of all members
    std::set<std::string, std::less<>> m_expiredHelps;    // the server may still list them
    ClanLeagueData m_leagueData;
    TitanData m_titanData;
    WarData m_warData;
};
