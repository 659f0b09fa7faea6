// What he does with and against others: his clan, raids, titans and wars.
#include "battle/actors/M3PlayerTeam.h"
#include "engine/core/Json.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "Person.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/PlayerRaidData.h"
#include "player/versus/WarData.h"
#include "rules/FuelTank.h"
#include "rules/WarClock.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <numeric>

using engine::EnumText, engine::Value;

static constexpr int OWN_ID = 1;

// His clan

Value Person::City() const { return m_host.GetDocuments().Get(fmt::format("city-{}", OWN_ID)); }
bool Person::HasClan() const { return City()["player"]["clan"].ToInt32() > 0; }

void Person::LookAfterClan()
{
    if (m_account.Level() < ClientTweakParams::Instance()->m_clanUnlockPlayerLevel || (!HasClan() && !JoinClan())) return;
    LendHands();
    GiveFlags();
    Ask("collectCashVanBuff");
    Ask("collectBuildTimeBuff");
    const Value war = City()["war"];
    if (m_account.Level() < ClientTweakParams::Instance()->m_warUnlockPlayerLevel || war["phase"].AsText() != "PREPARE") return;
    const Team team = Best();
    const Value heroes = Value::NewList(), cars = Value::NewList();
    for (const Hero& hero : team.m_heroes) heroes.Add(hero->m_id);
    for (const Car& car : team.m_cars) cars.Add(car ? car->m_id : "");
    Ask("setWarTeam", Value::NewObject({{"team", heroes}, {"cars", cars}}));
}

// The first of the list would have him.
bool Person::JoinClan()
{
    Ask("getRecruitingClans");
    const Value clans = Heard("setDataBucket")["data"]["clans"];
    if (clans.Size() == 0 || !Ask("joinClan", Value::NewObject({{"clan_id", clans[size_t(0)]["clan_id"]}}))) return false;
    Note("a clan");
    Spend(40);
    return HasClan();
}

void Person::LendHands()
{
    Ask("getPlayerClanData"); // and the others go on with theirs
    const Value helps = City()["helps"].Copy();
    for (const Value& help : helps.Items()) {
        const Value which = Value::NewObject({{"help_uid", help["help_uid"]}});
        const bool isOwn = help["player_id"] == Value(OWN_ID);
        for (int hands = isOwn ? help["help_collects"].ToInt32() : 0; hands > 0 && Ask("collectClanBuildingHelp", which); --hands) {
            ++m_day.m_hands;
            Spend(2);
        }
        if (!isOwn && help["help_required"].ToInt32() > 0 && !std::ranges::count(help["helpers"].Items(), Value(OWN_ID)))
            Ask("helpClanMember", which), Spend(2);
    }
}

void Person::GiveFlags()
{
    for (const char* tokens : {"clan_buff_tokens", "clan_buff_tokens_lg"})
        while (Held(tokens) > 0) {
            const auto pole = Held(tokens) % 2 ? eClanBuffCategory::hq : eClanBuffCategory::titan;
            const bool isSmall = std::string_view(tokens) == "clan_buff_tokens";
            if (!Ask("donateToClanBuff", Value::NewObject({{"category", EnumText(pole)}, {"is_small", isSmall}}))) break;
            Spend(1);
        }
}

// Battles against others: a war has its days; else raids and titans take turns.

bool Person::FightOthers()
{
    const auto hasFuel = [&](eFuelType type, const char* flask) {
        float wait = 0;
        const double timer = State()["resources"][EnumText(type)].ToDouble();
        return FuelTank::Of(type, m_account.Level()).Count(timer, m_now, wait) > 0 ||
               (Held(flask) > 0 && Ask("useFuelFlask", Value::NewObject({{"flask_type", flask}})));
    };
    if (m_account.Level() < ClientTweakParams::Instance()->m_raidUnlockPlayerLevel) return false;
    if (HasClan() && AttackInWar()) return true;
    const bool isThere = HasClan() && City()["titan"]["state"].AsText() == "ACTIVE";
    if (isThere && m_day.m_titans <= m_day.m_raids && hasFuel(eFuelType::titan_fuel, "titan_flasks") && AttackTitan()) return true;
    return hasFuel(eFuelType::raid_fuel, "raid_flasks") && Raid();
}

// The game's own classes read what the server has pushed.
void Person::PassOn(const char* command)
{
    ServerTransactionController::Instance()->ProcessClientCommand(command, engine::WriteJson(Heard(command)), nullptr);
}

