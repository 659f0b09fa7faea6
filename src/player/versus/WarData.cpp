/*
 * Keeps both sides of a clan war in step with the server and works out from the clock what changes
 * in between. Init ties each message to a handler, which reads it into a side or a single player;
 * several handlers then raise an event. Update sets the phase by the clock and asks for news,
 * sooner if the server's last phase lags behind. Reading a side also compares its flip count with
 * the one stored on the device, which may show everybody as beaten until AcknowledgeFlip. The
 * remaining methods find players and hero-car pairs and put together the player's own defending
 * team.
 */
#include "player/versus/WarData.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/SoundNumbers.h"
#include "player/Whereabouts.h"
#include "rules/WarClock.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "server/socket/ClientSocketController.h"
#include <fmt/ranges.h>
#include <numeric>

using ZT::DictReader, ZT::DictSerialiser, ZT::PerPlayerPrefs;

static constexpr const char *OPT_IN = "war_opt_in_ts", *HELP_SEEN = "seen_war_help_screen", *WAR_TEAM = "war_team";
static constexpr const char* COMMON_CAR = "-1"; // the uid of a car that anybody can have
static constexpr size_t TEAM_SIZE = RosterData::Team::MAX_TEAM_SIZE;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }
// Paces the requests for news. The times of the war itself are compared with Now, and the two
// clocks must not be mixed.
static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

// Records

void WarData::WarTeamHero::Serialise(DictSerialiser& serialiser)
{
    RosterHero::Serialise(serialiser);
    serialiser.Serialise("i", m_id);
    SerialiseWithin(serialiser, "points", m_points, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "max_points", m_maxPoints, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "damage", m_damage, 0, LARGEST_AMOUNT);
    SerialiseWithin(serialiser, "max_health", m_maxHealth, 0, LARGEST_AMOUNT);
}

void WarData::WarTeamCar::Serialise(DictSerialiser& serialiser)
{
    RosterCar::Serialise(serialiser);
    serialiser.Serialise("i", m_id);
}

void WarData::History::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("pid", m_playerId);
    serialiser.Serialise("o", m_opponentId);
    serialiser.Serialise("p", m_points);
    serialiser.Serialise("t", m_ts);
}

void WarData::WarPlayer::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("player_id", m_playerId);
    serialiser.Serialise("n", m_name);
    serialiser.Serialise("a", m_avatar);
    serialiser.Serialise("l", m_level);
    serialiser.Serialise("clan_id", m_clanId);
    serialiser.Serialise("num_attacks", m_numAttacks);
    serialiser.Serialise("attacker", m_attacker);
    serialiser.Serialise("state_ts", m_stateTs);
    SerialiseWithin(serialiser, "score", m_score, -LARGEST_AMOUNT, LARGEST_AMOUNT);
    serialiser.Serialise("is_dead", m_isDead);
    serialiser.Serialise("active_ts", m_activeTs);
    serialiser.Serialise("team", m_team);
    serialiser.Serialise("cars", m_cars);
    // What follows mends and derives values after reading; writing must leave the player as he is.
    if (serialiser.IsWriting()) return;
    // Checked only when this message brings a team. Otherwise the nulls that dropEmpty left in the
    // earlier team would be reported as errors.
    if (serialiser.GetHashtable().Contains("team") && std::ranges::count(m_team, nullptr))
        Debug::LogErrorFormat("WarPlayer {}-{} has null heroes", m_name, m_playerId);
    // Lengthens a short list but never cuts a long one.
    m_cars.resize(std::max(m_cars.size(), TEAM_SIZE));
    // An entry without a definition id stands for an empty place. It becomes null instead of being
    // erased, because heroes and cars belong together by their index.
    const auto dropEmpty = [](auto& team) {
        for (auto& one : team)
            if (one && one->m_defId.empty()) one = nullptr;
    };
    dropEmpty(m_team);
    dropEmpty(m_cars);
    // State isn't part of the data, so it has to be worked out again after each reading.
    Update();
}

