#pragma once
// The card of a trainer, who is there to be fed to others.
#include "engine/core/Event.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {
class FEScreen;
}

class TrainerCardScreen : public ZT::SingletonFEScreen<TrainerCardScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_TRAINER_CARD";
    engine::Action<> m_exitOverrideCallback; // once, in place of the way back
    RosterData::HeroPtr m_heroData;          // may be one that nobody owns

    void Init(RosterData::HeroPtr trainer);
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); }
    void ToggleLocked();
    void OnExitScreen();

    void Awake() override;

private:
    engine::Ref<ZT::FEScreen> m_screen;
    static const bool g_described;
};
