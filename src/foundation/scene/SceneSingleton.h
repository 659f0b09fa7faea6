#pragma once
// The base of the game's managers: one instance that everybody finds through the class.
//
//     class TextureManager : public ZT::SceneSingleton<TextureManager> { ... };
//     if (TextureManager::Instance()) TextureManager::Instance()->Load(name);
//
// A class with an Awake of its own calls the base's first.
#include "engine/core/Component.h"
#include "engine/core/WorldLocal.h"

namespace ZT {

void ReportSecondSingleton(const engine::Component& second);

template <class T> class SceneSingleton : public engine::Component {
public:
    // The one that woke last; none before the first and after its end. Using it then throws.
    static engine::Ref<T> Instance() { return *g_instance; }
    void Awake() override
    {
        if (*g_instance) ReportSecondSingleton(*this);
        *g_instance = static_cast<T*>(this);
    }

private:
    static inline const engine::WorldLocal<engine::Ref<T>> g_instance;
};

}
