/*
 * Lets the player choose which pieces a hero wears, working on a copy of the slots until they are
 * saved. Init finds the hero and the team mates, and OnTransitionInStarted loads the copy.
 * SelectSlot must come before SelectItem, since a piece goes into the selected slot. A piece that
 * no team mate wears changes just the copy, which OnApplyChanges submits if it differs from the
 * stored slots. A piece worn by a team mate is swapped after a question, and that swap is
 * submitted at once for both heroes.
 */
#include "screens/crew/heroes/equipment/EquipmentAssignScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "requests/EquipmentRequests.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroTile.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;

static EquipmentData& Equipment() { return *PlayerData::GetHeroEquipment(); }

void EquipmentAssignScreen::Init(const std::string& heroUid, const std::string& teamId)
{
    const RosterData& roster = *PlayerData::GetRoster();
    m_heroData = roster.GetHero(heroUid);
    m_teamMates = roster.GetTeamHeroes(teamId);
    // The hero is taken out of the list so that FindTeamMateUsingItems does not report the hero's
    // own pieces as a team mate's.
    const auto self = std::ranges::find(m_teamMates, heroUid);
    if (self != m_teamMates.end()) m_teamMates.erase(self);
}

void EquipmentAssignScreen::OnTransitionInStarted()
{
    if (!m_heroData) return;
    const Value tile = Value::NewObject(20);
    HeroTile::Fill(tile, *m_heroData);
    HeroTile::Show(*m_dd, tile);
    m_dd->SetVariable("name", m_heroData->GetName());
    m_currentSlotItems = Equipment().GetSlots(m_heroData->m_id);
    // Stored slots beyond the unlocked ones are cut from the copy: with three stored and two
    // unlocked, two remain.
    if (int(m_currentSlotItems.size()) > m_heroData->GetNumSlotsUnlocked())
        m_currentSlotItems.resize(size_t(m_heroData->GetNumSlotsUnlocked()));
    for (std::string& uid : m_currentSlotItems)
        if (!Equipment().GetItem(uid)) uid.clear(); // it was fed away
    UnselectSlot();
}

// Slots

Value EquipmentAssignScreen::DescribeSlot(int index) const
{
    // With one slot unlocked and a maximum of two, index 0 is Unlocked, 1 is Locked and 2 is
    // Unavailable. The same word ends the text key for the effect.
    const bool isOpen = index < m_heroData->GetNumSlotsUnlocked(),
               isAllowed = index < NeedRow(m_heroData->GetDefinition(), m_heroData->m_defId).GetMaxSlots();
    const std::string_view state = isOpen ? "Unlocked" : isAllowed ? "Locked" : "Unavailable";
    const Value slot = Value::NewObject({{"index", index},
                                         {"lock_state", state},
                                         {"is_open", isOpen},
                                         {"selected", index == m_selectedSlot},
                                         {"empty", ""},
                                         {"effect", fmt::format("TEXT_EquipmentSlot_{}", state)}});
    if (!isOpen) return slot;
    const auto item = size_t(index) < m_currentSlotItems.size() ? Equipment().GetItem(m_currentSlotItems[size_t(index)]) : nullptr;
    slot.Set("empty", !item);
    // This comes last because it replaces the slot's general effect text with that of the piece.
    if (item) EquipmentTile::Fill(slot, *item);
    return slot;
}

void EquipmentAssignScreen::ShowSlots()
{
    for (int i = 0; i < SLOTS; ++i) m_slotsDD->SetVariable(fmt::format("slot_{}", i + 1), DescribeSlot(i));
}

void EquipmentAssignScreen::SelectSlot(Dictionary slot)
{
    m_selectedSlot = slot ? slot->GetInt("index", -1) : -1;
    m_dd->SetVariable("edit_mode", m_selectedSlot >= 0);
    // The cast to int matters when nothing is selected: compared as unsigned, -1 would become the
    // largest size, and the resize to 0 would drop the chosen pieces. For slot 2 and a list of
    // one, two empty entries are added so that later indexing holds.
    if (int(m_currentSlotItems.size()) <= m_selectedSlot) m_currentSlotItems.resize(size_t(m_selectedSlot) + 1);
    if (m_selectedSlot >= 0) ShowItems();
    ShowSlots();
}

// Pieces

