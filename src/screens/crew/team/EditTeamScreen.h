#pragma once
// Where the player puts together who goes into a battle: five heroes, the cars that they drive, and what they take along. Campaign, quest,
// titan and war battles begin here. Whoever opens the screen first says what for, then sends the event that shows it:
//
//     EditTeamScreen::Open(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
//
// The player changes copies of the teams. They are sent when they are saved, or when the battle begins.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>
#include <string>
#include <vector>

class HeroSortOrderWidget;
class PopupDescriptionWidget;
struct WarPlayer;
namespace ZT {
class ScrollSnapRect;
class Variables;
class UIGridPopulator;
}

class EditTeamScreen : public ZT::SingletonFEScreen<EditTeamScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_EDIT_TEAM";
    enum class eMode { ROSTER, BATTLE, TITAN, WAR_ATTACK, WAR_DEFENCE };
    using eFuelType = PlayerResources::eFuelType;
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed

    // A team that is being changed.
    struct Team : RosterData::Team {
        explicit Team(const RosterData::Team& source);
        bool HasChanges() const;
        RosterData::Team m_source;        // as it was when it was last sent
        engine::Event<int> m_heroUpdated; // by place: who stands there has changed, or whether it is chosen
    };
    using TeamPtr = std::shared_ptr<Team>;

    // Somebody, or a car, in a list to choose from, with the teams that have it already.
    struct RosterItem {
        virtual ~RosterItem() = default;
        virtual const std::string& Id() const = 0;
        void CacheRosterString();
        std::vector<std::string> m_rosterTeams;
        std::string m_rosterString; // "1 3"
        engine::Event<> m_updated;
    };
    struct RosterHero : RosterItem {
        explicit RosterHero(RosterData::HeroPtr hero) : m_item(std::move(hero)) {}
        const std::string& Id() const override { return m_item->m_id; }
        RosterData::HeroPtr m_item;
    };
    struct RosterCar : RosterItem {
        explicit RosterCar(RosterData::CarPtr car) : m_item(std::move(car)) {}
        const std::string& Id() const override { return m_item->m_id; }
        RosterData::CarPtr m_item;
    };

    // What it is opened for
    void Init(eMode mode, RosterData::eAttackTeam attackTeam); // the player's numbered teams
    void InitBespokeTeam(const std::string& restriction);      // after Init: only heroes of that summon type may go
    void InitWarDefenceTeam(const RosterData::Team& source, bool initialOptIn);
    void InitWarAttackTeam(const WarPlayer& warOpponent);

    // Saving and leaving
    void OnApplyChanges();
    void OnCancelChanges();
    void OnBackButton();                                                             // first back to the team
    void SetDefenseTeam();                                                           // the one on show guards the base
    bool CommitTeam(int teamIndex, bool allowEmptyTeam, engine::Action<> retryFunc); // false when something is wrong with it

    // The start
    void OnLoadMission();
    void StartLevel();
    void OnAutoWin();
    void ReleaseWarOpponent();

    // The team on show
    int CurrentTeamIndex() const { return m_currentTeam; }
    const TeamPtr& CurrentTeam() const { return m_teams.at(size_t(m_currentTeam)); }
    const std::string& CurrentTeamId() const { return CurrentTeam()->m_id; }
    const std::string& GetHeroInCurrentTeam(int index) const { return CurrentTeam()->m_heroes.at(size_t(index)); }
    const std::string& GetCarInCurrentTeam(int index) const { return CurrentTeam()->m_cars.at(size_t(index)); }
    eResourceType GetItemInCurrentTeam(int index) const { return CurrentTeam()->m_items.at(size_t(index)); }
    bool IsHeroInCurrentTeam(const std::string& heroId) const;
    bool IsCarInCurrentTeam(const std::string& carId) const;
    bool IsHeroBlocked(const std::string& heroId) const;                 // it has fought in this war already
    std::string GetCurrentCarSelection(const std::string& heroId) const; // empty when the hero is not in the team

    // What is being chosen
    bool IsInEditMode() const { return m_selectedHero >= 0 || m_selectedItemSlot >= 0 || m_selectedCarSlot >= 0; }
    int SelectedHeroIndex() const { return m_selectedHero; }
    std::string SelectedHeroId() const;
    std::string SelectedCarForHero() const;
    std::string SelectedCarId() const;
    std::string SelectedHeroForCar() const;

    // Its places, by the dictionary of what is pressed
    void SelectHero(Dictionary dd); // none: nobody any more
    void UnselectHero();
    void SelectCar(Dictionary dd);
    void RemoveHero(Dictionary dd);
    void RemoveCar(Dictionary dd);
    void OnItemClicked(Dictionary dd);
    void OnClearItemClicked(Dictionary dd);
    void SelectReplacementItem(Dictionary dd);
    void ShowItemDescription(Dictionary dd);
    void ShowHeroCard(Dictionary dd);
    void ShowCarCard(Dictionary dd);
    void OnShowChosen(); // its card
    void OnRemoveChosen();

    // The lists to choose from
    void SelectReplacement(const RosterData::Hero& hero);
    void SelectReplacement(const RosterData::Car& car);
    void ShowCarCardWithCurrentHero(const RosterData::CarPtr& car);
    void OnAutofillTeam();                                                // the empty places, with as many colours as can be
    void OnFillOrStrengthen();                                            // that, or the strongest into a team that is full
    void OnTakeStronger();                                                // only the one whom the advice names
    int GetFirstSlotWithVehicleSuggestion(RosterData::CarPtr& car) const; // -1 when no hero waits for a car
    int GetIndex(const RosterData::Hero& hero) const;                     // in the list of heroes, -1 when it isn't there
    RosterData::HeroPtr GetHero(int index) const { return m_rosterHeroes.at(size_t(index))->m_item; }
    int GetHeroCount() const { return int(m_rosterHeroes.size()); }

    void Awake() override;
    void Update() override;
    void OnDisable() override;

