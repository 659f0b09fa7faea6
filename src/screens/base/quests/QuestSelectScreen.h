#pragma once
// The map with the quests that are open now. A photograph stands for each, at places that content gives.
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "player/goals/PlayerEvents.h"

class UIZoomImage;
namespace ZT {
class Variables;
}

class QuestButton : public engine::Component {
public:
    void Init(std::shared_ptr<PlayerEvents::Quest> quest, bool isNew);
    void OnSelect();
    void Hide();

private:
    std::shared_ptr<PlayerEvents::Quest> m_quest;
    static const bool g_described;
};

class QuestSelectScreen : public engine::Component {
public:
    struct QuestButtonType { // a button of its own for one kind of quest
        std::string m_questId;
        engine::Ref<engine::SceneObject> m_template, m_instance;
        static const bool g_described;
    };
    void TestPreview(); // for whoever draws the map: a button at each place
    void TestClear();

    void Awake() override;

private:
    void OnTransitionInStarted();
    engine::SceneObject& GetButton(const std::string& questId, const engine::Transform& place);
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<UIZoomImage> m_zoom;
    std::vector<engine::Ref<engine::Transform>> m_buttonLocations;
    std::vector<QuestButtonType> m_customButtons;
    ZT::SimpleSceneObjectPool m_defaultButtonPool;
    static const bool g_described;
};
