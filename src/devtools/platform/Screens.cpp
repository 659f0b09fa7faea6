// The test screens, one for each area of the services library.
#include "devtools/panel/DebugGui.h"
#include "devtools/platform/LogAnalyticsEvent.h"
#include "devtools/platform/MainMenu.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "platform/ads/OrvaneAds.h"
#include "platform/analytics/CloudSuiteDependencyCheck.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/core/OrvaneCore.h"
#include "platform/privacy/AppTrackingAuthorization.h"
#include "platform/privacy/CCPAConsent.h"
#include "platform/privacy/UserDetails.h"
#include "platform/social/OrvaneSocial.h"
#include "platform/support/OrvaneNotifications.h"
#include "platform/support/OrvaneSupport.h"

using DebugGui::Button, DebugGui::Label, DebugGui::TextField;

namespace OrvanePlatform::Testing {

// RemoteConfig compares its default with these same two words.
static std::string YesNo(bool isSo) { return isSo ? "True" : "False"; }

// Keeps the order of the values given. Callers that turn a chosen index back into the enum need a
// list that follows its numbering from 0.
template <class E> static std::vector<std::string> NamesOf(std::initializer_list<E> values)
{
    std::vector<std::string> names;
    for (const E value : values) names.emplace_back(engine::EnumText(value));
    return names;
}

// Tries rewarded videos and interstitials, the consent and the choice about personalized ads.
// Whether an ad is ready is asked once in Awake and from then on learnt from the event, so drawing
// asks nothing about it.
class Ads : public TestAppScreen {
public:
    void Awake() override
    {
        OrvaneCore::Create();
        // Must be asked before Create, which would make the answer true. If something else has
        // already made the service, it isn't initialized a second time.
        const bool isNew = !OrvaneAds::Exists();
        const auto ads = OrvaneAds::Create();
        if (isNew) ads->Initialize(m_optOutPersonalized);
        OrvaneAds::AdAvailabilityChanged->Add(this, &Ads::OnAvailabilityChanged);
        // The event tells of changes; what was ready before the subscription has to be read here.
        m_hasVideo = ads->IsRewardedVideoAvailable();
        m_hasInterstitial = ads->IsInterstitialAvailable();
    }
    void OnGUI() override
    {
        // Awake has created the service, so Get is used without a test here and in DrawKind.
        OrvaneAds& ads = *OrvaneAds::Get();
        DrawKind("Rewarded video", OrvaneAds::AdType::k_rewardedVideo, m_hasVideo, m_videoZone);
        DrawKind("Interstitial", OrvaneAds::AdType::k_interstitial, m_hasInterstitial, m_interstitialZone);
        if (Button("Cache interstitial")) ads.CacheInterstitial();
        using enum OrvaneAds::GDPRConsent;
        const size_t consent = DebugGui::Choose("Consent", NamesOf({Unknown, NotNeeded, Pending, Given, NotGiven}), m_consent);
        // The index is cast straight to the enum. The exchange stores the new choice and gives the
        // old one, so the service hears of it just once. The row starts at the first entry, not at
        // what the service holds.
        if (std::exchange(m_consent, consent) != consent) ads.SetGDPRConsent(OrvaneAds::GDPRConsent(consent));
        // The text names what a press will do, not the present state: while m_optOutPersonalized
        // is false it offers "Opt Out".
        if (!Button(m_optOutPersonalized ? "Opt In Personalized Ads" : "Opt Out Personalized Ads")) return;
        m_optOutPersonalized = !m_optOutPersonalized;
        ads.OptOutOfPersonalizedAds(m_optOutPersonalized);
    }

private:
    // chosen refers to the caller's member and so lasts from pass to pass, apart for each kind of
    // ad.
    static void DrawKind(const std::string& name, OrvaneAds::AdType type, bool isAvailable, size_t& chosen)
    {
        Label(name + ": " + YesNo(isAvailable));
        OrvaneAds& ads = *OrvaneAds::Get();
        std::vector<std::string> zones{"without placement"};
        // Zones of the other kind are left out, so the index counts within this list and not
        // within AdZones.
        for (const auto& zone : ads.AdZones())
            if (zone.Type() == type) zones.push_back(zone.Name());
        chosen = DebugGui::Choose("Zone", zones, chosen);
        // Index 0 is the entry without a placement and becomes nullopt; with zones "A" and "B" of
        // this type, 2 asks for "B".
        if (Button("Show " + name)) ads.ShowAd(type, chosen ? OrvaneAds::Placement(zones[chosen]) : std::nullopt);
    }
    void OnAvailabilityChanged(OrvaneAds::AdType type, bool isAvailable)
    {
        // Changes of other types of ad pass without effect.
        if (type == OrvaneAds::AdType::k_rewardedVideo) m_hasVideo = isAvailable;
        if (type == OrvaneAds::AdType::k_interstitial) m_hasInterstitial = isAvailable;
    }
    size_t m_videoZone = 0, m_interstitialZone = 0, m_consent = 0;
    bool m_hasVideo = false, m_hasInterstitial = false, m_optOutPersonalized = false;
    static const bool g_described;
};
const bool Ads::g_described = engine::Describe<Ads>("OrvanePlatform.Testing.Ads");

// Sends events and user properties written by hand. Awake starts the dependency check, and the
// session begins when that reports success; until an answer comes the state's label is empty.
class Analytics : public TestAppScreen {
public:
    void Awake() override { CloudSuiteDependencyCheck::StartDependencyCheck({this, &Analytics::CloudSuiteInitComplete}); }
    void OnGUI() override
    {
        Label(m_state);
        m_name = TextField("event", m_name);
        m_property = TextField("property", m_property);
        m_value = TextField("value", m_value);
        // Two strings make one pair, so the event goes out with one parameter even when the fields
        // are empty.
        if (Button("Send event")) SendAnalyticEvent(m_name, {m_property, m_value});
        if (Button("Set user property")) OrvaneAnalytics::LogUserUpdate(OrvaneAnalytics::Texts{{m_property, m_value}});
    }

private:
    void CloudSuiteInitComplete(bool isOk)
    {
        if (!isOk) {
            m_state = "The cloud suite's dependency check failed.";
            return OrvaneCore::LogError(m_state);
        }
        // Moves the work to the main thread. The screen may be gone by then, so the closure holds
        // a Ref: the session starts in either case, but the label is written only if the screen
        // still lives.
        OrvaneCore::ExecuteOnMainThread([self = engine::Ref<Analytics>(this)] {
            OrvaneAnalytics::Create()->SetUserID("QVTestUser");
            OrvaneAnalytics::StartSession();
            if (self) self->m_state = "A session runs.";
        });
    }
    std::string m_state, m_name = "test", m_property = "property", m_value = "1";
    static const bool g_described;
};
const bool Analytics::g_described = engine::Describe<Analytics>("OrvanePlatform.Testing.Analytics");

// Asks for one remote parameter. The default is written as text and must be read as the chosen
// type before the service can be asked.
class RemoteConfig : public TestAppScreen {
public:
    void Awake() override { OrvaneAnalytics::Create(); }
    void OnGUI() override
    {
        m_name = TextField("parameter", m_name);
        m_default = TextField("default", m_default);
        // Ask goes by these positions: 0 int, 1 float, 2 string, 3 bool. A change of their order
        // must be made there too.
        m_type = DebugGui::Choose("Type", {"int", "float", "string", "bool"}, m_type);
        if (Button("Get")) Ask();
        Label(m_output);
    }

private:
    // Asks just when the button is pressed and keeps the answer in m_output. A default that
    // doesn't suit the type asks nothing and leaves the former answer standing.
    void Ask()
    {
        if (m_name.empty()) return OrvaneCore::LogError("Invalid parameter name.");
        if (m_type == 2) {
            m_output = OrvaneAnalytics::GetABTestAttributeString(m_name, m_default).value_or("");
        } else if (m_type == 3) {
            // The spelling must be exact: "true" counts as neither.
            if (m_default == "True" || m_default == "False")
                m_output = YesNo(OrvaneAnalytics::GetABTestAttributeBool(m_name, m_default == "True"));
        } else if (const auto number = engine::ParseDouble(m_default)) {
            // For an int the default loses its fraction: "2.5" is handed over as 2, but as 2.5 for
            // a float.
            m_output = m_type == 0 ? fmt::format("{}", OrvaneAnalytics::GetABTestAttributeInt(m_name, int(*number)))
                                   : fmt::format("{}", OrvaneAnalytics::GetABTestAttributeFloat(m_name, float(*number)));
        }
    }
    std::string m_name, m_default = "1", m_output;
    size_t m_type = 0;
    static const bool g_described;
};
const bool RemoteConfig::g_described = engine::Describe<RemoteConfig>("OrvanePlatform.Testing.RemoteConfig");

// Shows the latest answers about where an installation or an opening of the app came from. It
// listens while it is shown; the texts are members and so outlast being put out.
class Attribution : public TestAppScreen {
public:
    void OnEnable() override
    {
        // The base keeps RegisteredScreens, so an override that leaves this call out would drop
        // the screen from that list. OnDisable has the same duty.
        TestAppScreen::OnEnable();
        OrvaneAnalytics::OnConversionDataReceived->Add(this, &Attribution::OnConversion);
        OrvaneAnalytics::OnAppOpenAttribution->Add(this, &Attribution::OnAppOpen);
    }
    void OnDisable() override
    {
        TestAppScreen::OnDisable();
        // Undoes OnEnable exactly; otherwise the next showing would add the same handlers again.
        OrvaneAnalytics::OnConversionDataReceived->Remove(this, &Attribution::OnConversion);
        OrvaneAnalytics::OnAppOpenAttribution->Remove(this, &Attribution::OnAppOpen);
    }
    void OnGUI() override
    {
        Label(m_conversion);
        Label(m_appOpen);
    }

private:
    static std::string Describe(const char* what, bool isSuccess, const engine::Value& data)
    {
        // One line for the outcome, then a line "name: value" for each entry of the data; with no
        // entries the first line stands alone.
        std::string text = fmt::format("Attribution's {} was successful: {}. Data: ", what, YesNo(isSuccess));
        for (const auto& [name, value] : data.Entries()) text += fmt::format("\n{}: {}", name, value.ToText());
        return text;
    }
    void OnConversion(bool isSuccess, const engine::Value& data) { m_conversion = Describe("conversion", isSuccess, data); }
    void OnAppOpen(bool isSuccess, const engine::Value& data) { m_appOpen = Describe("app-open attribution", isSuccess, data); }
    std::string m_conversion = "No conversion yet", m_appOpen = "No app-open attribution yet";
    static const bool g_described;
};
const bool Attribution::g_described = engine::Describe<Attribution>("OrvanePlatform.Testing.Attribution");

// Logs in and out with a chosen provider and shows the user after a success. The success event is
// heard only while the screen is shown.
class Authenticate : public TestAppScreen {
public:
    void Awake() override { OrvaneSocial::Create(); }
    void OnEnable() override
    {
        TestAppScreen::OnEnable();
        OrvaneSocial::NetworkLogInSuccess->Add(this, &Authenticate::OnLogIn);
    }
    void OnDisable() override
    {
        TestAppScreen::OnDisable();
        OrvaneSocial::NetworkLogInSuccess->Remove(this, &Authenticate::OnLogIn);
    }
    void OnGUI() override
    {
        // The order of these names carries meaning: after "None", each one's position gives its
        // bit in the line below.
        m_provider = DebugGui::Choose("Provider",
                                      {"None", "Unassigned", "SocialNetwork", "Microblog", "GameCenter", "FireGames", "GamesService",
                                       "Share", "Community", "Amazon", "Apple"},
                                      m_provider);
        // Position 1 gives 1 << 0 = 1 and position 3 gives 1 << 2 = 4. "None" is handled apart,
        // because a shift by -1 isn't defined.
        const int provider = m_provider ? 1 << (m_provider - 1) : OrvaneSocial::k_eNone;
        if (Button("Log in")) OrvaneSocial::Get()->LogIn(provider, false);
        if (Button("Log out")) OrvaneSocial::Get()->LogOut(provider);
        if (provider == OrvaneSocial::k_eSocialNetwork) Label("Application: " + OrvaneSocial::Get()->SNAppKey());
        for (const std::string& permission : OrvaneSocial::Get()->SNReadPermissions()) Label("Permission: " + permission);
        Label(m_user);
    }

private:
    // Leaves the number it gets unused and reads the player's user from the service. A user
    // without an id for this network gets an empty text there.
    void OnLogIn(int)
    {
        const OrvaneSocial::User& user = *OrvaneSocial::Get()->PlayerUser();
        m_user = fmt::format("{} {} {}", user.m_sEmail, user.m_sName, user.SocialId(OrvaneSocial::k_eSocialNetwork).value_or(""));
    }
    size_t m_provider = 0;
    std::string m_user;
    static const bool g_described;
};
const bool Authenticate::g_described = engine::Describe<Authenticate>("OrvanePlatform.Testing.Authenticate");

// Shows that push messages arrive. It subscribes when the dependency check has answered, and its
// two labels change through the callbacks alone.
class CloudMessaging : public TestAppScreen {
public:
    void Start() override { CloudSuiteDependencyCheck::StartDependencyCheck({this, &CloudMessaging::Subscribe}); }
    void OnGUI() override
    {
        Label(m_token);
        Label(m_sender);
    }

private:
    void Subscribe(bool) // also when it can't run: then nothing comes
    {
        ICloudSuite::Current().TokenReceived.Add(this, &CloudMessaging::OnToken);
        ICloudSuite::Current().MessageReceived.Add(this, &CloudMessaging::OnMessage);
    }
    // Shows the arrival and not the token itself, so it can't be read off the screen.
    void OnToken(const std::string&) { m_token = "A token has arrived"; } // which is a secret
    void OnMessage(const ICloudSuite::Data& data)
    {
        // The data is a const map, so the sender is sought with find; a message without that key
        // is still reported.
        const auto sender = data.find("from");
        m_sender = sender == data.end() ? "A message without a sender" : sender->second;
    }
    std::string m_token = "No token yet", m_sender = "No message yet";
    static const bool g_described;
};
const bool CloudMessaging::g_described = engine::Describe<CloudMessaging>("OrvanePlatform.Testing.CloudMessaging");

// Tries a local notification in two steps: the button arms it and then asks the tester to leave
// the app, and the pause that follows sends it.
class LocalNotifications : public TestAppScreen {
public:
    void Awake() override { OrvaneNotifications::Create(); }
    void OnGUI() override
    {
        if (Button(m_allowNotification ? "Background the app" : "Local notification")) m_allowNotification = true;
    }
    void OnApplicationPause(bool isPaused) override
    {
        // Coming back to the app handles what has arrived; this happens whether or not the button
        // was pressed.
        if (!isPaused) return OrvaneNotifications::ProcessReceivedNotifications();
        // The exchange disarms it, so one press gives one notification and later pauses give none.
        if (std::exchange(m_allowNotification, false)) OrvaneNotifications::AddLocalNotification("OrvanePlatformTest", "Title", "Body", 1);
    }

private:
    bool m_allowNotification = false;
    static const bool g_described;
};
const bool LocalNotifications::g_described = engine::Describe<LocalNotifications>("OrvanePlatform.Testing.LocalNotifications");

// Shows and changes the player's choice on the use of his data, and his user id. Both come from
// components that Start adds to this same object.
class PlatformSetup : public TestAppScreen {
public:
    void Start() override
    {
        m_consent = &Owner().Add<CCPAConsent>();
        m_details = &Owner().Add<UserDetails>();
    }
    void OnGUI() override
    {
        // MainMenu draws a screen in the very pass that wakes it, which can be before Start.
        // m_details is set last there, so this one test covers m_consent too.
        if (!m_details) return; // from the next frame on
        using enum CCPAConsent::CCPADecision;
        // Read from the component in each pass, so the row shows the decision that holds and not
        // the last click. It serves as an index, so the names below must follow the enum's order.
        const auto decision = size_t(m_consent->UserCCPADecision());
        const size_t chosen = DebugGui::Choose("Data use", NamesOf({None, DontLimitDataUse, LimitedDataUse}), decision);
        // Choosing "None" sends nothing, and the next pass shows the decision in force again.
        if (chosen != decision && chosen == 1) CCPAConsent::DontLimitDataUse();
        if (chosen != decision && chosen == 2) CCPAConsent::LimitDataUse();
        Label("User: " + (m_details->HasUserId() ? m_details->UserId() : "Invalid user id"));
        m_id = TextField("user id", m_id);
        // Typing alone changes nothing; the text waits in m_id until this press.
        if (Button("Set id")) UserDetails::SetId(m_id);
    }

private:
    engine::Ref<CCPAConsent> m_consent;
    engine::Ref<UserDetails> m_details;
    std::string m_id;
    static const bool g_described;
};
const bool PlatformSetup::g_described = engine::Describe<PlatformSetup>("OrvanePlatform.Testing.PlatformSetup");

class Support : public TestAppScreen {
public:
    // Start creates the service that OnGUI later reaches through Get.
    void Start() override { OrvaneSupport::Create()->Login("OrvanePlatformTestUserId", "MyNameIsOrvane"); }
    void OnGUI() override
    {
        if (Button("Show FAQ")) OrvaneSupport::Get()->ShowFAQ();
    }

private:
    static const bool g_described;
};
const bool Support::g_described = engine::Describe<Support>("OrvanePlatform.Testing.Support");

// Tries three grades of failure with one message: an error that is merely logged, an exception
// that the panel survives, and an end of the whole process.
class CrashReports : public TestAppScreen {
public:
    void OnGUI() override
    {
        m_message = TextField("message", m_message);
        if (Button("Log an error")) OrvaneCore::LogError(m_message);
        // Passes up through MainMenu::OnGUI to DebugPanelView::DrawSection, which logs it again
        // only after the message has changed.
        if (Button("Throw an exception")) throw std::runtime_error(m_message); // the panel tells of it
        // Abort runs no destructors and can't be caught, so the panel's handler doesn't soften it.
        if (Button("Crash the game")) std::abort();                            // its next start does
    }

private:
    std::string m_message = "This is a test.";
    static const bool g_described;
};
const bool CrashReports::g_described = engine::Describe<CrashReports>("OrvanePlatform.Testing.CrashReports");

class AppTracking : public TestAppScreen {
public:
    void OnGUI() override
    {
        Label("The player must be asked: " + YesNo(AppTrackingAuthorization::IsAppTrackingPermissionRequired()));
        // Used without a test for null; it relies on the requirement stated in the description
        // below.
        Label("He has decided: " + YesNo(Get<AppTrackingAuthorization>()->HasAppTrackingDecisionBeenMade()));
    }

private:
    static const bool g_described;
};
// OnGUI counts on this component standing beside the screen; without the requirement its Get could
// find none.
const bool AppTracking::g_described =
    engine::Describe<AppTracking>("OrvanePlatform.Testing.AppTracking").Requires<AppTrackingAuthorization>();

// The object is made inactive before the component is added, so the screen's Awake, which may
// start services, waits until it is first shown. The name is also the text of its button in
// MainMenu.
template <class T> static void AddScreen(engine::SceneObject& menu, const char* name)
{
    engine::World::Current().Create(name, &menu, false).Add<T>();
}
// A new screen needs a line here to appear in the menu, since MainMenu gathers what it finds below
// its object.
void AddScreens(engine::SceneObject& menu)
{
    AddScreen<Ads>(menu, "Adverts");
    AddScreen<Analytics>(menu, "Analytics");
    AddScreen<RemoteConfig>(menu, "Remote configuration");
    AddScreen<Attribution>(menu, "Attribution");
    AddScreen<Authenticate>(menu, "Sign-in");
    AddScreen<CloudMessaging>(menu, "Push messages");
    AddScreen<LocalNotifications>(menu, "Local notifications");
    AddScreen<PlatformSetup>(menu, "Set-up");
    AddScreen<Support>(menu, "Help desk");
    AddScreen<CrashReports>(menu, "Crash reports");
    AddScreen<AppTracking>(menu, "App tracking");
}

}