private:
    using Uids = RosterData::Uids;
    using MemberList = Uids RosterData::Team::*; // its heroes or its cars

    void OnTransitionInStarted();
    void OnTransitionInFinished();
    void OnTransitionOutStarted();
    void OnFocus(); // a card has lain above: heroes may have grown, or left
    void OnNewTeamSelected(int teamIndex);
    void ShowSingleTeam(const RosterData::Team& team);
    static void LeaveOutStrangers(Team& team);
    bool HasTeamChanged(int teamIndex = -1) const;                                 // any for -1
    bool IsAllowed(const RosterData::Hero& hero) const;                            // to go along
    bool WarnOfMissingColour(const Team& team, const engine::Action<>& retryFunc); // false when there is nothing to warn of
    void SubmitTeam(Team& team);
    void OnSaveAnswered(bool discard);
    static void Leave();
    RosterData::Team ReadWarAttackTeam() const; // this device remembers it until the attack begins
    void WriteWarAttackTeam() const;
    static void ForgetWarAttackTeam();

    // EditTeamScreenStart.cpp
    void SaveOtherTeams();
    bool HasFuel();
    void StartBattle();
    void AskForPlaces();
    void BeginMission();
    void OnMissionBegun();
    void RefreshFuelWhenItIsTime();
    void UpdateFuelState();
    void UpdateWarFuelState();
    void UnregisterResourceListener();

    // EditTeamScreenSlots.cpp
    void UpdateEditMode();
    void UpdateEquippedItems();
    void ShowItemsToChoose();
    void UpdateCars();
    void ShowCurrentTeamStats();
    void ShowQuestion();
    static bool HasColour(const Team& team, eElement colour);
    std::string TellWhatLacks() const;
    struct Advice {
        int m_place = 0;
        RosterData::HeroPtr m_hero; // none when nobody better is free
    };
    Advice FindStronger() const;
    void ShowAdvice();
    void PutHero(int place, const RosterData::Hero& hero);
    static int GetTeamCost(const Team& team);
    void ClearHero(int place);
    void ClearItem(size_t place);
    void ChangeCar(int place, const std::string& uid);

    // EditTeamScreenLists.cpp
    void RefreshHeroSelectList();
    void RefreshCarSelectList();
    bool IsUsingRosterTeams() const;
    void FindTeamsOf(RosterItem& item, MemberList members) const;
    template <class T> void UpdateRoster(const std::vector<std::shared_ptr<T>>& items, const std::string& id, MemberList members);
    void UpdateRosterHero(const std::string& heroId);
    void UpdateRosterCar(const std::string& carId);
    bool HasPlacesToFill();
    void AutofillHeroes(Team& team);
    void AutofillCars(Team& team);

    engine::Ref<ZT::UIGridPopulator> m_teamGrid, m_heroGrid, m_itemGrid, m_carGrid;
    engine::Ref<ZT::ScrollSnapRect> m_pageSnapper; // a page for each team
    engine::Ref<PopupDescriptionWidget> m_descriptionWidget;
    engine::Ref<HeroSortOrderWidget> m_sortPopup, m_carSortPopup;

    eMode m_mode = eMode::ROSTER;
    bool m_missionStarted = false;
    engine::Value m_equippedItemsDict, m_equippedCarsDict; // lists of dictionaries, refilled
    std::vector<TeamPtr> m_teams;
    std::string m_defenceTeamId;
    int m_currentTeam = -1;
    int m_selectedHero = -1, m_selectedItemSlot = -1, m_selectedCarSlot = -1;
    std::vector<std::shared_ptr<RosterHero>> m_rosterHeroes;
    std::vector<std::shared_ptr<RosterCar>> m_rosterCars;
    std::string m_heroRestriction;
    bool m_inScreen = false;
    eFuelType m_fuelType = eFuelType::campaign_fuel;
    int m_fuelCost = 0;
    bool m_listeningForResourcesChanged = false;
    RosterData::eAttackTeam m_attackTeam = RosterData::eAttackTeam::DEFAULT; // which remembered team it is
    bool m_itemsEnabled = true;
    double m_fuelRefreshTime = 0; // server time; 0 for never
    bool m_teamCostEnabled = true;
    static const bool g_described;
};
ENUM_NAMES(EditTeamScreen::eMode, ROSTER, BATTLE, TITAN, WAR_ATTACK, WAR_DEFENCE)
