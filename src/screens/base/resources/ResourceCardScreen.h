#pragma once
// The card that explains a resource, what VIPs get, or who makes a car. Fill it, then send "ON_RESOURCE_CARD" to the stack "overlay".
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ResourceCardScreen : public ZT::SingletonFEScreen<ResourceCardScreen> {
public:
    bool Init(eResourceType resource); // false: there is nothing to show
    void InitVip();
    bool InitManufacturer(const std::string& carId); // likewise
    void OnExitScreen();

private:
    void SetCard(const std::string& id, const std::string& icon, const std::string& name, int stars, const std::string& usage);
    static const bool g_described;
};
