#pragma once
// Everything that lives: scenes with their objects, clocks, tasks, and the one value that each subsystem keeps for a world.
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/core/WorldLocal.h"
#include <array>
#include <functional>
#include <mutex>
#include <stop_token>
#include <thread>
#include <unordered_map>

namespace engine {

enum class ePicture : uint8_t { None, OffScreen, Window };

struct WorldOptions {
    std::string content;               // the folder of content files
    std::string builtContent;          // a second one, with what the build made
    std::string playerFolder;          // where the player's files lie
    ePicture picture = ePicture::None; // what the drawing half does
    int width = 540, height = 960;
    bool isClockVirtual = true;
    uint64_t seed = 0; // of the world's random numbers
    // What the program says of itself, and what it was started with.
    std::string name = "Sevenlanes", version = "1.0", identifier = "sevenlanes";
    std::vector<std::string> arguments{};
};

// The stations of a frame at which subsystems of the engine do their work. Between Input and Graphs lie fixed steps, starts, updates and
// tasks; between Motion and Layout the late updates; after Draw the end-of-frame tasks and destruction.
enum class ePhase : uint8_t { Begin, Input, Graphs, Motion, Layout, Draw, NUM };

class World;
extern constinit thread_local World* t_world; // constinit: read directly, without the call that a variable with a constructor needs

class World {
public:
    explicit World(WorldOptions options = {});
    ~World();
    World(const World&) = delete;
    static World& Current() { return *t_world; }
    static bool Exists() { return t_world; }
    const WorldOptions& Options() const { return m_options; }

    // Frames
    void Step(double seconds);
    Clock& GetClock() { return m_clock; }
    Log& GetLog() { return m_log; }
    Random& GetRandom() { return m_random; }
    double Time() const { return m_clock.Time(); }
    float DeltaTime() const { return m_clock.DeltaTime(); }
    uint64_t Frame() const { return m_clock.Frame(); }
    void AddToFrame(ePhase phase, std::function<void()> work) { m_phases[size_t(phase)].push_back(std::move(work)); }
    void SetPaused(bool paused); // the window was minimised or hidden, or shows again
    bool IsPaused() const { return m_isPaused; }
    void Quit() { m_wantsQuit = true; }
    bool WantsQuit() const { return m_wantsQuit; }

    // Work from and on other threads
    void Post(std::function<void()> action); // any thread; runs on the world's own in the next frame, or never when the world ends before
    // Asked to stop and joined before the world ends. It may post, log and send requests, and leave the world alone in all other ways.
    void StartThread(std::function<void(std::stop_token)> work);
    bool IsOwnThread() const { return std::this_thread::get_id() == m_ownThread; }

    // Objects. Without a parent they are roots of the active scene. A copy is awake when the call returns, unless the original is inactive.
    SceneObject& Create(std::string name, SceneObject* parent = nullptr, bool active = true);
    SceneObject& Create(std::string name, const Type& transform, SceneObject* parent = nullptr, bool active = true);
    SceneObject& Instantiate(std::string_view path, SceneObject* parent = nullptr);       // a template file; a missing one throws
    SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr); // or any object
    SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent = nullptr);
    SceneObject& InstantiateAsleep(const SceneObject& original, SceneObject* parent = nullptr); // inactive: it wakes when it is activated
    SceneObject* FindTemplate(std::string_view path); // its sleeping original, none when there is no such file
    void Destroy(SceneObject& object);                // after the frame
    void Destroy(Component& component);
    void Destroy(SceneObject& object, double seconds); // of game time
    void DestroyNow(SceneObject& object);              // ends now; its memory stays until the frame's end, so a caller on the stack is safe
    void DestroyNow(Component& component);

    // In all scenes, without what is marked for destruction.
    Ref<SceneObject> FindObject(std::string_view name); // an active one, by name or path
    Ref<SceneObject> FindObjectWithTag(std::string_view tag);
    template <class T> Ref<T> Find(bool inactiveToo = false) { return Find(typeid(T), inactiveToo).template As<T>(); }
    template <class T> std::vector<Ref<T>> FindAll(bool inactiveToo = false)
    {
        std::vector<Ref<T>> result;
        for (const SceneObject::Found& one : FindAll(typeid(T), inactiveToo)) result.push_back(one.As<T>());
        return result;
    }
    Ref<Component> FindByClassName(std::string_view name, bool inactiveToo = false);
    void ForEachRoot(const std::function<void(SceneObject&)>& visit);
    void Broadcast(std::string_view message, const Value& argument); // to every root and all below it

    // Scenes
    Scene& LoadScene(std::string_view name, eLoad load = eLoad::InsteadOfCurrent); // at once
    void UnloadScene(std::string_view name);
    std::shared_ptr<SceneChange> StartLoadingScene(std::string_view name, eLoad load = eLoad::Additive); // with the next frame
    std::shared_ptr<SceneChange> StartUnloadingScene(std::string_view name);
    bool IsChangingScenes() const { return !m_sceneChanges.empty(); } // a load or unload was started and isn't done
    bool IsSceneLoaded(std::string_view name) { return FindScene(name); }
    Scene* FindScene(std::string_view name);
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return m_scenes; }
    Scene& ActiveScene() { return *m_activeScene; } // where new root objects go
    void SetActiveScene(Scene& scene) { m_activeScene = &scene; }
    void MoveToScene(SceneObject& root, Scene& scene);
    void KeepThroughLoads(SceneObject& object); // it, or the root that it is below

    void Report(std::string_view where, std::exception_ptr error); // what a life-cycle call, task, message or posted action threw
    void Report(const Component& component, std::exception_ptr error);
    int Errors() const { return m_errors; }
    Tasks& GetTasks() { return m_tasks; }

