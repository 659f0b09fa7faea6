// Leaderboards: the player's own bests, kept on this device, beside what friends have reached. The social network keeps one best for each
// player and all time; so for boards of a day or a week the player's bests are kept by day, and friends' old scores are left out.
#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "foundation/text/FormatText.h"
#include "foundation/text/StringUtils.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include "platform/social/OrvaneSocial.h"
#include <fmt/format.h>

using engine::Value;
using Scope = OrvaneSocial::LeaderboardTimeScope;

// Stands for "no score" in storage and in what GetScore returns, so -1 is not available as a real
// score.
static constexpr int64_t NONE = -1;
static constexpr int WEEK = 7, YEAR = 364; // days

static void Note(const std::string& line) { OrvaneCore::Log("OrvaneSocial[Leaderboards]: " + line); }

// Whole days on the UTC clock, so the day changes at the same moment in all time zones. For
// example, 172800 to 259199 seconds are both day 2.
static int64_t Today() { return int64_t(engine::World::Current().GetClock().UtcSeconds() / 86'400); }
// A missing key and text that isn't a number both read as NONE. Scores are stored as text, which
// keeps the full 64-bit range.
static int64_t ReadScore(const std::string& key) { return engine::ParseInteger(OrvanePlayerPrefs::GetString(key)).value_or(NONE); }
static void StoreScore(const std::string& key, int64_t score) { OrvanePlayerPrefs::SetString(key, std::to_string(score)); }
// The day is part of the key, so each day's best has its own entry: board "race" on day 20000 is
// kept under "race_20000", beside the running best under plain "race".
static std::string DayKey(const std::string& name, int64_t day) { return fmt::format("{}_{}", name, day); }

// Strict in both directions, so an equal score is not better. ReportScore relies on this to ignore
// a repeated best, and InsertScore to place ties behind those already listed.
static bool IsBetter(const OrvaneSocial::Leaderboard& board, int64_t score, int64_t than)
{
    return board.m_eScoreOrder == OrvaneSocial::EScoreSortOrder::k_eHighToLow ? score > than : score < than;
}

// Returns null for an unknown name. The result is a pointer to const when the map is const, so one
// template serves both kinds of methods.
template <class Boards> static auto* FindBoard(Boards& boards, const std::string& name)
{
    const auto found = boards.find(name);
    return found == boards.end() ? nullptr : &found->second;
}

// Adds a board, or adds providers to one that exists. For a known name the scopes, range, format
// and order passed in are ignored and the first ones stay. True means the board is there, even if
// a provider was turned off for it on the way.
bool OrvaneSocial::AddLeaderboard(const std::string& name, LeaderboardUserScope userScope, LeaderboardTimeScope timeScope, int nFrom,
                                  int nTo, EScoreFormatType eScoreFormat, EScoreSortOrder eScoreOrder, int eProviders)
{
    if (name.empty()) {
        OrvaneCore::LogWarning("OrvaneSocial.AddLeaderboard: leaderboard has a null or empty name!");
        return false;
    }
    eProviders &= m_eProvidersActive;
    // Must be worked out before the new board gets its provider bits. The board's own name is left
    // out, so adding the social network board a second time isn't taken for a clash.
    const bool isTaken = std::ranges::any_of(
        m_leaderboards, [&](const auto& one) { return one.first != name && one.second.m_eProvider & k_eSocialNetwork; });
    const auto [place, isNew] = m_leaderboards.try_emplace(name);
    Leaderboard& board = place->second;
    // Set before SyncScore below, which reads these bits to tell whether the board keeps its bests
    // by day.
    board.m_eProvider |= eProviders;
    if (isNew) {
        board.m_userScope = userScope;
        board.m_timeScope = timeScope;
        board.m_nFrom = nFrom;
        board.m_nTo = nTo;
        board.m_eScoreFormat = eScoreFormat;
        board.m_eScoreOrder = eScoreOrder;
        // With no providers, this lists the stored best from earlier runs without posting it
        // anywhere.
        SyncScore(name, k_eNone);
    }
    if (eProviders & k_eSocialNetwork && isTaken) {
        OrvaneCore::LogError("OrvaneSocial[SocialNetwork]: ERROR attempting to add more than one SocialNetwork leaderboard. SocialNetwork "
                             "only supports one leaderboard. Disabling SocialNetwork support for: " +
                             name);
        board.m_eProvider &= ~k_eSocialNetwork;
    }
    if (eProviders & k_eGamesService) AddLeaderboard_GamesService(name, board);
    if (m_bLeaderboardLogging) Note("Added leaderboard '" + name + "'.");
    return true;
}

void OrvaneSocial::SetLeaderboardExpiryDate(const std::string& name, double utcSeconds)
{
    if (Leaderboard* board = FindBoard(m_leaderboards, name)) board->m_expiryDate = utcSeconds;
}

// The result tells whether a date was set. If none was, or the board is unknown, utcSeconds gets
// the current time, so check the result before using it.
bool OrvaneSocial::GetLeaderboardExpiryDate(const std::string& name, double& utcSeconds) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    const bool expires = board && board->m_expiryDate;
    utcSeconds = expires ? *board->m_expiryDate : engine::World::Current().GetClock().UtcSeconds();
    return expires;
}

void OrvaneSocial::SetLeaderboardScoreType(const std::string& name, const std::string& type)
{
    if (Leaderboard* board = FindBoard(m_leaderboards, name)) board->m_sScoreType = type;
}

std::optional<std::string> OrvaneSocial::GetLeaderboardScoreType(const std::string& name) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    return board ? std::optional(board->m_sScoreType) : std::nullopt;
}

