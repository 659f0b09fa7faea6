#include "screens/campaign/CampaignCarsWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "screens/campaign/CampaignScreen.h"
#include "ui/tween/Tweens.h"

using engine::Quaternion, engine::RectTransform, engine::Vector2, engine::Vector3, engine::World;

static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;
static constexpr float RIGHT_ANGLE = 90, HALF_TURN = 180, FULL_TURN = 360;

void CampaignCarsWidget::Init(Vector2 from, Vector2 to)
{
    FindParts();
    m_rect->SetAnchoredPosition((from + to) / 2);
    TurnAlong(to - from);
    const RosterData& roster = *PlayerData::GetRoster();
    CampaignScreen& screen = *CampaignScreen::Instance();
    screen.StartTask(m_spawning, SpawnCars(roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT),
                                           roster.GetAttackTeamCars(RosterData::eAttackTeam::DEFAULT)));
}

void CampaignCarsWidget::FindParts()
{
    if (m_rect) return;
    m_rect = &RectTransform::Of(*this);
    m_tween = GetBelow<ZT::TweenAnchoredPosition>(true);
    if (m_tween) m_tweenDist = m_tween->from;
    m_fadeTween = GetBelow<ZT::TweenAlpha>(true);
}

// The camera looks down on the cars at a slant: what is turned on the screen is turned by another angle on the ground.
void CampaignCarsWidget::TurnAlong(Vector2 way)
{
    float tilt = Owner().Find("Cars/Camera/Tilt")->GetTransform().LocalEulerAngles().x;
    if (tilt > HALF_TURN) tilt = FULL_TURN - tilt;
    const float heading = std::atan2(way.x, way.y);
    m_rotationNode->SetLocalEulerAngles({0, std::atan(std::tan(heading) * std::cos((RIGHT_ANGLE - tilt) / DEGREES)) * DEGREES, 0});
    if (!m_tween) return;
    m_tween->from = Vector2(Quaternion::Euler({0, 0, -heading * DEGREES}) * Vector3(m_tweenDist));
    m_tween->ResetToBeginning();
    m_tween->SetEnabled(false);
}

engine::Task CampaignCarsWidget::SpawnCars(Heroes heroes, Cars cars)
{
    const engine::Ref<engine::Transform> parent = m_carParent;
    while (parent->Owner().ChildCount() > 0) World::Current().DestroyNow(parent->Owner().Child(0));
    const auto isPresent = [](const auto& hero) { return bool(hero); };
    Vector3 place = m_spacing * (float(std::ranges::count_if(heroes, isPresent) - 1) * -0.5f);
    float lane = m_lane;
    for (size_t i = 0; i < heroes.size(); ++i) {
        if (!heroes[i]) continue;
        const std::string model = heroes[i]->GetAssetBundle(i < cars.size() ? cars[i].get() : nullptr);
        engine::SceneObject& car = World::Current().Instantiate(model, &parent->Owner());
        car.GetTransform().SetLocalPosition(place + Vector3{lane, 0, 0});
        car.SetLayerBelow(parent->Owner().Layer());
        place = place + m_spacing;
        lane = -lane;
    }
    co_return;
}

void CampaignCarsWidget::Animate()
{
    if (m_tween) m_tween->PlayForward();
}

const bool CampaignCarsWidget::g_described = engine::Describe<CampaignCarsWidget>("CampaignCarsWidget")
                                                 .Set<&CampaignCarsWidget::m_rotationNode>("turned")
                                                 .Set<&CampaignCarsWidget::m_carParent>("cars")
                                                 .Set<&CampaignCarsWidget::m_spacing>("spacing")
                                                 .Set<&CampaignCarsWidget::m_lane>("lane");
