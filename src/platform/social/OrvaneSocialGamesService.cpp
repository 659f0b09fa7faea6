// The games service's part: signing in, what it knows of users, and what it is told.
#include "engine/picture/Texture.h"
#include "engine/storage/Preferences.h"
#include "platform/core/OrvaneCore.h"
#include "platform/social/OrvaneSocial.h"
#include <fmt/format.h>

// Signs the player in to the games service, ties service profiles to the game's users, and passes
// scores and achievements on. SetupGamesService comes first: it sets the provider bit that marks
// the service as active and fills the title-to-id maps for leaderboards and achievements. Sign-in
// then runs from LogIn_GamesService to the OnAuthenticate_GamesService callback, which fills in
// the player's user and raises the events. Profiles asked for by id arrive through
// OnUsers_GamesService, and both paths meet in SetupUser_GamesService, which also asks for the
// picture.
static constexpr const char* AUTHENTICATED = "AuthenticatedGamesService";

static void Note(const std::string& line) { OrvaneCore::Log("OrvaneSocial[GamesService] - " + line); }

void OrvaneSocial::SetupGamesService()
{
    if (!m_bGamesServiceActive) return;
    // Callers elsewhere mask their providers with this value, so the early return above also keeps
    // later games service requests from getting through those masks.
    m_eProvidersActive |= k_eGamesService;
    if (m_sGamesServiceAuthScopes.empty())
        OrvaneCore::LogWarning("OrvaneSocial[GamesService] - No auth scopes specified. Will fallback to games_lite.");
    for (const std::string& scope : m_sGamesServiceAuthScopes) Note("Adding auth scope: " + scope);
    IGamesService::Current().Activate(
        {.m_scopes = m_sGamesServiceAuthScopes, .m_requestsServerAuthCode = true, .m_isLogging = m_bGamesServiceLogging});
    BuildIds(m_gamesServiceAchievementsMap, m_gamesServiceAchievementIds, "achievement");
    BuildIds(m_gamesServiceLeaderboardMap, m_gamesServiceLeaderboardIds, "leaderboard");
}

// Starts from an empty map, so running setup again leaves no old titles behind. An item needs both
// a title and an id. Of two items with the same title the first wins, because emplace doesn't
// overwrite. A rejected item is logged and the rest still go in.
void OrvaneSocial::BuildIds(Ids& ids, const std::vector<GamesServiceItem>& items, std::string_view kind)
{
    ids.clear();
    for (const GamesServiceItem& item : items) {
        if (item.m_sTitle.empty() || item.m_nUniqueId.empty())
            Note(fmt::format("Could not add a games service {} because either the title or unique ID are empty/null.", kind));
        else if (!ids.emplace(item.m_sTitle, item.m_nUniqueId).second)
            Note(fmt::format("Could not add a games service {0} because there is already one with the same key in the {0}s map.", kind));
    }
}

bool OrvaneSocial::IsLoggedIn_GamesService() const { return IGamesService::Current().IsAuthenticated(); }

void OrvaneSocial::LogIn_GamesService(bool bSilentLogInOnly)
{
    if (!m_bGamesServiceActive) return;
    Note(std::string("Logging in ") + (bSilentLogInOnly ? "(silently)" : "") + "...");
    IGamesService::Current().Authenticate(bSilentLogInOnly, {this, &OrvaneSocial::OnAuthenticate_GamesService});
}

