// The social network's part: signing in and out, the player's profile and friends, permissions and pictures.
#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Utf8.h"
#include "engine/net/HttpClient.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Texture.h"
#include "foundation/codecs/UrlEncode.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/privacy/AppTrackingAuthorization.h"
#include "platform/social/OrvaneSocial.h"
#include <fmt/format.h>

using engine::Value;

// Puts the same prefix before this part's log lines, so they can be told apart from those of the
// leaderboards and the games service.
static void Note(const std::string& line) { OrvaneCore::Log("OrvaneSocial[SocialNetwork]: " + line); }

// Gives no value for anything that isn't text, so a missing field or a number isn't mistaken for
// an empty string.
static std::optional<std::string> TextOf(const Value& value) { return value.IsText() ? std::optional(value.ToText()) : std::nullopt; }

// Its client

void OrvaneSocial::SetupSocialNetwork()
{
    ISocialNetwork& network = ISocialNetwork::Current();
    if (m_eProvidersActive & k_eSocialNetwork && !network.IsInitialised())
        network.Initialise({this, &OrvaneSocial::SNInitComplete}, {this, &OrvaneSocial::SNHideEngine});
}

void OrvaneSocial::SNInitComplete()
{
    Note("SN.Init completed");
    // Where the platform asks for tracking permission, tracking is turned off before the app is
    // activated.
    if (OrvanePlatform::AppTrackingAuthorization::IsAppTrackingPermissionRequired()) SetAdvertiserTrackingEnabled(false);
    ISocialNetwork::Current().ActivateApp();
    // A session left from an earlier run goes straight on to fetching the profile, without a call
    // to SNLogIn.
    if (ISocialNetwork::Current().IsLoggedIn()) SNLoginSucceeded();
}

// The web view covers the game, so its coming and going is passed on to the game as a change of
// focus.
void OrvaneSocial::SNHideEngine(bool bIsGameShown)
{
    Note(std::string("SocialNetwork is ") + (bIsGameShown ? "removing" : "showing") + " web view.");
    OrvaneCore::GlobalBroadcastMessage("OnApplicationFocus", bIsGameShown);
}

// Activates the app again after a pause. If the client isn't initialised yet, it is started with
// the same callbacks as in SetupSocialNetwork, and SNInitComplete does the activating.
void OrvaneSocial::SNResume()
{
    ISocialNetwork& network = ISocialNetwork::Current();
    if (network.IsInitialised())
        network.ActivateApp();
    else
        network.Initialise({this, &OrvaneSocial::SNInitComplete}, {this, &OrvaneSocial::SNHideEngine});
}

void OrvaneSocial::SetAdvertiserTrackingEnabled(bool enable) { ISocialNetwork::Current().SetAdvertiserTracking(enable); }

// Turning it off sends an empty list of options, which replaces the "LDU" one.
void OrvaneSocial::EnableLDU(bool enable)
{
    ISocialNetwork::Current().SetDataProcessingOptions(enable ? std::vector<std::string>{"LDU"} : std::vector<std::string>{});
}

void OrvaneSocial::OnCCPADecision(OrvanePlatform::CCPAConsent::CCPADecision decision)
{
    EnableLDU(decision == OrvanePlatform::CCPAConsent::CCPADecision::LimitedDataUse);
}

// Signing in: it counts once the player's profile has come

bool OrvaneSocial::SNIsLoggedIn() const { return m_eProvidersActive & k_eSocialNetwork && ISocialNetwork::Current().IsLoggedIn(); }

// Does nothing if the provider is inactive or a session exists. The outcome comes to SNOnLogIn.
void OrvaneSocial::SNLogIn()
{
    if (!(m_eProvidersActive & k_eSocialNetwork) || SNIsLoggedIn()) return;
    Note("Logging in...");
    ISocialNetwork::Current().LogIn(m_sSocialNetworkBasicPermissions, {this, &OrvaneSocial::SNOnLogIn});
}

// Success isn't announced here: NetworkLogInSuccess waits for the profile. A failure is announced
// at once.
void OrvaneSocial::SNOnLogIn(const std::string& error)
{
    if (error.empty()) return SNLoginSucceeded();
    Note("Login failed, error: " + error);
    (*NetworkLogInFail)(k_eSocialNetwork);
}

std::string OrvaneSocial::SNUserFields() const
{
    return fmt::format("id,name,gender,locale,picture.width({}).height({})", m_sSocialNetworkUserPictureWidth,
                       m_sSocialNetworkUserPictureHeight);
}

// Reached both from a finished sign-in and from a session found at start. The flag lets only the
// first of them ask for the profile, until SNLogOut clears it.
void OrvaneSocial::SNLoginSucceeded()
{
    if (std::exchange(m_bSNUserMeDataRequested, true))
        return Note("Logged in, user me data already requested, so not requesting it again.");
    SetupUserData_ClassicMode();
}

