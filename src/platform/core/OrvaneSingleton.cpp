/*
 * Makes the object behind a singleton and keeps it alive through scene loads. The template whose
 * name fits the device and build best is instantiated; failing that, a bare object gets the
 * component.
 */
#include "platform/core/OrvaneSingleton.h"
#include "foundation/Debug.h"
#include "platform/core/OrvaneCore.h"

using engine::Component, engine::SceneObject, engine::World;

// The most special one that there is for this device and build.
static SceneObject* FindTemplate(const std::string& name)
{
    const bool isTv = OrvaneCore::IsDeviceTV(), isDevelopment = OrvaneCore::IsDevelopmentBuild();
    // The order is the priority, from most to least special. A release build on a phone tries only
    // "Android" and the plain name.
    const std::pair<const char*, bool> endings[] = {{"DebugAndroidTV", isTv && isDevelopment},
                                                    {"AndroidTV", isTv},
                                                    {"DebugAndroid", isDevelopment},
                                                    {"Android", true},
                                                    {"Debug", isDevelopment},
                                                    {"", true}};
    for (const auto& [ending, isFitting] : endings)
        if (SceneObject* found = isFitting ? World::Current().FindTemplate(name + ending) : nullptr) return found;
    return nullptr;
}

Component* MakeOrvaneSingleton(const engine::Type& type)
{
    World& world = World::Current();
    if (const SceneObject* original = FindTemplate(type.Name()))
        if (Component* found = world.Instantiate(*original, {}, {}).Get(type)) return found;
    return &world.Create(type.Name()).Add(type);
}

void KeepOrvaneSingleton(Component& instance)
{
    // An object made from a template or found in a scene may carry another name, so it gets that
    // of its class.
    instance.Owner().SetName(instance.GetType().Name());
    World::Current().KeepThroughLoads(instance.Owner());
}
