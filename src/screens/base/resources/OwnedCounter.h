#pragma once
// A counter in the bar of a screen on which things are won: it shows how much the player has of what came last. What is collected flies to it
// first.
#include "screens/base/resources/ResourceBars.h"

class OwnedCounter : public ResourceView {
public:
    void Refresh() override;
    void Collect(const engine::Transform& from, eResourceType resource, int amount);

    void OnDisable() override;

private:
    engine::Task Fly(engine::Vector3 from, int count);
    eResourceType m_resource = eResourceType::gems;
    bool m_isOnTheWay = false; // until the first has arrived
    std::vector<engine::Ref<engine::SceneObject>> m_icons;
    static const bool g_described;
};