void OrvaneSocial::SetupUserData_ClassicMode()
{
    Note("Logged in, requesting user's me data...");
    SNRequestUserMeData({this, &OrvaneSocial::SNOnUserMeData});
}

// Wraps a callback that wants parsed data so that the client can call it with text. After an error
// or an empty answer it gets a null value, so receivers can test for that.
static ISocialNetwork::Answer Parsed(const OrvaneSocial::SNAnswer& onComplete)
{
    return [onComplete](const std::string& error, const std::string& answer) {
        onComplete(error, error.empty() && !answer.empty() ? engine::ReadJson(answer) : Value());
    };
}

// Asks for the player and the friends in one request, with the same fields for both. Friends also
// get "installed", which SNOnUserMeData filters by.
void OrvaneSocial::SNRequestUserMeData(const SNAnswer& onComplete)
{
    const std::string fields = SNUserFields();
    ISocialNetwork::Current().Read("me?fields=" + fields + ",friends.fields(" + fields + ",installed)", Parsed(onComplete));
}

void OrvaneSocial::SNRequestLatestPermissions(const SNAnswer& onComplete)
{
    ISocialNetwork::Current().Read("/me/permissions", Parsed(onComplete));
}

std::optional<std::string> OrvaneSocial::SNAccessToken() const { return ISocialNetwork::Current().AccessToken(); }

// Completes the sign-in: it stores the player's id, fills in the user, gathers the friends and
// announces success. Asking for publish permissions comes last and leads on to the scores.
void OrvaneSocial::SNOnUserMeData(const std::string& error, const Value& data)
{
    if (!error.empty() || data.IsNull()) {
        OrvaneCore::LogError("OrvaneSocial[SocialNetwork]: ERROR receiving user me data: " + error);
        (*NetworkLogInFail)(k_eSocialNetwork);
        // Logging out also clears the request flag, so a later sign-in can ask for the profile
        // again. Listeners hear the failure first and then the logout.
        return SNLogOut();
    }
    // A known player id means the profile was already handled. Going on would announce the sign-in
    // twice.
    if (m_sSNPlayerUserID) return Note("Duplicate user me data received (" + m_playerUser->m_sName + " so ignoring it.");
    if (!data.IsObject()) return;
    m_sSNPlayerUserID = TextOf(data["id"]);
    SNSetupUser(m_playerUser, data);
    m_sPlayerAlias = m_playerUser->m_sName;
    SNRequestUserPictures();
    Note("User me data received (" + m_playerUser->m_sName);
    if (const Value friends = data["friends"]["data"]; friends.IsList()) {
        // Starts an empty list even if no friend passes the filter below, so "no friends" differs
        // from "not known", which is no list at all.
        m_snPlayerFriends.emplace();
        for (const Value& one : friends.Items()) {
            // Keeps only friends who have the game too. Lower-casing makes "True" and "true" count
            // alike.
            if (!one.IsObject() || engine::LowerCase(one["installed"].ToText()) != "true") continue;
            if (m_bSocialNetworkLogging) Note("adding friend: " + one["name"].ToText());
            m_snPlayerFriends->push_back(one);
        }
    }
    (*NetworkLogInSuccess)(k_eSocialNetwork);
    SNRequestPublishPermissions();
}

// Uses the profile that the client already holds, so no request is made for it. Unlike
// SNOnUserMeData, it gathers no friends and asks for no publish permissions.
void OrvaneSocial::SetupUserData_LimitedMode()
{
    Note("Logged in, requesting user's limited profile data...");
    if (const auto profile = ISocialNetwork::Current().CurrentProfile()) {
        SNSetupUser(m_playerUser, profile);
        m_sSNPlayerUserID = profile->m_id;
        m_sPlayerAlias = m_playerUser->m_sName;
        SNRequestUserPictures();
    }
    (*NetworkLogInSuccess)(k_eSocialNetwork);
}

// Clears what belongs to the session: the request flag, the player's id and the friends. Users and
// listed scores stay. Without the id, PostScore no longer sends to the social network.
void OrvaneSocial::SNLogOut()
{
    if (!(m_eProvidersActive & k_eSocialNetwork)) return;
    Note("Logged out.");
    ISocialNetwork::Current().LogOut();
    m_bSNUserMeDataRequested = false;
    m_sSNPlayerUserID.reset();
    m_snPlayerFriends.reset();
    (*NetworkLogOut)(k_eSocialNetwork);
}

// Friends and users

std::optional<std::string> OrvaneSocial::SNFriendID(int nFriendIndex) const
{
    const bool isKnown =
        m_eProvidersActive & k_eSocialNetwork && m_snPlayerFriends && nFriendIndex >= 0 && size_t(nFriendIndex) < m_snPlayerFriends->size();
    return isKnown ? TextOf((*m_snPlayerFriends)[size_t(nFriendIndex)]["id"]) : std::nullopt;
}

