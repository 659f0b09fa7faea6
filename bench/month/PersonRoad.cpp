// What he drives next, and how it went.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "Person.h"
#include "rules/FuelTank.h"

using engine::Value;

static constexpr double FLASK_IS_WORTH_IT = 240; // seconds that must be left
static constexpr double SURE = 0.97;             // of the strength that a mission asks for

static double StrengthFor(const MissionDefinition& mission, int power) { return double(power) / mission.m_targetTeamPower; }

int Person::Fuel() const
{
    float wait = 0;
    return FuelTank::Of(eFuelType::campaign_fuel, m_account.Level()).Count(State()["resources"]["campaign_fuel"].ToDouble(), m_now, wait);
}

bool Person::CanDrive(const MissionDefinition& mission) const
{
    return Fuel() >= mission.m_fuelCost || (Left() > FLASK_IS_WORTH_IT && Held("campaign_flasks") > 0);
}

// Each fourth battle is against others, and whatever the road leaves time for. Who has five minutes wants to get on first.
bool Person::Fight()
{
    if (m_habit.m_hurries && m_day.m_won == 0 && Drive()) return true;
    return (m_diary.m_battles % 4 == 3 && FightOthers()) || Drive() || FightOthers();
}

bool Person::Drive()
{
    const Team team = Best();
    const Plan plan = Choose(team);
    if (!plan.m_mission) return false;
    if (Fuel() < plan.m_mission->m_fuelCost) {
        Ask("useFuelFlask", Value::NewObject({{"flask_type", "campaign_flasks"}}));
        Spend(4);
    }
    Play(plan, plan.m_colour == eElement::NUM ? team : WithColour(plan.m_colour));
    return true;
}

// The next mission, as often as somebody of his strength has hope; each third time something else.
Person::Plan Person::Choose(const Team& team)
{
    const auto& missions = MissionParams::Instance()->m_missions;
    const int next = m_account.GetNumber("campaign");
    const Plan beside = ChooseBesideTheRoad(team);
    if (beside.m_mission && m_diary.m_battles % 3 == 2 && !m_habit.m_hurries) return beside;
    if (size_t(next) < missions.size()) {
        const auto& mission = missions[size_t(next)];
        if (next != m_triedMission || team.m_power > m_triedPower * 1.02) m_tries = 0;
        const double strength = StrengthFor(*mission, team.m_power);
        const int most = strength >= 1 ? 4 : strength >= 0.92 ? 2 : strength >= 0.8 ? 1 : 0;
        if (m_tries < most && CanDrive(*mission)) return {mission, Plan::eKind::Next};
        if (m_tries < most) return {}; // keeps the fuel for it
    }
    return beside.m_mission ? beside : ChooseAgain(team);
}

// Side roads, then quests
Person::Plan Person::ChooseBesideTheRoad(const Team& team) const
{
    constexpr int QUESTS_OPEN = 7, ENOUGH_LOSSES = 2;
    const MissionParams& params = *MissionParams::Instance();
    const auto isFit = [&](const MissionDefinition& mission) { return StrengthFor(mission, team.m_power) >= SURE && CanDrive(mission); };
    for (const auto& side : params.m_sideMissions) {
        const bool isReached =
            params.GetDistrictFirstMissionIndex(side->m_districtIndex) + side->m_missionIndex < m_account.GetNumber("campaign");
        const bool isWon = Account::Level(State()["progress"]["side_mission_stars"], side->m_campaignIndex) > 0;
        const auto losses = m_sideLosses.find(side->m_id);
        if (isReached && !isWon && isFit(*side) && (losses == m_sideLosses.end() || losses->second < ENOUGH_LOSSES))
            return {side, Plan::eKind::Side};
    }
    if (m_account.Level() < QUESTS_OPEN) return {};
    for (const Value& quest : State()["quests"].Items()) {
        if (quest["start_time"].ToDouble() > m_now || quest["finish_time"].ToDouble() < m_now + BATTLE) continue;
        const auto definition = QuestParams::Instance()->GetQuestDef(quest["def_id"].ToText());
        const int step = quest["progress"].ToInt32();
        if (!definition || size_t(step) >= definition->m_missions.size()) continue;
        const auto mission =
            FindRow(params.m_questMissions, &QuestMissionDefinition::m_id, definition->m_missions[size_t(step)].m_missionId);
        if (mission && isFit(*mission)) return {mission, Plan::eKind::Quest, quest["id"].ToInt32(), step};
    }
    return {};
}

