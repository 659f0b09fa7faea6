/*
 * Keeps one list of users and one map of leaderboards, and fills both from several services that
 * are told apart by bits in an int. Awake fixes which services are on, and requests are masked
 * with that set. Init prepares the services and then the users and boards; LogIn and LogOut pass
 * on to the services. Pictures arrive later and are picked up by Update, which tells listeners
 * through events. A change of users raises NewUserData, to which the class itself listens in order
 * to merge the scores. Users and scores are linked by number, so both have to be removed together.
 */
#pragma once
// The one front to social services: who is signed in where, and the users that these services know.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "platform/clients/IGamesService.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneSingleton.h"
#include "platform/privacy/CCPAConsent.h"
#include "platform/social/CommunityUI.h"
#include <map>
#include <optional>
#include <span>

namespace engine {
// Declared only, as shared_ptr members and references need no complete type here; code that looks
// inside has to include the real headers.
class HttpExchange;
class Texture;
}

// There is one instance, found through Get(), which can be null. The engine's Awake has to run
// before the set of active services can be relied on.
class OrvaneSocial : public OrvaneSingleton<OrvaneSocial> {
public:
    // Unscoped with int beneath, so values combine with | and are passed as plain int. A new one
    // must be a single unused bit.
    enum ESocialProvider : int { // bits of a set
        k_eNone = 0,
        k_eUnassigned = 1,
        k_eSocialNetwork = 2,
        k_eMicroblog = 4,
        k_eGameCenter = 8,
        k_eFireGames = 16,
        k_eGamesService = 32,
        k_eShare = 64,
        k_eCommunity = 128,
        k_eAmazon = 256,
        k_eApple = 512,
        // Bits 0 to 27, which is 268435455. A service from 1 << 28 upwards would fall outside the
        // default arguments.
        k_eAll = (1 << 28) - 1
    };
    enum class ESocialUserGender { k_eUnknown, k_eFemale, k_eMale };
    // One record can unite what several services tell of the same person. The bits in m_eProvider
    // and the fields of a service belong together: RemoveUsers clears both, and code that fills
    // the fields should set the bit.
    struct User {
        int m_eProvider = k_eNone; // the services that know them
        // AddUser sets it. The first user gets 0 as well, so 0 doesn't mean that the record has no
        // number yet.
        int m_nOrvaneUserID = 0;
        std::string m_sName, m_sLocale, m_sBirthday, m_sEmail;
        ESocialUserGender m_eGender = ESocialUserGender::k_eUnknown;
        // The defaults span 0 to 200, so they exclude no real age while nothing is known.
        int m_nAgeRangeMin = 0, m_nAgeRangeMax = 200;
        engine::Value m_snUserHash; // what the social network tells
        // Set only while a picture is on its way: Update polls it and lets go of it when done, and
        // RemoveUsers drops it early.
        std::shared_ptr<engine::HttpExchange> m_snProfilePictureRequest;
        std::shared_ptr<engine::Texture> m_snProfilePicture;
        // The profile may be there before its m_image. ProfilePicture then falls back to the
        // common picture.
        std::shared_ptr<IGamesService::Profile> m_gamesServiceUserProfile;
        // Makes Update look at the profile in each frame until m_image is there; needs
        // m_gamesServiceUserProfile to be set.
        bool m_bGamesServiceIsWaitingForImage = false;

        std::shared_ptr<engine::Texture> ProfilePicture() const; // or the one for everybody
        std::optional<std::string> SocialId(int eProviders) const;
        // Read from "id" in m_snUserHash, so it is none again once RemoveUsers has emptied that.
        std::optional<std::string> SocialNetworkID() const;
        std::optional<std::string> GamesServiceID() const;
        // These three give none for everybody, so callers need another way to tell such users
        // apart.
        std::optional<std::string> GameCenterID() const { return {}; }
        std::optional<std::string> AmazonID() const { return {}; }
        std::optional<std::string> AppleID() const { return {}; }
    };
    using UserPtr = std::shared_ptr<User>;
    // One line of the settings for an achievement or a leaderboard.
    struct GamesServiceItem {
        std::string m_sTitle, m_nUniqueId; // the game's name and the service's
        static const bool g_described;
    };

    // The first is also the name under which SetupUsers creates the player's record, so
    // GetUser("Player") finds it.
    static constexpr const char *k_sDefaultPlayerAlias = "Player", *k_sDefaultAnonymousAlias = "anonymous";