void WarData::WarPlayer::Update()
{
    // Setting the time to -1 makes this happen once for each deadline; nothing more runs out until
    // a new time is read.
    if (m_stateTs > 0 && Now() > m_stateTs) {
        m_stateTs = -1;
        if (!m_isDead && m_attacker > 0) m_attacker = -1;
        // Has to run before m_isDead is cleared, as the loop tests it. A fallen player's hero with
        // damage 900 and 0 of 40 points comes back with damage 0 and 40 points.
        for (const auto& hero : m_team) {
            if (!m_isDead || !hero) continue;
            hero->m_damage = 0;
            hero->m_points = hero->m_maxPoints;
        }
        m_isDead = false;
    }
    // Being dead goes before being attacked.
    State = m_isDead ? eState::DEAD : m_attacker > 0 ? eState::DEFENDING : eState::ALIVE;
}

bool WarData::WarPlayer::IsActive() const
{
    constexpr double RECENTLY = 360; // seconds
    // Somebody last seen at 1000 is active until just before 1360.
    return Now() - RECENTLY < m_activeTs;
}

// A car that anybody can have adds nothing, as everywhere.
int WarData::WarPlayer::GetTeamPower() const
{
    // A copy, because erasing closes the gaps, and in m_cars that would part the cars from their
    // heroes.
    RosterData::Cars cars(m_cars.begin(), m_cars.end());
    std::erase_if(cars, [](const auto& car) { return car && car->m_id == COMMON_CAR; });
    return RosterData::GetTeamPower({m_team.begin(), m_team.end()}, cars);
}

int WarData::WarPlayer::GetRemainingPoints() const
{
    int points = 0;
    for (const auto& hero : m_team)
        if (hero) points += hero->m_points;
    return points;
}

template <class T> static bool Contains(const std::vector<std::shared_ptr<T>>& team, std::string_view id)
{
    return std::ranges::any_of(team, [id](const auto& one) { return one && one->m_id == id; });
}
bool WarData::WarPlayer::ContainsHero(std::string_view id) const { return Contains(m_team, id); }
bool WarData::WarPlayer::ContainsCar(std::string_view id) const { return Contains(m_cars, id); }

// A side

void WarData::WarClan::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("clan_id", m_clanId);
    serialiser.Serialise("opponent_id", m_opponentId);
    serialiser.Serialise("start_ts", m_startTs);
    serialiser.Serialise("flipped", m_flipped);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("symbol", m_symbol);
    serialiser.Serialise("war_chest", m_chestPoints);
    serialiser.Serialise("players", m_players);
    serialiser.Serialise("history", m_history);
    if (serialiser.IsWriting()) return;
    // CheckFlip and Sort look into every player, so the nulls must be gone before they run.
    std::erase(m_players, nullptr);
    CheckFlip();
    Sort();
}

double WarData::WarClan::EndTs() const { return WarClock::GetEndTs(m_startTs); }

int WarData::WarClan::GetScore() const
{
    // The sum starts from an int64_t, which makes all of the adding run in 64 bits; the result is
    // cut to range only at the end.
    const auto score = [](int64_t sum, const WarPlayerPtr& player) { return sum + player->m_score; };
    return int(
        std::clamp<int64_t>(std::accumulate(m_players.begin(), m_players.end(), int64_t(0), score), -LARGEST_AMOUNT, LARGEST_AMOUNT));
}

int WarData::WarClan::GetMaxFuel(double& refreshTime) const { return WarClock::GetMaxFuel(m_startTs, Now(), refreshTime); }

// The clan's id is part of the key, so the two sides of a war don't overwrite each other's count.
static std::string FlipKey(int clanId) { return fmt::format("lastFlipCount:{}", clanId); }

template <class F> static void ForEachHero(const WarData::WarClan& clan, F look)
{
    for (const auto& player : clan.m_players)
        for (const auto& hero : player->m_team)
            if (hero) look(*hero);
}

