#pragma once
// The card that explains a resource.
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"

class ResourceCardScreen : public ZT::SingletonFEScreen<ResourceCardScreen> {
public:
    bool Init(eResourceType resource); // false: there is nothing to show
    void OnExitScreen();

private:
    static const bool g_described;
};
