#include "Simulation.h"
#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/motion/Animator.h"
#include "engine/picture/ParticleEffect.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "GoodSpecial.h"
#include "GoodSwap.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/versus/WarData.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

Crews::Crews()
{
    for (const auto& definition : HeroParams::Instance()->m_heroes) {
        if (definition->IsTrainer() || definition->m_specialEffects.empty()) continue;
        RosterHero hero;
        hero.m_defId = definition->m_id;
        const auto rarity = LevelingParams::Instance()->GetRarityDef(hero.GetRarity());
        for (hero.m_ascension = 0; hero.m_ascension <= rarity->GetMaxAscension(); ++hero.m_ascension)
            for (int level = 0; level <= rarity->m_maxLevelPerAscension[size_t(hero.m_ascension)]; ++level) {
                hero.m_xp = hero.GetXpForLevel(level, hero.m_ascension);
                m_heroes[size_t(definition->m_element)].emplace(hero.GetPower(), hero);
            }
    }
}

M3PlayerTeam::RosterHeroes Crews::Make(int power) const
{
    constexpr int NEARLY = 20; // in twentieths of it more
    M3PlayerTeam::RosterHeroes crew;
    for (const auto& heroes : m_heroes) {
        auto first = heroes.lower_bound(power / 5);
        if (first == heroes.end()) --first;
        const auto last = heroes.upper_bound(std::max(first->first, power / 5 + power / 5 / NEARLY));
        const int count = int(std::distance(first, last));
        crew.push_back(std::make_shared<RosterHero>(std::next(first, engine::World::Current().GetRandom().Range(0, count))->second));
    }
    return crew;
}

void SimulatedMission::StageFinished(eState state, int enemiesKilled)
{
    if (state != eState::Won || IsFinalStage()) {
        m_end = state;
        return;
    }
    MissionController::StageFinished(state, enemiesKilled);
    m_isStageWon = true;
}
const bool SimulatedMission::g_described = engine::Describe<SimulatedMission>("SimulatedMission").Order(-50);

Simulation::Simulation()
{
    engine::World& world = m_battle.m_world;
    engine::SceneObject& services = world.Create("services");
    world.KeepThroughLoads(services);
    services.Add<ServerTime>();
    services.Add<ServerTransactionController>();
    services.Add<AssetBundleManager>();
    services.Add<PlayerDataRoot>();
    m_mission = &services.Add<SimulatedMission>();
}

// A third of the time. What strikes plays on timelines.
void Simulation::LeaveOutWhatIsOnlySeen()
{
    for (const auto& animator : m_battle.m_world.FindAll<engine::Animator>()) animator->SetEnabled(false);
    for (const auto& effect : m_battle.m_world.FindAll<engine::ParticleEffect>()) effect->SetEnabled(false);
}

bool Simulation::FireSpecial(bool isCareful)
{
    const bool isLastWave = m_mission->IsFinalStage();
    if (m_savesSpecials && !isLastWave) return false;
    if (m_savesSpecials || !isCareful) return BattleHud::Current().ClickHeroPortrait();
    BattleActor* const hero = FindGoodSpecial(isLastWave);
    if (hero) m_battle.Game().TriggerSpecialAttack(*hero);
    return hero;
}

void Simulation::MakeMove(bool isCareful)
{
    if (!M3Autoplay::CanMove() || FireSpecial(isCareful)) return;
    Match3Controller& board = m_battle.Board();
    const auto strikesBack = [](const auto& enemy) { return enemy->GetBattleActor()->Buffs().HasBuff(eActorBuffType::CounterAttack); };
    const bool isRisky = isCareful && std::ranges::any_of(m_battle.Game().GetEnemies(), strikesBack);
    if (const auto special = board.FindSpecialTile(); special && !isRisky) {
        board.OnClickSpecial(*special);
    } else if (isCareful) {
        if (const auto swap = FindGoodSwap()) board.OnClickSwap(*board.FindTile(swap->first), *board.FindTile(swap->second), false);
    } else if (TilePoint a, b; M3Autoplay::Instance()->FindBestHint(a, b) != M3Autoplay::eHintState::NoMatch) {
        board.OnClickSwap(*board.FindTile(a), *board.FindTile(b), false);
    }
}