// Returns a null value if the id isn't among the friends. SNGetAddUserFriend tests for this, so it
// won't create a user for a stranger.
Value OrvaneSocial::SNGetFriendHash(std::string_view id) const
{
    if (m_snPlayerFriends)
        for (const Value& one : *m_snPlayerFriends)
            if (TextOf(one["id"]) == id) return one;
    return {};
}

OrvaneSocial::UserPtr OrvaneSocial::SNGetAddUserFriend(std::string_view id)
{
    const Value record = SNGetFriendHash(id);
    return record.IsObject() ? SNGetAddUser(record) : nullptr;
}

OrvaneSocial::UserPtr OrvaneSocial::SNGetUser(std::string_view id) const
{
    for (const UserPtr& user : m_users)
        if (user->m_eProvider & k_eSocialNetwork && user->SocialNetworkID() == id) return user;
    return nullptr;
}

// Finds users known only from elsewhere. Those who have a social network identity are left out, so
// two of its users who share a name aren't merged.
OrvaneSocial::UserPtr OrvaneSocial::SNGetNonSNUser(std::string_view name) const
{
    for (const UserPtr& user : m_users)
        if (!(user->m_eProvider & k_eSocialNetwork) && user->m_sName == name) return user;
    return nullptr;
}

// Who is known by that name from elsewhere is taken for the same.
OrvaneSocial::UserPtr OrvaneSocial::SNGetAddUser(const Value& record)
{
    // The id is tried first, and a user found by it is returned as is: the newer record is not
    // copied in.
    if (UserPtr user = SNGetUser(record["id"].ToText())) return user;
    UserPtr user = SNGetNonSNUser(record["name"].ToText());
    if (!user) {
        user = std::make_shared<User>();
        AddUser(user);
    }
    SNSetupUser(user, record);
    return user;
}

// Copies a record into a user. The record itself is kept too, since SNRequestUserPictures takes
// the picture's address from it later.
bool OrvaneSocial::SNSetupUser(const UserPtr& user, const Value& record)
{
    if (!user || !record.IsObject()) return false;
    user->m_snUserHash = record;
    user->m_eProvider |= k_eSocialNetwork;
    // Replaces a name that came from another provider. SetupUser_GamesService in turn leaves this
    // one alone.
    if (record.Contains("name")) user->m_sName = record["name"].ToText();
    using enum ESocialUserGender;
    const std::optional<std::string> gender = TextOf(record["gender"]);
    user->m_eGender = !gender ? k_eUnknown : *gender == "female" ? k_eFemale : k_eMale;
    if (m_bSocialNetworkLogging) Note("Adding social network data for user: " + user->m_sName);
    // A field missing from the record keeps its old value. One that is there but isn't text is
    // emptied.
    const auto read = [&](const char* key, std::string& field) {
        if (record.Contains(key)) field = TextOf(record[key]).value_or("");
    };
    read("locale", user->m_sLocale);
    read("birthday", user->m_sBirthday);
    read("email", user->m_sEmail);
    const Value ages = record["age_range"];
    // Both ends must be present, or the range stays as it was. Each is held between 0 and 200, so
    // 250 becomes 200, and an end that isn't a number is skipped.
    if (!ages["min"].IsNull() && !ages["max"].IsNull()) {
        if (const auto age = engine::ParseInteger(ages["min"].ToText())) user->m_nAgeRangeMin = int(std::clamp<int64_t>(*age, 0, 200));
        if (const auto age = engine::ParseInteger(ages["max"].ToText())) user->m_nAgeRangeMax = int(std::clamp<int64_t>(*age, 0, 200));
    }
    return true;
}

bool OrvaneSocial::SNSetupUser(const UserPtr& user, const std::optional<ISocialNetwork::Profile>& profile)
{
    if (!profile) return false;
    // Nested the way the network's own records are, so that SNRequestUserPictures finds the
    // address under picture, data and url in either case.
    const Value picture = Value::NewObject({{"data", Value::NewObject({{"url", profile->m_imageUrl}})}});
    return SNSetupUser(
        user, Value::NewObject({{"name", profile->m_name}, {"email", profile->m_email}, {"id", profile->m_id}, {"picture", picture}}));
}

// Pictures: Update collects what has come

bool OrvaneSocial::SNRequestUserPictures()
{
    if (!m_bSocialNetworkDownloadUserPictures) return false;
    for (const UserPtr& user : m_users) {
        // A picture already there or a request under way is skipped, so this can be called after
        // each new batch of users without loading anything twice.
        if (!(user->m_eProvider & k_eSocialNetwork) || user->m_snProfilePicture || user->m_snProfilePictureRequest) continue;
        const std::optional<std::string> address = TextOf(user->m_snUserHash["picture"]["data"]["url"]);
        if (!address) continue;
        if (m_bSocialNetworkLogging) Note("Requesting profile picture data for user:" + user->m_sName + " at url:" + *address);
        user->m_snProfilePictureRequest = engine::HttpClient::Current().Send({.url = *address});
    }
    return true;
}

