// Which services are switched on, signing in and out, and the users.
#include "platform/social/OrvaneSocial.h"
#include "engine/core/Describe.h"
#include "engine/core/Scratch.h"
#include "engine/net/HttpClient.h"
#include "engine/picture/Texture.h"
#include "platform/clients/INativeDialogs.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

using engine::Texture, OrvanePlatform::CCPAConsent;

// Turns the three switches into one set, then starts everything or, with auto init off, makes just
// the users and boards, so that the player's record exists before someone calls Init.
void OrvaneSocial::Awake()
{
    // The network and sharing without the games service give 2 | 64 = 66.
    m_eProvidersActive = (m_bSocialNetworkActive ? k_eSocialNetwork : k_eNone) | (m_bShareActive ? k_eShare : k_eNone) |
                         (m_bGamesServiceActive ? k_eGamesService : k_eNone);
    OrvaneCore::Log(fmt::format("OrvaneSocial: providers active = {}", m_eProvidersActive));
    if (m_bAutoInit) return Init();
    SetupUsers();
    SetupLeaderboards();
}

void OrvaneSocial::SetupLeaderboards()
{
    m_leaderboards.clear();
    // Init may follow an Awake that has already subscribed. Without the removal, each change of
    // users would merge the scores twice.
    NewUserData->Remove(this, &OrvaneSocial::MergeUserScores);
    NewUserData->Add(this, &OrvaneSocial::MergeUserScores);
}

// May run again: users and boards then start afresh, and boards added before have to be added
// again. The consent part runs only while there is no handler yet.
void OrvaneSocial::Init()
{
    OrvaneCore::Log("OrvaneSocial: Init");
    SetupSocialNetwork();
    SetupGamesService();
    SetupUsers();
    SetupLeaderboards();
    if (m_ccpaConsentHandler) return;
    m_ccpaConsentHandler = &Owner().Add<CCPAConsent>();
    // The event tells only of decisions made from now on, so an earlier one has to be read here.
    if (m_ccpaConsentHandler->HasCCPADecision()) OnCCPADecision(m_ccpaConsentHandler->UserCCPADecision());
    m_ccpaConsentHandler->CCPAConsentUpdated.Add(this, &OrvaneSocial::OnCCPADecision);
}

// The number counter isn't reset, so after a second call the player's new record has another
// m_nOrvaneUserID, and the old record is no longer listed.
void OrvaneSocial::SetupUsers()
{
    m_users.clear();
    m_playerUser = GetAddUser(k_sDefaultPlayerAlias);
    if (!m_defaultProfilePicture) m_defaultProfilePicture = engine::Assets::Load<Texture>("defaultuser");
}

// The silent flag reaches the games service alone. Who is signed in there already goes through the
// handling of a successful sign-in again.
void OrvaneSocial::LogIn(int eProviders, bool bSilentLogInOnly)
{
    eProviders &= m_eProvidersActive;
    if (eProviders & k_eSocialNetwork) SNLogIn();
    if (!(eProviders & k_eGamesService)) return;
    if (IsLoggedIn_GamesService())
        OnAuthenticate_GamesService(true);
    else
        LogIn_GamesService(bSilentLogInOnly);
}

// The data goes before the sign-out, so listeners to NewLeaderboardData and NewUserData run while
// the services are still signed in.
void OrvaneSocial::LogOut(int eProviders)
{
    eProviders &= m_eProvidersActive;
    RemoveScores(eProviders);
    RemoveUsers(eProviders);
    if (eProviders & k_eSocialNetwork) SNLogOut();
    if (eProviders & k_eGamesService) LogOut_GamesService();
}

// A service counts when it is signed in and the player's record carries its bit. Asked for 2 | 32
// = 34 with both signed in but only 2 in the record, 34 & 2 = 2 differs from 34, so the answer is
// false.
bool OrvaneSocial::IsLoggedIn(int eProviders) const
{
    int signedIn = k_eNone;
    if (eProviders & k_eSocialNetwork && SNIsLoggedIn()) signedIn |= k_eSocialNetwork;
    if (eProviders & m_eProvidersActive & k_eGamesService && IsLoggedIn_GamesService()) signedIn |= k_eGamesService;
    return m_playerUser && (signedIn & m_playerUser->m_eProvider) == eProviders;
}

