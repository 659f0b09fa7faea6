// The places in which battles are fought: each can be loaded, and the enemies of every layout that is played there stand in its picture.
#include "battleview/cameras/CameraFraming.h"
#include "engine/core/Json.h"
#include "engine/picture/Camera.h"
#include "engine/storage/Files.h"
#include "gamedata/missions/MissionParams.h"
#include <gtest/gtest.h>
#include <set>

using engine::Vector3, engine::World;

// A layout's camera is called like it without the number, or like a shorter part of that.
static engine::Ref<engine::SceneObject> FindCamera(std::string layout)
{
    engine::Ref<engine::SceneObject> camera;
    // For "front_tutorial_3" it tries "Cameras/front_tutorial" and then "Cameras/front". When no
    // underscore is left, the result stays empty. The search goes through the current world, so
    // the scenes must be loaded there.
    while (!camera && layout.find('_') != std::string::npos) {
        layout.erase(layout.rfind('_'));
        camera = World::Current().FindObject("Cameras/" + layout);
    }
    return camera;
}

TEST(Places, ShowTheEnemiesOfEveryLayout)
{
    constexpr float BOARD = 0.6f, TOP_BAR = 0.94f; // what is left of the screen lies between them
    World tables;
    MissionParams& missions = tables.Create("tables").Add<MissionParams>();
    missions.ReadGameData(engine::ReadJson(engine::ReadFile("content/tables/mission.json")));
    // A set for each locale, so that a layout used by many stages is checked once.
    std::map<std::string, std::set<std::string>> layouts; // by locale
    for (const auto& structure : missions.m_structures)
        for (const auto& stage : structure->m_stages) layouts[stage.m_locale].insert(stage.m_layouts.begin(), stage.m_layouts.end());
    for (const auto& titan : missions.m_titanDefinitions)
        for (const auto& stage : titan->m_stages) layouts[stage.m_locale].insert(stage.m_layout);
    for (const auto& mission : missions.m_tutorialMissions)
        for (const auto& stage : mission->m_stages) layouts[stage.m_locale].insert(stage.m_layout);
    for (const auto& raid : missions.m_raidLocations) layouts[raid->m_scene].insert(raid->m_layout);

    // With an empty table the loops below would have nothing to check and the test would pass.
    EXPECT_GE(layouts.size(), 10u);
    for (const auto& [id, names] : layouts) {
        const auto locale = missions.GetLocaleDefinition(id);
        // Each locale gets a new world, so that objects of the one before cannot be found by name.
        // Its three scenes are loaded side by side.
        World world({.content = "content"});
        for (const std::string& scene : {locale->m_lightingScene, locale->m_environmentScene, locale->m_logicScene})
            world.LoadScene(scene, engine::eLoad::Additive);
        // One step comes before the count, so that errors from the first frame are included.
        world.Step(0.1);
        EXPECT_EQ(world.Errors(), 0) << id;
        EXPECT_TRUE(world.FindObject("Road/Sections")) << id;
        const engine::Ref<engine::Camera> eye = engine::Camera::Main();
        for (const std::string& layout : names) {
            const auto camera = FindCamera(layout);
            // An ASSERT, since the camera is dereferenced below and the test cannot go on without
            // it.
            ASSERT_TRUE(camera) << id << " " << layout;
            std::vector<M3Game::BoundsWithRotation> cars;
            // The layout "front_3" needs the points "front_3_0" to "front_3_2".
            for (int i = 0; i < MissionParams::GetNumEnemiesFromLayoutPrefix(layout); ++i) {
                const auto point = world.FindObject(fmt::format("{}_{}", layout, i));
                ASSERT_TRUE(point) << id << " " << layout << " " << i;
                // The box is centred one unit above the point, and this centre is what is looked
                // for in the picture below.
                cars.push_back({{point->GetTransform().Position() + Vector3(0, 1), {1, 1, 2.2f}}, point->GetTransform().Rotation()});
            }
            const auto pose = CameraFraming().Fit(camera->GetTransform().Position(), cars);
            // The aspect must be set before anything is projected, because the horizontal place in
            // the viewport depends on it.
            eye->SetAspect(CameraFraming::TARGET_ASPECT);
            eye->SetFieldOfView(pose.m_fov);
            eye->GetTransform().SetPosition(pose.m_position);
            eye->GetTransform().SetRotation(pose.m_rotation);
            for (size_t i = 0; i < cars.size(); ++i) {
                // Viewport coordinates run from 0 to 1 with y upwards, and z is the distance in
                // front of the camera. Without the check of z, a car behind the camera could still
                // land at a fitting x and y.
                const Vector3 seen = eye->WorldToViewport(cars[i].m_bounds.m_centre);
                EXPECT_TRUE(seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > BOARD && seen.y < TOP_BAR)
                    << id << " " << layout << " " << i << ": " << seen.x << " " << seen.y;
            }
        }
    }
}
