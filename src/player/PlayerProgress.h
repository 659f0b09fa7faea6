/*
 * Packs each count into two neighbouring bits of a bit field, filled by one push and read by
 * index.
 */
#pragma once
// The stars of each mission and the star chests taken in each district, 0 to 3 each.
#include "foundation/serialiser/BitField.h"
#include "player/PlayerModel.h"
#include <string>

class PlayerProgress : public PlayerModel {
public:
    PlayerProgress();
    int GetCampaignStars(int missionIndex) const { return Level(m_campaignStars, missionIndex); }
    int GetSideMissionStars(int missionIndex) const { return Level(m_sideMissionStars, missionIndex); }
    int GetStarChestLevel(int district) const { return Level(m_starChestsClaimed, district); }
    void _CollectStarChest(int district);

private:
    void SetProgress(ZT::DictReader& reader);
    // The even bit counts 1 and the odd one 2. Index 3 uses bits 6 and 7; with only bit 7 set, the
    // level is 2.
    static int Level(const ZT::BitField& bits, int index) { return int(bits.Get(index * 2)) + 2 * int(bits.Get(index * 2 + 1)); }
    ZT::BitField m_campaignStars, m_sideMissionStars, m_starChestsClaimed;
};

namespace PlayerData {
PlayerProgress* GetProgress();
}