int OrvaneSocial::NumFriends(int eProviders) const
{
    return eProviders & m_eProvidersActive & k_eSocialNetwork && m_snPlayerFriends ? SNNumFriends() : -1;
}

// The network goes first: when it is asked for and switched on, its answer stands even if it has
// no token, and the games service isn't tried.
std::optional<std::string> OrvaneSocial::AccessToken(int eProviders) const
{
    eProviders &= m_eProvidersActive;
    if (eProviders & k_eSocialNetwork) return SNAccessToken();
    return eProviders & k_eGamesService ? m_sGamesServiceAuthCode : std::nullopt;
}

void OrvaneSocial::OpenReviewPage() { INativeDialogs::Current().OpenReviewPage(); }

// A picture still on its way is passed over, so the result can change after a later Update.
// Without an instance of OrvaneSocial there is no common picture either, and callers get null.
std::shared_ptr<Texture> OrvaneSocial::User::ProfilePicture() const
{
    if (m_eProvider & k_eSocialNetwork && m_snProfilePicture) return m_snProfilePicture;
    if (m_eProvider & k_eGamesService && m_gamesServiceUserProfile && m_gamesServiceUserProfile->m_image)
        return m_gamesServiceUserProfile->m_image;
    const auto social = OrvaneSocial::Get();
    return social ? social->m_defaultProfilePicture : nullptr;
}

std::optional<std::string> OrvaneSocial::User::SocialId(int eProviders) const
{
    if (eProviders & m_eProvider & k_eSocialNetwork) return SocialNetworkID();
    return m_eProvider & k_eGamesService && !(m_eProvider & k_eGameCenter) ? GamesServiceID() : std::nullopt;
}

std::optional<std::string> OrvaneSocial::User::SocialNetworkID() const
{
    // An id that is missing or isn't text counts as none; it isn't converted.
    const engine::Value& id = m_snUserHash["id"];
    return id.IsText() ? std::optional(id.ToText()) : std::nullopt;
}

std::optional<std::string> OrvaneSocial::User::GamesServiceID() const
{
    return m_gamesServiceUserProfile ? std::optional(m_gamesServiceUserProfile->m_id) : std::nullopt;
}

std::optional<std::string> OrvaneSocial::GetUserSocialId(const UserPtr& user, int eProviders) const
{
    return user ? user->SocialId(eProviders & m_eProvidersActive) : std::nullopt;
}

// Gives the first match from the front, so of two users with one name the one added earlier wins.
// Null when nobody fits.
template <class Test> static OrvaneSocial::UserPtr FindUser(const std::vector<OrvaneSocial::UserPtr>& users, Test test)
{
    const auto found = std::ranges::find_if(users, test);
    return found == users.end() ? nullptr : *found;
}

OrvaneSocial::UserPtr OrvaneSocial::GetUser(int nOrvaneID) const
{
    return FindUser(m_users, [&](const UserPtr& user) { return user->m_nOrvaneUserID == nOrvaneID; });
}

OrvaneSocial::UserPtr OrvaneSocial::GetUser(std::string_view sUserName) const
{
    return FindUser(m_users, [&](const UserPtr& user) { return user->m_sName == sUserName; });
}

// Overwrites the number that the record had and doesn't look for duplicates: a record added twice
// is listed twice, with the second number in both places.
int OrvaneSocial::AddUser(UserPtr newUser)
{
    newUser->m_nOrvaneUserID = m_nNextOrvaneUserID++;
    m_users.push_back(newUser);
    return newUser->m_nOrvaneUserID;
}

OrvaneSocial::UserPtr OrvaneSocial::GetAddUser(const std::string& sUserName)
{
    if (UserPtr user = GetUser(sUserName)) return user;
    // The new record has no service bit. Unless one is set, the next RemoveUsers takes it out
    // again, except for the player.
    auto user = std::make_shared<User>();
    user->m_sName = sUserName;
    AddUser(user);
    return user;
}

void OrvaneSocial::RequestUserData(const std::vector<std::string>& uniqueUserIDs, int eProviders)
{
    if (eProviders & m_eProvidersActive & k_eGamesService) RequestUserData_GamesService(uniqueUserIDs);
}

