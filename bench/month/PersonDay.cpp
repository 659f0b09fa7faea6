// How a day goes, and what is picked up on the way: levels, gifts, chests and goals.
#include "engine/core/Json.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/goals/AchievementParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/Call.h"
#include "Person.h"
#include "player/PlayerTutorial.h"
#include "server/ServerTransactionController.h"

using engine::Value;

static constexpr double HOUR = 3600, DAY = 24 * HOUR, FIRST_DAY = 1'767'225'600;
static constexpr int DAYS = 35; // the last of those who go on find the end
static constexpr const char* TASKS[] = {"daily_tasks", "weekly_tasks"};

Habit Habit::Named(std::string_view name)
{
    if (name == "brief") return {.m_sittings = {{20, 5}}, .m_hurries = true};
    if (name == "long") return {.m_sittings = {{8, 60}, {13, 60}, {19, 120}}};
    return {.m_sittings = {{8, 10}, {13, 5}, {20, 25}}, .m_buysVip = name == "keys"};
}

static Value NewState(GameHost& host, double now)
{
    const engine::UseWorld use(&host.GetWorld());
    return Account::NewState(1, now, false);
}

// Some begin on a Monday, some on a Sunday.
Person::Person(GameHost& host, Simulation& simulation, int seed, Habit habit)
    : m_host(host), m_simulation(simulation), m_seed(seed), m_habit(std::move(habit)), m_skill(0.15f + 0.1f * float(seed % 7)),
      m_now(FIRST_DAY + (seed % 7) * DAY + 8 * HOUR), m_buildersBusyUntil(m_now), m_account(NewState(host, m_now))
{
    host.GetWorld().GetRandom().Seed(uint64_t(seed) + 1000);
    City().Clear(); // of who came before
}

Diary Person::PlayMonth()
{
    const double start = m_now - 8 * HOUR;
    Ask("createAccount");
    for (int day = 0; day < DAYS; ++day) {
        m_day = {};
        for (const auto& [hour, minutes] : m_habit.m_sittings) {
            m_now = std::max(m_now, start + day * DAY + hour * HOUR);
            Sit(minutes * 60);
        }
        EndDay();
    }
    return std::move(m_diary);
}

// The server

int Person::Storage(std::string_view resource) const
{
    const engine::UseWorld use(&m_host.GetWorld());
    return m_account.GetStorage(resource);
}

bool Person::Ask(const char* handler, const Value& body)
{
    const Value before = State().Copy();
    try {
        const engine::UseWorld use(&m_host.GetWorld());
        Call call{m_host, &m_account, body, m_now};
        call.CarryOut(handler);
        m_answer = call.m_own;
        for (auto& [command, data] : call.m_pushes) m_heard[command] = data;
    } catch (const std::exception& refusal) {
        m_account = Account(before);
        ++m_diary.m_refused[fmt::format("{}: {}", handler, refusal.what())];
        return false;
    }
    NoteGoods(handler, before);
    return true;
}

Value Person::Heard(const std::string& command) const
{
    const auto found = m_heard.find(command);
    return found == m_heard.end() ? Value() : found->second;
}

void Person::NoteGoods(const char* handler, const Value& before)
{
    for (const auto [name, amount] : State()["resources"].Entries()) {
        if (!engine::ParseEnum<eResourceType>(name)) continue;
        const int change = amount.ToInt32() - before["resources"][name].ToInt32();
        if (change == 0) continue;
        m_diary.m_goods[fmt::format("{} {} {}", name, change > 0 ? "from" : "for", handler)] += std::abs(change);
        if (change > 0 && (name == "cash" || name == "metal")) CountTask(fmt::format("earn_{}", name), change);
    }
}

bool Person::CanPay(const ResourceCollection& cost, int cashLeft) const
{
    return std::ranges::all_of(cost.m_items, [&](const auto& one) {
        return Held(one.m_resourceType) >= one.m_amount * (one.m_resourceType == eResourceType::cash ? cashLeft : 1);
    });
}

void Person::TellGame()
{
    ServerTransactionController& game = *ServerTransactionController::Instance();
    game.ProcessClientCommand("setRoster", engine::WriteJson(State()["roster"]), nullptr);
    game.ProcessClientCommand("setHeroEquipment", engine::WriteJson(State()["equipment"]), nullptr);
}

// A sitting

void Person::Sit(double seconds)
{
    constexpr double ARRIVING = 15, WORTH_WAITING = 150, STAYS_LONGER = 30; // for a battle
    m_end = m_now + seconds;
    Ask("login");
    m_day.m_fullTanks += Fuel() >= LevelingParams::Instance()->GetMaxCampaignFuel(m_account.Level());
    Spend(ARRIVING);
    LookAfterClan();
    for (LookAfterAll(); Left() >= BATTLE - STAYS_LONGER; LookAfterAll()) {
        if (Fight()) continue;
        const double wait = WaitForSomething();
        const bool hasPatience = wait < Left() - BATTLE && (wait < WORTH_WAITING || seconds >= HOUR);
        m_day.m_idle += hasPatience ? wait : Left();
        if (!hasPatience) break;
        m_now += wait + 1;
    }
    UseTickets();
}