// The answer to LogIn_GamesService. Listeners hear either NetworkLogInFail alone, or NewUserData
// (if the service confirms the player) and then NetworkLogInSuccess, so the player's name is in
// place before success is announced.
void OrvaneSocial::OnAuthenticate_GamesService(bool authenticated)
{
    Note(std::string("auth callback, user logged in = ") + (authenticated ? "True" : "False"));
    // Kept across runs as 1 or -1, so a refused sign-in leaves a mark of its own and not a zero.
    engine::Preferences::Current().SetInt(AUTHENTICATED, authenticated ? 1 : -1);
    if (!authenticated) return (*NetworkLogInFail)(k_eGamesService);

    IGamesService& service = IGamesService::Current();
    const auto localUser = service.LocalUser();
    if (service.IsAuthenticated()) {
        SetupUser_GamesService(m_playerUser, localUser);
        m_sPlayerAlias = m_playerUser->m_sName;
        OrvaneCore::Log("OrvaneSocial[GamesService]: Local user set up " + m_playerUser->m_sName);
        (*NewUserData)(k_eGamesService);
    }
    OrvaneCore::Log("[GamesService] User Id: " + (localUser ? localUser->m_id : ""));
    m_sGamesServiceAuthCode = service.ServerAuthCode();
    // A missing code is logged but doesn't undo the sign-in: success is still announced below.
    if (m_sGamesServiceAuthCode->empty()) OrvaneCore::LogError("[GamesService] No GamesServiceAuthCode received!");
    (*NetworkLogInSuccess)(k_eGamesService);
}

void OrvaneSocial::LogOut_GamesService()
{
    Note("Logging out...");
    IGamesService::Current().SignOut();
    (*NetworkLogOut)(k_eGamesService);
}

// Adds a service profile to a user who may already be known from elsewhere. Returns false and
// changes nothing if either one is null.
bool OrvaneSocial::SetupUser_GamesService(const UserPtr& user, std::shared_ptr<IGamesService::Profile> profile)
{
    if (!user || !profile) return false;
    // Who was named by the social network keeps that name.
    if (!(user->m_eProvider & ~k_eGamesService) || user->m_sName.empty()) user->m_sName = profile->m_userName;
    // Must follow the name check above, which looks at the providers the user had before.
    user->m_eProvider |= k_eGamesService;
    user->m_gamesServiceUserProfile = std::move(profile);
    RequestUserPicture_GamesService(user);
    return true;
}

// Asks for a picture only if downloads are on, the profile has an address and no image is there
// yet. False means that nothing was requested, which needn't be an error.
bool OrvaneSocial::RequestUserPicture_GamesService(const UserPtr& user)
{
    const auto profile = user->m_gamesServiceUserProfile;
    if (!m_bGamesServiceDownloadProfilePictures || !profile || profile->m_image || profile->m_avatarUrl.empty()) return false;
    if (m_bGamesServiceLogging)
        OrvaneCore::Log(fmt::format("OrvaneSocial[GamesService]: Requesting profile picture data for user:{} at url:{}", user->m_sName,
                                    profile->m_avatarUrl));
    user->m_bGamesServiceIsWaitingForImage = true;
    IGamesService::Current().RequestImage(*profile);
    return true;
}

// Unlike SetupUser_GamesService, this takes the profile's name even for a user known from the
// social network. The profile must not be null, as its name is read at once.
OrvaneSocial::UserPtr OrvaneSocial::GetAddUser_GamesService(std::shared_ptr<IGamesService::Profile> profile)
{
    UserPtr user = GetAddUser(profile->m_userName);
    user->m_eProvider |= k_eGamesService;
    user->m_sName = profile->m_userName;
    user->m_gamesServiceUserProfile = std::move(profile);
    RequestUserPicture_GamesService(user);
    return user;
}

OrvaneSocial::UserPtr OrvaneSocial::GetUser_GamesService(std::string_view id) const
{
    // The id lives in the profile, so a user whose profile is not set is passed over even if the
    // provider bit is on.
    for (const UserPtr& user : m_users)
        if (user->m_eProvider & k_eGamesService && user->m_gamesServiceUserProfile && user->m_gamesServiceUserProfile->m_id == id)
            return user;
    return nullptr;
}

OrvaneSocial::UserPtr OrvaneSocial::GetNonGamesServiceUser(std::string_view sUserName) const
{
    for (const UserPtr& user : m_users)
        if (!(user->m_eProvider & k_eGamesService) && user->m_sName == sUserName) return user;
    return nullptr;
}

// Returns whether a request was sent, not whether it succeeded. The profiles come later, in
// OnUsers_GamesService.
bool OrvaneSocial::RequestUserData_GamesService(const std::vector<std::string>& ids)
{
    if (ids.empty()) return false;
    IGamesService::Current().LoadUsers(ids, {this, &OrvaneSocial::OnUsers_GamesService});
    return true;
}

