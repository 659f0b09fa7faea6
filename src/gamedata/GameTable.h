#pragma once
// A table that everybody finds through its class: HeroParams::Instance().
#include "engine/core/WorldLocal.h"
#include "gamedata/ServerGameParamsEntry.h"

template <class T> class GameTable : public ServerGameParamsEntry {
public:
    static engine::Ref<T> Instance() { return *g_instance; }
    void Awake() override { *g_instance = static_cast<T*>(this); }

private:
    static inline const engine::WorldLocal<engine::Ref<T>> g_instance;
};
