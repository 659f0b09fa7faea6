#pragma once
// The front to the help desk and to messages that are pushed to the device. Where there is no help desk, its operations do nothing.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/core/OrvaneSingleton.h"
#include <optional>

class IHelpDesk;

class OrvaneSupport : public OrvaneSingleton<OrvaneSupport> {
public:
    enum class ScreenOrientation { ORIENTATION_DEFAULT = -1, ORIENTATION_LANDSCAPE, ORIENTATION_PORTRAIT };

    void ShowFAQ();
    void ShowFAQSection(const std::string& section);
    void ShowFAQQuestion(const std::string& question);
    void ShowConversation();
    void ShowPrefilledConversation(const std::string& prefillText);
    void Login(const std::string& userId, const std::string& name);
    void SetUserId(const std::string& userId);
    void RegisterDeviceToken(const std::string& token);
    void RegisterForNotifications(); // now, whatever the settings say
    static bool IsHelpDeskSupported();
    static IHelpDesk* HelpDesk(); // none where there is no help desk
    static void Log(const std::string&) {}

    const std::string& NotificationToken() const { return m_notificationToken; } // a secret; empty until one arrives
    void NotificationToken(std::string token) { m_notificationToken = std::move(token); }
    // For whoever opens the help desk: listeners add what it should know to the object and the list.
    engine::Event<const engine::Value&, std::vector<std::string>&> UpdateMetadata;

    virtual void OnTokenReceived(const std::string& token);
    virtual void OnMessageReceived(const ICloudSuite::Data& data);
    void OnDependencyCheckComplete(bool ok);

    void Awake() override;
    void OnDestroy() override;
    void OnApplicationQuit() override;

private:
    engine::Value GetConfiguration() const;

    std::string m_sHelpDeskApiKey, m_sHelpDeskDomain, m_sHelpDeskAppId;
    bool m_bEnableHelpDeskPushNotifications = true;
    bool m_bRegisterForPushNotifications = true;
    bool m_bEnableCOPPAMode = false; // for children
    bool m_enableLogging = false;
    ScreenOrientation m_screenOrientation = ScreenOrientation::ORIENTATION_DEFAULT;
    std::string m_notificationToken;
    static const bool g_described;
};
ENUM_NAMES(OrvaneSupport::ScreenOrientation, ORIENTATION_DEFAULT, ORIENTATION_LANDSCAPE, ORIENTATION_PORTRAIT)