void Person::LookAfterAll()
{
    RiseLevels();
    FinishWork();
    CollectFarms();
    TakeGifts();
    TakeStarChests();
    SummonAll();
    TellGame();
    Produce(true);
    Produce(false);
    GrowCrew();
    Equip();
    TuneCars();
    SaveTeam();
    Build();
    Learn();
    BuyFromMarket();
    TakeGoals();
    TellGame();
}

double Person::WaitForSomething() const
{
    double soonest = DAY;
    for (const Value& builder : State()["base"]["builders"].Items()) soonest = std::min(soonest, builder["ts"].ToDouble() - m_now);
    const auto& missions = MissionParams::Instance()->m_missions;
    const size_t next = std::min(size_t(m_account.GetNumber("campaign")), missions.size() - 1);
    if (const int missing = missions[next]->m_fuelCost - Fuel(); missing > 0)
        soonest = std::min(soonest, missing * double(EconomyParams::Instance()->m_campaignFuel));
    return std::max(soonest, 1.);
}

void Person::EndDay()
{
    const auto& missions = MissionParams::Instance()->m_missions;
    const size_t next = size_t(m_account.GetNumber("campaign"));
    double minutes = 0;
    for (const auto& sitting : m_habit.m_sittings) minutes += sitting.m_minutes;
    m_day.m_mission = double(next), m_day.m_level = m_account.Level(), m_day.m_stronghold = Stronghold();
    for (size_t district = 0; district < MissionParams::Instance()->m_districtStarChests.size(); ++district)
        m_day.m_stars += StarsIn(int(district));
    m_day.m_strength = double(Best().m_power) / missions[std::min(next, missions.size() - 1)]->m_targetTeamPower;
    m_day.m_cash = double(Held("cash")) / Storage("cash"), m_day.m_metal = double(Held("metal")) / Storage("metal");
    m_day.m_trophies = State()["raid"]["score"].ToDouble();
    m_day.m_gems = Held("gems"), m_day.m_recruits = Held("recruits"), m_day.m_keys = Held("keys");
    m_day.m_idle /= minutes * 60;
    m_day.m_buildersIdle += std::max(m_now - m_buildersBusyUntil, 0.);
    m_buildersBusyUntil = std::max(m_buildersBusyUntil, m_now);
    m_day.m_buildersIdle /= DAY;
    m_day.m_fullTanks /= double(m_habit.m_sittings.size());
    NoteWait(next);
    m_diary.m_days.push_back(m_day);
    m_tries = 0; // after a night there is hope again
    for (const auto& missing : {MissingToAscend(), MissingForCars()})
        for (const auto& [resource, amount] : missing) ++m_diary.m_waits[engine::EnumText(resource)];
}

void Person::NoteWait(size_t next)
{
    constexpr int LONG = 3, FORTNIGHT = 14;
    if (m_diary.m_roadEnded > 0) return;
    const int day = int(m_diary.m_days.size()) + 1;
    const auto& missions = MissionParams::Instance()->m_missions;
    const bool isNew = day == 1 || double(next) > m_diary.m_days.back().m_mission;
    m_diary.m_wait = isNew ? 0 : m_diary.m_wait + 1;
    m_diary.m_longestWait = std::max(m_diary.m_longestWait, m_diary.m_wait);
    m_diary.m_newInFortnight += isNew && day <= FORTNIGHT;
    if (next >= missions.size())
        m_diary.m_roadEnded = day;
    else if (m_diary.m_wait > LONG)
        m_diary.m_longWaits[missions[next]->m_id] = m_diary.m_wait;
}

// The lessons of the first evening, which the server knows by what they give: builders finish at once, and the forge and its first work are free.
void Person::Learn()
{
    using enum PlayerTutorial::eLesson;
    const auto isDone = [&](PlayerTutorial::eLesson lesson) { return Account::Bit(State()["tutorial"], int(lesson)); };
    const auto finish = [&](PlayerTutorial::eLesson lesson) {
        if (!isDone(lesson)) Ask("completeTutorialLesson", Value::NewObject({{"lesson_id", int(lesson)}})), Spend(20);
    };
    const size_t won = size_t(m_account.GetNumber("campaign"));
    constexpr size_t FOR_EACH_MISSION = 3;
    for (size_t i = 0; i < std::min(won * FOR_EACH_MISSION, PlayerTutorial::COMPULSORY_LESSONS.size()); ++i)
        finish(PlayerTutorial::COMPULSORY_LESSONS[i]);
    if (m_account.Counted("items_crafted") > 0) finish(ForgeUnlocked);
}

// What comes by itself

