#include "platform/support/OrvaneSupport.h"
#include "engine/core/Describe.h"
#include "platform/analytics/CloudSuiteDependencyCheck.h"
#include "platform/clients/IHelpDesk.h"
#include "platform/core/OrvaneCore.h"
#include "platform/privacy/UserDetails.h"

using engine::Value;

// In a push: the key that tells whose it is, and the help desk's own name there.
static constexpr const char *ORIGIN = "origin", *HELP_DESK = "helpdesk";

void OrvaneSupport::Awake()
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find())
        helpDesk->Install(m_sHelpDeskApiKey, m_sHelpDeskDomain, m_sHelpDeskAppId, GetConfiguration());
    auto& details = Owner().Add<OrvanePlatform::UserDetails>();
    if (details.HasUserId()) SetUserId(details.UserId());
    details.OnUserIdUpdated.Add(this, &OrvaneSupport::SetUserId);
    CloudSuiteDependencyCheck::StartDependencyCheck({this, &OrvaneSupport::OnDependencyCheckComplete});
}

Value OrvaneSupport::GetConfiguration() const
{
    const auto yes = [](bool isSo) { return isSo ? "yes" : "no"; };
    Value configuration = Value::NewObject({{"callbackObject", "OrvaneSupport"},
                                            {"screenOrientation", int(m_screenOrientation)},
                                            {"disableEntryExitAnimations", "no"},
                                            {"enableInboxPolling", "no"},
                                            {"enableInAppNotification", yes(m_bEnableHelpDeskPushNotifications)},
                                            {"enableDefaultFallbackLanguage", "yes"},
                                            {"enableLogging", yes(m_enableLogging)}});
    if (m_bEnableCOPPAMode) {
        configuration.Set("enableFullPrivacy", "yes");
        configuration.Set("enableContactUs", "no");
    }
    return configuration;
}

bool OrvaneSupport::IsHelpDeskSupported() { return HelpDesk(); }
IHelpDesk* OrvaneSupport::HelpDesk() { return IHelpDesk::Find(); }

void OrvaneSupport::ShowFAQ()
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->ShowFAQs(GetConfiguration());
}

void OrvaneSupport::ShowFAQSection(const std::string& section)
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->ShowFAQSection(section, GetConfiguration());
}

void OrvaneSupport::ShowFAQQuestion(const std::string& question)
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->ShowSingleFAQ(question, GetConfiguration());
}

void OrvaneSupport::ShowConversation()
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->ShowConversation(GetConfiguration());
}

void OrvaneSupport::ShowPrefilledConversation(const std::string& prefillText)
{
    IHelpDesk* helpDesk = IHelpDesk::Find();
    if (!helpDesk) return;
    const Value configuration = GetConfiguration();
    configuration.Set("conversationPrefillText", prefillText);
    helpDesk->ShowConversation(configuration);
}

void OrvaneSupport::Login(const std::string& userId, const std::string& name)
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->Login(userId, name, "");
}

void OrvaneSupport::SetUserId(const std::string& userId)
{
    OrvaneCore::Log("OrvaneSupport[HelpDesk]: Setting user id to: " + userId);
    Login(userId, "");
}

void OrvaneSupport::RegisterDeviceToken(const std::string& token)
{
    IHelpDesk* helpDesk = IHelpDesk::Find();
    if (helpDesk && m_bEnableHelpDeskPushNotifications) helpDesk->RegisterDeviceToken(token);
}

void OrvaneSupport::OnDependencyCheckComplete(bool ok)
{
    if (!ok) return OrvaneCore::LogError("[CloudSuite]: Could not resolve all CloudSuite dependencies.");
    OrvaneCore::ExecuteOnMainThread([self = engine::Ref<OrvaneSupport>(this)] {
        const bool isWanted = OrvaneCore::IsDeviceAndroid() || (OrvaneCore::IsDeviceIOS() && self && self->m_bRegisterForPushNotifications);
        if (self && self->m_bEnableHelpDeskPushNotifications && isWanted) self->RegisterForNotifications();
    });
}

void OrvaneSupport::RegisterForNotifications()
{
    ICloudSuite& suite = ICloudSuite::Current();
    suite.RegisterForToken();
    suite.MessageReceived.Add(this, &OrvaneSupport::OnMessageReceived);
    suite.TokenReceived.Add(this, &OrvaneSupport::OnTokenReceived);
}

void OrvaneSupport::OnTokenReceived(const std::string& token)
{
    m_notificationToken = token;
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->RegisterDeviceToken(token);
}

void OrvaneSupport::OnMessageReceived(const ICloudSuite::Data& data)
{
    const auto origin = data.find(ORIGIN);
    IHelpDesk* helpDesk = IHelpDesk::Find();
    if (!helpDesk || origin == data.end() || origin->second != HELP_DESK) return;
    const Value push = Value::NewObject(data.size());
    for (const auto& [key, value] : data) push.Set(key, value);
    helpDesk->HandlePush(push);
}

void OrvaneSupport::OnDestroy()
{
    ICloudSuite& suite = ICloudSuite::Current();
    suite.MessageReceived.Remove(this, &OrvaneSupport::OnMessageReceived);
    suite.TokenReceived.Remove(this, &OrvaneSupport::OnTokenReceived);
}

void OrvaneSupport::OnApplicationQuit()
{
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->OnApplicationQuit();
}

const bool OrvaneSupport::g_described = engine::Describe<OrvaneSupport>("OrvaneSupport")
                                            .Set<&OrvaneSupport::m_sHelpDeskApiKey>("help_desk_key")
                                            .Set<&OrvaneSupport::m_sHelpDeskDomain>("help_desk_domain")
                                            .Set<&OrvaneSupport::m_sHelpDeskAppId>("help_desk_app_id")
                                            .Set<&OrvaneSupport::m_bEnableHelpDeskPushNotifications>("push_notifications")
                                            .Set<&OrvaneSupport::m_bRegisterForPushNotifications>("register_at_start")
                                            .Set<&OrvaneSupport::m_bEnableCOPPAMode>("for_children")
                                            .Set<&OrvaneSupport::m_enableLogging>("logging")
                                            .Set<&OrvaneSupport::m_screenOrientation>("orientation");
