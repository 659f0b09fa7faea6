/*
 * Links car models to stages: the first stage puts a LicensedCar on the vehicle templates, and
 * those components add and remove themselves as they are enabled and disabled. The tracker writes
 * a car into the newest stage and remembers it while it is active, so that the next stage can list
 * it as well. Both sides tolerate the other's absence, since the tracker is looked up at each
 * report.
 */
#include "devtools/diagnostics/LicensedCarTracker.h"
#include "devtools/panel/DebugGui.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "foundation/debug/DebugPanel.h"
#include <filesystem>

using engine::World;

static constexpr const char* SECTION = "Car Usage";

void LicensedCar::OnEnable()
{
    if (const auto tracker = LicensedCarTracker::Instance(); tracker && m_track) tracker->AddCar(*this);
}
void LicensedCar::OnDisable()
{
    if (const auto tracker = LicensedCarTracker::Instance(); tracker && m_track) tracker->RemoveCar(*this);
}
const bool LicensedCar::g_described =
    engine::Describe<LicensedCar>("LicensedCar").Set<&LicensedCar::m_carName>("car").Set<&LicensedCar::m_track>("track");

void LicensedCarTracker::Awake()
{
    SceneSingleton::Awake();
    // From here on stage changes reach NewStage through the StageNotes interface.
    StageNotes::Provide(this);
}
void LicensedCarTracker::Start() { DebugPanel::RegisterSection(SECTION, 22, {this, &LicensedCarTracker::OnRenderDebugGUI}); }
void LicensedCarTracker::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

static void AddOnce(std::vector<std::string>& names, const std::string& name)
{
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

// Each car that drives in from now on reports itself.
static void MarkCars()
{
    const std::string folder = World::Current().Options().content + "/templates/";
    for (const std::string& file : engine::ListFiles(folder + "Actors/HeroVehicles", "*.xml")) {
        // The path below the templates folder, without its extension, is the template's name:
        // "Actors/HeroVehicles/a.xml" is looked up as "Actors/HeroVehicles/a", and the car is
        // called "a".
        const std::filesystem::path path = std::filesystem::path(file).lexically_relative(folder).replace_extension();
        if (engine::SceneObject* car = World::Current().FindTemplate(path.string()); car && !car->Get<LicensedCar>())
            car->Add<LicensedCar>().m_carName = path.stem().string();
    }
}

void LicensedCarTracker::NewStage(const std::string& name, bool isEnvironment)
{
    // The list is empty again after a reset, so this can run more than once. MarkCars passes over
    // templates that already have the component.
    if (m_stages.empty()) MarkCars();
    Stage& stage = m_stages.emplace_back(Stage{name, isEnvironment});
    // Cars still active from the stage before are seen in this one too, though they don't enable
    // themselves again.
    for (const auto& car : m_activeCars)
        if (car) AddOnce(stage.m_carsUsed, car->m_carName);
}
void LicensedCarTracker::AddCar(LicensedCar& car)
{
    if (m_stages.empty()) return;
    AddOnce(m_stages.back().m_carsUsed, car.m_carName);
    // A car of an environment stage is noted there but not remembered, so it isn't carried over.
    if (!m_stages.back().m_isEnvironment) m_activeCars.emplace_back(&car);
}
void LicensedCarTracker::RemoveCar(LicensedCar& car)
{
    std::erase_if(m_activeCars, [&](const auto& one) { return one.Get() == &car; });
}
void LicensedCarTracker::TrackCar(const std::string& name)
{
    if (!m_stages.empty()) m_stages.back().m_carsUsed.push_back(name);
}

void LicensedCarTracker::OnRenderDebugGUI()
{
    for (Stage& stage : m_stages) {
        DebugGui::Label(stage.m_name);
        std::ranges::sort(stage.m_carsUsed);
        for (const std::string& car : stage.m_carsUsed) DebugGui::Label("\t" + car);
    }
    // Comes after the loop, which still walks the stages. Active cars are kept and appear in the
    // next stage; until then AddCar and TrackCar do nothing.
    if (DebugGui::Button("Reset")) m_stages.clear();
}

const bool LicensedCarTracker::g_described = engine::Describe<LicensedCarTracker>("LicensedCarTracker").Order(-10);