    // Static, so listeners can subscribe before there is an instance. The const holds for the
    // wrapper; the event inside is reached with * or -> and can change.
    static inline const engine::WorldLocal<engine::Event<int>> NetworkLogInSuccess, NetworkLogInFail, NetworkLogOut; // of one service
    // Test the argument with &, not ==: one event can carry 2 | 32 = 34 for both services.
    static inline const engine::WorldLocal<engine::Event<int>> NewUserData;                                          // of a set
    // Comes before the NewUserData of the same Update, so a listener to both hears of the single
    // user first.
    static inline const engine::WorldLocal<engine::Event<const UserPtr&>> ProfilePictureLoaded;

    // ---- Signing in. A service that is asked for and switched on answers with NetworkLogInSuccess or NetworkLogInFail, others not at all.
    void Init();
    void LogIn(int eProviders = k_eAll, bool bSilentLogInOnly = false);
    void LogOut(int eProviders = k_eAll);
    bool IsLoggedIn(int eProviders = k_eAll) const; // to all of them
    // True when no asked bit is missing. With 2 | 64 = 66 active, asking for 2 | 32 = 34 leaves 34
    // & ~66 = 32, so the answer is false.
    bool IsAvailable(int eProviders = k_eAll) const { return !(eProviders & ~m_eProvidersActive); }
    // An alias that was set to empty text falls back to the default, so the result isn't empty.
    std::string PlayerAlias() const { return m_sPlayerAlias.empty() ? k_sDefaultPlayerAlias : m_sPlayerAlias; }
    int NumFriends(int eProviders = k_eAll) const;                         // -1 while they aren't known
    std::optional<std::string> AccessToken(int eProviders = k_eAll) const; // a secret, like the next
    // The same value as GamesServiceAuthCode, and what AccessToken gives for the games service
    // alone.
    const std::optional<std::string>& ServerAuthCode() const { return m_sGamesServiceAuthCode; }
    std::optional<std::string> LastError() const { return {}; }
    void AskForReview() {}
    void OpenReviewPage();
    using SignatureHandler = engine::Action<bool, const std::optional<std::string>&, int64_t, const std::optional<std::string>&,
                                            const std::optional<std::string>&>;
    // Calls the handler with a failure before it returns, so the caller must be ready for the
    // answer before making the call.
    void GameCenterGenerateIdentitySignature(const SignatureHandler& completionHandler) { completionHandler(false, {}, 0, {}, {}); }

    // ---- Users. The player's own record is always there.
    const std::vector<UserPtr>& Users() const { return m_users; }
    const UserPtr& PlayerUser() const { return m_playerUser; }
    // Only changes which record is the player's: it isn't added to Users(), and the old one stays
    // there. Null isn't allowed, as GetPlayerScoreIndex reads the number through it without a
    // check.
    void PlayerUser(UserPtr user) { m_playerUser = std::move(user); }
    std::optional<std::string> GetUserSocialId(const UserPtr& user, int eProviders = k_eAll) const;
    UserPtr GetUser(int nOrvaneID) const;
    UserPtr GetUser(std::string_view sUserName) const;
    // The caller keeps sharing the record, so later changes to it show in Users().
    int AddUser(UserPtr newUser); // its new id
    UserPtr GetAddUser(const std::string& sUserName);
    // Finds nobody, whatever the id. The two GetUser above search by number and by name.
    UserPtr GetUserById(const std::string&, int = k_eAll) const { return nullptr; }
    void RequestUserData(const std::vector<std::string>& uniqueUserIDs, int eProviders = k_eAll);
    // Leaves the user's scores on the boards. Call RemoveScoresOfUser with the number first, as
    // RemoveUsers does.
    void RemoveUser(const UserPtr& user);
    void RemoveUsers(int eProviders); // strips what these services told; who was known to them only goes

    // ---- The games service
    bool IsLoggedIn_GamesService() const;
    void LogIn_GamesService(bool bSilentLogInOnly = false);
    // LogIn calls this with true for somebody who is signed in already, so it has to bear being
    // run again without a sign-out in between.
    void OnAuthenticate_GamesService(bool authenticated);
    void LogOut_GamesService();
    const std::optional<std::string>& GamesServiceAuthCode() const { return m_sGamesServiceAuthCode; }
    bool SetupUser_GamesService(const UserPtr& user, std::shared_ptr<IGamesService::Profile> profile);
    bool RequestUserPicture_GamesService(const UserPtr& user);
    UserPtr GetAddUser_GamesService(std::shared_ptr<IGamesService::Profile> profile);
    UserPtr GetUser_GamesService(std::string_view id) const;
    UserPtr GetNonGamesServiceUser(std::string_view sUserName) const;
    bool RequestUserData_GamesService(const std::vector<std::string>& ids);
    void ShowNativeLeaderboardUI_GamesService(const std::string& name = {});
    void ReportAchievement_GamesService(const std::string& name, float percent);
    void ShowNativeAchievementsUI_GamesService();
    std::vector<std::string> GetAchievementIds_GamesService() const;
    // Does nothing, so a caller must not wait for NewLeaderboardData after it.
    void RequestScores_GamesService() {}
    void SyncSocialData() {}

