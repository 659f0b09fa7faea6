#pragma once
// A battle in a world without a picture: the stage, the rules, a board and a crew of one hero for each colour.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include <string>
#include <vector>

// Deals what a test wants and keeps what it is told.
class TestMission : public engine::Component, public BattleMission {
public:
    std::string m_next; // colours to be dealt, by their letters; then at random
    bool m_isFinalStage = true;
    std::vector<std::pair<eMissionState, int>> m_ends;

    eElement GetNextGem(int column) override;
    bool IsFinalStage() const override { return m_isFinalStage; }
    void StageFinished(eMissionState state, int enemiesKilled) override { m_ends.emplace_back(state, enemiesKilled); }
    void Awake() override { Provide(this); }
    static const bool g_described;
};

// Notes every number over an actor.
class TestHud : public engine::Component, public BattleHud {
public:
    struct Number {
        std::string m_actor;
        int m_hp;
        eAttackStrength m_strength;
        bool operator==(const Number&) const = default;
    };
    std::vector<Number> m_numbers;
    int m_ownFalls = 0; // of heroes who had more than half their health when they fired the special that came back
    bool m_isReady = true;

    bool IsHudReady() const override { return m_isReady; }
    void OnEnemyDamaged(Actor& enemy, int hp, eAttackStrength strength, engine::Vector3, bool) override;
    void OnHeroDamaged(BattleActor& hero, int hp, eAttackStrength strength, bool) override;
    void OnSpecialAttackFired(BattleActor& hero) override;
    void Awake() override { Provide(this); }

private:
    engine::Ref<BattleActor> m_firing; // who was well when he did
    int m_moves = 0;                   // before he did
    static const bool g_described;
};

class Battle {
public:
    explicit Battle(uint64_t seed = 1, engine::ePicture picture = engine::ePicture::None, int width = 540, int height = 960,
                    std::string builtContent = engine::BuiltContentFolder());
    void Prepare(uint64_t seed); // for the next one
    void Start(const std::vector<MissionEnemy>& enemies, const std::string& layout = "front_3");
    void ShowBoard();                  // before the start: with tiles that can be seen and touched
    void MakeBoard();                  // one that nobody sees, if there is none; the start does it
    void Lay(const std::string& rows); // "rgbypRG,...": capitals are bombs
    void Wait(double seconds);
    bool WaitUntilReady();  // false when the board never comes to rest
    bool IsBoardPlayable(); // full, without a match, with a move
    BattleActor& Hero(size_t index) { return *Game().PlayerActors().at(index)->GetBattleActor(); }
    EnemyActor& Enemy(int index) { return *Game().GetEnemy(index); }
    M3Game& Game() { return *M3Game::Instance(); }
    Match3Controller& Board() { return *Match3Controller::Instance(); }
    int Errors() { return m_world.Errors() + m_world.GetLog().Count(engine::eLog::Error); }

    std::vector<TestHud::Number> TakeNumbers() { return std::exchange(m_hud->m_numbers, {}); }

    engine::World m_world;
    TestMission* m_mission = nullptr;
    TestHud* m_hud = nullptr;
};
