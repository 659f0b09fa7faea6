#include "screens/base/building/SalvageScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/text/Localization.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "report/Analytics.h"
#include "requests/RosterRequests.h"
#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"
#include <fmt/ranges.h>
#include <set>

using engine::Value;
using eCarState = SalvageScreen::Car::eState;
static constexpr size_t RARITIES = 5, REWARDS_IN_A_ROW = 5;

int SalvageScreen::Car::GetCubes(int level) const
{
    const auto levels = CarParams::Instance()->GetCarLevelDef(m_car->GetRarity());
    return levels ? levels->GetCubes(level) : 0;
}

static eCarState StateOf(const RosterCar& car)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto soldier = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    if (soldier && soldier->ContainsCar(car.m_id)) return eCarState::InWarTeam;
    if (!roster.GetTeamString(car).empty()) return eCarState::InTeam;
    return roster.IsLocked(car) ? eCarState::Locked : eCarState::Available;
}

void SalvageScreen::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_sortPopup = GetBelow<HeroSortOrderWidget>(true);
    m_sortPopup->IsHeroes = false;
    m_sortPopup->m_sortOrderchangedEvent.Add(this, &SalvageScreen::Refresh);
}

void SalvageScreen::OnTransitionInStarted()
{
    SetState(eState::select);
    m_cars.clear();
    for (const auto& car : PlayerData::GetRoster()->GetCars()) {
        m_cars.push_back(std::make_shared<Car>(car, StateOf(*car)));
        m_cars.back()->m_onSelectedChanged.Add(this, &SalvageScreen::SelectedCarsChanged);
    }
    m_sortPopup->Refresh();
    m_dd->SetVariable("cars_owned", m_cars.size());
    SelectedCarsChanged();
    GetBelow<engine::ScrollView>(true)->SetNormalisedPosition({0, 1});
}

void SalvageScreen::Refresh()
{
    const RosterData::Cars order = PlayerData::GetRoster()->GetAllCars(m_sortPopup->SortOrder);
    std::ranges::sort(m_cars, {}, [&](const auto& car) { return std::ranges::find(order, car->m_car) - order.begin(); });
    m_dd->SetVariable("all_cars", Value::NewList(m_cars));
}

void SalvageScreen::SetState(eState state)
{
    m_state = state;
    m_dd->SetVariable("state", state);
}

SalvageScreen::Cars SalvageScreen::Selected() const
{
    Cars selected;
    std::ranges::copy_if(m_cars, std::back_inserter(selected), &Car::IsSelected, [](const auto& car) -> const Car& { return *car; });
    return selected;
}

static std::array<int, RARITIES> CountByRarity(const SalvageScreen::Cars& cars)
{
    std::array<int, RARITIES> counts{};
    for (const auto& car : cars) ++counts.at(size_t(car->m_car->GetRarity()));
    return counts;
}

void SalvageScreen::SelectedCarsChanged()
{
    const Cars selected = Selected();
    const auto counts = CountByRarity(selected);
    std::vector<std::string> summary, kinds; // "2x3*", and in words
    int cubes = 0;
    for (size_t rarity = 0; rarity < RARITIES; ++rarity) {
        if (!counts[rarity]) continue;
        summary.push_back(fmt::format("{}x{}*", counts[rarity], rarity + 1));
        kinds.push_back(ZT::Localization::Format("TEXT_CarsOfAKind", counts[rarity], rarity + 1));
    }
    for (const auto& car : selected) cubes += car->GetCubes(car->m_car->m_level);
    m_dd->SetVariable("selected_car_string", fmt::format("{}", fmt::join(summary, ", ")));
    m_dd->SetVariable("selected_kinds", fmt::format("{}", fmt::join(kinds, ", ")));
    m_dd->SetVariable("num_selected", selected.size());
    m_dd->SetVariable("total_cubes", cubes);
}

void SalvageScreen::OnQuickSelect()
{
    std::vector<const Car*> best; // of each colour
    for (const auto& car : m_cars) {
        if (car->IsSelected()) continue;
        const auto same = std::ranges::find(best, car->m_car->GetElement(), [](const Car* one) { return one->m_car->GetElement(); });
        if (same == best.end())
            best.push_back(car.get());
        else if (car->m_car->GetRarity() > (*same)->m_car->GetRarity())
            *same = car.get();
    }
    bool isFirst = true;
    for (const auto& car : m_cars) {
        const bool isWeak = car->m_car->GetRarity() <= eRarity::Uncommon;
        if (car->m_state != eCarState::Available || !isWeak || std::ranges::find(best, car.get()) != best.end()) continue;
        car->m_state = eCarState::Selected;
        car->m_onSelectedChanged();
        if (std::exchange(isFirst, false)) car->m_onScrollTo();
    }
}

