#pragma once
// Heroes and cars as records that nobody owns: what can still be won is shown like this. None when there is no such id.
#include "player/roster/RosterData.h"
#include <string>

RosterData::HeroPtr FullyGrownHero(const std::string& id);                                          // at his best
RosterData::HeroPtr HeroAtLevel(const std::string& id, int level, int ascension, int specialSkill); // all from 0
RosterData::CarPtr FullyGrownCar(const std::string& id);                                            // with all its components