    // ---- The social network. What it tells of a user is an object with "id", "name", "picture" and more.
    using PictureAction = engine::Action<const std::shared_ptr<engine::Texture>&>; // none when it can't be had
    using PermissionAction = engine::Action<bool>;
    bool SNIsLoggedIn() const;
    void SNLogIn();
    const std::string& SNAppKey() const { return m_sSocialNetworkAppKey; }
    const std::vector<std::string>& SNReadPermissions() const { return m_sSocialNetworkBasicPermissions; } // that it is asked for
    void SNLogOut();
    std::optional<std::string> SNAccessToken() const; // a secret
    void SNEnableFrictionlessRequests() {}            // the network's dialogs ask each time
    const std::optional<std::string>& SNLocalUserID() const { return m_sSNPlayerUserID; }
    // None means that the list isn't known; an empty list means that it is known and nobody is on
    // it.
    const std::optional<std::vector<engine::Value>>& SNGetFriendsList() const { return m_snPlayerFriends; } // who have the game
    // No list gives -1, an empty one 0, so test for less than 0 before using it as a count.
    int SNNumFriends() const { return m_snPlayerFriends ? int(m_snPlayerFriends->size()) : -1; }
    std::optional<std::string> SNFriendID(int nFriendIndex) const;
    engine::Value SNGetFriendHash(std::string_view id) const;
    UserPtr SNGetAddUserFriend(std::string_view id);
    UserPtr SNGetUser(std::string_view id) const;
    UserPtr SNGetNonSNUser(std::string_view name) const;
    UserPtr SNGetAddUser(const engine::Value& record);
    bool SNSetupUser(const UserPtr& user, const engine::Value& record);
    bool SNSetupUser(const UserPtr& user, const std::optional<ISocialNetwork::Profile>& profile); // of a limited login
    bool SNRequestUserPictures();
    using SNAnswer = engine::Action<const std::string&, const engine::Value&>; // an error or empty, and what was told, or none
    void SNRequestUserMeData(const SNAnswer& onComplete);                      // the player's profile and friends
    void SNRequestLatestPermissions(const SNAnswer& onComplete);
    void FetchSocialNetworkProfilePic(const std::string& socialNetworkId, const PictureAction& action);
    void SNArePermissionsGranted(const std::vector<std::string>& permissions, const PermissionAction& onResult);
    bool DoesCurrentSNAccessTokenHavePermissions(std::string_view permission) const;
    bool DoesCurrentSNAccessTokenHaveAllRequiredPermissions() const;
    bool DoesCurrentSNAccessTokenHaveFriendsPermissions() const { return DoesCurrentSNAccessTokenHavePermissions("user_friends"); }
    void SNRequestFriendsPermissions();
    void SNRequestPublishPermissions();
    void SetupUserData_ClassicMode();
    void SetupUserData_LimitedMode(); // by the little that a limited login tells
    void EnableLDU(bool enable);      // limited use of data
    void SetAdvertiserTrackingEnabled(bool enable);
    // Init calls it for a decision made earlier, and the consent event for later ones. Neither
    // CCPADecision::None nor a repeat is filtered by the event, but Init and the two public
    // setters don't pass None.
    void OnCCPADecision(OrvanePlatform::CCPAConsent::CCPADecision decision);

