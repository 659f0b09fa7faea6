// What the screen is opened for, saving, and leaving.
#include "screens/crew/team/EditTeamScreen.h"
#include "battle/board/Cell.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/missions/MissionDefinition.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/Lessons.h"
#include "player/PlayerProgress.h"
#include "player/PlayerTutorial.h"
#include "player/versus/WarData.h"
#include "player/WhoPlays.h"
#include "requests/RosterRequests.h"
#include "requests/WarRequests.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/scrolling/ScrollSnapRect.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/shared/PopupDescriptionWidget.h"

using engine::EnumText, engine::Value, ZT::Localization;
using eLesson = PlayerTutorial::eLesson;

// The text form that WarData reads and writes: four commas on each side of the colon leave five
// empty places for heroes and five for cars. It is both the fallback when nothing is stored and
// what forgetting writes.
static constexpr const char *WAR_TEAM = "war_attack", *WAR_TEAM_PREF = "war_attack_team", *NO_WAR_TEAM = ",,,,:,,,,";

static std::string Upper(const char* key) { return engine::Texts::ToUpper(Localization::Get(key)); }
// Callers pass the heroes, so a team without any is empty whatever cars or items it lists.
static bool IsEmpty(const RosterData::Uids& uids)
{
    return std::ranges::all_of(uids, [](const std::string& uid) { return uid.empty(); });
}

// Teams

EditTeamScreen::Team::Team(const RosterData::Team& source)
{
    CopyFrom(source);
    // Edits go to the outer lists and m_source stays behind for comparison, so a fresh team starts
    // without changes.
    m_source.CopyFrom(source);
}

// Compared place by place: two heroes who swap places, A B to B A, count as a change. The id is
// not compared.
bool EditTeamScreen::Team::HasChanges() const
{
    return m_heroes != m_source.m_heroes || m_cars != m_source.m_cars || !std::ranges::equal(m_items, m_source.m_items);
}

// Whoever has left the roster has left a free place.
void EditTeamScreen::LeaveOutStrangers(Team& team)
{
    const RosterData& roster = *PlayerData::GetRoster();
    // The source is cleaned together with the edited copy. Otherwise a hero who left the roster
    // would make the team look changed though the player did nothing.
    for (RosterData::Team* one : {static_cast<RosterData::Team*>(&team), &team.m_source})
        for (size_t i = 0; i < RosterData::Team::MAX_TEAM_SIZE; ++i) {
            if (!roster.GetHero(one->m_heroes[i])) one->m_heroes[i].clear();
            // Runs after the hero's check, so a place that has just lost its hero loses its car
            // too.
            if (one->m_heroes[i].empty() || !roster.GetCar(one->m_cars[i])) one->m_cars[i].clear();
        }
}

bool EditTeamScreen::HasTeamChanged(int teamIndex) const
{
    if (teamIndex >= 0) return m_teams.at(size_t(teamIndex))->HasChanges();
    return std::ranges::any_of(m_teams, [](const TeamPtr& team) { return team->HasChanges(); });
}

// An empty id matches a free place, so ask with a real one.
bool EditTeamScreen::IsHeroInCurrentTeam(const std::string& heroId) const
{
    return std::ranges::count(CurrentTeam()->m_heroes, heroId) > 0;
}
bool EditTeamScreen::IsCarInCurrentTeam(const std::string& carId) const { return std::ranges::count(CurrentTeam()->m_cars, carId) > 0; }
// Outside WAR_ATTACK nobody is blocked, so the answer depends on m_mode being set already.
bool EditTeamScreen::IsHeroBlocked(const std::string& heroId) const
{
    return m_mode == eMode::WAR_ATTACK && PlayerData::GetClanData()->GetWarData().m_usedHeroes.contains(heroId);
}