// A board without a date doesn't expire. An unknown name also gives false, so this can't be used
// to test whether a board exists.
bool OrvaneSocial::HasLeaderboardExpired(const std::string& name) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    return board && board->m_expiryDate && engine::World::Current().GetClock().UtcSeconds() > *board->m_expiryDate;
}

// The player's own scores

static bool IsOfPeriod(const OrvaneSocial::Leaderboard& board)
{
    return board.m_eProvider & OrvaneSocial::k_eSocialNetwork && board.m_timeScope != Scope::AllTime;
}

// Handles a new score in a fixed order: the day's best, then the running best, then the list, then
// the providers. A score that doesn't beat the running best stops after the first step.
void OrvaneSocial::ReportScore(const std::string& name, int64_t nScore, int eProviders)
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    if (!board) return Note("Leaderboard '" + name + "' not found!");
    if (HasLeaderboardExpired(name)) return Note("Leaderboard '" + name + "' has expired!");
    // Done before the comparison below, because a score can be the best of its day without beating
    // the week's. With 900 from Monday, Tuesday's 700 is still needed once Monday drops out of the
    // week.
    if (IsOfPeriod(*board)) StoreDaysBest(name, *board, nScore);
    const int64_t best = ReadScore(name);
    if (best != NONE && !IsBetter(*board, nScore, best)) return;
    StoreScore(name, nScore);
    if (m_playerUser) InsertScore(name, nScore, m_playerUser->m_nOrvaneUserID);
    PostScore(name, nScore, eProviders);
    if (m_bLeaderboardLogging) Note(fmt::format("ReportScore - {}", nScore));
}

