#include "battle/around/BattleMission.h"
#include "engine/core/World.h"

eElement BattleMission::GetNextGem(int) { return GetRandomTileColour(); }
eElement BattleMission::GetRandomTileColour() { return eElement(engine::World::Current().GetRandom().Range(0, int(eElement::NUM))); }