std::string EditTeamScreen::GetCurrentCarSelection(const std::string& heroId) const
{
    const Uids& heroes = CurrentTeam()->m_heroes;
    const auto place = std::ranges::find(heroes, heroId);
    // Heroes and cars are parallel lists: the hero at place 2 drives the car at place 2.
    return place == heroes.end() ? "" : CurrentTeam()->m_cars[size_t(place - heroes.begin())];
}

// What it is opened for

void EditTeamScreen::Init(eMode mode, RosterData::eAttackTeam attackTeam)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const Uids ids = roster.GetTeamIds();
    const auto remembered = std::ranges::find(ids, roster.GetAttackTeamId(attackTeam));
    // Teams are addressed by their index from here on: among ids 1, 2, 3 a remembered 3 becomes 2.
    // An id that isn't found falls back to the first team.
    m_currentTeam = remembered == ids.end() ? 0 : int(remembered - ids.begin());
    // The screen's fields outlast one opening, so an earlier restriction has to go.
    // InitBespokeTeam sets its own afterwards.
    m_heroRestriction.clear();
    m_attackTeam = attackTeam;
    m_mode = mode;
    const bool isForMission = mode != eMode::ROSTER;
    // The plain roster has no mission to ask, so it takes default rules, with items allowed.
    const TeamRules rules = isForMission ? MissionController::Instance()->GetTeamRules() : TeamRules{.m_allowsItems = true};
    m_itemsEnabled = rules.m_allowsItems;
    m_teamCostEnabled = true;
    m_dd->SetVariable("in_roster", mode == eMode::ROSTER);
    m_dd->SetVariable("non_roster_team_id", "");
    m_teams.clear();
    for (const std::string& id : ids) m_teams.push_back(std::make_shared<Team>(*roster.GetTeam(id)));
    // CurrentTeam() needs at least one entry. Without ids m_currentTeam is 0, which fits this
    // empty team.
    if (m_teams.empty()) m_teams.push_back(std::make_shared<Team>(RosterData::Team("1")));

    m_dd->SetVariable("fuel_type", rules.m_fuelType);
    m_dd->SetVariable("loot_ticket_state", rules.m_lootTickets);
    if (isForMission) {
        m_fuelType = rules.m_fuelType;
        m_fuelCost = rules.m_fuelCost;
        UpdateFuelState();
    }
    // Stays null outside BATTLE, and may be null within it; either way the general line is shown.
    const auto mission = mode == eMode::BATTLE ? MissionController::Instance()->CurrentCampaignMission() : nullptr;
    m_dd->SetVariable("line", mission ? CampaignProgress::TellWhomToTake(*mission) : "TEXT_YourTeamLine");
    m_dd->SetVariable("war_opponent_name", "");
}

// Of one team that is none of the numbered ones.
void EditTeamScreen::ShowSingleTeam(const RosterData::Team& team)
{
    m_currentTeam = 0;
    m_teams = {std::make_shared<Team>(team)};
    m_attackTeam = RosterData::eAttackTeam::NON_ROSTER;
    // CommitTeam skips the cost limit for such a team.
    m_teamCostEnabled = false;
    // Reads m_mode, so the war variants set their mode before they call this.
    m_dd->SetVariable("in_roster", m_mode == eMode::WAR_DEFENCE);
    m_dd->SetVariable("non_roster_team_id", team.m_id);
}

void EditTeamScreen::InitBespokeTeam(const std::string& restriction)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const auto source = roster.GetTeam(restriction);
    // When the roster holds no such team yet, an empty one takes the restriction as its id.
    ShowSingleTeam(source ? *source : RosterData::Team(restriction));
    // Has to be set before the loop below, since IsAllowed reads it.
    m_heroRestriction = restriction;
    Team& team = *m_teams[0];
    for (size_t i = 0; i < RosterData::Team::MAX_TEAM_SIZE; ++i) {
        const auto hero = roster.GetHero(team.m_heroes[i]);
        const auto car = roster.GetCar(team.m_cars[i]);
        const bool mayGo = hero && IsAllowed(*hero);
        if (!mayGo) team.m_heroes[i].clear();
        // A car stays only with a hero who may go and who shares its element. The check of mayGo
        // comes first because it also guards against a null hero. m_source is left alone here, so
        // whatever is taken out counts as a change.
        if (!mayGo || !car || car->GetElement() != hero->GetElement()) team.m_cars[i].clear();
    }
}

