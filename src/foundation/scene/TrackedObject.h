#pragma once
// Bases of components that can be listed: all that live, or all that are enabled.
//
//     class InGameLight : public ZT::TrackedActiveObject<InGameLight> { ... };
//     for (const auto& light : InGameLight::GetInstances()) light->FadeIn(delay, duration);
//
// A class with handlers of its own for the same moments calls the base's as well.
#include "engine/core/Component.h"
#include "engine/core/WorldLocal.h"
#include <algorithm>
#include <vector>

namespace ZT {

template <class T> class TrackedObject : public engine::Component {
public:
    static const std::vector<engine::Ref<T>>& GetInstances() { return *g_instances; } // as they woke; follows later changes
    void Awake() override { g_instances->push_back(static_cast<T*>(this)); }
    void OnDestroy() override { std::erase(*g_instances, static_cast<T*>(this)); }

private:
    static inline const engine::WorldLocal<std::vector<engine::Ref<T>>> g_instances;
};

template <class T> class TrackedActiveObject : public engine::Component {
public:
    static const std::vector<engine::Ref<T>>& GetInstances() { return *g_instances; } // as they were enabled; follows later changes
    void OnEnable() override { g_instances->push_back(static_cast<T*>(this)); }
    void OnDisable() override { std::erase(*g_instances, static_cast<T*>(this)); }

private:
    static inline const engine::WorldLocal<std::vector<engine::Ref<T>>> g_instances;
};

}