// Who has missed how the last player fell sees the clan as it was then.
void WarData::WarClan::CheckFlip()
{
    PendingFlip = false;
    const int seen = PerPlayerPrefs::GetInt(FlipKey(m_clanId));
    if (seen == m_flipped) return;
    int damage = 0;
    ForEachHero(*this, [&](const WarTeamHero& hero) { damage = std::max(damage, hero.m_damage); });
    // With 1 seen and 2 flips, the fall is shown if no hero is damaged yet. If some hero has
    // damage 50, the next round is already being fought, and 2 is just stored. A count lower than
    // the one seen is stored in the same way.
    PendingFlip = seen < m_flipped && damage == 0;
    if (!PendingFlip) return PerPlayerPrefs::SetInt(FlipKey(m_clanId), m_flipped);
    for (const WarPlayerPtr& player : m_players) player->m_isDead = true;
    // Damage equal to the full health is what makes IsDead true for each hero.
    ForEachHero(*this, [](WarTeamHero& hero) { hero.m_damage = hero.m_maxHealth; });
}

void WarData::WarClan::AcknowledgeFlip()
{
    // Without a pending flip the damage is real and must not be wiped, so a second call does
    // nothing.
    if (!std::exchange(PendingFlip, false)) return;
    for (const WarPlayerPtr& player : m_players) player->m_isDead = false;
    ForEachHero(*this, [](WarTeamHero& hero) { hero.m_damage = 0; });
    // Stored only now, so that a player who leaves before acknowledging still has the lower count
    // and can be shown the fall again.
    PerPlayerPrefs::SetInt(FlipKey(m_clanId), m_flipped);
}

// What the server pushes

void WarData::Init()
{
    Handle("setWarData", &WarData::SetWarData);
    Handle("updateWar", &WarData::UpdateWar);
    Handle("updateWarPlayer", &WarData::UpdateWarPlayer);
    Handle("removeWarPlayer", &WarData::RemoveWarPlayer);
    Handle("updateWarClan", &WarData::UpdateWarClan);
    Handle("addWarAttack", &WarData::AddWarAttack);
    Handle("setOpponentBuffLevel", &WarData::SetOpponentBuffLevel);
}

void WarData::Login()
{
    m_lastWarOptInChoiceTime = PerPlayerPrefs::GetDouble(OPT_IN);
    m_hasSeenWarHelpScreen = PerPlayerPrefs::GetInt(HELP_SEEN) == 1;
}

void WarData::SetWarData(ZT::DictReader& reader)
{
    reader.Serialise("state", m_serverState);
    reader.Serialise("result", m_result);
    reader.Serialise("buff_index", m_buffIndex);
    reader.Serialise("opponent_buff_level", m_oppenentBuffLevel);
    reader.Serialise("player_chest_points", m_playerChestPoints);
    reader.Serialise("clan", PlayerWarClan);
    reader.Serialise("opponent_clan", OpponentWarClan);
    reader.Serialise("used_heroes", m_usedHeroes);
    // Has to follow the reading of the clan, which may set both fields too; the values from the
    // clan's own data win.
    if (const auto clan = PlayerData::GetClanData()->GetPlayerClan())
        PlayerWarClan.m_name = clan->m_name, PlayerWarClan.m_symbol = clan->m_symbol;
    // The server's phase counts at once, until the next Update puts the clock's in its place.
    m_state = m_serverState;
    // Also ends the long wait that Update sets when it asks.
    m_lastUpdateTime = RealTime();
    m_warDataUpdatedEvents();
}

// Passes the present time, not one in the future, so if no answer comes Update asks again after
// its normal interval.
void WarData::UpdateWar() { AskForNews(RealTime()); }

void WarData::UpdateWarPlayer(ZT::DictReader& reader)
{
    int id = 0;
    reader.Serialise("player_id", id);
    if (const WarPlayerPtr known = FindWarPlayer(id)) {
        // Filled in place, so whoever holds this player's pointer sees the new values.
        known->Serialise(reader);
        m_warPlayerUpdatedEvents(*known);
        return;
    }
    const auto player = std::make_shared<WarPlayer>();
    player->Serialise(reader);
    // Any clan other than the player's own is taken for the opponent.
    WarClan& clan = player->m_clanId == PlayerWarClan.m_clanId ? PlayerWarClan : OpponentWarClan;
    clan.m_players.push_back(player);
    // The players are kept in order of their ids, and the new one was added at the end.
    clan.Sort();
}