Simulation::Result Simulation::Play(uint64_t seed, const M3PlayerTeam::RosterHeroes& crew,
                                    const std::function<void(MissionController&)>& begin, ePlayer player)
{
    constexpr double LOOK = 0.4;                       // seconds, less than autoplay waits for a move
    constexpr int MOST_TURNS = 300, MOST_LOOKS = 1500; // without a turn: ten minutes
    const int errors = m_battle.Errors();
    m_battle.Prepare(seed);
    m_mission->m_isStageWon = false;
    m_mission->m_end.reset();
    m_mission->m_killed = {};
    M3PlayerTeam::Instance()->Init(crew, m_cars);
    begin(*m_mission);
    m_battle.MakeBoard();
    m_mission->SetupNextStage({});
    m_battle.Wait(LOOK);
    LeaveOutWhatIsOnlySeen();
    const bool isAutoplay = player == ePlayer::Careless && !m_savesSpecials;
    if (isAutoplay) M3Autoplay::Instance()->Toggle();
    const float skill = player == ePlayer::Good ? 1 : player == ePlayer::Mixed ? m_skill : 0;
    Result result;
    int turn = -1, looks = 0;                                                                               // since the last turn
    while (!m_mission->m_end && m_battle.Game().TotalTurns() < MOST_TURNS && m_battle.Errors() == errors) { // an error can hold it for ever
        m_battle.Wait(LOOK);
        if (std::exchange(turn, m_battle.Game().TotalTurns()) != m_battle.Game().TotalTurns()) looks = 0;
        if (++looks > MOST_LOOKS) break;
        if (!m_mission->m_end && !m_battle.Board().IsBusy() && !m_battle.IsBoardPlayable()) ++result.m_badBoards;
        if (std::exchange(m_mission->m_isStageWon, false)) {
            m_mission->SetupNextStage({});
            m_battle.Wait(LOOK);
            LeaveOutWhatIsOnlySeen();
        }
        if (!isAutoplay && !m_mission->m_end) MakeMove(engine::World::Current().GetRandom().Value01() < skill);
    }
    result.m_end = m_mission->m_end;
    result.m_turns = m_battle.Game().TotalTurns();
    for (const auto& hero : m_battle.Game().PlayerActors()) result.m_heroesLeft += hero->Health().IsAlive();
    result.m_ownFalls = m_battle.m_hud->m_ownFalls;
    result.m_errors = m_battle.Errors() - errors;
    result.m_killed = m_mission->m_killed;
    result.m_bag = m_mission->ResourceTotal;
    return result;
}

void BeginRaid(MissionController& mission, const Crews& crews, int power)
{
    M3PlayerTeam::Instance()->InitEnemies(crews.Make(power), {});
    mission.InitRaid("");
}

void BeginWar(MissionController& mission, const Crews& crews, int power)
{
    WarData& war = PlayerData::GetClanData()->GetWarData();
    war.PlayerWarClan.m_startTs = ServerTime::GetCurrentTimeInSeconds();
    war.m_buffIndex = engine::World::Current().GetRandom().Range(0, int(WarParams::Instance()->m_buffStats.size()));
    MissionController::WarHeroes defenders;
    for (const auto& hero : crews.Make(power)) {
        const auto& defender = defenders.emplace_back(std::make_shared<WarData::WarTeamHero>());
        static_cast<RosterHero&>(*defender) = *hero;
        defender->m_maxHealth = hero->GetHealthStat();
    }
    M3PlayerTeam::Instance()->InitEnemies(defenders, {});
    mission.InitWar(nullptr, 0);
}

// Its minions are beaten already.
void BeginTitan(MissionController& mission, const Crews&, int power)
{
    constexpr int POWER_OF_FIRST = 800, POWER_TO_NEXT = 350;
    const auto& titans = MissionParams::Instance()->m_titanDefinitions;
    const auto& titan = *titans.at(size_t(std::clamp((power - POWER_OF_FIRST) / POWER_TO_NEXT, 0, int(titans.size()) - 1)));
    const engine::Value stages = engine::Value::NewList();
    for (const MissionStage& stage : titan.m_stages) {
        const engine::Value enemies = engine::Value::NewList();
        for (const MissionEnemy& enemy : stage.m_enemies)
            enemies.Add(engine::Value::NewObject({{"health", stages.Size() ? 0 : enemy.m_health}, {"max_health", enemy.m_health}}));
        stages.Add(engine::Value::NewObject({{"enemies", enemies}}));
    }
    const engine::Value known =
        engine::Value::NewObject({{"state", "ACTIVE"}, {"mode", "KILL_ALL"}, {"titan_id", titan.m_id}, {"stages", stages}});
    ServerTransactionController::Instance()->ProcessClientCommand("setTitanData", engine::WriteJson(known), nullptr);
    mission.InitTitan(titan.m_id, 0, 0);
}

void BeginRace(MissionController& mission, const Crews&, int) { mission.InitRace(); }
