/*
 * Initialises the network's client in a task that waits until it is ready and then logs the app
 * events.
 */
#include "platform/social/SocialNetworkBasic.h"
#include "engine/core/Describe.h"
#include "engine/storage/Preferences.h"
#include "platform/clients/ISocialNetwork.h"

// It is the presence of this key that counts, not its value.
static constexpr const char* INSTALL_LOGGED = "sn_install_logged";

void SocialNetworkBasic::Start() { StartTask(SendStart()); }
void SocialNetworkBasic::SNInitComplete() { ISocialNetwork::Current().ActivateApp(); }

engine::Task SocialNetworkBasic::SendStart()
{
    ISocialNetwork::Current().Initialise({this, &SocialNetworkBasic::SNInitComplete}, {this, &SocialNetworkBasic::SNHideEngine});
    // The events below are held back until the client reports that it is initialised.
    co_await engine::Until([] { return ISocialNetwork::Current().IsInitialised(); });
    ISocialNetwork::Current().LogAppEvent("fb_mobile_activate_app");
    engine::Preferences& preferences = engine::Preferences::Current();
    if (preferences.Has(INSTALL_LOGGED)) co_return;
    // Stored so that SendStart ends at the check above on later starts.
    preferences.SetInt(INSTALL_LOGGED, 1);
    ISocialNetwork::Current().LogAppEvent("install_kib");
}

const bool SocialNetworkBasic::g_described = engine::Describe<SocialNetworkBasic>("SocialNetworkBasic");
