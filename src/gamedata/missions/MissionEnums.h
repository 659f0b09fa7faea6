#pragma once
// What kinds of missions there are, and how one stands. The names travel to the server.
#include "engine/core/Enum.h"

// MissionController::eMissionType
NAMED_ENUM(eMissionType, Campaign, Raid, Tutorial, Titan, Race, HeroTest, Quest, War, MissionTest, TitanTest)

// A mission, or one of its stages. MissionController::eState.
NAMED_ENUM(eMissionState, Active, Won, Lost, TimeUp)
