// The social network's part: its client's start, and signing in and out.
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/social/OrvaneSocial.h"

void OrvaneSocial::SetupSocialNetwork()
{
    ISocialNetwork& network = ISocialNetwork::Current();
    if (m_eProvidersActive & k_eSocialNetwork && !network.IsInitialised())
        network.Initialise({this, &OrvaneSocial::SNInitComplete}, {this, &OrvaneSocial::SNHideEngine});
}

void OrvaneSocial::SNInitComplete()
{
    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: SN.Init completed");
    ISocialNetwork::Current().ActivateApp();
}

void OrvaneSocial::SNHideEngine(bool bIsGameShown)
{
    OrvaneCore::Log(std::string("OrvaneSocial[SocialNetwork]: SocialNetwork is ") + (bIsGameShown ? "removing" : "showing") + " web view.");
    OrvaneCore::GlobalBroadcastMessage("OnApplicationFocus", bIsGameShown);
}

void OrvaneSocial::SNResume()
{
    ISocialNetwork& network = ISocialNetwork::Current();
    if (network.IsInitialised())
        network.ActivateApp();
    else
        network.Initialise({this, &OrvaneSocial::SNInitComplete}, {this, &OrvaneSocial::SNHideEngine});
}

bool OrvaneSocial::SNIsLoggedIn() const { return m_eProvidersActive & k_eSocialNetwork && ISocialNetwork::Current().IsLoggedIn(); }

void OrvaneSocial::SNLogIn()
{
    if (!(m_eProvidersActive & k_eSocialNetwork) || SNIsLoggedIn()) return;
    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Logging in...");
    ISocialNetwork::Current().LogIn(m_sSocialNetworkBasicPermissions, {this, &OrvaneSocial::SNOnLogIn});
}

void OrvaneSocial::SNOnLogIn(const std::string& error)
{
    if (error.empty()) return (*NetworkLogInSuccess)(k_eSocialNetwork);
    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Login failed, error: " + error);
    (*NetworkLogInFail)(k_eSocialNetwork);
}

void OrvaneSocial::SNLogOut()
{
    if (!(m_eProvidersActive & k_eSocialNetwork)) return;
    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Logged out.");
    ISocialNetwork::Current().LogOut();
    m_snPlayerFriends.reset();
    (*NetworkLogOut)(k_eSocialNetwork);
}

void OrvaneSocial::EnableLDU(bool enable)
{
    ISocialNetwork::Current().SetDataProcessingOptions(enable ? std::vector<std::string>{"LDU"} : std::vector<std::string>{});
}

void OrvaneSocial::OnCCPADecision(OrvanePlatform::CCPAConsent::CCPADecision decision)
{
    EnableLDU(decision == OrvanePlatform::CCPAConsent::CCPADecision::LimitedDataUse);
}