bool EditTeamScreen::IsAllowed(const RosterData::Hero& hero) const
{
    // No restriction admits everybody. Otherwise the summon types are searched as text, and it is
    // enough that the restriction occurs somewhere in them; a hero without a definition stays out.
    return m_heroRestriction.empty() ||
           (hero.GetDefinition() && hero.GetDefinition()->m_summonTypes.find(m_heroRestriction) != std::string::npos);
}

void EditTeamScreen::InitWarDefenceTeam(const RosterData::Team& source, bool initialOptIn)
{
    m_mode = eMode::WAR_DEFENCE;
    ShowSingleTeam(source);
    m_heroRestriction.clear();
    m_itemsEnabled = false;
    // With an empty source any hero in the team counts as a change, so a team proposed on the
    // first opt-in is sent even if the player leaves it as it is.
    if (initialOptIn) m_teams[0]->m_source = RosterData::Team(); // the server knows of none yet
    const TeamRules rules;                                       // they only stay at home
    m_dd->SetVariable("fuel_type", rules.m_fuelType);
    m_dd->SetVariable("loot_ticket_state", rules.m_lootTickets);
    m_dd->SetVariable("war_opponent_name", "");
}

// The one that the player left behind last time, without those who have fought since.
RosterData::Team EditTeamScreen::ReadWarAttackTeam() const
{
    RosterData::Team team(WAR_TEAM);
    // The filter goes through IsHeroBlocked, which blocks nobody unless m_mode is already
    // WAR_ATTACK.
    WarData::ReadTeam(ZT::PerPlayerPrefs::GetString(WAR_TEAM_PREF, NO_WAR_TEAM), team,
                      [this](const RosterData::Hero& hero) { return !IsHeroBlocked(hero.m_id); });
    return team;
}

void EditTeamScreen::WriteWarAttackTeam() const
{
    const Team& team = *m_teams[0];
    // Heroes and cars are stored, items are not; they are switched off for war teams.
    ZT::PerPlayerPrefs::SetString(WAR_TEAM_PREF, WarData::WriteTeam(team.m_heroes, team.m_cars));
}

void EditTeamScreen::ForgetWarAttackTeam() { ZT::PerPlayerPrefs::SetString(WAR_TEAM_PREF, NO_WAR_TEAM); }

void EditTeamScreen::InitWarAttackTeam(const WarData::WarPlayer& warOpponent)
{
    // Comes first: both reading the stored team and ShowSingleTeam look at the mode.
    m_mode = eMode::WAR_ATTACK;
    ShowSingleTeam(ReadWarAttackTeam());
    m_heroRestriction.clear();
    m_itemsEnabled = false;
    const TeamRules rules = MissionController::Instance()->GetTeamRules();
    m_fuelCost = rules.m_fuelCost;
    m_dd->SetVariable("fuel_type", "war_fuel"); // the clan's
    m_dd->SetVariable("loot_ticket_state", rules.m_lootTickets);
    m_dd->SetVariable("has_fuel_refill", false);
    m_dd->SetVariable("war_opponent_name", warOpponent.m_name);
    m_dd->SetVariable("war_opponent_power", warOpponent.GetTeamPower());
    m_dd->SetVariable("war_opponent_team", Value::NewList(warOpponent.m_team));
    m_dd->SetVariable("war_opponent_cars", Value::NewList(warOpponent.m_cars));
    const WarParams::eBuff buff =
        WarParams::Instance()->m_buffStats.at(size_t(PlayerData::GetClanData()->GetWarData().m_buffIndex))->m_buff;
    const int level = MissionController::Instance()->WarBuffLevel;
    m_dd->SetVariable("war_buff", buff);
    m_dd->SetVariable("war_buff_level", level);
    // Buff and level together pick the text, so each pair in use needs its own key; level 2 gives
    // one that ends in _2.
    m_dd->SetVariable("war_buff_description", fmt::format("TEXT_WarBuff_{}_{}", EnumText(buff), level));
    UpdateWarFuelState();
}

