/*
 * Submits the requests that collect or skip the work of a training camp or forge, and shows what
 * they yield. Collect and SkipQueue choose the request by the type of the building and pass
 * ShowHeroes or ShowItems along as its callback, while the busy dialog covers the wait.
 */
#include "screens/base/production/Production.h"
#include "player/base/BaseData.h"
#include "requests/BaseRequests.h"
#include "screens/base/production/CollectCraftingDialog.h"
#include "screens/crew/summons/SummonRevealAction.h"
#include "screens/crew/team/RosterFullDialog.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/flow/FEFlowController.h"

static void TellRosterFull()
{
    RosterFullDialog::Open("TEXT_Cancel", [] { ZT::SendFlowEvent("ON_BACK"); });
}

static void ShowHeroes(TransactionLogic& logic)
{
    if (!logic.HasSucceded()) return;
    // A reference cast throws std::bad_cast on a mismatch, so this callback may only go with
    // requests that are a NewHeroesLogic.
    const RosterData::Heroes& heroes = dynamic_cast<NewHeroesLogic&>(logic).GetNewHeroes();
    // Success without heroes is taken to mean that the roster had no room.
    if (heroes.empty()) return TellRosterFull();
    PlayerData::GetRoster()->AddNewHeroes(heroes);
    Match3::SummonRevealAction::AddHeroes(heroes);
    ZT::SendFlowEvent("ON_SUMMON_REVEAL");
}

static void ShowItems(TransactionLogic& logic)
{
    if (!logic.HasSucceded()) return;
    const ResourceCollection& items = dynamic_cast<CraftedItemsLogic&>(logic).GetCraftedItems();
    if (items.m_items.empty()) return;
    CollectCraftingDialog::Open(items.m_items.front().m_resourceType, items.m_items.front().m_amount);
}

void Production::Collect(const std::shared_ptr<ResearchCraftingBuildingData>& building)
{
    const int ready = building->GetNumberReadyToCollect();
    if (ready <= 0) return;
    if (const auto camp = std::dynamic_pointer_cast<TrainingCampData>(building)) {
        const RosterData& roster = *PlayerData::GetRoster();
        // Asked before anything is submitted: with 50 heroes and a capacity of 50, no request goes
        // out.
        if (roster.GetHeroCount() >= roster.GetCapacity()) return TellRosterFull();
        std::make_shared<CollectTrainingLogic>(camp, ready)->Submit(&ShowHeroes);
    } else if (const auto forge = std::dynamic_pointer_cast<ForgeData>(building)) {
        std::make_shared<CollectCraftingLogic>(forge, ready)->Submit(&ShowItems);
    }
    BusyTransactionDialog::ShowUntilAllComplete();
}

void Production::SkipQueue(const std::shared_ptr<ResearchCraftingBuildingData>& building, bool isFree)
{
    // Whatever isn't a forge is handled as training.
    if (const auto forge = std::dynamic_pointer_cast<ForgeData>(building))
        std::make_shared<SkipCraftingLogic>(*forge, isFree)->Submit(&ShowItems);
    else
        std::make_shared<SkipTrainingLogic>(building, isFree)->Submit(&ShowHeroes);
    BusyTransactionDialog::ShowUntilAllComplete();
}
