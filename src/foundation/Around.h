#pragma once
// A part of the game that earlier folders use and that a later one owns. Whoever provides it says so when it wakes:
//
//     BattleHud::Provide(this);
//
// Without one, the class itself answers: so a battle, say, also runs where there is no screen.
#include "engine/core/Object.h"
#include "engine/core/WorldLocal.h"

template <class T> class Around {
public:
    static T& Current()
    {
        static T g_quiet; // has no state
        T* provided = *g_provided;
        return provided ? *provided : g_quiet;
    }
    static void Provide(engine::Ref<T> one) { *g_provided = one; }

private:
    static inline const engine::WorldLocal<engine::Ref<T>> g_provided;
};