// Fetches one picture by id, with the test user's id standing in for an empty one. Without a host
// the action gets null before this method returns; otherwise it is called later.
void OrvaneSocial::FetchSocialNetworkProfilePic(const std::string& socialNetworkId, const PictureAction& action)
{
    const bool isPlain = engine::Picture::Instance().GetQuality().m_textureLimit > 0;
    // These sizes are shared: SNUserFields uses them as well, so later profile and score requests
    // ask for pictures of this size too.
    m_sSocialNetworkUserPictureWidth = m_sSocialNetworkUserPictureHeight = isPlain ? 64 : 128;
    if (m_sSocialNetworkHost.empty()) return action(nullptr);
    const std::string id = ZT::UrlEncode(socialNetworkId.empty() ? m_sSocialNetworkTestUserId : socialNetworkId);
    StartTask(FetchPicture(fmt::format("{}/v4.0/{}/picture?type=square&height={}&width={}", m_sSocialNetworkHost, id,
                                       m_sSocialNetworkUserPictureHeight, m_sSocialNetworkUserPictureWidth),
                           action));
}

// The address and the action are taken by value because the task outlives the call that started
// it. References would point to things already gone after the first wait.
engine::Task OrvaneSocial::FetchPicture(std::string address, PictureAction action)
{
    const auto exchange = engine::HttpClient::Current().Send({.url = address});
    co_await engine::Until([&] { return exchange->IsDone(); });
    const std::string& bytes = exchange->Body();
    // The action is called either way, with null if the transfer failed, so the caller needn't
    // wait for a second signal.
    action(exchange->Error().empty() ? engine::Texture::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}) : nullptr);
}

// Permissions

void OrvaneSocial::SNArePermissionsGranted(const std::vector<std::string>& permissions, const PermissionAction& onResult)
{
    if (permissions.empty()) return onResult(true);
    SNRequestLatestPermissions([permissions, onResult](const std::string&, const Value& answer) {
        std::vector<std::string> pending = permissions;
        for (const Value& one : answer["data"].Items())
            if (one["status"].ToText() == "granted") std::erase(pending, one["permission"].ToText());
        onResult(pending.empty());
    });
}

// Looks at the permissions listed for the current token and answers at once.
// SNArePermissionsGranted asks the network instead.
bool OrvaneSocial::DoesCurrentSNAccessTokenHavePermissions(std::string_view permission) const
{
    return std::ranges::count(ISocialNetwork::Current().TokenPermissions(), permission) > 0;
}

bool OrvaneSocial::DoesCurrentSNAccessTokenHaveAllRequiredPermissions() const
{
    return std::ranges::all_of(m_sSocialNetworkBasicPermissions,
                               [this](const std::string& one) { return DoesCurrentSNAccessTokenHavePermissions(one); });
}

// If the permission is missing, the sign-in is run again with the basic permissions. It ends in
// SNOnReauthorised and not SNOnLogIn, so the profile isn't requested a second time.
void OrvaneSocial::SNRequestFriendsPermissions()
{
    SNArePermissionsGranted({"user_friends"}, {this, [this](bool isGranted) {
                                                   if (isGranted) return Note("Friends permissions already granted.");
                                                   ISocialNetwork::Current().LogIn(m_sSocialNetworkBasicPermissions,
                                                                                   {this, &OrvaneSocial::SNOnReauthorised});
                                               }});
}

// Both outcomes lead to RequestScores: directly if the permissions are there, or through
// SNOnReauthorised once the player has answered.
void OrvaneSocial::SNRequestPublishPermissions()
{
    SNArePermissionsGranted(m_sSocialNetworkPublishPermissions,
                            {this, [this](bool isGranted) {
                                 if (!isGranted)
                                     return ISocialNetwork::Current().LogInToPublish(m_sSocialNetworkPublishPermissions,
                                                                                     {this, &OrvaneSocial::SNOnReauthorised});
                                 Note("Publish permissions already granted.");
                                 RequestScores(k_eSocialNetwork);
                             }});
}

void OrvaneSocial::SNOnReauthorised(const std::string& error)
{
    Note(error.empty() ? "Publish permissions granted."
                       : "Publish permissions denied. Error: " + error +
                             " Check your app isn't in Sandbox mode and a non-developer is trying to access it, or you are not auto-logged "
                             "in as a different user than is authorising in SocialNetwork.");
    // Scores are requested even after a refusal, since SNPostScore checks the publish permissions
    // itself before it writes.
    RequestScores(k_eSocialNetwork);
}