// While it shows

void EditTeamScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_sortPopup->m_sortOrderchangedEvent.Add(this, &EditTeamScreen::RefreshHeroSelectList);
    // One widget type orders both lists, so this one is told that it sorts cars.
    m_carSortPopup->IsHeroes = false;
    m_carSortPopup->m_sortOrderchangedEvent.Add(this, &EditTeamScreen::RefreshCarSelectList);
}

void EditTeamScreen::OnTransitionInStarted()
{
    m_selectedHero = m_selectedItemSlot = m_selectedCarSlot = -1;
    // The player's choice of defence team is kept here and compared with the roster's until it is
    // saved.
    m_defenceTeamId = PlayerData::GetRoster()->GetDefenseTeamId();
    // Before the grid is filled, so that no page is built with a hero or car who has gone.
    for (const TeamPtr& team : m_teams) LeaveOutStrangers(*team);
    m_teamGrid->Populate(Value::NewList(m_teams));
    m_dd->SetVariable("other_teams", int(m_teams.size()) - 1);
    // Set before Refresh, so that the pages open at the current team.
    m_pageSnapper->m_startingPage = m_currentTeam;
    m_pageSnapper->Refresh();
    m_dd->SetVariable("fuel_cost", m_fuelCost);
    m_dd->SetVariable("team_cost_enabled", m_teamCostEnabled);
    m_dd->SetVariable("team_cost_max", LevelingParams::Instance()->GetMaxTeamCost(PlayerData::GetLevel()));
    OnNewTeamSelected(m_currentTeam);
    // Until now Update and OnFocus return at once, so neither touches teams or lists that are
    // still being set up.
    m_inScreen = true;
    m_sortPopup->Refresh();
    m_missionStarted = false;
}

void EditTeamScreen::OnTransitionInFinished()
{
    if (Lessons::Current().IsLessonRunning()) return; // another one leads through here
    const PlayerTutorial& tutorial = *PlayerData::GetTutorial();
    RosterData::CarPtr car;
    // At most one lesson starts. Battle items come first, if the forge lesson is done and items
    // are allowed here; otherwise cars, if some hero waits for one. The car itself isn't used, the
    // call just needs somewhere to put it.
    if (!tutorial.IsLessonDone(eLesson::EquipBattleItem) && tutorial.IsLessonDone(eLesson::ForgeUnlocked) && m_itemsEnabled)
        Lessons::Current().StartLesson(eLesson::EquipBattleItem);
    else if (!tutorial.IsLessonDone(eLesson::EquipCar) && GetFirstSlotWithVehicleSuggestion(car) >= 0)
        Lessons::Current().StartLesson(eLesson::EquipCar);
}

void EditTeamScreen::OnTransitionOutStarted() { m_inScreen = false; }

void EditTeamScreen::OnFocus()
{
    if (!m_inScreen) return;
    for (const TeamPtr& team : m_teams) {
        LeaveOutStrangers(*team);
        // Each place is told, even where the id is the same, because the hero behind it may have
        // changed.
        for (int place = 0; place < RosterData::MAX_TEAM_SIZE; ++place) team->m_heroUpdated(place);
    }
    UpdateCars();
    ShowCurrentTeamStats();
    RefreshHeroSelectList();
    // The list of cars matters only while a car is being chosen; opening it is left to SelectCar.
    if (m_selectedCarSlot >= 0) RefreshCarSelectList();
}

void EditTeamScreen::Update()
{
    if (!m_inScreen) return;
    // The pages are polled each frame. Comparing with m_currentTeam keeps a resting page from
    // resetting the selection, and the range check keeps an index that m_teams lacks out of
    // CurrentTeam(), which would throw.
    if (const int page = m_pageSnapper->GetCurrentPage(); page != m_currentTeam && page >= 0 && page < int(m_teams.size()))
        OnNewTeamSelected(page);
    RefreshFuelWhenItIsTime();
}

