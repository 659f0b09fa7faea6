#pragma once
// Heroes and cars at their best, as records that nobody owns: what can still be won is shown like this. None when there is no such id.
#include "player/roster/RosterData.h"
#include <string>

RosterData::HeroPtr FullyGrownHero(const std::string& id);
RosterData::CarPtr FullyGrownCar(const std::string& id); // with all its components