void WarData::RemoveWarPlayer(ZT::DictReader& reader)
{
    int id = 0, clanId = 0;
    reader.Serialise("player_id", id);
    reader.Serialise("clan_id", clanId);
    for (WarClan* clan : {&PlayerWarClan, &OpponentWarClan})
        if (clan->m_clanId == clanId) std::erase_if(clan->m_players, [id](const WarPlayerPtr& player) { return player->m_playerId == id; });
    m_warDataUpdatedEvents();
}

void WarData::UpdateWarClan(ZT::DictReader& reader)
{
    int clanId = 0;
    reader.Serialise("clan_id", clanId);
    // News of a clan on neither side is dropped. For the others, reading also sorts the players
    // and checks for a flip.
    if (clanId == PlayerWarClan.m_clanId)
        PlayerWarClan.Serialise(reader);
    else if (clanId == OpponentWarClan.m_clanId)
        OpponentWarClan.Serialise(reader);
}

void WarData::AddWarAttack(ZT::DictReader& reader)
{
    int clanId = 0;
    History attack;
    reader.Serialise("clan_id", clanId);
    reader.Serialise("history", attack);
    auto& history = (clanId == PlayerWarClan.m_clanId ? PlayerWarClan : OpponentWarClan).m_history;
    // The same attack may already have come with the clan's whole history; player and time tell it
    // apart from others.
    const auto isSame = [&](const History& one) { return one.m_playerId == attack.m_playerId && one.m_ts == attack.m_ts; };
    if (std::ranges::none_of(history, isSame)) history.push_back(attack);
}

void WarData::SetOpponentBuffLevel(ZT::DictReader& reader)
{
    reader.Serialise("level", m_oppenentBuffLevel);
    m_warDataUpdatedEvents();
}

// The phases

WarData::eState WarData::GetLocalState() const
{
    const double start = PlayerWarClan.m_startTs;
    // An inactive server overrules the clock, whatever the start time says.
    if (start <= 0 || m_serverState == eState::INACTIVE) return eState::INACTIVE;
    if (Now() < WarClock::GetMatchmakingTs(start)) return eState::PREPARE;
    if (Now() < start) return eState::MATCHMAKE;
    // Tested only once the start has passed, since before that a clan may still be waiting for its
    // opponent.
    if (!HasOpponent()) return eState::INACTIVE;
    if (Now() < PlayerWarClan.EndTs()) return eState::ACTIVE;
    // The clock can tell that the fighting is over, but only the result tells whether the war has
    // been settled.
    return m_result == "NOT_FINISHED" ? eState::PROCESSING : eState::FINISHED;
}

bool WarData::IsServerBehind() const
{
    using enum eState;
    // Once the server has got to these phases, the clock can't be ahead of it in a way that needs
    // hurry.
    if (m_serverState == PROCESSING || m_serverState == FINISHED) return false;
    return m_state == PROCESSING || m_state == FINISHED || (m_serverState == MATCHMAKE && m_state == ACTIVE) ||
           (m_serverState == PREPARE && m_state == MATCHMAKE);
}

void WarData::AskForNews(double nextTime)
{
    // The next wait is counted from this time, which may lie in the future.
    m_lastUpdateTime = nextTime;
    const auto request = std::make_shared<GenericServerTransactionLogic>("getWarState");
    request->AddData("clan_id", PlayerWarClan.m_clanId);
    request->Submit();
}

void WarData::Update()
{
    constexpr double SOON = 5, UNTIL_ANSWERED = 1000; // seconds
    // While the server's phase is inactive nothing is asked here, so a pushed message has to start
    // the war.
    if (m_serverState == eState::INACTIVE || !Whereabouts::Current().IsInFrontend()) return;
    // Must be set before IsServerBehind, which compares it with the server's phase.
    m_state = GetLocalState();
    const WarParams& params = *WarParams::Instance();
    const auto socket = ClientSocketController::Instance();
    const float usual = socket && !socket->IsAway() ? params.m_socketUpdateFrequency : params.m_pollingUpdateFrequency;
    const double interval = IsServerBehind() ? SOON : double(usual);
    // Asking at 200 sets the last update to 1200, so with an interval of 5 the question is
    // repeated only after 1205. An answer through SetWarData sets the time back to the present,
    // and the normal pace returns.
    if (RealTime() - m_lastUpdateTime > interval) AskForNews(RealTime() + UNTIL_ANSWERED);
}

