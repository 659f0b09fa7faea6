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
    const std::shared_ptr<const SceneObject> original = TemplateLoader::LoadScene(name);
    std::vector<std::unique_ptr<Scene>> before;
    if (load == eLoad::InsteadOfCurrent) before.swap(m_scenes);
    Scene& scene = *m_scenes.emplace_back(std::make_unique<Scene>(std::string(name)));
    if (load == eLoad::InsteadOfCurrent) {
        m_activeScene = &scene;
        m_clock.m_fixedTime += std::exchange(m_clock.m_fixedDue, 0); // the same happens in it whatever came before
    }
    for (auto& one : before) EndScene(std::move(one));
    if (scene.HasEnded()) return scene; // what ended loaded another one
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

// It is no longer one of the world's: what an OnDestroy makes goes to another scene.
void World::EndScene(std::unique_ptr<Scene> ended)
{
    Scene& scene = *m_endedScenes.emplace_back(std::move(ended));
    static_cast<Object&>(scene).End();
    while (EndRoots(scene)) {
    }
}

bool World::EndRoots(Scene& scene)
{
    std::vector<Ref<SceneObject>> roots;
    for (const auto& root : scene.m_roots)
        if (!root->m_isEnding) roots.push_back(root.get());
    for (size_t i = roots.size(); i-- > 0;)
        if (SceneObject* root = roots[i]) DestroyNow(*root);
    return !roots.empty();
}

void World::UnloadScene(std::string_view name)
{
    const auto place = std::ranges::find(m_scenes, name, [](const auto& scene) -> std::string_view { return scene->m_name; });
    if (place == m_scenes.end()) return;
    std::unique_ptr<Scene> scene = std::move(*place);
    m_scenes.erase(place);
    if (m_scenes.empty()) m_scenes.push_back(std::make_unique<Scene>(""));
    if (m_activeScene == scene.get()) m_activeScene = m_scenes.back().get();
    EndScene(std::move(scene));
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
