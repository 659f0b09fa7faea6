#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/CurveUtils.h"
#include "player/roster/RosterData.h"
#include "screens/base/building/SalvageScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "ui/dd/Variables.h"

using engine::Value;
using eCarState = SalvageScreen::Car::eState;
static constexpr float SCROLL_TIME = 0.5f;

static Value DescribeLoot(const CarDefinition& definition)
{
    const Value list = Value::NewList();
    for (const eResourceType part : definition.m_potentialLoot) {
        const auto component = CarParams::Instance()->GetCarComponentDef(part);
        list.Add(Value::NewObject({{"item", part}, {"stars", component ? int(component->m_rarity) + 1 : 0}}));
    }
    return list;
}

void SalvageRosterCarWidget::Forget()
{
    if (!m_car) return;
    m_car->m_onSelectedChanged.Remove(this, &SalvageRosterCarWidget::OnSelectedChanged);
    m_car->m_onScrollTo.Remove(this, &SalvageRosterCarWidget::ScrollTo);
    m_car = nullptr;
}

void SalvageRosterCarWidget::OnInitItem(const Value& data)
{
    Forget();
    m_car = data.AsRecord<SalvageScreen::Car>();
    if (!m_car) return;
    const RosterCar& car = *m_car->m_car;
    const Value tile = Value::NewObject({{"cubes", m_car->GetCubes(car.m_level)}, {"name", car.GetName()}});
    HeroTile::Fill(tile, car);
    HeroTile::FillTeams(tile, PlayerData::GetRoster()->GetTeamString(car));
    if (const auto& definition = car.GetDefinition()) tile.Set("potential_loot", DescribeLoot(*definition));
    HeroTile::Show(*Get<ZT::Variables>(), tile);
    m_car->m_onSelectedChanged.Add(this, &SalvageRosterCarWidget::OnSelectedChanged);
    m_car->m_onScrollTo.Add(this, &SalvageRosterCarWidget::ScrollTo);
    OnSelectedChanged();
}

void SalvageRosterCarWidget::OnSelectedChanged() { Get<ZT::Variables>()->SetVariable("state", m_car->m_state); }

void SalvageRosterCarWidget::OnClicked()
{
    if (!m_car || m_car->m_state > eCarState::Selected) return;
    m_car->m_state = m_car->IsSelected() ? eCarState::Available : eCarState::Selected;
    m_car->m_onSelectedChanged();
}

void SalvageRosterCarWidget::ScrollTo()
{
    const auto scroll = GetAbove<engine::ScrollView>();
    if (!scroll) return;
    const float hidden = scroll->Content()->Size().y - scroll->Viewport().Size().y;
    if (hidden <= 0) return;
    const auto& row = engine::RectTransform::Of(*this);
    const float place = scroll->Content()->InverseTransformPoint(row.Position()).y;
    StartTask(MoveList(std::clamp((place + row.Size().y / 2) / hidden + 1, 0.0f, 1.0f)));
}

engine::Task SalvageRosterCarWidget::MoveList(float target)
{
    const auto scroll = GetAbove<engine::ScrollView>();
    const float start = scroll->NormalisedPosition().y;
    for (float t = 0; t < SCROLL_TIME; t += engine::World::Current().DeltaTime()) {
        scroll->SetNormalisedPosition({0, engine::Lerp(start, target, CurveUtils::SineOut(t / SCROLL_TIME))});
        co_await engine::NextFrame();
    }
    scroll->SetNormalisedPosition({0, target});
}

const bool SalvageRosterCarWidget::g_described = engine::Describe<SalvageRosterCarWidget>("SalvageRosterCarWidget")
                                                     .On<&SalvageRosterCarWidget::OnClicked>("OnClicked")
                                                     .Requires<ZT::Variables>();
