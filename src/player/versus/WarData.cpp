#include "player/versus/WarData.h"
#include "player/PlayerData.h"

WarData::WarPlayerPtr WarData::FindWarPlayer(int playerId) const
{
    for (const WarClan* clan : {&PlayerWarClan, &OpponentWarClan})
        for (const WarPlayerPtr& player : clan->m_players)
            if (player->m_playerId == playerId) return player;
    return nullptr;
}

WarData::WarPlayerPtr WarData::GetLocalWarPlayer() const { return FindWarPlayer(PlayerData::GetPlayerId()); }
