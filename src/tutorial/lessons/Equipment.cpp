// What a hero takes along: plasters, a car of his own, and what is bolted into it.
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "screens/crew/heroes/cars/InstallCarComponentScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"

using engine::Task, engine::Until;

// Shows the player how to equip his team with a battle item and a car, and how to bolt a component
// into a car. The two team lessons first make sure that the step is possible, then follow the edit
// mode of the team screen: in, the choice, out again. The component lesson watches IsFree on its
// screen instead.
static constexpr eResourceType PLASTER = eResourceType::b1_1;

static EditTeamScreen& Team() { return *EditTeamScreen::Instance(); }
static bool IsEditing() { return Team().IsInEditMode(); }

Task TutorialManager::EquipBattleItem()
{
    int slot = 0;
    for (int i = RosterData::BATTLE_ITEM_SLOTS; i-- > 0;) {
        // A plaster in any slot means that there is nothing left to teach.
        if (Team().GetItemInCurrentTeam(i) == PLASTER) co_return;
        if (Team().GetItemInCurrentTeam(i) != eResourceType::NUM) slot = i;
    }
    // Without one in stock the wait for it to land in the slot would never end.
    if (PlayerData::GetResources()->GetResource(PLASTER) < 1) co_return;
    Highlight("EditTeamLayer", fmt::format("item_slot_{}", slot), "SelectItemSlot");
    co_await Until(&IsEditing);
    Highlight("EditTeamLayer", "b1_1");
    co_await Until([=] { return Team().GetItemInCurrentTeam(slot) == PLASTER; });
    Highlight("EditTeamLayer", "done");
    co_await Until([] { return !IsEditing(); });
    ClearOverlay();
}

Task TutorialManager::EquipCar()
{
    // Logged before the check, so it also counts players for whom there is no car to suggest.
    Analytics::Log("car_equip_tutorial", engine::Value::NewObject());
    RosterData::CarPtr car;
    // Fills in car along with the slot; below 0 there is no suggestion, and car must not be
    // touched.
    const int slot = Team().GetFirstSlotWithVehicleSuggestion(car);
    if (slot < 0) co_return;
    Highlight("EditTeamLayer", fmt::format("empty_car_{}", slot), "SelectEmptyCarSlot");
    co_await Until(&IsEditing);
    Highlight("EditTeamLayer", "roster_car_" + car->m_id, "SelectCarToEquip");
    // Only this car in this slot will do; another choice leaves the lesson waiting.
    co_await Until([=] { return Team().GetCarInCurrentTeam(slot) == car->m_id; });
    Highlight("EditTeamLayer", "done");
    co_await Until([] { return !IsEditing(); });
    co_await ShowMessage("EquipCarEpilogue");
}

Task TutorialManager::InstallCarBuff()
{
    const AtEnd costsAgain([] {
        if (const auto screen = InstallCarComponentScreen::Loaded()) screen->IsFree = false;
    });
    Highlight("CarLevelUpLayer", "buff_0", "SelectBuffSlot");
    // The flag is also the signal: raised here, before the player can press anything, and once it
    // is down again the lesson counts the component as installed.
    InstallCarComponentScreen::Instance()->IsFree = true;
    co_await Arrival("InstallCarComponentScreen");
    Highlight("InstallCarComponentLayer", "install", "InstallBuff");
    co_await Until([] { return !InstallCarComponentScreen::Instance()->IsFree; });
    co_await ShowMessage("InstallCarBuffEpilogue");
}