Simulation::Result Person::Battle(const Team& team, const std::function<void(MissionController&)>& begin)
{
    m_simulation.m_cars = team.m_cars;
    m_simulation.m_skill = m_skill;
    const uint64_t seed = uint64_t(m_seed) * 100'000 + uint64_t(m_diary.m_battles++);
    const Simulation::Result result = m_simulation.Play(seed, team.m_heroes, begin, Simulation::ePlayer::Mixed);
    m_diary.m_errors += result.m_errors;
    m_now += AROUND_IT + result.m_turns * MOVE;
    return result;
}

bool Person::Raid()
{
    if (!Ask("getRaidOpponent") || !Ask("startRaid")) return false;
    PassOn("setPlayerRaidOpponent");
    const auto opponent = PlayerData::GetRaidData()->Opponent();
    const Simulation::Result result = Battle(Best(), [&](MissionController& mission) {
        M3PlayerTeam::Instance()->InitEnemies(opponent->m_team, opponent->m_cars);
        mission.InitRaid("");
    });
    const bool isWon = result.m_end == eMissionState::Won;
    const int beaten = std::accumulate(result.m_killed.begin(), result.m_killed.end(), 0);
    Ask("finishRaid", Value::NewObject({{"won", isWon}, {"result", isWon ? "WON" : "LOST"}, {"enemies_killed", beaten}}));
    ++m_day.m_raids;
    m_day.m_raidsWon += isWon;
    return true;
}

// Its guards first, for they are its armour.
bool Person::AttackTitan()
{
    Ask("getPlayerClanData");
    const Value titan = Heard("setTitanData");
    int stage = int(titan["stages"].Size()) - 1;
    const auto stands = [](const Value& enemy) { return enemy["health"].ToInt32() > 0; };
    while (stage >= 0 && std::ranges::none_of(titan["stages"][size_t(stage)]["enemies"].Items(), stands)) --stage;
    if (stage < 0) return false;
    PassOn("setTitanData");
    if (!Ask("startTitanBattle", Value::NewObject({{"stage", stage}, {"use_bonus_fuel", true}}))) return false;
    const std::string id = titan["titan_id"].ToText();
    Battle(Best(), [&](MissionController& mission) { mission.InitTitan(id, stage, 0); });
    const Value damage = Value::NewList(m_simulation.m_battle.Game().GetEnemyDamage());
    Ask("finishTitanBattle", Value::NewObject({{"titan_id", id}, {"stage", stage}, {"damage", damage}, {"items", Value::NewObject()}}));
    ++m_day.m_titans;
    return true;
}

// Each hero fights once in a war. He takes the strongest rival whom these five can beat.
bool Person::AttackInWar()
{
    const Value war = City()["war"];
    const std::string key = std::to_string(OWN_ID);
    double refill = 0;
    if (war["phase"].AsText() != "ACTIVE" || !war["players"].Contains(key) ||
        war["players"][key]["num_attacks"].ToInt32() >= WarClock::GetMaxFuel(war["start"].ToDouble(), m_now, refill))
        return false;
    const Team team =
        MakeTeam(BestOfEachColour([&](const RosterHero& hero) { return war["used"].Contains(hero.m_id) ? -1 : hero.GetPower(); }));
    if (team.m_heroes.size() < 3 || !Ask("getWarState")) return false;
    PassOn("setWarData");
    WarData& told = PlayerData::GetClanData()->GetWarData();
    told.PlayerWarClan.m_startTs = ServerTime::GetCurrentTimeInSeconds();
    WarData::WarPlayerPtr target;
    const auto worth = [&](const WarData::WarPlayerPtr& rival) {
        const int power = rival->GetTeamPower();
        return power <= team.m_power ? power : -power;
    };
    for (const auto& rival : told.OpponentWarClan.m_players)
        if (!rival->m_isDead && rival->m_attacker <= 0 && (!target || worth(rival) > worth(target))) target = rival;
    if (!target) return false;
    const Value heroes = Value::NewList(), which = Value::NewObject({{"opponent_id", target->m_playerId}, {"attack_team", heroes}});
    for (const Hero& hero : team.m_heroes) heroes.Add(hero->m_id);
    if (!Ask("reserveWarOpponent", which)) return false;
    const int flags = m_answer["buff_level"].ToInt32();
    if (!Ask("startWarAttack", which) || m_answer["result"].AsText() != "SUCCESS") return false;
    Battle(team, [&](MissionController& mission) {
        M3PlayerTeam::Instance()->InitEnemies(target->m_team, {target->m_cars.begin(), target->m_cars.end()});
        mission.InitWar(target, flags);
    });
    which.Set("damage", Value::NewList(m_simulation.m_battle.Game().GetEnemyDamage()));
    Ask("finishWarAttack", which);
    ++m_day.m_wars;
    return true;
}