void EditTeamScreen::OnDisable() { UnregisterResourceListener(); }

void EditTeamScreen::OnNewTeamSelected(int teamIndex)
{
    m_selectedItemSlot = m_selectedCarSlot = -1;
    // Has to come before m_currentTeam changes, since the place to redraw belongs to the team
    // being left. The selection is cleared before the event goes out, so listeners who ask find
    // nobody chosen.
    if (const int selected = std::exchange(m_selectedHero, -1); selected >= 0) CurrentTeam()->m_heroUpdated(selected);
    m_currentTeam = teamIndex;
    // These calls describe the current team and so follow the new index.
    UpdateEditMode();
    ShowCurrentTeamStats();
    UpdateEquippedItems();
    UpdateCars();
}

// Saving

static void Tell(const char* title, const std::string& message) { ConfirmationDialog::Instance()->Tell(Upper(title), message, "game"); }

bool EditTeamScreen::CommitTeam(int teamIndex, bool allowEmptyTeam, engine::Action<> retryFunc)
{
    Team& team = *m_teams.at(size_t(teamIndex));
    LeaveOutStrangers(team);
    // Shows the reason and yields false, so that a check can refuse in a single return.
    const auto refuse = [](const char* title, const std::string& message) { return Tell(title, message), false; };

    // A cost equal to the limit passes: with a limit of 50, 50 goes through and 51 is refused.
    if (m_teamCostEnabled && GetTeamCost(team) > LevelingParams::Instance()->GetMaxTeamCost(PlayerData::GetLevel()))
        return refuse("TEXT_TeamCost", Localization::Format("TEXT_TeamXCostExceeded", team.m_id));
    // An empty id is a free place, and one is enough to refuse.
    if (m_mode == eMode::WAR_DEFENCE && std::ranges::count(team.m_heroes, ""))
        return refuse("TEXT_WarDefenceTeam", "TEXT_WarDefenceTeamRequiresFullTeam");
    // Looks through all teams, not just the one being committed: team 2 can't be saved while the
    // chosen defence team 1 is empty.
    for (const TeamPtr& one : m_teams)
        if (one->m_id == m_defenceTeamId && IsEmpty(one->m_heroes)) return refuse("TEXT_TeamEmptyTitle", "TEXT_TeamCannotBeEmptyDefense");
    if (!allowEmptyTeam && IsEmpty(team.m_heroes)) return refuse("TEXT_TeamEmptyTitle", "TEXT_TeamCannotBeEmptyAttack");
    // The last check, because it may ask the player. The commit then ends with false, and a
    // confirmed answer starts it again through retryFunc.
    if (teamIndex == m_currentTeam && WarnOfMissingColour(team, retryFunc)) return false;

    if (team.HasChanges()) SubmitTeam(team);
    // Sent with the defence team's own commit, after its heroes, and only if the roster names
    // another one.
    if (team.m_id == m_defenceTeamId && PlayerData::GetRoster()->GetDefenseTeamId() != m_defenceTeamId)
        std::make_shared<SetDefenceTeamLogic>(m_defenceTeamId)->Submit();
    return true;
}

void EditTeamScreen::SubmitTeam(Team& team)
{
    // Returns before m_source is brought up to date, so an attack team goes on counting as
    // changed.
    if (m_mode == eMode::WAR_ATTACK) return;
    if (m_mode == eMode::WAR_DEFENCE)
        std::make_shared<SetWarTeamLogic>(team.m_heroes, team.m_cars)->Submit();
    else
        std::make_shared<EditTeamLogic>(team.m_id, team.m_heroes, team.m_items, team.m_cars)->Submit();
    // From here HasChanges is false again, so a repeated commit doesn't send the same team twice.
    team.m_source.CopyFrom(team);
}