// Brings the stored best, the list and the chosen providers into line. For boards of a day or a
// week the running best is first worked out again from the days' bests, since time alone can make
// it fall.
void OrvaneSocial::SyncScore(const std::string& name, int eProviders)
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    if (!board || HasLeaderboardExpired(name)) return;
    if (IsOfPeriod(*board)) {
        const int64_t periodsBest = FindPeriodsBest(name, *board);
        // This may write NONE if no day in the period has a score. It reads back as NONE below, so
        // the method then ends with the player unlisted.
        StoreScore(name, periodsBest);
        OrvaneCore::Log(fmt::format("OrvaneSocial[RetrieveLocalTimeScopeScore]: set {} {} high score to: {}", name,
                                    board->m_timeScope == Scope::Week ? "weekly" : "daily", periodsBest));
        // InsertScore keeps the better of two scores, so without this removal an expired 900 would
        // stay listed over this week's 700.
        if (m_playerUser) RemoveScore(name, m_playerUser->m_nOrvaneUserID); // what is listed may be older
    }
    const int64_t best = ReadScore(name);
    if (best == NONE) return;
    if (m_playerUser) InsertScore(name, best, m_playerUser->m_nOrvaneUserID);
    PostScore(name, best, eProviders);
}

// Sends to a provider only if it was asked for, is active and is still set on this board. The
// social network also needs the player's id, which is known once the profile has come.
void OrvaneSocial::PostScore(const std::string& name, int64_t nScore, int eProviders)
{
    if (m_bLeaderboardLogging) Note(fmt::format("posting score {} to {}", nScore, name));
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    if (!board) return;
    eProviders &= m_eProvidersActive & board->m_eProvider;
    if (eProviders & k_eSocialNetwork && m_sSNPlayerUserID) SNPostScore(nScore);
    if (eProviders & k_eGamesService) PostScore_GamesService(name, nScore);
}

void OrvaneSocial::SNPostScore(int64_t score)
{
    OrvaneCore::Log(fmt::format("OrvaneSocial[SocialNetwork]: Posting leaderboard score ({})...", score));
    const auto onEnd = [](bool ok) {
        OrvaneCore::Log(std::string("OrvaneSocial[SocialNetwork]: Score post ") + (ok ? "succeeded." : "failed."));
    };
    // The permission answer arrives later, so the player's id is copied now. SNLogOut may have
    // cleared the member by then.
    SNArePermissionsGranted(m_sSocialNetworkPublishPermissions,
                            {this, [=, id = *m_sSNPlayerUserID](bool isGranted) {
                                 if (!isGranted) return onEnd(false);
                                 ISocialNetwork::Current().Write(id + "/scores", Value::NewObject({{"score", std::to_string(score)}}),
                                                                 [onEnd](const std::string& error, const std::string& answer) {
                                                                     // An answer without an error is not enough: only the
                                                                     // text "true" counts as a success.
                                                                     onEnd(error.empty() && answer == "true");
                                                                 });
                             }});
}

// Writes to storage only, never to the list. The list gets its value from SyncScore or
// ReportScore.
void OrvaneSocial::StoreDaysBest(const std::string& name, const Leaderboard& board, int64_t score) const
{
    const std::string key = DayKey(name, Today());
    const int64_t best = ReadScore(key);
    if (best == NONE || IsBetter(board, score, best)) StoreScore(key, score);
}

// A week is the last seven days. Older ones are forgotten.
int64_t OrvaneSocial::FindPeriodsBest(const std::string& name, const Leaderboard& board) const
{
    const int64_t today = Today();
    if (board.m_timeScope == Scope::Today) return ReadScore(DayKey(name, today));
    int64_t best = NONE;
    // Today and the six days before it. If today is day 20000, days 19994 to 20000 are read.
    for (int day = 0; day < WEEK; ++day) {
        const int64_t score = ReadScore(DayKey(name, today - day));
        if (score != NONE && (best == NONE || IsBetter(board, score, best))) best = score;
    }
    // Days without a key are skipped. With today at 20000 this clears days 19993 back to 19636.
    // Only weekly boards get here, as daily ones return above.
    for (int day = WEEK; day <= YEAR; ++day)
        if (const std::string key = DayKey(name, today - day); OrvanePlayerPrefs::HasKey(key)) OrvanePlayerPrefs::DeleteKey(key);
    return best;
}

// The list