void SalvageScreen::OnSalvage()
{
    m_selected = Selected();
    if (m_selected.empty()) return;
    int fresh = 0, refunded = 0;
    for (const auto& car : m_selected) {
        fresh += car->GetCubes(0);
        refunded += car->GetCubes(car->m_car->m_level) - car->GetCubes(0);
    }
    m_totalCubes = fresh + refunded;
    ShowPossibleParts();
    m_dd->SetVariable("selected_cars", Value::NewList(m_selected));
    m_dd->SetVariable("new_cubes", fresh);
    m_dd->SetVariable("refunded_cubes", refunded);
    SetState(eState::confirm);
}

// Of all that are chosen. Cubes come in any case.
void SalvageScreen::ShowPossibleParts()
{
    std::set<eResourceType> parts;
    for (const auto& car : m_selected)
        if (const auto& definition = car->m_car->GetDefinition())
            parts.insert(definition->m_potentialLoot.begin(), definition->m_potentialLoot.end());
    parts.erase(eResourceType::cubes);
    const Value list = Value::NewList();
    for (const eResourceType part : parts) list.Add(Value::NewObject({{"type", engine::EnumText(part)}}));
    m_dd->SetVariable("parts", list);
    m_dd->SetVariable("has_parts", !parts.empty());
}

void SalvageScreen::OnConfirmSalvage()
{
    const int owned = PlayerData::GetResources()->GetResource(eResourceType::cubes);
    if (PlayerData::GetBase()->GetMaxStorage(eResourceType::cubes) - owned >= m_totalCubes) return SalvageConfirm(true);
    ConfirmationDialog::Instance()->Ask("TEXT_InsufficientCubeStorage_Title", "TEXT_InsufficientCubeStorage_Body", "TEXT_Continue",
                                        "TEXT_Cancel", "", {this, &SalvageScreen::SalvageConfirm});
}

void SalvageScreen::SalvageConfirm(bool yes)
{
    if (!yes || m_selected.empty()) return;
    RosterData::Cars cars;
    for (const auto& car : m_selected) cars.push_back(car->m_car);
    const auto request = std::make_shared<SalvageCarLogic>(cars);
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &SalvageScreen::OnSalvaged});
}

void SalvageScreen::OnSalvaged(TransactionLogic* logic)
{
    const Value rewards = dynamic_cast<SalvageCarLogic&>(*logic).GetRewards();
    m_dd->SetVariable("rewards", rewards);
    m_dd->SetVariable("has_rewards", rewards.IsObject() && rewards.Size() > 0);
    m_dd->SetVariable("has_many_rewards", rewards.Size() > REWARDS_IN_A_ROW);
    SetState(eState::collect);
    const auto counts = CountByRarity(m_selected);
    const Value event = Value::NewObject({{"amount_total", m_selected.size()}});
    for (size_t rarity = 0; rarity < RARITIES; ++rarity) event.Set(fmt::format("amount_{}_star", rarity + 1), counts[rarity]);
    Analytics::Log("car_scrap", event);
    m_selected.clear();
}

void SalvageScreen::OnCancel() { SetState(eState::select); }
void SalvageScreen::OnCollect() { OnTransitionInStarted(); }

void SalvageScreen::OnExit()
{
    if (m_state == eState::confirm) return OnCancel();
    ZT::SendFlowEvent("ON_BACK");
}

const bool SalvageScreen::g_described = engine::Describe<SalvageScreen>("SalvageScreen")
                                            .On<&SalvageScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&SalvageScreen::OnQuickSelect>("OnQuickSelect")
                                            .On<&SalvageScreen::OnSalvage>("OnSalvage")
                                            .On<&SalvageScreen::OnConfirmSalvage>("OnConfirmSalvage")
                                            .On<&SalvageScreen::OnCancel>("OnCancel")
                                            .On<&SalvageScreen::OnCollect>("OnCollect")
                                            .On<&SalvageScreen::OnExit>("OnExit")
                                            .On<&SalvageScreen::OnExit>("OnBackButton")
                                            .Requires<ZT::Variables>();
