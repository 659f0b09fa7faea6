#pragma once
// Plays the battle in the player's place: specials that are ready, then bombs and gems, then the first swap that reaches an enemy.
#include "battle/board/TilePoint.h"
#include "foundation/scene/SceneSingleton.h"

class M3Autoplay : public ZT::SceneSingleton<M3Autoplay> {
public:
    enum class eHintState { Hit, Miss, NoMatch };

    void Toggle() { m_active = !m_active; }
    bool IsActive() const { return m_active; }
    int NumAutoMovesMade() const { return m_numAutoMovesMade; } // swaps in this battle
    static bool CanMove();                                      // whether the battle would take a move now, whoever makes it
    bool IsReadyForMove() const;
    float PlayNextMove(); // gives the seconds to wait before the one after it
    eHintState FindBestHint(TilePoint& a, TilePoint& b) const;

    void OnEnable() override;
    void Start() override;
    void OnDisable() override { Stop(m_driver); }

private:
    engine::Task Play();
    bool m_active = false;
    int m_numAutoMovesMade = 0;
    float m_updateInterval = 0.5f;
    float m_specialFiredInterval = 0.1f; // after a hero's special
    engine::TaskHandle m_driver;
    static const bool g_described;
};
