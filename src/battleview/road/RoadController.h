#pragma once
// The endless road of a stage. The cars stay where they are and the road runs under them: a ring of sections, the last of which comes round to
// the front whenever one falls behind. Towards the horizon it bends down and to the side.
//
//     <object name="Road"> <RoadController sections="Sections" background="Background" speed="65"/> ... </object>
//
// Distances count along the road, from its object on; what lies behind is below 0.
#include "battle/around/BattleRoad.h"
#include "engine/core/Event.h"
#include "engine/core/Vectors.h"
#include "foundation/scene/SceneSingleton.h"
#include <vector>

class RoadController : public ZT::SceneSingleton<RoadController>, public BattleRoad {
public:
    struct Section {
        engine::Ref<engine::Transform> Transform;
        float Length = 0;
    };

    float m_speed = 65;                               // units a second; later stages run faster
    engine::Event<RoadController&> m_postUpdateEvent; // each frame, when the sections lie where they will be seen

    const std::vector<Section>& Sections() const { return m_sections; } // in the order of the road
    int AnchorIndex() const { return m_anchorIndex; }                   // of the section under the cars
    void PositionChildSections();                                       // one behind the other, for whoever lays out a road
    float GetRoadSegmentLength(engine::SceneObject& section) const;
    void ChangeAnchor(int newAnchorIndex); // the same section stays the anchor
    // Goes over to another speed; whatever changed it before ends.
    engine::TaskHandle TransitionSpeed(float speed, float duration);

    // Along the bent road, and as if it were straight.
    float GetDistanceTo(engine::Vector3 worldPosition) const;
    Place GetPositionRotationAtDistance(float distance) const;
    float GetStraightDistanceTo(engine::Vector3 worldPosition) const;
    engine::Vector3 GetStraightPosition(float distance) const;
    Place Bend(const Place& straight) const override;

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    struct Stretch;
    void AddMissingSections();
    void TurnToCamera(engine::Vector3 view);
    void Advance(float seconds);
    void LayOut();
    void HideEnds();
    Stretch Walk(float direction) const;
    const Section& FromAnchor(int steps) const; // around the ring
    engine::Task WanderYaw();
    engine::Task ChangeSpeed(float speed, float duration);

    engine::Ref<engine::SceneObject> m_roadSections, m_background;
    int m_minNumSections = 20;
    float m_minDistance = 100, m_maxDistance = 500; // between which it begins to bend
    float m_maxPitchAngle = 1, m_maxYawAngle = 2;   // degrees from one section to the next
    float m_backgroundRotationScale = 1;
    bool m_useDynamicYaw = true;
    int m_numForwardSections = 5; // ahead of the cars while the camera looks back
    float m_sectionOverlapDistance = 0;

    std::vector<Section> m_sections;
    int m_anchorIndex = 0;
    float m_currentYawAngle = 0, m_yawAtLastUpdate = 0;
    engine::TaskHandle m_wandering, m_speedChange;
    static const bool g_described;
};
