// How scenes come and go.
#include "engine/content/TemplateLoader.h"
#include "engine/core/World.h"

namespace engine {

Scene* World::FindScene(std::string_view name)
{
    for (auto& scene : m_scenes)
        if (scene->m_name == name) return scene.get();
    return nullptr;
}

Scene& World::LoadScene(std::string_view name, eLoad load)
{
    const std::unique_ptr<SceneObject> original = TemplateLoader::LoadScene(name);
    if (load == eLoad::InsteadOfCurrent) {
        for (auto& scene : m_scenes) EndScene(*scene);
        m_scenes.clear();
    }
    Scene& scene = *m_scenes.emplace_back(std::make_unique<Scene>(std::string(name)));
    if (load == eLoad::InsteadOfCurrent) m_activeScene = &scene;
    Scene* active = std::exchange(m_activeScene, &scene);
    SceneObject& holder = Copy(*original, nullptr);
    m_activeScene = active;
    std::unique_ptr<SceneObject> held = Detach(holder);
    std::vector<SceneObject*> roots;
    for (auto& child : holder.m_children) {
        child->m_parent = nullptr;
        child->m_scene = &scene;
        if (child->m_self) roots.push_back(child.get());
        scene.m_roots.push_back(std::move(child));
    }
    holder.m_children.clear();
    Activate(roots);
    return scene;
}

void World::EndScene(Scene& scene)
{
    while (!scene.m_roots.empty()) DestroyNow(*scene.m_roots.back());
}

void World::UnloadScene(std::string_view name)
{
    Scene* scene = FindScene(name);
    if (!scene) return;
    EndScene(*scene);
    std::erase_if(m_scenes, [&](auto& held) { return held.get() == scene; });
    if (m_scenes.empty()) m_scenes.push_back(std::make_unique<Scene>(""));
    if (m_activeScene == scene) m_activeScene = m_scenes.back().get();
}

std::shared_ptr<SceneChange> World::StartLoadingScene(std::string_view name, eLoad load)
{
    auto change = m_sceneChanges.emplace_back(std::make_shared<SceneChange>());
    change->m_scene = name;
    change->m_load = load;
    return change;
}

std::shared_ptr<SceneChange> World::StartUnloadingScene(std::string_view name)
{
    auto change = m_sceneChanges.emplace_back(std::make_shared<SceneChange>());
    change->m_scene = name;
    change->m_isUnload = true;
    return change;
}

void World::RunSceneChanges()
{
    const auto changes = std::exchange(m_sceneChanges, {});
    for (const std::shared_ptr<SceneChange>& change : changes) {
        try {
            if (change->m_isUnload)
                UnloadScene(change->m_scene);
            else
                LoadScene(change->m_scene, change->m_load);
        } catch (...) {
            Report("scene " + change->m_scene, std::current_exception());
        }
        change->m_isDone = true;
    }
}

void World::MoveToScene(SceneObject& object, Scene& scene)
{
    SceneObject& root = object.Root();
    if (root.m_scene == &scene) return;
    std::unique_ptr<SceneObject> held = Detach(root);
    root.m_scene = &scene;
    scene.m_roots.push_back(std::move(held));
}

void World::KeepThroughLoads(SceneObject& object) { MoveToScene(object, *m_lasting); }

}
