#pragma once
// A mission on the map of its district: its number, stars and reward, whether it can be played, and for some a model of its boss. Tapping it
// chooses the mission.
#include "gamedata/missions/MissionDefinition.h"
#include <memory>
#include <vector>

struct EnemyDefinition;

namespace engine {
class RectTransform;
class SceneObject;
}

namespace ZT {
class Variables;
}

class CampaignButton : public engine::Component {
public:
    using Mission = std::shared_ptr<const CampaignMissionDefinition>;

    void Init(Mission mission, bool isUnlocked, bool hasStars);
    const Mission& GetMission() const { return m_mission; }
    engine::Ref<engine::RectTransform> GetPinRectBounds() const { return FirstActive(m_pinBounds); } // what hints point at; may be none
    engine::Ref<engine::RectTransform> GetRewardRectBounds() const { return FirstActive(m_rewardBounds); }
    void HoldStars(); // those of a victory land when the player looks
    void LandStars();
    void MissionClicked();
    void LockedMissionClicked();

private:
    using Rects = std::vector<engine::Ref<engine::RectTransform>>;
    static engine::Ref<engine::RectTransform> FirstActive(const Rects& rects);
    void StopParticles();
    void ShowModel(const EnemyDefinition* boss);
    engine::Task ShowBoss(std::string model, eElement colour);
    Mission m_mission;
    engine::Ref<ZT::Variables> m_dd;
    Rects m_pinBounds, m_rewardBounds;
    engine::Ref<engine::RectTransform> m_renderTextureAnchor;
    float m_defaultRewardHeight = 354; // above a model
    engine::Ref<engine::SceneObject> m_renderTextureObject;
    engine::TaskHandle m_downloadCoroutine; // runs on the campaign screen
    static const bool g_described;
};

// On the model of a mission: how high its reward stands.
class CampaignRenderTexture : public engine::Component {
public:
    float m_rewardHeight = 354;

private:
    static const bool g_described;
};
