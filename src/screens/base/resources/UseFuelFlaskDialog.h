#pragma once
// Offers to fill up a fuel from a flask. Whoever opens it has looked that there is one:
//
//     UseFuelFlaskDialog::Instance()->Init(PlayerResources::eFuelType::raid_fuel);
//     ZT::FEScreenManager::Instance()->PushScreen("UseFuelFlaskDialog", "overlay");
#include "player/PlayerResources.h"
#include "ui/screens/SingletonFEScreen.h"

class UseFuelFlaskDialog : public ZT::SingletonFEScreen<UseFuelFlaskDialog> {
public:
    void Init(PlayerResources::eFuelType fuelType);
    void UseFlask();
    void Back();

private:
    eResourceType m_flaskType = eResourceType::NUM;
    static const bool g_described;
};
