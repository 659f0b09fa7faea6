#pragma once
// The war of the player's clan: two clans attack each other's teams for some days. The server tells of it; between its news the clock says
// which phase it is in, and new ones are asked for.
#include "player/PlayerModel.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarPlayer.h"
#include <functional>
#include <map>

class WarData : public PlayerModel {
public:
    enum class eState { INACTIVE, PREPARE, MATCHMAKE, ACTIVE, PROCESSING, FINISHED };
    using Team = RosterTeam;
    using WarTeamHero = ::WarTeamHero;
    using WarTeamCar = ::WarTeamCar;
    using WarPlayer = ::WarPlayer;
    struct History { // an attack
        int m_playerId = 0, m_opponentId = 0, m_points = 0;
        double m_ts = 0; // server time
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using WarPlayerPtr = std::shared_ptr<WarPlayer>;
    struct WarClan {
        int m_clanId = 0; // 0: there is none
        int m_opponentId = 0, m_symbol = 0, m_chestPoints = 0;
        std::string m_name;
        double m_startTs = 0;                // of the fighting, by the server's clock
        std::vector<WarPlayerPtr> m_players; // by id
        std::vector<History> m_history;
        int m_flipped = 0;        // how often all of its players were beaten and rose again
        bool PendingFlip = false; // the player hasn't seen the last time: all are shown as beaten until AcknowledgeFlip

        double EndTs() const;
        int GetScore() const;
        int GetMaxFuel(double& refreshTime) const; // attacks that each may have made by now, and when there will be more; 0 for never
        void AcknowledgeFlip();
        void Sort() { std::ranges::sort(m_players, {}, &WarPlayer::m_playerId); }
        void Serialise(ZT::DictSerialiser& serialiser);

    private:
        void CheckFlip();
    };

    engine::Event<> m_warDataUpdatedEvents;
    engine::Event<const WarPlayer&> m_warPlayerUpdatedEvents;
    WarClan PlayerWarClan, OpponentWarClan;
    int m_buffIndex = 0, m_oppenentBuffLevel = 0; // of the buff that helps the defenders
    int m_playerChestPoints = 0;
    std::map<std::string, int> m_usedHeroes; // by uid: who has fought in this war

    void Init(); // hears the server
    void Login();
    void Update(); // each frame while the player is in a clan

    eState State() const { return m_state; }
    const std::string& Result() const { return m_result; } // "NOT_FINISHED" until the server has settled the war
    eState GetLocalState() const;                          // by the clock
    bool HasOpponent() const { return OpponentWarClan.m_clanId != 0; }
    // Of both sides' points ours, from 0 to 1
    static float GetScoreShare(int own, int theirs) { return own + theirs > 0 ? float(own) / float(own + theirs) : 0.5f; }
    size_t NumPlayers() const { return PlayerWarClan.m_players.size() + OpponentWarClan.m_players.size(); }
    WarPlayerPtr FindWarPlayer(int playerId) const; // on both sides; none when he isn't in the war
    WarPlayerPtr GetLocalWarPlayer() const;
    bool IsPlayerInWar() const { return bool(GetLocalWarPlayer()); }
    int GetPlayerFuel() const; // attacks that are left
    std::shared_ptr<RosterCar> GetWarHeroCar(const RosterHero& warHero) const;
    std::shared_ptr<RosterHero> GetWarHero(const RosterCar& warCar) const;

    // The player's own team, which defends
    void _SetTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds);

    // A team as this device remembers it: "hero,hero,...:car,car,...". Who has left since, and cars of another colour, are left out.
    static std::string WriteTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds);
    static void ReadTeam(const std::string& text, Team& team, const std::function<bool(const RosterHero&)>& mayFight);
    std::shared_ptr<Team> UpdateAndGetPlayerWarTeam() const;

    // What the player has answered and seen
    bool HasSetOptInPreference() const { return m_lastWarOptInChoiceTime == PlayerWarClan.m_startTs; }
    void WarOptInSeen();
    void ChangeWarOptIn(bool optIn);
    bool HasSeenWarHelpScreen() const { return m_hasSeenWarHelpScreen; }
    void SetWarHelpScreenSeen();

private:
    void SetWarData(ZT::DictReader& reader);
    void UpdateWar();
    void UpdateWarPlayer(ZT::DictReader& reader);
    void RemoveWarPlayer(ZT::DictReader& reader);
    void UpdateWarClan(ZT::DictReader& reader);
    void AddWarAttack(ZT::DictReader& reader);
    void SetOpponentBuffLevel(ZT::DictReader& reader);
    void AskForNews(double nextTime);
    bool IsServerBehind() const;

    eState m_serverState = eState::INACTIVE, m_state = eState::INACTIVE;
    std::string m_result;
    double m_lastUpdateTime = 0; // real time, of the last news or question
    double m_lastWarOptInChoiceTime = 0;
    bool m_hasSeenWarHelpScreen = false;
};
ENUM_NAMES(WarData::eState, INACTIVE, PREPARE, MATCHMAKE, ACTIVE, PROCESSING, FINISHED)
