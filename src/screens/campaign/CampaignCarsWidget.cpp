#include "screens/campaign/CampaignCarsWidget.h"
#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "mission/MissionTools.h"
#include "player/roster/RosterData.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/ModelFade.h"
#include "screens/campaign/StillPicture.h"

using engine::Quaternion, engine::RectTransform, engine::Vector2, engine::Vector3, engine::World;

static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;
static constexpr float RIGHT_ANGLE = 90, HALF_TURN = 180, FULL_TURN = 360;

void CampaignCarsWidget::Init(Vector2 from, Vector2 to)
{
    FindParts();
    m_rect->SetAnchoredPosition((from + to) / 2);
    TurnAlong(to - from);
    StageNotes::Current().NewStage("CampaignMap", true);
    const RosterData& roster = *PlayerData::GetRoster();
    std::vector<std::string> models;
    const RosterData::Heroes heroes = roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT);
    const RosterData::Cars cars = roster.GetAttackTeamCars(RosterData::eAttackTeam::DEFAULT);
    for (size_t i = 0; i < heroes.size(); ++i)
        if (heroes[i]) models.push_back(heroes[i]->GetAssetBundle(i < cars.size() ? cars[i].get() : nullptr));
    AssetBundleManager& bundles = *AssetBundleManager::Instance();
    for (const std::string& model : models)
        if (!bundles.IsLoaded(model)) bundles.AddTemplateForDownloading(model);
    CampaignScreen& screen = *CampaignScreen::Instance();
    screen.Stop(m_spawning);
    screen.StartTask(m_spawning, SpawnCars(std::move(models)));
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

bool CampaignCarsWidget::AreAllLoaded(const std::vector<std::string>& models)
{
    return std::ranges::all_of(models, [](const auto& model) { return AssetBundleManager::Instance()->IsLoaded(model); });
}

engine::Task CampaignCarsWidget::SpawnCars(std::vector<std::string> models)
{
    const bool isReady = AreAllLoaded(models);
    if (!isReady) ModelFade::Hide(m_fadeTween);
    co_await engine::Until([&models] { return AreAllLoaded(models); });
    engine::SceneObject& row = m_carParent->Owner();
    while (row.ChildCount() > 0) World::Current().DestroyNow(row.Child(0));
    Vector3 place = m_spacing * (float(models.size()) - 1) * -0.5f;
    float lane = m_lane;
    for (const std::string& model : models) {
        engine::SceneObject& car = World::Current().Instantiate(*AssetBundleManager::Instance()->GetTemplate(model, false), &row);
        car.GetTransform().SetLocalPosition(place + Vector3{lane, 0, 0});
        car.SetLayerBelow(row.Layer());
        place = place + m_spacing;
        lane = -lane;
    }
    ModelFade::Show(m_fadeTween, isReady);
    if (const auto picture = GetBelow<StillPicture>()) picture->Take(); // none while the map shows another district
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