    // ---- Leaderboards
    enum class EScoreFormatType {
        k_eInteger,
        k_eFixedPoint1DP,
        k_eFixedPoint2DP,
        k_eFixedPoint3DP,
        k_eElapsedTimeMin,
        k_eElapsedTimeSec,
        k_eElapsedTimeHun,
        k_eMoneyWhole,
        k_eMoney2DP
    };
    enum class EScoreSortOrder { k_eLowToHigh, k_eHighToLow };
    enum class LeaderboardUserScope { Global, FriendsOnly };
    enum class LeaderboardTimeScope { Today, Week, AllTime };
    // Points to its user by number only. It doesn't keep the user alive, and nothing in it tells
    // when the user has gone.
    struct Score {
        // The services that know this score. k_eNone is valid for the player, whose score stays
        // when the services are stripped.
        int m_eProvider = k_eNone;
        // A whole number in every format; m_eScoreFormat belongs to the board and isn't stored
        // with the score.
        int64_t m_nValue = 0;
        int m_nOrvaneUserID = 0;
        engine::Value m_snScore;
    };
    // The defaults here are the same as those of AddLeaderboard; change both together.
    struct Leaderboard {
        // RemoveScores reads it to decide whether the board is concerned but leaves it as it is,
        // so the board still belongs to its services after a sign-out.
        int m_eProvider = k_eNone;
        EScoreFormatType m_eScoreFormat = EScoreFormatType::k_eInteger;
        EScoreSortOrder m_eScoreOrder = EScoreSortOrder::k_eHighToLow;
        LeaderboardUserScope m_userScope = LeaderboardUserScope::FriendsOnly;
        LeaderboardTimeScope m_timeScope = LeaderboardTimeScope::AllTime;
        int m_nFrom = 1, m_nTo = 1;
        std::optional<double> m_expiryDate;
        std::string m_sScoreType;
        // Shared, so a score that somebody still holds stays valid after it has left the board.
        std::vector<std::shared_ptr<Score>> m_scores; // the best first
        engine::Value m_snLeaderboard;
        // RemoveScores sets it back when the games service is stripped, so the binding has to be
        // made again afterwards.
        bool m_isBoundToGamesService = false;
    };
    void AddLeaderboard_GamesService(const std::string& name, Leaderboard& leaderboard);
    void PostScore_GamesService(const std::string& name, int64_t score);
    static int64_t ScoreForGamesService(int64_t score, EScoreFormatType format);
    // Raises NewLeaderboardData once at the end, even when no board was concerned. LogOut calls it
    // before RemoveUsers.
    void RemoveScores(int eProviders);
    // Raises no event itself; a caller that wants listeners to know has to do it.
    void RemoveScoresOfUser(int nOrvaneUserID);

    // A board has one score for each user, the best first. The player's own bests are kept on this device.
    bool AddLeaderboard(const std::string& name, LeaderboardUserScope userScope = LeaderboardUserScope::FriendsOnly,
                        LeaderboardTimeScope timeScope = LeaderboardTimeScope::AllTime, int nFrom = 1, int nTo = 1,
                        EScoreFormatType eScoreFormat = EScoreFormatType::k_eInteger,
                        EScoreSortOrder eScoreOrder = EScoreSortOrder::k_eHighToLow, int eProviders = k_eAll);
    void SetLeaderboardExpiryDate(const std::string& name, double utcSeconds);
    bool GetLeaderboardExpiryDate(const std::string& name, double& utcSeconds) const; // false and now for a board without one
    bool HasLeaderboardExpired(const std::string& name) const;
    void SetLeaderboardScoreType(const std::string& name, const std::string& type); // whatever the game wants to remember of it
    std::optional<std::string> GetLeaderboardScoreType(const std::string& name) const;
    bool UseLeaderboards() const { return m_bUseLeaderboards; }
    bool LeaderboardsAvailable() const { return m_bLeaderboardsAvailable; }
    void ReportScore(const std::string& name, int64_t nScore, int eProviders = k_eAll); // sent on when it is the player's best
    void SyncScore(const std::string& name, int eProviders = k_eAll);
    void PostScore(const std::string& name, int64_t nScore, int eProviders = k_eAll);
    void RequestScores(int eProviders = k_eAll);
    void RequestScores(const std::string& name, int eProviders); // the services tell them all at once, so only a missing board is noted
    int GetNumScores(const std::string& name) const;
    // A stored score of -1 looks the same as none, so check nIndex against GetNumScores where
    // scores can be negative.
    int64_t GetScore(const std::string& name, int nIndex) const; // -1 when there is none
    std::string GetFormattedScore(const std::string& name, int nIndex) const;
    UserPtr GetScoreUser(const std::string& name, int nIndex) const;
    int GetUserScoreIndex(const std::string& name, int nOrvaneUserID) const; // -1 for who has none
    // Needs the player's record, so it can't be called before Awake has made it.
    int GetPlayerScoreIndex(const std::string& name) const { return GetUserScoreIndex(name, m_playerUser->m_nOrvaneUserID); }
    std::shared_ptr<Score> InsertScore(const std::string& name, int64_t nValue, int nOrvaneUserID, bool bKeepOnlyUsersBestScore = true);
    std::shared_ptr<Score> RemoveScore(const std::string& name, int nOrvaneUserID); // none when the user had none
    // Subscribed to NewUserData, so it runs after each change of users with the set of services
    // concerned. Raising NewUserData from inside would call it again.
    void MergeUserScores(int eProviders = k_eAll);
    void ShowNativeLeaderboardUI(const std::string& name = {}, int eProviders = k_eAll);
    // Belongs to the instance, unlike NewUserData, so a listener needs the instance before it can
    // subscribe.
    engine::Event<int> NewLeaderboardData; // of a set of services

