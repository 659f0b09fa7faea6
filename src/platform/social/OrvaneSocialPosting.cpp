// Achievements and posts.
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"
#include "platform/clients/INativeDialogs.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include "platform/social/OrvaneSocial.h"

// PostScreenShot and PostImage both use this name, so a new picture takes the place of the one
// before.
static constexpr const char* k_sScreenShotFilename = "PostScreenshot.png";
// This is 2 × 1024 × 1024. It goes to TakeScreenshot; PostImage writes its bytes without looking
// at it.
static constexpr int k_nMicroblogMaxPostImageFileSize = 2'097'152;

static std::string ScreenShotPath() { return OrvaneCore::GetPictureStorageDirectory() + "/" + k_sScreenShotFilename; }

// What nobody was signed in for is reported with the next progress.
void OrvaneSocial::ReportAchievement(const std::string& sAchievementName, float fPercentComplete)
{
    // The stored number is a whole percent: progress of 40 against a stored 40 returns here, 41
    // goes on.
    if (fPercentComplete <= float(OrvanePlayerPrefs::GetInt(sAchievementName))) return;
    // Returning before SetInt leaves the stored percent as it was, so the same progress gets past
    // the first check again once someone is signed in.
    if (!(m_eProvidersActive & k_eGamesService) || !IsLoggedIn_GamesService()) return;
    // The cast drops the fraction: 33.7 is stored as 33.
    OrvanePlayerPrefs::SetInt(sAchievementName, int(fPercentComplete));
    OrvaneCore::DebugLog("OrvaneSocial[ReportAchievement] - " + sAchievementName);
    ReportAchievement_GamesService(sAchievementName, fPercentComplete);
}

void OrvaneSocial::SyncAchievement(const std::string& sAchievementName)
{
    if (OrvanePlayerPrefs::GetInt(sAchievementName) > 0) OrvaneCore::DebugLog("OrvaneSocial[SyncAchievement] - " + sAchievementName);
}

void OrvaneSocial::ShowNativeAchievementsUI(int eProviders)
{
    OrvaneCore::Log("OrvaneSocial: Show Native Achievements UI");
    // The bit has to be set both in the caller's mask and among the active providers.
    if (eProviders & m_eProvidersActive & k_eGamesService) ShowNativeAchievementsUI_GamesService();
}

std::vector<std::string> OrvaneSocial::GetAchievementNames() const
{
    return m_eProvidersActive & k_eGamesService ? GetAchievementIds_GamesService() : std::vector<std::string>();
}

// Deletes the percents that ReportAchievement stored, for the names the games service lists. While
// that provider is inactive the list is empty and the stored percents stay.
void OrvaneSocial::WipeLocalAchievementCache()
{
    for (const std::string& name : GetAchievementNames()) OrvanePlayerPrefs::DeleteKey(name);
}

// Posts

bool OrvaneSocial::PostScreenShot(const std::string& sStatus, int eProviders)
{
    // The lambda below keeps this reduced mask. Post masks it again when the picture is there, so
    // a provider switched off in the meantime is left out.
    eProviders &= m_eProvidersActive;
    // Post runs from the callback because the file has to exist before its path is handed on.
    OrvaneCore::TakeScreenshot(k_sScreenShotFilename, k_nMicroblogMaxPostImageFileSize,
                               {this, [this, sStatus, eProviders] { Post(sStatus, ScreenShotPath(), eProviders); }});
    // True means that the screenshot was asked for. What Post returns is dropped in the callback.
    return true;
}

// Returns what SNPost says. Sharing doesn't count: with just k_eShare set the result is false
// although the dialog was asked for, and its outcome comes later through PostSuccess or PostFail.
bool OrvaneSocial::Post(const std::string& sStatus, const std::string& sPathToImage, int eProviders)
{
    OrvaneCore::Log("OrvaneSocial.Post...");
    eProviders &= m_eProvidersActive;
    // & binds before &&, so SNPost isn't called when the network's bit is off.
    const bool isShown = eProviders & k_eSocialNetwork && SNPost(sStatus, sPathToImage);
    if (eProviders & k_eShare) Share(sStatus, sPathToImage);
    OrvaneCore::Log(std::string("OrvaneSocial.Post bDialog = ") + (isShown ? "True" : "False"));
    return isShown;
}

