#include "devtools/simulation/FastBattle.h"
#include "app/bundles/AssetBundleManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/ui/canvas/Canvas.h"
#include "mission/MissionTools.h"
#include "player/PlayerData.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <latch>

// Tells nobody how its stage ended.
class FastMission : public MissionController {
public:
    bool m_isOver = false;
    void StageFinished(eState, int) override { m_isOver = true; }
    static const bool g_described;
};
const bool FastMission::g_described = engine::Describe<FastMission>("FastMission").Order(-50);

class FastTrial : public engine::Component, public MissionTrial {
public:
    std::function<void(Mission&)> m_setup;
    void SetupMission(Mission& mission) override { m_setup(mission); }
    void Awake() override { Provide(this); }
    static const bool g_described;
};
const bool FastTrial::g_described = engine::Describe<FastTrial>("FastTrial");

FastBattle::FastBattle(const engine::WorldOptions& game) : m_world({.content = game.content, .builtContent = game.builtContent})
{
    engine::SceneObject& services = m_world.Create("services");
    services.Add<ServerTime>();
    services.Add<ServerTransactionController>();
    services.Add<AssetBundleManager>();
    services.Add<M3PlayerTeam>();
    services.Add<GameplayTracker>();
    engine::SceneObject& tables = m_world.Instantiate("GameParams");
    m_world.Step(FRAME); // reads them
    services.Add<PlayerDataRoot>();
    m_mission = &services.Add<FastMission>();
    m_trial = &services.Add<FastTrial>();
    m_world.KeepThroughLoads(services);
    m_world.KeepThroughLoads(tables);
}

void FastBattle::Begin(uint64_t seed, const std::function<void(MissionController&)>& begin)
{
    m_world.GetRandom().Seed(seed);
    m_world.LoadScene("CarStage");
    m_world.DestroyNow(*m_world.FindObject("Stage")->Get<engine::Graph>()); // it leads through screens
    m_world.Instantiate("Battle/Rules");
    engine::SceneObject& board = m_world.Create("Board", engine::Type::Of<engine::RectTransform>());
    board.Add<engine::Canvas>();
    board.Add<Match3Controller>();
    GameplayTracker::Instance()->Reset();
    m_mission->m_isOver = false;
    begin(*m_mission);
    m_mission->SetupNextStage({});
    Wait();
    Wait();
    for (const auto& animator : m_world.FindAll<engine::Animator>()) animator->SetEnabled(false);
    for (const auto& effect : m_world.FindAll<engine::ParticleEffect>()) effect->SetEnabled(false);
}
void FastBattle::BeginTrial(uint64_t seed, const std::function<void(Mission&)>& setup)
{
    m_trial->m_setup = setup;
    Begin(seed, [](MissionController& mission) { mission.InitTrial(eMissionType::HeroTest); });
}

bool FastBattle::IsOver() const { return m_mission->m_isOver; }
void FastBattle::Wait(double seconds)
{
    for (double time = 0; time < seconds; time += FRAME) m_world.Step(FRAME);
}
bool FastBattle::WaitUntilFree()
{
    constexpr int MOST_FRAMES = 4000; // then something holds it for ever
    for (int frame = 0; !IsOver() && !M3Autoplay::CanMove(); ++frame) {
        if (frame > MOST_FRAMES) throw std::runtime_error("A battle doesn't go on.");
        Wait();
    }
    return !IsOver();
}

void FastBattle::PlayAll(const engine::WorldOptions& game, const std::function<size_t()>& plan,
                         const std::function<void(FastBattle&, size_t)>& play, std::atomic<int>& played, int cores)
{
    if (cores <= 0) cores = int(std::max(1u, std::thread::hardware_concurrency()));
    std::atomic<size_t> next = 0;
    std::atomic<bool> hasFailed = false;
    size_t count = 0;
    std::latch planned(1);
    std::vector<std::exception_ptr> faults(static_cast<size_t>(cores));
    const auto work = [&](size_t core) {
        bool isWaitedFor = core == 0;
        try {
            FastBattle battle(game);
            if (core == 0) {
                count = plan();
                planned.count_down();
                isWaitedFor = false;
            }
            planned.wait();
            for (size_t index; !hasFailed && (index = next++) < count; ++played) play(battle, index);
        } catch (...) {
            faults[core] = std::current_exception();
            hasFailed = true;
            if (isWaitedFor) planned.count_down();
        }
    };
    {
        std::vector<std::jthread> threads;
        for (size_t core = 0; core < size_t(cores); ++core) threads.emplace_back(work, core);
    }
    for (const std::exception_ptr& fault : faults)
        if (fault) std::rethrow_exception(fault);
}