std::shared_ptr<OrvaneSocial::Score> OrvaneSocial::InsertScore(const std::string& name, int64_t nValue, int nOrvaneUserID,
                                                               bool bKeepOnlyUsersBestScore)
{
    Leaderboard* board = FindBoard(m_leaderboards, name);
    if (!board) return nullptr;
    auto& scores = board->m_scores;
    std::shared_ptr<Score> score;
    const auto known = std::ranges::find(scores, nOrvaneUserID, [](const auto& one) { return one->m_nOrvaneUserID; });
    if (bKeepOnlyUsersBestScore && known != scores.end()) {
        if (!IsBetter(*board, nValue, (*known)->m_nValue)) return *known;
        // The pointer is copied before the erase, so the entry survives it and is used again. It
        // is then cleared, so that provider data of the old value doesn't stick to the new one.
        score = *known;
        scores.erase(known);
        *score = {};
    } else {
        score = std::make_shared<Score>();
    }
    score->m_nValue = nValue;
    score->m_nOrvaneUserID = nOrvaneUserID;
    // Finds the first entry that the new value beats, or this user's own entry with the same
    // value. In a high-to-low list of 50, 40, 10 another user's 40 stops at the 10 and so goes in
    // behind the first 40.
    const auto place = std::ranges::find_if(scores, [&](const auto& one) {
        return IsBetter(*board, nValue, one->m_nValue) || (one->m_nValue == nValue && one->m_nOrvaneUserID == nOrvaneUserID);
    });
    // IsBetter is strict, so equal values here mean the same user's score is already listed. It is
    // returned and not added twice.
    if (place != scores.end() && (*place)->m_nValue == nValue) return *place;
    if (m_bLeaderboardLogging) {
        const UserPtr user = GetUser(nOrvaneUserID);
        Note(fmt::format("Inserting score {} by user {}", nValue, user ? user->m_sName : ""));
    }
    scores.insert(place, score);
    return score;
}

// Takes out the user's first entry and hands it back with its value and user intact, but without
// provider data. Null means there was nothing to remove.
std::shared_ptr<OrvaneSocial::Score> OrvaneSocial::RemoveScore(const std::string& name, int nOrvaneUserID)
{
    Leaderboard* board = FindBoard(m_leaderboards, name);
    if (!board) return nullptr;
    const auto place = std::ranges::find(board->m_scores, nOrvaneUserID, [](const auto& one) { return one->m_nOrvaneUserID; });
    if (place == board->m_scores.end()) return nullptr;
    const std::shared_ptr<Score> score = *place;
    board->m_scores.erase(place);
    score->m_eProvider = k_eNone;
    score->m_snScore = {};
    return score;
}

int OrvaneSocial::GetNumScores(const std::string& name) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    return board ? int(board->m_scores.size()) : 0;
}

// Checks both ends of the range, so the getters below may pass on a caller's index as it is. The
// pointer belongs to the board's list and is only good until that entry goes.
static const OrvaneSocial::Score* At(const OrvaneSocial::Leaderboard* board, int index)
{
    return board && index >= 0 && size_t(index) < board->m_scores.size() ? board->m_scores[size_t(index)].get() : nullptr;
}

int64_t OrvaneSocial::GetScore(const std::string& name, int nIndex) const
{
    const Score* score = At(FindBoard(m_leaderboards, name), nIndex);
    return score ? score->m_nValue : NONE;
}

OrvaneSocial::UserPtr OrvaneSocial::GetScoreUser(const std::string& name, int nIndex) const
{
    const Score* score = At(FindBoard(m_leaderboards, name), nIndex);
    return score ? GetUser(score->m_nOrvaneUserID) : nullptr;
}

// Gives the user's first entry, which is the best one because the list is sorted. Unknown boards
// and unlisted users give -1.
int OrvaneSocial::GetUserScoreIndex(const std::string& name, int nOrvaneUserID) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    for (size_t i = 0; board && i < board->m_scores.size(); ++i)
        if (board->m_scores[i]->m_nOrvaneUserID == nOrvaneUserID) return int(i);
    return -1;
}

