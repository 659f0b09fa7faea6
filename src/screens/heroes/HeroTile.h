#pragma once
// What the tiles of heroes and cars show, in every list that has some: the values that the templates in "Frontend/Heroes" know.
#include "engine/core/Value.h"

class RosterCar;
class RosterHero;
namespace ZT {
class UIDataDictionary;
}

namespace HeroTile {

void Fill(const engine::Value& tile, const RosterHero& hero);
void Fill(const engine::Value& tile, const RosterCar& car);
bool IsMatchingCategory(const RosterHero* hero, const RosterCar* car); // the hero likes that kind; false without one of them
void Show(ZT::UIDataDictionary& dd, const engine::Value& tile);        // all of it, in its order

}