void OrvaneSocial::OnUsers_GamesService(const std::optional<IGamesService::Profiles>& profiles)
{
    // No value means the load failed, and listeners aren't told. An empty list does count as an
    // answer and still raises NewUserData.
    if (!profiles) return;
    Note(fmt::format("User data received for {} users.", profiles->size()));
    for (const auto& profile : *profiles) SetupUser_GamesService(GetAddUser(profile->m_userName), profile);
    (*NewUserData)(k_eGamesService);
}

// Works on the board that AddLeaderboard has just stored. A name missing from the id map loses the
// games service bit, so PostScore will skip this provider for it, while the board itself stays
// usable.
void OrvaneSocial::AddLeaderboard_GamesService(const std::string& name, Leaderboard& leaderboard)
{
    if (!m_gamesServiceLeaderboardMap.contains(name)) {
        Note("WARNING Disabling GamesService support on leaderboard " + name +
             " as not in the GamesService leaderboard id list on the OrvaneSocial template.");
        leaderboard.m_eProvider &= ~k_eGamesService;
        return;
    }
    leaderboard.m_isBoundToGamesService = !m_sGamesServiceID.empty();
}

// Turns a stored score into the unit that is posted. Fixed-point scores lose their decimals by
// integer division, so 1234 with two decimals becomes 12. Times become milliseconds: 2 minutes
// give 120000, 2 seconds give 2000, and 250 hundredths give 2500.
int64_t OrvaneSocial::ScoreForGamesService(int64_t score, EScoreFormatType format)
{
    switch (format) {
    case EScoreFormatType::k_eInteger:
    case EScoreFormatType::k_eMoneyWhole:
    case EScoreFormatType::k_eMoney2DP: break;
    case EScoreFormatType::k_eFixedPoint1DP: return score / 10;
    case EScoreFormatType::k_eFixedPoint2DP: return score / 100;
    case EScoreFormatType::k_eFixedPoint3DP: return score / 1000;
    case EScoreFormatType::k_eElapsedTimeMin: return score * 60000; // to milliseconds
    case EScoreFormatType::k_eElapsedTimeSec: return score * 1000;
    case EScoreFormatType::k_eElapsedTimeHun: return score * 10;
    }
    return score;
}

// Needs the name in both maps: one gives the service's id, the other the format that decides the
// conversion. A score sent while signed out is dropped here, not queued.
void OrvaneSocial::PostScore_GamesService(const std::string& name, int64_t score)
{
    if (!IsLoggedIn(k_eGamesService)) return;
    const auto id = m_gamesServiceLeaderboardMap.find(name);
    const auto board = m_leaderboards.find(name);
    if (id == m_gamesServiceLeaderboardMap.end() || board == m_leaderboards.end()) return Note(" Unable to find leaderboard " + name);
    const int64_t converted = ScoreForGamesService(score, board->second.m_eScoreFormat);
    if (m_bLeaderboardLogging) Note(fmt::format("posting converted score {} to {}", converted, id->second));
    IGamesService::Current().ReportScore(converted, id->second);
}

void OrvaneSocial::ShowNativeLeaderboardUI_GamesService(const std::string& name) { IGamesService::Current().ShowLeaderboards(name); }

void OrvaneSocial::ReportAchievement_GamesService(const std::string& name, float percent)
{
    if (IsLoggedIn_GamesService()) IGamesService::Current().ReportProgress(name, percent);
}

void OrvaneSocial::ShowNativeAchievementsUI_GamesService() { IGamesService::Current().ShowAchievements(); }

// Returns the titles, which are the map's keys, and not the service's own ids. The list is empty
// while the player is signed out or no games service ID is set.
std::vector<std::string> OrvaneSocial::GetAchievementIds_GamesService() const
{
    std::vector<std::string> titles;
    if (m_sGamesServiceID.empty() || !IsLoggedIn(k_eGamesService)) return titles;
    for (const auto& [title, id] : m_gamesServiceAchievementsMap) titles.push_back(title);
    return titles;
}