    // ---- Achievements: the best progress of each, in percent, is kept once the service has it
    void ReportAchievement(const std::string& sAchievementName, float fPercentComplete = 100);
    void SyncAchievement(const std::string& sAchievementName);
    // Tells whether the service is switched on, not whether somebody is signed in.
    bool SupportsAchievementEnumeration() const { return m_eProvidersActive & k_eGamesService; }
    static float GetAchievementCompletion(const std::string&) { return 0; } // no service tells it
    bool UseAchievements() const { return m_bUseAchievements; }
    bool AchievementsAvailable() const { return m_bAchievementsAvailable; }
    void ShowNativeAchievementsUI(int eProviders = k_eAll);
    std::vector<std::string> GetAchievementNames() const;
    void WipeLocalAchievementCache();

    // ---- Posting: with a picture, to the network's feed and to whatever the device can share with
    enum class EAudienceFilter { k_eAll, k_eAppUsers, k_eAppNonUsers };
    // False for every set, so a caller that checks this first will ask for a sign-in.
    static bool CanPostWithoutLoggingIn(int = k_eAll) { return false; }
    bool PostScreenShot(const std::string& sStatus, int eProviders = k_eAll);
    bool Post(const std::string& sStatus, const std::string& sPathToImage = {}, int eProviders = k_eAll); // whether a dialog is open
    bool PostImage(const std::string& sStatus, std::span<const uint8_t> bytes, int eProviders = k_eAll);
    bool PostTexture(const std::string& sStatus, const engine::Texture& texture, int eProviders = k_eAll);
    bool SendRequest(const std::string& sMessage, const std::string& sTitle = {}, EAudienceFilter eFilter = EAudienceFilter::k_eAll,
                     int eProviders = k_eAll);                                     // to friends
    bool SNPost(const std::string& sStatus, const std::string& sPathToImage = {}); // the network's dialog takes no picture
    bool SNSendRequest(const std::string& sMessage, const std::string& sTitle = {}, EAudienceFilter eFilter = EAudienceFilter::k_eAll);
    engine::Event<int> PostSuccess, PostFail;
    engine::Event<int, const std::string&> PostSuccessResponse; // how many friends were asked

    // ---- Community feeds: nobody provides them here
    using CommunityUIElement = ::CommunityUIElement;
    using CommunityUIOverride = ::CommunityUIOverride;
    // The views open nothing and the counts stay 0, so a game can call them without checking for
    // k_eCommunity.
    void ShowActivityView() {}
    void ShowTaggedActivityView(const std::string& propGroup, const std::string& propTag) { (void)propGroup, (void)propTag; }
    void ShowNotificationView() {}
    void ShowChatView(const std::string& sRoomName = {}) { (void)sRoomName; }
    void ShowInviteView() {}
    int UnreadNotificationCount() const { return 0; }
    int UnreadConversationCount() const { return 0; }
    int TotalNotificationCount() const { return 0; }
    const std::vector<std::string>& CurrentPostTags() const { return m_currentPostTags; }
    // The tags are kept and given back by the getter of the same name; the empty views above don't
    // read them.
    void CurrentPostTags(std::vector<std::string> tags) { m_currentPostTags = std::move(tags); }

