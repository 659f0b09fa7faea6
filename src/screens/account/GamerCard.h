#pragma once
// The card of another player: who it is, whom he sends out, what he has done. Leaders of a clan deal with its members here. It opens
// on the stack "overlay".
#include "player/clan/ClanMember.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ServerDataBucket;
class TransactionLogic;
struct WarPlayer;

class GamerCard : public ZT::SingletonFEScreen<GamerCard> {
public:
    static constexpr const char* OPENED_BY = "ON_GAMERCARD";
    void Init(int playerId, const std::string& playerName, int avatarId, int level);
    void Init(std::shared_ptr<WarPlayer> warPlayer); // with his team in the clan's war; also one whom the computer plays
    int GetPlayerId() const { return m_playerId; }

    void OnKickPlayer();
    void OnDemotePlayer();
    void OnPromotePlayer(); // who becomes the owner is asked for first

private:
    void Fill();
    void ShowWarTeam();
    void ShowProfile();
    void ShowClan(const ServerDataBucket& profile);
    void SetRights(bool canKick, bool canDemote, bool canPromote);
    void Promote();
    void Change(std::shared_ptr<TransactionLogic> request); // and shows what has become of it

    int m_playerId = 0, m_avatarId = -1, m_level = 0;
    std::string m_playerName;
    std::shared_ptr<WarPlayer> m_warPlayer; // none outside of a war
    ClanMember::eRole m_role = ClanMember::eRole::MEMBER;
    static const bool g_described;
};

// On an item of a list, whose dictionary tells about a player: opens his card.
class OpenGamerCard : public engine::Component {
public:
    void OnOpenGamerCard();

private:
    std::string m_playerIdVariable = "player_id", m_nameVariable = "name", m_avatarVariable = "avatar", m_levelVariable = "level";
    static const bool g_described;
};
