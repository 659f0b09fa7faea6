#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/text/Localization.h"
#include "player/PlayerData.h"
#include "screens/base/building/SalvageScreen.h"
#include "ui/dd/UIDataDictionary.h"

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
    const std::string teams = PlayerData::GetRoster()->GetTeamString(car);
    ZT::UIDataDictionary& dd = *Get<ZT::UIDataDictionary>();
    dd.SetVariable("id", car.m_defId);
    dd.SetVariable("level", car.GetLevelString());
    dd.SetVariable("power", car.GetPower());
    dd.SetVariable("in_team", !teams.empty());
    dd.SetVariable("team_name", teams.empty() ? "" : ZT::Localization::Format("TEXT_TeamNumber", teams));
    dd.SetVariable("cubes", m_car->GetCubes(car.m_level));
    if (const auto& definition = car.GetDefinition()) {
        dd.SetVariable("name", car.GetName());
        dd.SetVariable("image", definition->m_vehicleTemplate);
        dd.SetVariable("stars", int(definition->m_rarity) + 1);
        dd.SetVariable("color", definition->m_element);
        dd.SetVariable("manufacturer", definition->m_manufacturer);
        dd.SetVariable("category", definition->m_category);
        dd.SetVariable("potential_loot", DescribeLoot(*definition));
    }
    m_car->m_onSelectedChanged.Add(this, &SalvageRosterCarWidget::OnSelectedChanged);
    m_car->m_onScrollTo.Add(this, &SalvageRosterCarWidget::ScrollTo);
    OnSelectedChanged();
}

void SalvageRosterCarWidget::OnSelectedChanged() { Get<ZT::UIDataDictionary>()->SetVariable("state", m_car->m_state); }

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
                                                     .Requires<ZT::UIDataDictionary>();