// Players

WarData::WarPlayerPtr WarData::FindWarPlayer(int playerId) const
{
    for (const WarClan* clan : {&PlayerWarClan, &OpponentWarClan})
        for (const WarPlayerPtr& player : clan->m_players)
            if (player->m_playerId == playerId) return player;
    return nullptr;
}

WarData::WarPlayerPtr WarData::GetLocalWarPlayer() const { return FindWarPlayer(PlayerData::GetPlayerId()); }

int WarData::GetPlayerFuel() const
{
    const WarPlayerPtr player = GetLocalWarPlayer();
    double refreshTime = 0;
    // The maximum is all that has been granted so far, not what is in hand: 5 granted and 3
    // attacks made leave 2. Who isn't in the war has 0.
    return player ? PlayerWarClan.GetMaxFuel(refreshTime) - player->m_numAttacks : 0;
}

// A hero's car stands at the same place of its player's team, and the other way round.
template <class T, class U>
static std::shared_ptr<U> FindPartner(const WarData& war, const T& one, auto WarData::WarPlayer::* own, auto WarData::WarPlayer::* other)
{
    for (const WarData::WarClan* clan : {&war.OpponentWarClan, &war.PlayerWarClan})
        for (const auto& player : clan->m_players) {
            const auto& team = (*player).*own;
            // Compares addresses, not ids, so the argument must be the very object that stands in
            // a team; a copy of it finds no partner. An empty place gives a null pointer and never
            // matches.
            const auto found = std::ranges::find(team, &one, [](const auto& member) { return static_cast<const T*>(member.get()); });
            const size_t place = size_t(found - team.begin());
            // The other list may be shorter, and then there is no partner.
            if (found != team.end()) return place < ((*player).*other).size() ? ((*player).*other)[place] : nullptr;
        }
    return nullptr;
}

std::shared_ptr<RosterCar> WarData::GetWarHeroCar(const RosterHero& warHero) const
{
    return FindPartner<RosterHero, RosterCar>(*this, warHero, &WarPlayer::m_team, &WarPlayer::m_cars);
}

std::shared_ptr<RosterHero> WarData::GetWarHero(const RosterCar& warCar) const
{
    return FindPartner<RosterCar, RosterHero>(*this, warCar, &WarPlayer::m_cars, &WarPlayer::m_team);
}

// The player's own team

// A hero without a car gets one that anybody can have.
void WarData::_SetTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds)
{
    const RosterData& roster = *PlayerData::GetRoster();
    WarPlayerPtr player = GetLocalWarPlayer();
    // A player who isn't listed yet is added here, without waiting for the server to name him.
    if (!player) {
        player = std::make_shared<WarPlayer>();
        player->m_playerId = PlayerData::GetPlayerId();
        player->m_name = PlayerData::Instance()->GetPlayerName();
        PlayerWarClan.m_players.push_back(player);
        PlayerWarClan.Sort();
    }
    player->m_team.clear();
    player->m_cars.clear();
    for (size_t i = 0; i < heroIds.size(); ++i) {
        const auto hero = roster.GetHero(heroIds[i]);
        const auto car = i < carIds.size() ? roster.GetCar(carIds[i]) : nullptr;
        // Both lists grow by one for each id, even if the roster no longer has the hero. That
        // keeps the later heroes and cars at matching places.
        auto& defender = player->m_team.emplace_back();
        auto& ride = player->m_cars.emplace_back();
        if (!hero) continue;
        defender = std::make_shared<WarTeamHero>();
        // Copies just the roster's part of the hero; the points and damage of the war keep their
        // defaults.
        static_cast<RosterHero&>(*defender) = *hero;
        if (car) {
            ride = std::make_shared<WarTeamCar>(car->m_defId);
            ride->m_id = car->m_id;
            ride->m_level = car->m_level;
        } else if (const auto common = CarParams::Instance()->GetDefaultCarDef(hero->GetElement(), eRarity::Common)) {
            ride = std::make_shared<WarTeamCar>(common->m_id);
            // By this uid GetTeamPower knows the car and leaves it out.
            ride->m_id = COMMON_CAR;
        }
    }
    m_warPlayerUpdatedEvents(*player);
}