// The copy is needed because the argument may refer to an element of m_users itself, which erase
// overwrites while it shifts the others. Scores of the user stay.
void OrvaneSocial::RemoveUser(const UserPtr& user) { std::erase(m_users, UserPtr(user)); }

void OrvaneSocial::RemoveUsers(int eProviders)
{
    eProviders &= m_eProvidersActive;
    // Collected first, since erasing from m_users inside the loop over it would invalidate the
    // loop's iterator.
    std::vector<UserPtr> unknown;
    for (const UserPtr& user : m_users) {
        // Only bits that the user has are stripped. With 2 asked for, a user with 2 | 32 = 34
        // keeps 32 and stays; one with 2 alone ends at 0 and goes, unless it is the player.
        const int stripped = eProviders & user->m_eProvider & (k_eSocialNetwork | k_eGamesService);
        if (stripped & k_eSocialNetwork) {
            user->m_snUserHash = {};
            // Without this, Update would put the picture back once the request is done.
            user->m_snProfilePictureRequest = nullptr;
            user->m_snProfilePicture = nullptr;
        }
        if (stripped & k_eGamesService) {
            user->m_gamesServiceUserProfile = nullptr;
            user->m_bGamesServiceIsWaitingForImage = false;
        }
        user->m_eProvider &= ~stripped;
        if (user->m_eProvider == k_eNone && user != m_playerUser) unknown.push_back(user);
    }
    for (const UserPtr& user : unknown) {
        // Scores name their user by number, so they go too; a board would otherwise hold a number
        // that GetUser can't find.
        RemoveScoresOfUser(user->m_nOrvaneUserID);
        RemoveUser(user);
    }
    OrvaneCore::Log(fmt::format("OrvaneSocial: Removed {} users.", unknown.size()));
    (*NewUserData)(eProviders);
}