// Shows a score in the unit it is stored in, so the format must match the one the score was
// reported with. An unknown board or a bad index gives empty text.
std::string OrvaneSocial::GetFormattedScore(const std::string& name, int nIndex) const
{
    const Leaderboard* board = FindBoard(m_leaderboards, name);
    const Score* score = At(board, nIndex);
    if (!score) return "";
    const int64_t value = score->m_nValue;
    switch (board->m_eScoreFormat) {
    case EScoreFormatType::k_eInteger: return ZT::StringUtils::GetNiceNumber(value);
    case EScoreFormatType::k_eFixedPoint1DP: return fmt::format("{}.{}", value / 10, value % 10);
    // Padding keeps the small part readable: 1205 becomes "12.05" and not "12.5".
    case EScoreFormatType::k_eFixedPoint2DP:
    case EScoreFormatType::k_eMoney2DP: return fmt::format("{}.{:02}", value / 100, value % 100);
    case EScoreFormatType::k_eFixedPoint3DP: return fmt::format("{}.{:03}", value / 1000, value % 1000);
    case EScoreFormatType::k_eElapsedTimeMin: return fmt::format("{}.{:02}", value / 60, value % 60);
    // 3725 seconds become "1.02.05": one hour, two minutes, five seconds.
    case EScoreFormatType::k_eElapsedTimeSec: return fmt::format("{}.{:02}.{:02}", value / 3600, value % 3600 / 60, value % 60);
    case EScoreFormatType::k_eElapsedTimeHun:
        return fmt::format("{}.{:02}.{:02}.{:02}", value / 360'000, value % 360'000 / 6000, value % 6000 / 100, value % 100);
    case EScoreFormatType::k_eMoneyWhole: break;
    }
    return std::to_string(value);
}

// Friends' scores

void OrvaneSocial::RequestScores(int eProviders)
{
    if (m_leaderboards.empty()) return OrvaneCore::Log("OrvaneSocial: No Leaderboards when requesting scores.");
    eProviders &= m_eProvidersActive;
    // The player's own bests are synced and posted before friends' scores are asked for.
    for (const auto& [name, board] : m_leaderboards) SyncScore(name, eProviders);
    if (eProviders & k_eSocialNetwork) SNRequestScores();
}

void OrvaneSocial::RequestScores(const std::string& name, int)
{
    if (!m_leaderboards.contains(name))
        OrvaneCore::Log("OrvaneSocial[GamesService] - No Leaderboards containing the key '" + name + "' requesting scores.");
}

void OrvaneSocial::SNRequestScores()
{
    int limit = m_nDefaultScoreToIndex;
    // At most one board holds the social network, so one limit is enough. If that board has
    // expired, the default limit is used.
    for (const auto& [name, board] : m_leaderboards)
        if (board.m_eProvider & k_eSocialNetwork && !HasLeaderboardExpired(name)) limit = board.m_nTo;
    OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Requesting leaderboard scores...");
    ISocialNetwork::Current().Read(
        fmt::format("{}/scores?limit={}&fields=user.fields({}),score,application", m_sSocialNetworkAppKey, limit, SNUserFields()),
        {this, &OrvaneSocial::SNOnScores});
}

void OrvaneSocial::SNOnScores(const std::string& error, const std::string& answer)
{
    if (!error.empty()) return OrvaneCore::Log("OrvaneSocial[SocialNetwork]: Scores not received, error: " + error);
    const auto board = std::ranges::find_if(m_leaderboards, [](const auto& one) { return one.second.m_eProvider & k_eSocialNetwork; });
    if (board == m_leaderboards.end())
        return OrvaneCore::Log(
            "OrvaneSocial[SocialNetwork]: ERROR: scores received but no SocialNetwork leaderboard exists to put them into.");
    // An answer that isn't an object leaves the earlier list in place, and that list is merged
    // again below.
    if (const Value data = engine::ReadJson(answer); data.IsObject()) board->second.m_snLeaderboard = data["data"];
    const size_t count = board->second.m_snLeaderboard.IsList() ? board->second.m_snLeaderboard.Items().size() : 0;
    OrvaneCore::Log(fmt::format("OrvaneSocial[SocialNetwork]: {} scores received.", count ? std::to_string(count) : "No"));
    MergeUserScores(k_eSocialNetwork);
    // Comes after the merge, which may have added users who have no picture yet.
    SNRequestUserPictures();
}

