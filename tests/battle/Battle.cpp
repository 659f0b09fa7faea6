/*
 * Sets up a whole battle for a test and moves its time on by hand. The constructor makes the
 * mission, the hud and the tables once and keeps them through scene loads; Prepare then seeds,
 * clears the notes, loads the stage and picks the crew. Start adds a board if there is none and
 * hands the enemies to M3Game. After that the battle goes on through Wait, while TestMission and
 * TestHud note what they are told.
 */
#include "Battle.h"
#include "battle/actors/Actor.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/roster/RosterHero.h"

using engine::World;

eElement TestMission::GetNextGem(int column)
{
    if (m_next.empty()) return BattleMission::GetNextGem(column);
    // The place of the letter in "rgbpy" becomes the eElement, so "b" gives 2; m_next must hold no
    // other letters.
    const size_t colour = std::string_view("rgbpy").find(m_next.front());
    m_next.erase(0, 1);
    return eElement(colour);
}

const bool TestMission::g_described = engine::Describe<TestMission>("TestMission").Order(-100);

void TestHud::OnEnemyDamaged(Actor& enemy, int hp, eAttackStrength strength, engine::Vector3, bool)
{
    m_numbers.push_back({enemy.ActorId(), hp, strength});
}
void TestHud::OnHeroDamaged(BattleActor& hero, int hp, eAttackStrength strength, bool)
{
    m_numbers.push_back({hero.GetActor()->ActorId(), hp, strength});
    // Counts a fall if the watched hero is dead before another move was counted. Clearing m_firing
    // keeps one special from counting twice.
    if (m_firing != &hero || hero.Health().IsAlive() || Match3Controller::Instance()->NumMoves() != m_moves) return;
    m_firing = {};
    ++m_ownFalls;
}
void TestHud::OnSpecialAttackFired(BattleActor& hero)
{
    // A hero at half health or less clears the watch, so an earlier hero's special is no longer
    // followed either.
    m_firing = hero.Health().NormalisedHealth() > 0.5f ? &hero : nullptr;
    m_moves = Match3Controller::Instance()->NumMoves();
}
const bool TestHud::g_described = engine::Describe<TestHud>("TestHud").Order(-100);

Battle::Battle(uint64_t seed, engine::ePicture picture, int width, int height, std::string builtContent)
    : m_world({.content = engine::ProjectFolder() + "/content",
               .builtContent = std::move(builtContent),
               .picture = picture,
               .width = width,
               .height = height,
               .seed = seed})
{
    m_mission = &m_world.Create("mission").Add<TestMission>();
    m_mission->Owner().Add<M3PlayerTeam>();
    m_mission->Owner().Add<GameplayTracker>();
    m_hud = &m_world.Create("hud").Add<TestHud>();
    engine::SceneObject& tables = m_world.Instantiate("GameParams");
    m_world.Step(0.01); // reads them
    // This must come before Prepare, which loads a scene and goes on using m_mission and m_hud.
    for (engine::SceneObject* object : {&m_mission->Owner(), &m_hud->Owner(), &tables}) m_world.KeepThroughLoads(*object);
    Prepare(seed);
}

void Battle::Prepare(uint64_t seed)
{
    m_world.GetRandom().Seed(seed);
    m_mission->m_ends.clear();
    m_hud->m_numbers.clear();
    m_hud->m_ownFalls = 0;
    m_world.LoadScene("CarStage");
    m_world.DestroyNow(*m_world.FindObject("Stage")->Get<engine::Graph>()); // it has no mission to ask
    m_world.Instantiate("Battle/Rules");
    M3PlayerTeam::RosterHeroes heroes;
    for (const eElement colour : Cell::ALL_COLOURS) {
        const auto& all = HeroParams::Instance()->m_heroes;
        // Takes the first fitting hero in table order. The result is dereferenced unchecked, so
        // the tables must hold one for each colour.
        const auto definition = std::ranges::find_if(
            all, [&](const auto& one) { return one->m_element == colour && !one->IsTrainer() && !one->m_specialEffects.empty(); });
        heroes.push_back(std::make_shared<RosterHero>());
        heroes.back()->m_defId = (*definition)->m_id;
    }
    M3PlayerTeam::Instance()->Init(heroes, {});
}

static engine::SceneObject& MakeCanvas()
{
    engine::SceneObject& canvas = World::Current().Create("Canvas", engine::Type::Of<engine::RectTransform>());
    canvas.Add<engine::Canvas>();
    engine::SceneObject& place = World::Current().Create("Place", &canvas);
    engine::RectPlace rect;
    engine::ReadText("bottom 0 284 1036 740", rect);
    engine::RectTransform::Of(place).SetPlace(rect);
    return place;
}

void Battle::ShowBoard()
{
    m_world.Create("Events").Add<engine::EventSystem>();
    m_world.Instantiate("Battle/Board", &MakeCanvas());
}

void Battle::MakeBoard()
{
    // ShowBoard makes a "Canvas" too, so a board made before the start is kept.
    if (!m_world.FindObject("Canvas")) MakeCanvas().Add<Match3Controller>();
}

void Battle::Start(const std::vector<MissionEnemy>& enemies, const std::string& layout)
{
    MakeBoard();
    std::vector<M3Game::ActorData> data;
    // An empty id becomes a null entry, so the enemies after it keep their index.
    for (const MissionEnemy& enemy : enemies) data.push_back(enemy.m_id.empty() ? nullptr : std::make_shared<BattleEnemyData>(enemy, true));
    Game().Init(0, data, layout);
    m_world.Step(0.02);
}

void Battle::Lay(const std::string& rows)
{
    Board().InitTileGrid(rows);
    Board().DisplayTileGrid();
}

bool Battle::WaitUntilReady()
{
    // 3000 frames are 100 seconds of battle. A board already at rest returns before any time
    // passes.
    for (int frames = 0; frames < 3000; ++frames) {
        if (!Board().IsBusy()) return true;
        Wait(1 / 30.);
    }
    return false;
}

bool Battle::IsBoardPlayable()
{
    const ColourGrid colours = Board().GetColours();
    return std::ranges::count(colours.m_colours, eElement::Empty) == 0 && !colours.HasMatch() && Board().AreMovesAvailable(false);
}

void Battle::Wait(double seconds)
{
    constexpr double FRAME = 1 / 30.;
    // The last step is cut to what is left: 0.05 seconds become one step of 0.033 and one of
    // 0.017.
    for (double left = seconds; left > 0; left -= FRAME) m_world.Step(std::min(left, FRAME));
}