// For stars that are missing, or where the most recruits are.
Person::Plan Person::ChooseAgain(const Team& team) const
{
    constexpr double WORTH_OF_STARS = 40, FOR_RECRUITS = 1.05, FOR_STARS = 1.12;
    Plan best;
    double most = 0;
    for (const auto& mission : MissionParams::Instance()->m_missions) {
        if (mission->m_campaignIndex >= m_account.GetNumber("campaign") || !CanDrive(*mission)) continue;
        const int stars = Account::Level(State()["progress"]["campaign_stars"], mission->m_campaignIndex);
        const double strength = StrengthFor(*mission, team.m_power);
        double worth = strength >= FOR_RECRUITS ? double(mission->m_recruits) / mission->m_fuelCost : 0;
        if (stars < 3 && strength >= FOR_STARS) worth += WORTH_OF_STARS;
        if (worth <= most) continue;
        most = worth;
        best = {mission, Plan::eKind::Again, -1, 0, stars == 2 ? mission->m_threeStarColour : eElement::NUM};
    }
    return best;
}

void Person::Play(const Plan& plan, const Team& team)
{
    const bool isQuest = plan.m_kind == Plan::eKind::Quest;
    const std::string& id = plan.m_mission->m_id;
    const Value which =
        isQuest ? Value::NewObject({{"quest_id", plan.m_quest}, {"mission_index", plan.m_step}}) : Value::NewObject({{"mission_name", id}});
    if (!Ask(isQuest ? "startQuestMission" : "startLevel", which)) return Spend(BATTLE);
    const auto begin = [&](MissionController& controller) { isQuest ? controller.InitQuest(0, 0, id) : controller.InitMission(id, 0); };
    const Simulation::Result result = Battle(team, begin);
    if (!result.m_end) m_diary.m_endless.push_back(fmt::format("{} of person {}", id, m_seed));
    NoteBattle(plan, team, result);
    Ask(isQuest ? "finishQuestMission" : "completeLevel", Report(plan, team, result));
    CountTask(isQuest ? "heist_missions" : "campaign_missions", isQuest || result.m_end == eMissionState::Won);
}

void Person::UseTickets()
{
    const int last = m_account.GetNumber("campaign") - 1;
    if (last < 0) return;
    const MissionDefinition& mission = *MissionParams::Instance()->m_missions[size_t(last)];
    const int count = std::min(Held("loot_tickets"), Fuel() / mission.m_fuelCost);
    if (count <= 0 || !Ask("autoWinLevel", Value::NewObject({{"mission_name", mission.m_id}, {"count", count}}))) return;
    m_day.m_fuel += count * mission.m_fuelCost;
    CountTask("campaign_missions", count);
    Spend(8);
}

Value Person::Report(const Plan& plan, const Team& team, const Simulation::Result& result) const
{
    const Value used = Value::NewList(), colours = Value::NewObject();
    int killed = 0;
    for (const Hero& hero : team.m_heroes) used.Add(hero->m_defId);
    for (size_t i = 0; i < size_t(eElement::NUM); ++i)
        colours.Set(engine::EnumText(eElement(i)), result.m_killed.at(i)), killed += result.m_killed[i];
    return Value::NewObject({{"mission_name", plan.m_mission->m_id},
                             {"quest_id", plan.m_quest},
                             {"mission_index", plan.m_step},
                             {"won", result.m_end == eMissionState::Won},
                             {"enemies_killed", killed},
                             {"colors_killed", colours},
                             {"heroes_alive", result.m_heroesLeft},
                             {"heroes_used", used},
                             {"resource_total", result.m_bag},
                             {"items", Value::NewObject()}});
}

void Person::NoteBattle(const Plan& plan, const Team& team, const Simulation::Result& result)
{
    const bool isWon = result.m_end == eMissionState::Won;
    m_day.m_fuel += plan.m_mission->m_fuelCost;
    if (plan.m_kind == Plan::eKind::Side && !isWon) ++m_sideLosses[plan.m_mission->m_id];
    if (plan.m_kind != Plan::eKind::Next) {
        ++m_day.m_others;
        return;
    }
    ++(isWon ? m_day.m_won : m_day.m_lost);
    const int mission = m_account.GetNumber("campaign");
    if (m_triedMission != mission && StrengthFor(*plan.m_mission, team.m_power) >= 1) {
        ++m_diary.m_firstTries;
        m_diary.m_firstTriesWon += isWon;
    }
    m_tries = isWon ? 0 : m_tries + 1;
    m_triedMission = mission, m_triedPower = team.m_power;
}
