// Quests open for a day or two: missions one after the other, each with a prize.
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/rules/Rules.h"

using engine::Value;
using Quest = QuestParams::QuestDefinition;

// How often quests of a rarity open, and for how long. The rare ones are there at the weekend.
struct Rhythm {
    Quest::eRarity m_rarity;
    int m_every, m_first, m_days;
};
static constexpr Rhythm RHYTHMS[] = {
    {Quest::eRarity::COMMON, 1, 0, 1}, {Quest::eRarity::UNCOMMON, 2, 0, 2}, {Quest::eRarity::RARE, 7, 2, 2}};

// Who is half as strong again as the hardest of the common quests asks for meets the uncommon ones every day.
static bool HasOutgrownCommonOnes(const Account& player)
{
    constexpr float TOO_EASY = 1.5f;
    const MissionParams& missions = *MissionParams::Instance();
    const size_t next = std::min(size_t(player.GetNumber("campaign")), missions.m_missions.size() - 1);
    int hardest = 0;
    for (const auto& quest : QuestParams::Instance()->m_quests)
        for (const auto& step : quest->m_missions)
            if (const auto mission = FindRow(missions.m_questMissions, &QuestMissionDefinition::m_id, step.m_missionId);
                mission && quest->m_rarity == Quest::eRarity::COMMON)
                hardest = std::max(hardest, mission->m_targetTeamPower);
    return float(missions.m_missions[next]->m_targetTeamPower) > TOO_EASY * float(hardest);
}

// They take turns. The game also hears of those of the next days, so that it can tell when they open.
void DealQuests(Call& call)
{
    const bool needsHarderOnes = HasOutgrownCommonOnes(call.Player());
    constexpr int DAYS_AHEAD = 7;
    const Value quests = Value::NewList(), before = call.State()["quests"];
    const int today = int(call.m_now / DAY);
    for (int day = today - 1; day < today + DAYS_AHEAD; ++day)
        for (size_t kind = 0; kind < std::size(RHYTHMS); ++kind) {
            const Rhythm& rhythm = RHYTHMS[kind];
            const bool isHarder = needsHarderOnes && rhythm.m_rarity == Quest::eRarity::COMMON;
            std::vector<std::string> ids;
            for (const auto& quest : QuestParams::Instance()->m_quests)
                if (quest->m_rarity == (isHarder ? Quest::eRarity::UNCOMMON : rhythm.m_rarity)) ids.push_back(quest->m_id);
            const double finish = DAY * (day + rhythm.m_days);
            if (ids.empty() || day % rhythm.m_every != rhythm.m_first || finish <= call.m_now) continue;
            const int id = day * int(std::size(RHYTHMS)) + int(kind);
            const auto items = before.Items();
            const auto known = std::ranges::find_if(items, [&](const Value& quest) { return quest["id"].ToInt32() == id; });
            const bool isOpen = known != items.end() && day <= today; // it stays what it is
            const int turn =
                isHarder ? day / 2 + 2 + day % 2 * 2 : day / rhythm.m_every; // never the same as the one that is open for two days
            quests.Add(Value::NewObject({{"id", id},
                                         {"def_id", isOpen ? (*known)["def_id"] : Value(ids[size_t(turn) % ids.size()])},
                                         {"start_time", DAY * day},
                                         {"finish_time", finish},
                                         {"progress", isOpen ? (*known)["progress"].ToInt32() : 0}}));
        }
    call.State().Set("quests", quests);
    call.Push("setQuests", Value::NewObject({{"quests", quests}}));
}

struct Step {
    Value m_quest;
    std::shared_ptr<const Quest> m_definition;
    size_t m_index;
    std::shared_ptr<const QuestMissionDefinition> m_mission;
    explicit Step(Call& call) : m_index(size_t(call.Number("mission_index")))
    {
        for (const Value& quest : call.State()["quests"].Items())
            if (quest["id"] == call.m_body["quest_id"]) m_quest = quest;
        m_definition = QuestParams::Instance()->GetQuestDef(m_quest["def_id"].ToText());
        if (!m_definition || m_index >= m_definition->m_missions.size()) throw Refusal("there is no such quest mission");
        m_mission = FindRow(MissionParams::Instance()->m_questMissions, &QuestMissionDefinition::m_id,
                            m_definition->m_missions[m_index].m_missionId);
        if (!m_mission) throw Refusal("the tables lack the quest's mission");
    }
};

static void StartQuestMission(Call& call)
{
    const Step step(call);
    if (int(step.m_index) > step.m_quest["progress"].ToInt32()) throw Refusal("another mission comes first");
    if (call.m_now < step.m_quest["start_time"].ToDouble() || call.m_now > step.m_quest["finish_time"].ToDouble())
        throw Refusal("the quest isn't open");
    StartBattle(call, step.m_mission->m_fuelCost);
}

static void FinishQuestMission(Call& call)
{
    const Step step(call);
    if (!EndBattle(call)) return;
    Value rewards = Value::NewObject();
    if (call.m_body["won"].ToBool()) {
        rewards = MissionRewards(call, *step.m_mission);
        call.Player().Add("xp", step.m_mission->m_xp);
        call.Player().Count("recruits_found", rewards["recruits"].ToInt32());
        if (step.m_quest["progress"].ToInt32() == int(step.m_index)) { // its prize comes once
            AddTo(rewards, ToValue(step.m_definition->m_missions[step.m_index].m_rewards));
            step.m_quest.Set("progress", int(step.m_index) + 1);
            call.Push("setQuestProgress", Value::NewObject({{call.Text("quest_id"), int(step.m_index) + 1}}));
        }
    }
    call.Give(rewards);
    call.PushCounters();
    ShowResults(call, rewards);
}

#ifdef WITH_DEVTOOLS
// Developers end quests and begin new ones, until the next day deals them anew.
static void HackQuests(Call& call)
{
    const Value quests = call.State()["quests"];
    if (call.Text("quest_action") == "expire") {
        for (const Value& quest : quests.Items())
            if (quest["id"] == call.m_body["quest_id"]) quest.Set("finish_time", call.m_now);
    } else {
        const std::string definition = call.Text("quest_def_id");
        if (!QuestParams::Instance()->GetQuestDef(definition)) throw Refusal("there is no such quest");
        int id = 0;
        for (const Value& quest : quests.Items()) id = std::max(id, quest["id"].ToInt32());
        const double start = call.m_body["start_ts"].ToDouble();
        quests.Add(Value::NewObject(
            {{"id", id + 1}, {"def_id", definition}, {"start_time", start}, {"finish_time", start + DAY}, {"progress", 0}}));
    }
    call.Push("setQuests", Value::NewObject({{"quests", quests}}));
}
#endif

const Rules& QuestRules()
{
    static const Rules RULES = {
#ifdef WITH_DEVTOOLS
        {"hackQuests", HackQuests},
#endif
        {"startQuestMission", StartQuestMission},
        {"finishQuestMission", FinishQuestMission}};
    return RULES;
}
