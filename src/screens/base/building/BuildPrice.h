#pragma once
// What an upgrade and the repair of the scrapyard have in common: the price, the time and the stronghold that they ask for.
#include "gamedata/base/BuildingDefinition.h"
#include <string>

namespace ZT {
class Variables;
}

namespace BuildPrice {

void Show(ZT::Variables& dd, const BuildingDefinition::Upgrade& upgrade);
bool HasStronghold(const BuildingDefinition::Upgrade& upgrade);
void TellNotYet(const std::string& title, const std::string& message);

}
