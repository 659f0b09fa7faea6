/*
 * Takes over stars and chests as pushed, and counts a collected chest ahead of the server.
 */
#include "player/PlayerProgress.h"
#include "foundation/serialiser/DictReader.h"

PlayerProgress::PlayerProgress() { Handle("setProgress", &PlayerProgress::SetProgress); }
void PlayerProgress::SetProgress(ZT::DictReader& reader)
{
    reader.Serialise("campaign_stars", m_campaignStars);
    reader.Serialise("side_mission_stars", m_sideMissionStars);
    reader.Serialise("star_chests_claimed", m_starChestsClaimed);
}

void PlayerProgress::_CollectStarChest(int district)
{
    const int level = std::min(GetStarChestLevel(district) + 1, 3);
    // Level 1 becoming 2 clears the low bit and sets the high one; at 3 both stay set.
    m_starChestsClaimed.Set(district * 2, level & 1);
    m_starChestsClaimed.Set(district * 2 + 1, level & 2);
}
