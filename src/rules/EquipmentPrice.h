#pragma once
// What a piece of equipment costs to rise: cash, and one piece of its colour of each rarity up to its own.
#include "gamedata/MultiCollection.h"

MultiCollection GetAscensionPrice(eRarity rarity, eElement colour, int ascension); // nothing after the last one
