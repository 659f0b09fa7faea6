#pragma once
// Where the mission that is played belongs, as the screens before and after it tell.
#include "gamedata/goals/QuestParams.h"
#include "player/goals/PlayerEvents.h"
#include <memory>
#include <string>

class MissionController;

struct MissionPlace {
    std::string m_banner; // of its structure
    // Of a quest's mission; else none.
    std::shared_ptr<PlayerEvents::Quest> m_quest;
    const QuestParams::QuestMission* m_questMission = nullptr;

    explicit MissionPlace(const MissionController& mission);
};