bool EditTeamScreen::HasColour(const Team& team, eElement colour)
{
    return std::ranges::any_of(team.m_heroes, [&](const std::string& uid) {
        const auto hero = PlayerData::GetRoster()->GetHero(uid);
        // Free places yield no hero and add no colour.
        return hero && hero->GetElement() == colour;
    });
}

// Once, to a player who knows the game: tiles of a colour that nobody has do nothing.
bool EditTeamScreen::WarnOfMissingColour(const Team& team, const engine::Action<>& retryFunc)
{
    PlayerTutorial& tutorial = *PlayerData::GetTutorial();
    if (!tutorial.IsLessonDone(eLesson::Epilogue) || tutorial.IsLessonDone(eLesson::WarnNonRainbowTeam)) return false;
    eElement missing = eElement::Empty;
    // Goes on to the end, so the last missing colour is the one named: if the second and the
    // fourth lack, the player hears of the fourth. Empty means that none is missing.
    for (const eElement colour : Cell::ALL_COLOURS)
        if (!HasColour(team, colour)) missing = colour;
    if (missing == eElement::Empty) return false;
    const std::string colour = Localization::Get("TEXT_Colour_" + std::string(EnumText(missing)));
    // Captures a copy of retryFunc, since the answer comes after this method has returned and the
    // reference may be gone.
    const auto answer = [retryFunc](bool isConfirmed) {
        if (!isConfirmed) return;
        // Marked before the retry, which would otherwise run into the same question. Cancelling
        // leaves it unmarked, so the next attempt asks again.
        PlayerData::GetTutorial()->SetTutorialDone(eLesson::WarnNonRainbowTeam);
        retryFunc();
    };
    ConfirmationDialog::Instance()->Ask(Upper("TEXT_tutorial_teamMissingColour_Title"),
                                        Localization::Format("TEXT_tutorial_teamMissingColourX_Body", colour), "TEXT_Confirm",
                                        "TEXT_Cancel", "game", {this, answer});
    return true;
}

void EditTeamScreen::SetDefenseTeam()
{
    if (IsEmpty(CurrentTeam()->m_heroes)) return Tell("TEXT_TeamEmptyTitle", "TEXT_TeamCannotBeEmptyDefense");
    // Nothing is sent yet; CommitTeam does that when the team is saved.
    m_defenceTeamId = CurrentTeamId();
    m_dd->SetVariable("is_defense_team", true);
}

void EditTeamScreen::OnApplyChanges()
{
    // Stops at the first team that is refused; those before it are already sent. A retry starts
    // from the first again and passes over them, as they no longer have changes. Empty teams are
    // allowed here, apart from the defence team.
    for (int i = 0; i < int(m_teams.size()); ++i)
        if (!CommitTeam(i, true, {this, &EditTeamScreen::OnApplyChanges})) return;
    Leave();
}

void EditTeamScreen::OnCancelChanges()
{
    // A new choice of defence team counts as a change too, even if no team was edited.
    if (!HasTeamChanged() && m_defenceTeamId == PlayerData::GetRoster()->GetDefenseTeamId()) {
        if (m_mode == eMode::WAR_ATTACK) ReleaseWarOpponent();
        return Leave();
    }
    // An empty source means that no defence team has been sent yet, so the question speaks of
    // saving a first team.
    const bool isFirst = m_mode == eMode::WAR_DEFENCE && IsEmpty(m_teams[0]->m_source.m_heroes); // nothing needs to have changed
    // Discard is the confirming button and Save the other, so OnSaveAnswered receives true for
    // discarding.
    ConfirmationDialog::Instance()->Ask(Upper(isFirst ? "TEXT_WarTeamSave" : "TEXT_SaveChanges"),
                                        isFirst ? "TEXT_WarTeamSaveOrDiscard" : "TEXT_TeamSaveOrDiscard", "TEXT_Discard", "TEXT_Save",
                                        "game", {this, &EditTeamScreen::OnSaveAnswered});
    ConfirmationDialog::Instance()->PreferNo();
}