std::string WarData::WriteTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds)
{
    // Heroes "a" and "b" with car "c" give "a,b:c". The ids themselves must contain neither a
    // comma nor a colon, or ReadTeam would split them.
    return fmt::format("{}:{}", fmt::join(heroIds, ","), fmt::join(carIds, ","));
}

void WarData::ReadTeam(const std::string& text, Team& team, const std::function<bool(const RosterHero&)>& mayFight)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::vector<std::string> parts = ZT::StringUtils::Split(text, ':');
    RosterData::Uids heroes = ZT::StringUtils::Split(parts.front(), ','), cars;
    // Text without a colon holds heroes only, and all the places for cars stay empty.
    if (parts.size() > 1) cars = ZT::StringUtils::Split(parts[1], ',');
    // Brings both lists to the full size, so that the loop can index them whatever the length of
    // the text.
    heroes.resize(TEAM_SIZE);
    cars.resize(TEAM_SIZE);
    for (size_t i = 0; i < TEAM_SIZE; ++i) {
        const auto hero = roster.GetHero(heroes[i]);
        // A place whose hero is left out loses its car too.
        if (!hero || !mayFight(*hero)) continue;
        // Written by index, so the caller must have given the team's lists their full size
        // beforehand.
        team.m_heroes[i] = heroes[i];
        const auto car = roster.GetCar(cars[i]);
        if (car && car->GetElement() == hero->GetElement()) team.m_cars[i] = cars[i];
    }
}

std::shared_ptr<WarData::Team> WarData::UpdateAndGetPlayerWarTeam() const
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto team = std::make_shared<Team>("war_defence");
    team->m_heroes.resize(TEAM_SIZE);
    team->m_cars.resize(TEAM_SIZE);
    // There are three sources in falling order: the team that stands in the war, the one stored on
    // this device, and the roster's defense team.
    if (const WarPlayerPtr player = GetLocalWarPlayer()) {
        for (size_t i = 0; i < TEAM_SIZE; ++i) {
            const auto hero = i < player->m_team.size() ? player->m_team[i] : nullptr;
            const auto car = i < player->m_cars.size() ? player->m_cars[i] : nullptr;
            // A hero who has left the roster since leaves his place empty, and the others don't
            // move up.
            if (hero && roster.GetHero(hero->m_id)) team->m_heroes[i] = hero->m_id;
            if (car && roster.GetCar(car->m_id)) team->m_cars[i] = car->m_id;
        }
    } else if (const std::string stored = PerPlayerPrefs::GetString(WAR_TEAM); !stored.empty()) {
        ReadTeam(stored, *team, &RosterHero::CanFight);
    } else {
        team->m_heroes = roster.GetTeamHeroes(roster.GetDefenseTeamId());
        team->m_cars = roster.GetTeamCars(roster.GetDefenseTeamId());
        // The assignments replaced the lists made above, so their size has to be set again.
        team->m_heroes.resize(TEAM_SIZE);
        team->m_cars.resize(TEAM_SIZE);
    }
    return team;
}

// What the player has answered and seen

void WarData::WarOptInSeen()
{
    // Stores the start of this war instead of a plain yes, so a war with another start counts as
    // not yet answered.
    m_lastWarOptInChoiceTime = PlayerWarClan.m_startTs;
    PerPlayerPrefs::SetDouble(OPT_IN, m_lastWarOptInChoiceTime);
}

void WarData::ChangeWarOptIn(bool optIn)
{
    if (optIn) return; // who doesn't refuse is in
    const auto request = std::make_shared<GenericServerTransactionLogic>("optOutOfWar");
    request->AddData("clan_id", PlayerWarClan.m_clanId);
    request->Submit();
    // Takes the player out at once, without waiting for the answer. If he isn't listed, this looks
    // for null and removes nobody.
    std::erase(PlayerWarClan.m_players, GetLocalWarPlayer());
}

void WarData::SetWarHelpScreenSeen()
{
    m_hasSeenWarHelpScreen = true;
    // Login takes exactly 1 as seen.
    PerPlayerPrefs::SetInt(HELP_SEEN, 1);
}
