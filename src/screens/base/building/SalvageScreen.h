#pragma once
// Cars go into the press of the scrapyard, and cubes and parts come out: choose some, confirm, and take what is left of them. Cars that serve
// in a team, and those that the player likes, stay.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "player/roster/RosterData.h"
#include "ui/lists/IGridPopulatorItem.h"

class HeroSortOrderWidget;
class TransactionLogic;
namespace ZT {
class Variables;
}

class SalvageScreen : public engine::Component {
public:
    enum class eState { select, confirm, collect };
    struct Car {
        enum class eState { Available, Selected, InTeam, InWarTeam, Locked };
        RosterData::CarPtr m_car;
        eState m_state = eState::Available;
        engine::Event<> m_onSelectedChanged, m_onScrollTo;
        bool IsSelected() const { return m_state == eState::Selected; }
        int GetCubes(int level) const;
    };
    using Cars = std::vector<std::shared_ptr<Car>>;

    void Refresh(); // puts the cars into the chosen order
    void SetState(eState state);
    void SelectedCarsChanged();

    void OnQuickSelect(); // weak ones that have a better one of their colour
    void OnSalvage();
    void OnConfirmSalvage();
    void OnCancel();
    void OnCollect();
    void OnExit();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void SalvageConfirm(bool yes);
    void ShowPossibleParts();
    void OnSalvaged(TransactionLogic* logic);
    Cars Selected() const;
    engine::Ref<HeroSortOrderWidget> m_sortPopup;
    engine::Ref<ZT::Variables> m_dd;
    Cars m_cars, m_selected; // selected: when it was asked whether to go on
    int m_totalCubes = 0;
    eState m_state = eState::select;
    static const bool g_described;
};
ENUM_NAMES(SalvageScreen::eState, select, confirm, collect)
ENUM_NAMES(SalvageScreen::Car::eState, Available, Selected, InTeam, InWarTeam, Locked)

// A row of that list.
class SalvageRosterCarWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void OnClicked();
    void OnSelectedChanged();
    void ScrollTo();

    void OnDestroy() override { Forget(); }

private:
    void Forget();
    engine::Task MoveList(float target);
    std::shared_ptr<SalvageScreen::Car> m_car;
    static const bool g_described;
};
