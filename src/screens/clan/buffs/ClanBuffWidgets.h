#pragma once
// Signs of the clan's flags outside of its home: what they bring to the player's base, whether an effect is on, and whether he has flags to give.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include <memory>
#include <string>
#include <vector>

class ClanData;
class CollectBuildTimeBuffLogic;

// Hears of all that happens in the player's clan, and shows it again at a time of its own.
class ClanBuffFollower : public engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void UpdateState() = 0;
    void UpdateStateAt(double serverTime); // once; a new one replaces it
    void ShowCooldown(double end);

private:
    void OnClanUpdated(const std::shared_ptr<ClanData>&) { Renew(); }
    void Renew();
    engine::Task WaitFor(double serverTime);
    engine::TaskHandle m_wait;
    static const bool g_described;
};

class ClanBuffCashVanWidget : public ClanBuffFollower { // full of cash once in a while
public:
    void Collect();

private:
    void UpdateState() override;
    void CollectAmount(int cash, float part);
    static const bool g_described;
};

class ClanBuffBuildTimeWidget : public ClanBuffFollower { // makes all that is being built faster
public:
    void Collect();
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateState() override;
    engine::Task CollectCo();
    std::vector<engine::Ref<engine::SceneObject>> m_timeWidgets; // over the plots
    float m_timeBetweenTimeWidgets = 2;
    engine::TaskHandle m_collect;
    static const bool g_described;
};

class ClanBuffWidget : public ClanBuffFollower { // an effect, as long as it is on
    void UpdateState() override;
    eClanBuffType m_buff = eClanBuffType::INVALID;
    static const bool g_described;
};

class ClanBuffBreadcrumbWidget : public engine::Component {
public:
    static std::string GetState(); // "ACTIVE" for who has flags to give, else "INACTIVE"
    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
    static const bool g_described;
};