    void Awake() override;
    // Has to keep running for pictures to arrive, as nothing else here turns a finished request
    // into a picture.
    void Update() override;
    void OnApplicationPause(bool paused) override;

private:
    using Ids = std::map<std::string, std::string>; // the service's, by the game's names
    // Empties the list, so records held from before no longer belong to it. Runs before
    // SetupLeaderboards in Awake and Init alike.
    void SetupUsers();
    void SetupLeaderboards();
    void SetupSocialNetwork();
    void SetupGamesService();
    void OnUsers_GamesService(const std::optional<IGamesService::Profiles>& profiles);
    static void BuildIds(Ids& ids, const std::vector<GamesServiceItem>& items, std::string_view kind);
    void SNInitComplete();
    void SNHideEngine(bool bIsGameShown);
    // Runs at each end of a pause, even with the network switched off, so it has to cope with that
    // itself.
    void SNResume();
    void SNOnLogIn(const std::string& error);
    void SNLoginSucceeded();
    void SNOnUserMeData(const std::string& error, const engine::Value& data);
    void SNOnReauthorised(const std::string& error);
    std::string SNUserFields() const;
    engine::Task FetchPicture(std::string address, PictureAction action);
    void SNRequestScores();
    void SNOnScores(const std::string& error, const std::string& answer);
    void MergeSNScores(const std::string& name, Leaderboard& board);
    bool IsStale(const std::string& name, const Leaderboard& board, const User& user, int64_t score) const;
    void SNPostScore(int64_t score);
    void StoreDaysBest(const std::string& name, const Leaderboard& board, int64_t score) const;
    int64_t FindPeriodsBest(const std::string& name, const Leaderboard& board) const;
    void Share(const std::string& sStatus, const std::string& sPathToImage);
    engine::Task WaitForShareDialog();

    // Settings
    bool m_bSocialNetworkActive = true, m_bGamesServiceActive = true, m_bShareActive = true, m_bAutoInit = true;
    std::vector<std::string> m_sSocialNetworkBasicPermissions, m_sSocialNetworkPublishPermissions;
    std::string m_sSocialNetworkAppKey, m_sSocialNetworkHost, m_sSocialNetworkTestUserId;
    bool m_bSocialNetworkDownloadUserPictures = true;
    int m_sSocialNetworkUserPictureWidth = 128, m_sSocialNetworkUserPictureHeight = 128;
    std::string m_sPostAppURL; // what posts lead to
    int m_nDefaultScoreToIndex = 100;
    bool m_bSocialNetworkLogging = false;
    std::string m_sGamesServiceID;
    std::vector<std::string> m_sGamesServiceAuthScopes{"openid", "profile", "https://games-service.invalid/auth/games"}; // the last is set
    // The games service logs by default, the network and the leaderboards don't. With logging on,
    // Update writes the names of users to the log.
    bool m_bGamesServiceDownloadProfilePictures = true, m_bGamesServiceLogging = true, m_bLeaderboardLogging = false;
    std::vector<GamesServiceItem> m_gamesServiceAchievementIds, m_gamesServiceLeaderboardIds;
    // When the settings give none, SetupUsers loads "defaultuser" in its place.
    std::shared_ptr<engine::Texture> m_defaultProfilePicture;
    bool m_bUseLeaderboards = false, m_bLeaderboardsAvailable = false, m_bUseAchievements = false, m_bAchievementsAvailable = false;

    // Everything until Awake, then at most 2 | 32 | 64 = 98, so asking before Awake makes every
    // service look available.
    int m_eProvidersActive = k_eAll;
    std::string m_sPlayerAlias = k_sDefaultPlayerAlias;
    // The same record as the first in m_users after SetupUsers, until PlayerUser puts another in
    // its place.
    UserPtr m_playerUser;
    std::vector<UserPtr> m_users; // the player first
    // Goes up with each user added and isn't lowered by a removal, so scores of a removed user
    // can't end up with the next one.
    int m_nNextOrvaneUserID = 0;
    // Also the mark that Init has set up consent: while it is set, Init doesn't add a second
    // component.
    engine::Ref<OrvanePlatform::CCPAConsent> m_ccpaConsentHandler;
    // Raised before SNResume runs, which therefore sees the new count.
    int m_resumes = 0; // ends of pauses
    bool m_bSNUserMeDataRequested = false;
    std::optional<std::string> m_sSNPlayerUserID;
    Ids m_gamesServiceAchievementsMap, m_gamesServiceLeaderboardMap;
    std::optional<std::string> m_sGamesServiceAuthCode;
    std::optional<std::vector<engine::Value>> m_snPlayerFriends;
    // References to a board stay valid while others are added, as a map doesn't move its elements,
    // but SetupLeaderboards clears them all.
    std::map<std::string, Leaderboard> m_leaderboards;
    std::vector<std::string> m_currentPostTags;
    // Exists for its initializer, which describes the settings above; a new setting needs its own
    // entry there.
    static const bool g_described;
};
