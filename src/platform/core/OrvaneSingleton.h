#pragma once
// The base of the library's services: one instance that everybody reaches through the class. It is found in the loaded scenes or made when
// it is first asked for, from the template of its name or as a bare object, and survives every load.
//
//     class OrvaneCore : public OrvaneSingleton<OrvaneCore> { ... };
//     if (const auto core = OrvaneCore::Get()) ...
#include "engine/core/World.h"

engine::Component* MakeOrvaneSingleton(const engine::Type& type); // from its template, or bare
void KeepOrvaneSingleton(engine::Component& instance);            // under the name of its class, through every load

template <class T> class OrvaneSingleton : public engine::Component {
public:
    using engine::Component::Get;

    // None once it has been destroyed; only Create brings it back.
    static engine::Ref<T> Get()
    {
        Singleton& singleton = *g_singleton;
        if (singleton.m_instance) return singleton.m_instance;
        singleton.m_instance = engine::World::Current().Find<T>();
        const bool mayMake = std::exchange(singleton.m_isLazyCreate, false);
        if (!singleton.m_instance && mayMake) singleton.m_instance = static_cast<T*>(MakeOrvaneSingleton(engine::Type::Of<T>()));
        if (singleton.m_instance) KeepOrvaneSingleton(*singleton.m_instance);
        return singleton.m_instance;
    }
    static engine::Ref<T> Create()
    {
        if (!Exists()) g_singleton->m_isLazyCreate = true;
        return T::Get();
    }
    static bool Exists() { return g_singleton->m_instance; }
    static void Destroy()
    {
        if (T* instance = g_singleton->m_instance) engine::World::Current().Destroy(instance->Owner());
        *g_singleton = {nullptr, false};
    }
    static bool LazyCreate() { return g_singleton->m_isLazyCreate; }
    static void LazyCreate(bool mayMake) { g_singleton->m_isLazyCreate = mayMake; }
    void SetInstance() // unless there is one
    {
        if (Exists()) return;
        g_singleton->m_instance = static_cast<T*>(this);
        KeepOrvaneSingleton(*this);
    }

private:
    struct Singleton {
        engine::Ref<T> m_instance;
        bool m_isLazyCreate = true;
    };
    static inline const engine::WorldLocal<Singleton> g_singleton;
};