private:
    friend class SceneObject;
    friend class Component;
    friend class Lives;
    friend class TemplateLoader;
    friend class UseWorld;
    struct CallList {
        uint32_t m_call;
        std::vector<Component*> m_items{}, m_joining{}; // in order of place
    };
    struct Timed {
        double m_due;
        Ref<SceneObject> m_object;
    };

    template <class F> void Guard(const Component& component, F action)
    {
        try {
            action();
        } catch (...) {
            Report(component, std::current_exception());
        }
    }
    template <auto CALL> void Run(CallList& list);
    template <class F> void TellRunning(uint32_t call, F tell); // all components whose class has that call
    void RunPhase(ePhase phase);
    void RunPosted();
    void RunStarts();
    void RunSceneChanges();
    void DestroyTimed();
    void Activate(std::span<SceneObject* const> branches); // in one order of waking
    void Deactivate(SceneObject& object);
    void Wake(Component& component);
    void Halt(Component& component);
    void End(SceneObject& object);
    void End(Component& component);
    void Sweep();
    void FreeEnded();
    static std::vector<std::unique_ptr<SceneObject>>& SiblingsOf(const SceneObject& object); // throws for the original of a template
    std::unique_ptr<SceneObject> Detach(SceneObject& object);
    SceneObject& Copy(const SceneObject& original, SceneObject* parent); // asleep
    SceneObject::Found Find(const std::type_info& type, bool inactiveToo);
    std::vector<SceneObject::Found> FindAll(const std::type_info& type, bool inactiveToo);
    Ref<SceneObject> FindActive(const std::function<bool(SceneObject&)>& test);
    void EndScene(std::unique_ptr<Scene> scene);
    bool EndRoots(Scene& scene); // those that it has now; false when there were none

    World* m_outer = nullptr;
    const std::thread::id m_ownThread = std::this_thread::get_id();
    WorldOptions m_options;
    Log m_log;
    Random m_random;
    std::vector<uint32_t> m_freeLives, m_lifeChunks;
    Clock m_clock;
    Tasks m_tasks;
    WorldLocals m_locals;
    std::vector<std::unique_ptr<Scene>> m_scenes;
    std::unique_ptr<Scene> m_lasting; // survives every load
    Scene* m_activeScene = nullptr;
    std::vector<std::shared_ptr<SceneChange>> m_sceneChanges;
    std::vector<std::unique_ptr<Scene>> m_endedScenes;
    std::vector<std::unique_ptr<SceneObject>> m_ended;
    std::vector<std::unique_ptr<Component>> m_endedComponents;
    std::vector<Ref<SceneObject>> m_doomed;
    std::vector<Ref<Component>> m_doomedComponents, m_starts;
    std::vector<Timed> m_timed;
    CallList m_fixed{CALL_FIXED}, m_updates{CALL_UPDATE}, m_late{CALL_LATE};
    std::array<std::vector<std::function<void()>>, size_t(ePhase::NUM)> m_phases;
    uint64_t m_created = 0;
    int m_errors = 0;
    bool m_halted = false, m_isPaused = false, m_wantsQuit = false;
    std::mutex m_postLock;
    std::vector<std::function<void()>> m_posted;
    std::vector<std::jthread> m_threads;
};

// Puts a world in the place of the thread's own for as long as it lives.
class UseWorld {
public:
    explicit UseWorld(World* world) : m_outer(t_world) { Set(world); }
    ~UseWorld() { Set(m_outer); }
    UseWorld(const UseWorld&) = delete;

private:
    friend class World;
    static void Set(World* world)
    {
        t_world = world;
        t_locals = world ? &world->m_locals : nullptr;
        Log::Use(world ? &world->m_log : nullptr);
    }
    World* m_outer;
};

}