bool OrvaneSocial::PostImage(const std::string& sStatus, std::span<const uint8_t> bytes, int eProviders)
{
    // Written before Post is called, as Post gets the path and not the bytes.
    engine::WriteFile(ScreenShotPath(), {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    return Post(sStatus, ScreenShotPath(), eProviders);
}

// The pixels are encoded as PNG to match the ending of the file that PostImage writes.
bool OrvaneSocial::PostTexture(const std::string& sStatus, const engine::Texture& texture, int eProviders)
{
    return PostImage(sStatus, texture.GetPixels().ToPng(), eProviders);
}

void OrvaneSocial::Share(const std::string& sStatus, const std::string& sPathToImage)
{
    INativeDialogs::Current().Share(sStatus, sPathToImage);
    // The dialog's call gives no result here, so the task works out the outcome from the game's
    // resuming.
    StartTask(WaitForShareDialog());
}

// The device's dialog covers the game: it has been used when the game goes on again.
engine::Task OrvaneSocial::WaitForShareDialog()
{
    constexpr double LONGEST = 5; // seconds in which the game runs
    // The count at the start is kept, and a different one later means that the game was resumed in
    // between.
    const int resumes = m_resumes;
    const double deadline = engine::World::Current().GetClock().RealTime() + LONGEST;
    // Ends at the first of the two: a changed count or a passed deadline. The lambda holds its own
    // copies of both starting values.
    co_await engine::Until([=, this] { return m_resumes != resumes || engine::World::Current().GetClock().RealTime() > deadline; });
    // The count decides, not the clock: if it went from 3 to 4 and the deadline has passed as
    // well, the share still succeeds.
    if (m_resumes != resumes) {
        PostSuccess(k_eShare);
    } else {
        OrvaneCore::Log("OrvaneSocial_Posting.WaitForShareDialog: Timed out waiting for share dialog to appear.");
        PostFail(k_eShare);
    }
}

// Asks for the basic permissions first and opens the feed dialog from their callback. The dialog's
// own callback then raises PostSuccess or PostFail.
bool OrvaneSocial::SNPost(const std::string& sStatus, const std::string&)
{
    if (!(m_eProvidersActive & k_eSocialNetwork)) return false;
    // Shared between this method and the callback, which may run after the method has returned; a
    // reference to a local bool would dangle by then.
    const auto isOpen = std::make_shared<bool>(false);
    SNArePermissionsGranted(m_sSocialNetworkBasicPermissions,
                            {this, [this, sStatus, isOpen](bool isGranted) {
                                 // A refusal ends the session with the network and leaves the flag
                                 // false.
                                 if (!isGranted) return LogOut(k_eSocialNetwork);
                                 *isOpen = true;
                                 ISocialNetwork::Current().ShareToFeed(
                                     m_sPostAppURL, sStatus, {this, [this](const std::string& error, const std::string&) {
                                                                  // An empty error text stands for success; a
                                                                  // cancelled dialog is handled as a failure.
                                                                  OrvaneCore::Log(std::string("OrvaneSocial[SocialNetwork]: Post ") +
                                                                                  (error.empty() ? "succeeded." : "failed or cancelled."));
                                                                  (error.empty() ? PostSuccess : PostFail)(k_eSocialNetwork);
                                                              }});
                             }});
    // True if the grant came before SNArePermissionsGranted returned. A later grant still opens
    // the dialog, but the caller has had false by then.
    return *isOpen;
}

static std::vector<std::string> FiltersOf(OrvaneSocial::EAudienceFilter filter)
{
    using enum OrvaneSocial::EAudienceFilter;
    // An empty list sets no filter, and the other choices give a list of one name.
    return filter == k_eAll ? std::vector<std::string>() : std::vector<std::string>{filter == k_eAppUsers ? "app_users" : "app_non_users"};
}

bool OrvaneSocial::SendRequest(const std::string& sMessage, const std::string& sTitle, EAudienceFilter eFilter, int eProviders)
{
    return eProviders & m_eProvidersActive & k_eSocialNetwork && SNSendRequest(sMessage, sTitle, eFilter);
}

// Goes the way of SNPost, from permission to flag to dialog, but its answer also tells how many
// people were asked.
bool OrvaneSocial::SNSendRequest(const std::string& sMessage, const std::string& sTitle, EAudienceFilter eFilter)
{
    if (!(m_eProvidersActive & k_eSocialNetwork)) return false;
    const auto isOpen = std::make_shared<bool>(false);
    // Captured by copy in the permission callback below, so it outlives this method.
    const auto onAnswer = [this](const std::string& error, const std::string& answer) {
        // An empty answer without an error is also taken as a failure, before there is an attempt
        // to read it as JSON.
        if (!error.empty() || answer.empty()) {
            OrvaneCore::Log("OrvaneSocial[SocialNetwork]: AppRequest failed or cancelled.");
            return PostFail(k_eSocialNetwork);
        }
        const engine::Value asked = engine::ReadJson(answer)["to"]; // a list, or ids with commas between them
        const std::string text = asked.IsText() ? asked.ToText() : "";
        // A list counts its items. Text counts its commas plus one: "11,22,33" has two commas and
        // gives 3. Empty text has to be caught first, or it would count as 1; a value that is
        // neither list nor text gives 0.
        const size_t count = asked.IsList() ? asked.Items().size() : text.empty() ? 0 : size_t(std::ranges::count(text, ',')) + 1;
        // The listeners get the count as text, such as "3".
        PostSuccessResponse(k_eSocialNetwork, std::to_string(count));
        OrvaneCore::Log("OrvaneSocial[SocialNetwork]: AppRequest succeeded, sent to " + std::to_string(count) + " users.");
    };
    SNArePermissionsGranted(m_sSocialNetworkBasicPermissions,
                            {this, [=, this](bool isGranted) {
                                 if (!isGranted) return LogOut(k_eSocialNetwork);
                                 *isOpen = true;
                                 ISocialNetwork::Current().AskFriends(sMessage, sTitle, FiltersOf(eFilter), {this, onAnswer});
                             }});
    return *isOpen;
}
