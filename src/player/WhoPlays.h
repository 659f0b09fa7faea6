#pragma once
// Who plays, and how far he has come. All but the ids throw while there is no player.
#include "engine/core/Object.h"

class PlayerDataRoot;

namespace PlayerData {

engine::Ref<PlayerDataRoot> Instance(); // none between two logins; PlayerData.h has its class

int GetPlayerId();     // below 0 while nobody is logged in
int GetPlayerIdSafe(); // before the login the one of the stored account
int GetAvatarId();
int GetLevel(); // from 0; -1 before the server told it
int GetXpNeededForLevelUp();
float GetLevelUpProgress(); // 0 to 1
int GetNextCampaignLevel();
int GetCampaignStars(int missionIndex); // at least one for each mission that was won

}
