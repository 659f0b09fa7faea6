#pragma once
// What the tiles of heroes and cars show, in every list that has some: the values that the templates in "Frontend/Heroes" know.
#include "engine/core/Value.h"
#include <string_view>

class RosterCar;
class RosterHero;
namespace ZT {
class Variables;
}

namespace HeroTile {

void Fill(const engine::Value& tile, const RosterHero& hero);
void Fill(const engine::Value& tile, const RosterCar& car);
void FillTeams(const engine::Value& tile, std::string_view teams); // those that have it: "1 3"
bool IsTrainer(const RosterHero& hero);
void FillTrainer(const engine::Value& tile, const RosterHero& hero);   // whether it is one: then its power is what it teaches
bool IsMatchingCategory(const RosterHero* hero, const RosterCar* car); // the hero likes that kind; false without one of them
void Show(ZT::Variables& dd, const engine::Value& tile);               // all of it, in its order
}