void EquipmentAssignScreen::ShowItems()
{
    m_allItems = EquipmentTile::GetItemsByRarity();
    // Pieces that are not shown leave m_allItems too, so an index in a tile is also a place in
    // this list for SelectItem.
    std::erase_if(m_allItems, [this](const auto& item) {
        return !item->GetDefinition() || item->GetDefinition()->m_element != m_heroData->GetElement();
    });
    const std::string& chosen = m_currentSlotItems.at(size_t(m_selectedSlot));
    const Value tiles = Value::NewListFor(m_allItems.size());
    auto wearers = EquipmentTile::GetWearers();
    for (const auto& item : m_allItems) {
        // A piece in another of the hero's slots counts as in use, the chosen one does not.
        // Neither gets a wearer's name, since it is the hero on the screen who has it.
        const bool isChosen = item->m_id == chosen, isInUse = !isChosen && std::ranges::count(m_currentSlotItems, item->m_id) > 0;
        const Value tile =
            Value::NewObject({{"index", int(tiles.Size())}, {"selected", isChosen}, {"state", isInUse ? "in_use" : "available"}});
        EquipmentTile::Fill(tile, *item);
        EquipmentTile::FillWearer(tile, isChosen || isInUse ? "" : wearers[item->m_id]);
        tiles.Add(tile);
    }
    m_itemGrid->Populate(tiles);
    m_dd->SetVariable("num_items", int(m_allItems.size()));
}

// Team mates are searched in team order. Free slots are skipped so that an empty uid is not taken
// for a match.
std::string EquipmentAssignScreen::FindTeamMateUsingItems(const Uids& items) const
{
    for (const std::string& mate : m_teamMates)
        for (const std::string& worn : Equipment().GetSlots(mate))
            if (!worn.empty() && std::ranges::count(items, worn)) return mate;
    return {};
}

void EquipmentAssignScreen::SelectItem(Dictionary item)
{
    const int index = item->GetInt("index", -1);
    if (m_selectedSlot < 0 || index < 0 || index >= int(m_allItems.size())) return;
    const std::string uid = m_allItems[size_t(index)]->m_id, mate = FindTeamMateUsingItems({uid});
    if (mate.empty()) {
        m_currentSlotItems[size_t(m_selectedSlot)] = uid;
        ShowSlots();
        return ShowItems();
    }
    const auto hero = PlayerData::GetRoster()->GetHero(mate);
    // The lambda holds copies of mate and uid, because the player answers after this method has
    // returned.
    ConfirmationDialog::Instance()->Ask(
        engine::Texts::ToUpper("Item in use"),
        fmt::format("This item in use by your team mate {}. Would you like to swap this slot with your team mate?",
                    hero ? hero->GetName() : ""),
        "Swap", "Cancel", "game", {this, [this, mate, uid](bool isSwapped) {
                                       if (isSwapped) Swap(mate, uid);
                                   }});
}

void EquipmentAssignScreen::Swap(const std::string& mateUid, const std::string& itemUid)
{
    if (m_selectedSlot < 0) return;
    std::string& slot = m_currentSlotItems[size_t(m_selectedSlot)];
    Uids worn = Equipment().GetSlots(mateUid);
    // The mate gets the old piece before the slot takes the new one; the other way round the old
    // uid would be lost. If the hero's slot holds a, the mate wears b and c, and b is wanted, the
    // mate ends with a and c and the hero with b. A free slot on the hero's side becomes a free
    // slot for the mate.
    std::ranges::replace(worn, itemUid, slot);
    slot = itemUid;
    std::make_shared<EditHeroEquipmentLogic>(mateUid, worn)->Submit();
    // The whole copy is sent, so earlier unsaved choices in other slots are stored with the swap.
    std::make_shared<EditHeroEquipmentLogic>(m_heroData->m_id, m_currentSlotItems)->Submit();
    ShowSlots();
    ShowItems();
}

// Saving

bool EquipmentAssignScreen::HasSlotsChanged() const { return Equipment().GetSlots(m_heroData->m_id) != m_currentSlotItems; }

bool EquipmentAssignScreen::CommitSlots()
{
    if (HasSlotsChanged()) std::make_shared<EditHeroEquipmentLogic>(m_heroData->m_id, m_currentSlotItems)->Submit();
    return true;
}

void EquipmentAssignScreen::OnApplyChanges()
{
    CommitSlots();
    OnBackButton();
}

void EquipmentAssignScreen::OnBackButton() { ZT::SendFlowEvent("ON_BACK"); }

const bool EquipmentAssignScreen::g_described = engine::Describe<EquipmentAssignScreen>("EquipmentAssignScreen")
                                                    .Set<&EquipmentAssignScreen::m_slotsDD>("slots")
                                                    .Set<&EquipmentAssignScreen::m_itemGrid>("items")
                                                    .On<&EquipmentAssignScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                    .On<&EquipmentAssignScreen::SelectSlot>("SelectSlot")
                                                    .On<&EquipmentAssignScreen::UnselectSlot>("UnselectSlot")
                                                    .On<&EquipmentAssignScreen::SelectItem>("SelectItem")
                                                    .On<&EquipmentAssignScreen::OnApplyChanges>("OnApplyChanges")
                                                    .On<&EquipmentAssignScreen::OnBackButton>("OnBackButton")
                                                    .Requires<ZT::Variables>();
