// Raids on a player who is away are fought by the same rules as all others, in a world that nobody sees. Both sides play by themselves.
#include "app/bundles/AssetBundleManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/around/BattleMission.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/ui/canvas/Canvas.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "localserver/AwayBattles.h"
#include "player/PlayerData.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

using engine::UseWorld, engine::Value, engine::World;

class AwayMission : public engine::Component, public BattleMission {
public:
    std::optional<eMissionState> m_end;
    eMissionType GetMissionType() const override { return eMissionType::Raid; }
    void StageFinished(eMissionState state, int) override { m_end = state; }
    void Awake() override { Provide(this); }
    static const bool g_described;
};
const bool AwayMission::g_described = engine::Describe<AwayMission>("AwayMission").Order(-100);

class AwayRaids : public AwayBattles {
public:
    AwayRaids();
    ~AwayRaids() override;
    bool AreWonByAttackers(const Value& attackers, const Value& defenders, uint64_t seed) override;

private:
    void PrepareStage();
    void Wait(double seconds);
    std::unique_ptr<World> m_world;
    engine::Ref<AwayMission> m_mission;
    static const bool g_described;
};

AwayRaids::AwayRaids()
{
    const UseWorld outer(&World::Current());
    const engine::WorldOptions& options = World::Current().Options();
    m_world = std::make_unique<World>(engine::WorldOptions{.content = options.content, .builtContent = options.builtContent});
    engine::SceneObject& services = m_world->Create("services");
    m_world->KeepThroughLoads(services);
    m_world->KeepThroughLoads(m_world->Instantiate("GameParams"));
    m_world->Step(0); // reads the tables
    services.Add<ServerTime>();
    services.Add<ServerTransactionController>();
    services.Add<AssetBundleManager>();
    services.Add<PlayerDataRoot>();
    services.Add<M3PlayerTeam>();
    services.Add<GameplayTracker>();
    m_mission = &services.Add<AwayMission>();
}

AwayRaids::~AwayRaids()
{
    const UseWorld use(m_world.get());
    m_world.reset();
}

void AwayRaids::PrepareStage()
{
    m_world->LoadScene("CarStage");
    m_world->DestroyNow(*m_world->FindObject("Stage")->Get<engine::Graph>()); // it would ask which mission comes next
    m_world->Instantiate("Battle/Rules");
    engine::SceneObject& canvas = m_world->Create("Canvas", engine::Type::Of<engine::RectTransform>());
    canvas.Add<engine::Canvas>();
    engine::SceneObject& board = m_world->Create("Board", &canvas);
    engine::RectTransform::Of(board).SetSize({1036, 740});
    board.Add<Match3Controller>();
}

void AwayRaids::Wait(double seconds)
{
    constexpr double FRAME = 1 / 30.;
    for (double left = seconds; left > 0; left -= FRAME) m_world->Step(std::min(left, FRAME));
}

template <class T> static std::vector<std::shared_ptr<T>> Read(const Value& records)
{
    std::vector<std::shared_ptr<T>> all;
    for (const Value& record : records.Items()) {
        all.push_back(std::make_shared<T>());
        ZT::DictReader reader(record);
        all.back()->Serialise(reader);
        if (all.back()->m_defId.empty()) all.back() = nullptr;
    }
    return all;
}

// Who hasn't won after so long goes home.
bool AwayRaids::AreWonByAttackers(const Value& attackers, const Value& defenders, uint64_t seed)
{
    constexpr double LOOK = 0.4, PATIENCE = 1800; // seconds
    const UseWorld use(m_world.get());
    const int errors = m_world->Errors();
    m_world->GetRandom().Seed(seed);
    m_mission->m_end.reset();
    PrepareStage();
    M3PlayerTeam& teams = *M3PlayerTeam::Instance();
    teams.Init(Read<RosterHero>(attackers["team"]), Read<RosterCar>(attackers["cars"]));
    teams.InitEnemies(Read<RosterHero>(defenders["team"]), Read<RosterCar>(defenders["cars"]));
    M3Game& game = *M3Game::Instance();
    game.InitRaid({teams.Enemies.begin(), teams.Enemies.end()}, "rear_5");
    game.InitTimeLimit(ClientTweakParams::Instance()->m_raidAttackTime, 0, -1);
    Wait(LOOK);
    for (const auto& animator : m_world->FindAll<engine::Animator>()) animator->SetEnabled(false); // a third of the time
    for (const auto& effect : m_world->FindAll<engine::ParticleEffect>()) effect->SetEnabled(false);
    M3Autoplay::Instance()->Toggle();
    const double end = m_world->Time() + PATIENCE;
    while (!m_mission->m_end && m_world->Time() < end && m_world->Errors() == errors) Wait(LOOK);
    if (m_world->Errors() > errors) return AwayBattles::AreWonByAttackers(attackers, defenders, seed); // it might go on for ever
    return m_mission->m_end == eMissionState::Won;
}

const bool AwayRaids::g_described = engine::Describe<AwayRaids>("AwayRaids");
