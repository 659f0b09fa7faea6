#pragma once
// The player's clan: who is in it and who wants to join, what they help each other with, its buffs, its titan, its war and its league.
#include "player/clan/ClanData.h"
#include "player/clan/ClanHelp.h"
#include "player/clan/ClanInvite.h"
#include "player/clan/PlayerClanBuffData.h"
#include "player/PlayerModel.h"
#include "player/versus/TitanData.h"
#include <map>
#include <set>

class WarData;

class PlayerClanData : public PlayerModel {
public:
    struct ClanLeagueData {
        engine::Value m_data = engine::Value::NewObject(); // all that the server told last, for the league's screen
        double m_updatedTime = -1;                         // real time, when it did; -1 when it has to be asked again
        double m_finishTime = 0;                           // of the season, by the server's clock
        int m_titanPoints = 0;                             // of the player's clan
        bool IsValid() const;
        void Invalidate() { m_updatedTime = -1; }
        void Serialise(ZT::DictReader& reader);
    };
    struct SentInviteRequest {
        int m_clanId = 0;
        double m_sentTime = 0; // by the server's clock
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using ClanPtr = std::shared_ptr<ClanData>;

    PlayerClanData();
    ~PlayerClanData() override;
    void Destroy() override;
    void Login(int playerId);
    void Update(); // each frame while the transport is idle

    engine::Event<> m_playerUpdatedEvents;             // the player has joined or left
    engine::Event<const ClanPtr&> m_clanUpdatedEvents; // a clan, or who wants to join the player's; may be none
    engine::Event<> m_clanHelpUpdated;
    engine::Event<> m_titanUpdatedEvents;
    engine::Event<const ClanLeagueData&> m_leagueUpdatedEvents;

    // The player's clan. Outside of one he is a mere member.
    int GetClanId() const { return m_playerClanData ? m_playerClanData->m_clanId : -1; }
    bool IsPlayerInClan() const { return bool(m_playerClanData); }
    const ClanPtr& GetPlayerClan() const { return m_playerClanData; } // none outside a clan
    ClanPtr TryGetClanData(int clanId) const;                         // also of others; none when the server hasn't told of it
    std::shared_ptr<ClanMember> FindPlayerData(int playerId) const;   // in the player's clan; none when he isn't
    ClanMember::eRole GetOwnRole() const;
    ClanMember::eRole GetMemberRole(int playerId) const; // in the player's clan
    int GetOwnerId() const { return m_playerClanData ? m_playerClanData->m_ownerId : -1; }
    bool IsOwner() const;
    void LeaveClan();
    bool HasTitanChest() const;
    bool HasWarChest() const;
    engine::Value RecommendedClan; // for a player without one: as the server told it, null once it was shown

    // Who wants to join it, and where the player has asked
    using Invite = std::shared_ptr<ClanInvite>;
    const std::vector<Invite>& GetInvites() const { return m_invites; }
    Invite GetInviteData(int playerId) const;
    void SetClanInviteResponse(int playerId, bool accepted);
    void StoreInviteRequest(int clanId);
    void ClearInviteRequest(int clanId);
    void ClearAllInviteRequests() { m_sentInviteRequests.clear(); }
    bool HasInviteRequestPending(int clanId) const;
    bool IsLetIn = false; // where he had asked, and he hasn't been told yet

    // Help with buildings
    using Help = std::shared_ptr<ClanHelp>;
    Help GetHelpData(std::string_view uid) const;
    std::vector<Help> GetPlayerHelps() const;
    Help GetNextPlayerHelp() const;   // with something to collect for the player; none without one
    void _ExpireHelp(ClanHelp& help); // there is nothing left to help with
    void _UpdateClanHelp() { m_clanHelpUpdated(); }

    // Buffs that the clan keeps up for its members
    bool IsBuffEffectActive(eClanBuffCategory category, eClanBuffType buffType) const;
    double GetBuffEffectExpireTime(eClanBuffCategory category, eClanBuffType buffType) const; // 0 outside a clan
    bool AreBuffsDisabled(double& enableTime) const;                                          // for those who have just joined
    int GetBuffTitanFuel(float& waitTime) const;
    void _DonateToBuff(eClanBuffCategory category, bool isSmallToken);
    PlayerClanBuffData PlayerBuffData;

    const ClanLeagueData& LeagueData() const { return m_leagueData; }
    const TitanData& GetTitanData() const { return m_titanData; }
    WarData& GetWarData() { return *m_warData; }

private:
    void SetClanMemberData(ZT::DictReader& reader);
    void SetClanData(ZT::DictReader& reader);
    void SetClanOutOfDate();
    void RefreshClanData();
    void SetClanInvites(ZT::DictReader& reader);
    void SetClanInvite(ZT::DictReader& reader);
    void SetAllClanHelps(ZT::DictReader& reader);
    void SetClanHelp(ZT::DictReader& reader);
    void DeleteClanHelp(ZT::DictReader& reader);
    void SetTitanData(ZT::DictReader& reader);
    void AddTitanAttack(ZT::DictReader& reader);
    void SetClanBuffs(ZT::DictReader& reader);
    void UpdateClanBuff(ZT::DictReader& reader);
    void UpdatePlayerBuffData(ZT::DictReader& reader);
    void SetRecommendedClan(ZT::DictReader& reader);
    void SetClanLeagueData(ZT::DictReader& reader);
    void InvalidateClanLeagueData() { m_leagueData.Invalidate(); }
    void RefreshPlayerClanMember();
    bool IsUpdateRequired() const;
    void LoadInviteRequests();
    void SaveInviteRequests();
    void ListenForAnswers() const;

    std::map<int, ClanPtr> m_clanDatas; // all that the server has told of, by id
    ClanPtr m_playerClanData;           // one of these; none outside a clan
    std::vector<Invite> m_invites;
    std::vector<SentInviteRequest> m_sentInviteRequests;
    std::vector<Help> m_helps;                         // of all members
    std::set<std::string, std::less<>> m_expiredHelps; // the server may still list them
    ClanLeagueData m_leagueData;
    double m_lastUpdateCheckTime = 0; // real time
    TitanData m_titanData;
    const std::unique_ptr<WarData> m_warData;
};

namespace PlayerData {
PlayerClanData* GetClanData();
}