void OrvaneSocial::MergeUserScores(int eProviders)
{
    eProviders &= m_eProvidersActive;
    for (auto& [name, board] : m_leaderboards)
        if (board.m_eProvider & eProviders & k_eSocialNetwork) MergeSNScores(name, board);
    NewLeaderboardData(eProviders);
}

void OrvaneSocial::MergeSNScores(const std::string& name, Leaderboard& board)
{
    const Value all = board.m_snLeaderboard;
    if (!all.IsList()) return;
    for (const Value& entry : all.Items()) {
        const std::optional<int64_t> value = entry.IsObject() ? engine::ParseInteger(entry["score"].ToText()) : std::nullopt;
        // An entry without a whole-number score or a user record is skipped, and the others are
        // still merged.
        if (!value || !entry["user"].IsObject()) continue;
        const UserPtr user = SNGetAddUser(entry["user"]);
        // Tested before inserting, so an old score doesn't get into the list through this answer.
        if (IsStale(name, board, *user, *value)) continue;
        const auto score = InsertScore(name, *value, user->m_nOrvaneUserID);
        // InsertScore returned a better score that was already there. This entry doesn't describe
        // it, so its data isn't attached.
        if (score->m_nValue != *value) continue;
        score->m_snScore = entry;
        score->m_eProvider |= k_eSocialNetwork;
    }
}

// How long a score has stood is counted from when it was first seen. The player's own comes from this device.
bool OrvaneSocial::IsStale(const std::string& name, const Leaderboard& board, const User& user, int64_t score) const
{
    if (board.m_timeScope == Scope::AllTime) return false;
    // Compares objects, not ids, so it relies on SNGetAddUser handing back the player's own user
    // object.
    if (&user == m_playerUser.get()) {
        if (m_bLeaderboardLogging)
            Note("throwing away local user's score received from SocialNetwork as it doesnt do weekly or daily leaderboard scores. Using "
                 "locally cached score instead.");
        return true;
    }
    const std::string key = name + "_" + user.SocialNetworkID().value_or("");
    const std::vector<std::string> parts = ZT::StringUtils::Split(OrvanePlayerPrefs::GetString(key), '_');
    // The stored text is "score_day". With "500_20000" and a score of 500, the first sighting was
    // day 20000. Any other score, even a lower one, starts the count again from today with age 0.
    const auto seen = parts.size() == 2 && parts[0] == std::to_string(score) ? engine::ParseInteger(parts[1]) : std::nullopt;
    if (!seen) OrvanePlayerPrefs::SetString(key, fmt::format("{}_{}", score, Today()));
    const int64_t age = seen ? Today() - *seen : 0; // days
    // On a daily board a score first seen on day 20000 still counts on day 20001, with age 1, and
    // is dropped on day 20002. On a weekly board it is dropped from day 20008.
    const bool isStale = age > (board.m_timeScope == Scope::Week ? WEEK : 1);
    if (isStale && m_bLeaderboardLogging)
        Note(fmt::format("throwing away {}'s score ({}) received from SocialNetwork as it hasn't changed for {} days.", user.m_sName, score,
                         age));
    return isStale;
}

void OrvaneSocial::ShowNativeLeaderboardUI(const std::string& name, int eProviders)
{
    if (eProviders & m_eProvidersActive & k_eGamesService) ShowNativeLeaderboardUI_GamesService(name);
}
