#pragma once
// The card that explains a resource, what VIPs get, or who makes a car. It opens on the stack "overlay".
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ResourceCardScreen : public ZT::SingletonFEScreen<ResourceCardScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_RESOURCE_CARD";
    static bool Open(eResourceType resource); // false: there is nothing to show
    static void OpenVip();
    bool Init(eResourceType resource); // false: there is nothing to show
    void InitVip();
    bool InitManufacturer(const std::string& carId); // likewise
    void OnExitScreen();

private:
    void SetCard(const std::string& id, const std::string& icon, const std::string& name, int stars, const std::string& usage);
    static const bool g_described;
};