void Person::RiseLevels()
{
    const LevelingParams& leveling = *LevelingParams::Instance();
    while (Held("xp") >= leveling.GetMaxXp(m_account.Level()) && m_account.Level() + 1 < int(leveling.m_maxXpPerPlayerLevel.size())) {
        Ask("playerLevelUp");
        Spend(4);
    }
}

void Person::TakeGifts()
{
    const EconomyParams& economy = *EconomyParams::Instance();
    const Value tags = Value::NewList();
    for (const Value& mail : State()["mail"].Items())
        if (mail["rewards"].Size() && !mail["read"].ToBool()) tags.Add(mail["tag"]);
    if (tags.Size()) Ask("updateMail", Value::NewObject({{"tags", tags}, {"delete_mail", true}})), Spend(6 * double(tags.Size()));
    const auto isDue = [&](double time) { return time >= 0 && time <= m_now; };
    const Value& ladder = State()["daily_reward"];
    if (m_account.GetNumber("campaign") >= 4 && isDue(ladder["daily_reward_ts"].ToDouble()))
        Ask("collectDailyReward", Value::NewObject({{"reward_index", ladder["daily_reward"]}})), Spend(6);
    if (isDue(State()["resources"]["daily_drop"].ToDouble() + economy.m_dailyDropCooldown)) Ask("collectDailyDrop"), Spend(3);
    if (const Value* vip = m_account.FindSubscription("vip");
        vip && (*vip)["days"].ToInt32() > 0 && isDue((*vip)["collect_time"].ToDouble()))
        Ask("collectSubscription", Value::NewObject({{"type", "vip"}})), Spend(3);
    for (const char* type : {"enemy_chest", "hero_chest"}) {
        const Value chest = State()["chests"][type], which = Value::NewObject({{"chest_type", type}});
        if (const double rest = chest["ts"].ToDouble(); rest > 0 && rest <= m_now)
            Ask("updateChest", which);
        else if (rest <= 0 && chest["count"].ToInt32() >= chest["target"].ToInt32())
            Ask("collectChest", which), Spend(6);
    }
}

int Person::StarsIn(int district) const
{
    int stars = 0;
    const auto add = [&](const auto& missions, const char* list) {
        for (const auto& mission : missions)
            if (mission->m_districtIndex == district) stars += Account::Level(State()["progress"][list], mission->m_campaignIndex);
    };
    add(MissionParams::Instance()->m_missions, "campaign_stars");
    add(MissionParams::Instance()->m_sideMissions, "side_mission_stars");
    return stars;
}

void Person::TakeStarChests()
{
    const auto& districts = MissionParams::Instance()->m_districtStarChests;
    for (int district = 0; size_t(district) < districts.size(); ++district) {
        const auto& chests = districts[size_t(district)]->m_chests;
        const auto opened = size_t(Account::Level(State()["progress"]["star_chests_claimed"], district));
        if (opened >= chests.size() || StarsIn(district) < chests[opened].m_stars) continue;
        Ask("collectStarChest", Value::NewObject({{"district_index", district}}));
        Spend(6);
    }
}

// Goals

void Person::CountTask(const std::string& task, int amount)
{
    for (auto& progress : m_taskProgress) progress[task] += amount;
}

void Person::TakeGoals()
{
    for (const size_t list : {0, 1}) TakeTasks(list);
    for (int i = 0; i < int(AchievementParams::eAchievementId::NUM); ++i) {
        const std::string id = engine::EnumText(AchievementParams::eAchievementId(i));
        for (int level = -1; level != State()["achievements"][id].ToInt32();) { // until nothing more is given
            level = State()["achievements"][id].ToInt32();
            Ask("collectAchievement", Value::NewObject({{"id", id}, {"level", level}}));
        }
    }
}

void Person::TakeTasks(size_t list)
{
    const char* name = TASKS[list];
    if (State()["tasks"][name]["expire_ts"].ToDouble() <= m_now) Ask("refreshDailyTasks");
    if (const double expires = State()["tasks"][name]["expire_ts"].ToDouble(); std::exchange(m_tasksExpire[list], expires) != expires)
        m_taskProgress[list].clear();
    const Value told = Value::NewObject();
    for (const auto& [task, amount] : m_taskProgress[list]) told.Set(task, amount);
    Ask("bulkUpdateTaskProgress", Value::NewObject({{"list_id", name}, {"progress", told}}));
    for (size_t i = 0; i < State()["tasks"][name]["tasks"].Size(); ++i) {
        const Value task = State()["tasks"][name]["tasks"][i];
        if (!task["collected"].ToBool()) Ask("collectTask", Value::NewObject({{"list_id", name}, {"task_type", task["type"]}}));
    }
    if (const Value all = State()["tasks"][name]["complete_all"]; !all["collected"].ToBool())
        Ask("collectTask", Value::NewObject({{"list_id", name}, {"task_type", "complete_all"}}));
}