void EditTeamScreen::OnBackButton()
{
    if (IsInEditMode())
        UnselectHero();
    else
        OnCancelChanges();
}

void EditTeamScreen::OnSaveAnswered(bool discard)
{
    // An attack team is kept on the device instead of being sent, and the opponent is released
    // whether the player saves or discards.
    if (m_mode == eMode::WAR_ATTACK) {
        if (!discard) WriteWarAttackTeam();
        ReleaseWarOpponent();
    } else if (!discard) {
        // Doesn't fall through to Leave: OnApplyChanges leaves by itself once all teams pass, and
        // otherwise the player stays here.
        return OnApplyChanges();
    }
    Leave();
}

void EditTeamScreen::Leave() { ZT::SendFlowEvent("ON_BACK"); }

// Initialising this constant registers the screen's fields and handlers under the quoted names.
// The names are independent of the C++ ones, m_teamGrid being "teams", so renaming a member here
// doesn't rename it for those who look it up by text.
const bool EditTeamScreen::g_described = engine::Describe<EditTeamScreen>("EditTeamScreen")
                                             .Set<&EditTeamScreen::m_teamGrid>("teams")
                                             .Set<&EditTeamScreen::m_pageSnapper>("pages")
                                             .Set<&EditTeamScreen::m_heroGrid>("heroes")
                                             .Set<&EditTeamScreen::m_carGrid>("cars")
                                             .Set<&EditTeamScreen::m_itemGrid>("items")
                                             .Set<&EditTeamScreen::m_descriptionWidget>("description")
                                             .Set<&EditTeamScreen::m_sortPopup>("hero_order")
                                             .Set<&EditTeamScreen::m_carSortPopup>("car_order")
                                             .On<&EditTeamScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&EditTeamScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                             .On<&EditTeamScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                             .On<&EditTeamScreen::OnFocus>("OnFocus")
                                             .On<&EditTeamScreen::OnApplyChanges>("OnApplyChanges")
                                             .On<&EditTeamScreen::OnCancelChanges>("OnCancelChanges")
                                             .On<&EditTeamScreen::OnBackButton>("OnBackButton")
                                             .On<&EditTeamScreen::SetDefenseTeam>("SetDefenseTeam")
                                             .On<&EditTeamScreen::OnAutofillTeam>("OnAutofillTeam")
                                             .On<&EditTeamScreen::OnFillOrStrengthen>("OnFillOrStrengthen")
                                             .On<&EditTeamScreen::OnTakeStronger>("OnTakeStronger")
                                             .On<&EditTeamScreen::OnLoadMission>("OnLoadMission")
                                             .On<&EditTeamScreen::OnAutoWin>("OnAutoWin")
                                             .On<&EditTeamScreen::SelectHero>("SelectHero")
                                             .On<&EditTeamScreen::UnselectHero>("UnselectHero")
                                             .On<&EditTeamScreen::SelectCar>("SelectCar")
                                             .On<&EditTeamScreen::RemoveHero>("RemoveHero")
                                             .On<&EditTeamScreen::RemoveCar>("RemoveCar")
                                             .On<&EditTeamScreen::OnItemClicked>("OnItemClicked")
                                             .On<&EditTeamScreen::OnClearItemClicked>("OnClearItemClicked")
                                             .On<&EditTeamScreen::SelectReplacementItem>("SelectReplacementItem")
                                             .On<&EditTeamScreen::ShowItemDescription>("ShowItemDescription")
                                             .On<&EditTeamScreen::ShowHeroCard>("ShowHeroCard")
                                             .On<&EditTeamScreen::ShowCarCard>("ShowCarCard")
                                             .On<&EditTeamScreen::OnShowChosen>("OnShowChosen")
                                             .On<&EditTeamScreen::OnRemoveChosen>("OnRemoveChosen")
                                             .Requires<ZT::Variables>();