// Polls for pictures that have arrived. ProfilePictureLoaded comes for each, NewUserData once at
// the end: a picture from either service in the same pass gives one event with 2 | 32 = 34.
void OrvaneSocial::Update()
{
    int changed = k_eNone;
    const engine::Scratch<UserPtr> users(m_users); // listeners may change them
    for (const UserPtr& user : users) {
        if (m_eProvidersActive & k_eSocialNetwork && user->m_snProfilePictureRequest && user->m_snProfilePictureRequest->IsDone()) {
            // This may refer to the request's own body, so the request is let go only after
            // decoding.
            const std::string& bytes = user->m_snProfilePictureRequest->Body();
            user->m_snProfilePicture = Texture::Decode({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            user->m_snProfilePictureRequest = nullptr;
            // Set even when decoding gave no picture, so NewUserData can come without
            // ProfilePictureLoaded.
            changed |= k_eSocialNetwork;
            if (user->m_snProfilePicture) {
                if (m_bSocialNetworkLogging)
                    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Profile picture received for user: " + user->m_sName);
                (*ProfilePictureLoaded)(user);
            }
        }
        if (m_eProvidersActive & k_eGamesService && user->m_bGamesServiceIsWaitingForImage && user->m_gamesServiceUserProfile) {
            // The profile is there but its picture isn't: the flag stays set and the next Update
            // looks again.
            if (!user->m_gamesServiceUserProfile->m_image) continue;
            user->m_bGamesServiceIsWaitingForImage = false;
            if (m_bGamesServiceLogging) OrvaneCore::Log("OrvaneSocial[GamesService]: Profile picture received for user: " + user->m_sName);
            changed |= k_eGamesService;
            (*ProfilePictureLoaded)(user);
        }
    }
    if (changed) (*NewUserData)(changed);
}

void OrvaneSocial::OnApplicationPause(bool paused)
{
    if (paused) return;
    ++m_resumes;
    SNResume();
}

// Boards stay, and so does their m_eProvider, which tells which services they belong to; only what
// the services told is stripped.
void OrvaneSocial::RemoveScores(int eProviders)
{
    eProviders &= m_eProvidersActive & (k_eSocialNetwork | k_eGamesService);
    for (auto& [name, board] : m_leaderboards) {
        const int stripped = eProviders & board.m_eProvider;
        if (!stripped) continue;
        for (const auto& score : board.m_scores) {
            // Has to look at the score's bits before the next line clears them.
            if (stripped & score->m_eProvider & k_eSocialNetwork) score->m_snScore = {};
            score->m_eProvider &= ~stripped;
        }
        // The player's score stays even with no service left, so m_playerUser must not be null
        // here. A score with 34 that loses 2 stays for the remaining 32.
        std::erase_if(board.m_scores, [&](const auto& score) {
            return score->m_eProvider == k_eNone && score->m_nOrvaneUserID != m_playerUser->m_nOrvaneUserID;
        });
        if (stripped & k_eSocialNetwork) board.m_snLeaderboard = {};
        if (stripped & k_eGamesService) board.m_isBoundToGamesService = false;
    }
    NewLeaderboardData(eProviders);
}

void OrvaneSocial::RemoveScoresOfUser(int nOrvaneUserID)
{
    for (auto& [name, board] : m_leaderboards)
        std::erase_if(board.m_scores, [&](const auto& score) { return score->m_nOrvaneUserID == nOrvaneUserID; });
}

// Statics of one source file are initialized from top to bottom, so the items are described before
// the class whose two lists hold them.
const bool OrvaneSocial::GamesServiceItem::g_described = engine::Describe<OrvaneSocial::GamesServiceItem>("OrvaneSocial.GamesServiceItem")
                                                             .Set<&OrvaneSocial::GamesServiceItem::m_sTitle>("title")
                                                             .Set<&OrvaneSocial::GamesServiceItem::m_nUniqueId>("id");
// The initializer of a static member has class scope, which is why it may name private settings.
const bool OrvaneSocial::g_described = engine::Describe<OrvaneSocial>("OrvaneSocial")
                                           .Set<&OrvaneSocial::m_bSocialNetworkActive>("social_network_active")
                                           .Set<&OrvaneSocial::m_bGamesServiceActive>("games_service_active")
                                           .Set<&OrvaneSocial::m_bShareActive>("share_active")
                                           .Set<&OrvaneSocial::m_bAutoInit>("auto_init")
                                           .Set<&OrvaneSocial::m_sSocialNetworkBasicPermissions>("social_network_permissions")
                                           .Set<&OrvaneSocial::m_sSocialNetworkPublishPermissions>("social_network_publishing")
                                           .Set<&OrvaneSocial::m_sSocialNetworkAppKey>("social_network_key")
                                           .Set<&OrvaneSocial::m_sSocialNetworkHost>("social_network_host")
                                           .Set<&OrvaneSocial::m_bSocialNetworkDownloadUserPictures>("social_network_pictures")
                                           .Set<&OrvaneSocial::m_sSocialNetworkUserPictureWidth>("social_network_picture_width")
                                           .Set<&OrvaneSocial::m_sSocialNetworkUserPictureHeight>("social_network_picture_height")
                                           .Set<&OrvaneSocial::m_sSocialNetworkTestUserId>("social_network_test_user")
                                           .Set<&OrvaneSocial::m_sPostAppURL>("post_link")
                                           .Set<&OrvaneSocial::m_nDefaultScoreToIndex>("default_scores")
                                           .Set<&OrvaneSocial::m_bSocialNetworkLogging>("social_network_logging")
                                           .Set<&OrvaneSocial::m_sGamesServiceID>("games_service_id")
                                           .Set<&OrvaneSocial::m_sGamesServiceAuthScopes>("games_service_scopes")
                                           .Set<&OrvaneSocial::m_bGamesServiceDownloadProfilePictures>("games_service_pictures")
                                           .Set<&OrvaneSocial::m_bGamesServiceLogging>("games_service_logging")
                                           .Set<&OrvaneSocial::m_gamesServiceAchievementIds>("achievement")
                                           .Set<&OrvaneSocial::m_gamesServiceLeaderboardIds>("leaderboard")
                                           .Set<&OrvaneSocial::m_bLeaderboardLogging>("leaderboard_logging")
                                           .Set<&OrvaneSocial::m_bUseLeaderboards>("use_leaderboards")
                                           .Set<&OrvaneSocial::m_bLeaderboardsAvailable>("leaderboards_available")
                                           .Set<&OrvaneSocial::m_bUseAchievements>("use_achievements")
                                           .Set<&OrvaneSocial::m_bAchievementsAvailable>("achievements_available")
                                           .Set<&OrvaneSocial::m_defaultProfilePicture>("default_picture");
