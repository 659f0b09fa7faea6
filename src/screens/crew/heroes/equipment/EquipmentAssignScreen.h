#pragma once
// What a hero wears. The player chooses a slot, then a piece of the hero's colour; a team mate who wears it can swap. Whoever opens the screen
// names the hero and the team.
#include "engine/core/Value.h"
#include "player/items/EquipmentData.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {
class Variables;
class UIGridPopulator;
}

class EquipmentAssignScreen : public ZT::SingletonFEScreen<EquipmentAssignScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_EQUIPMENT";
    using Uids = EquipmentData::Uids;
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed

    void Init(const std::string& heroUid, const std::string& teamId);
    void SelectSlot(Dictionary slot); // none: no slot any more
    void UnselectSlot() { SelectSlot({}); }
    void SelectItem(Dictionary item);
    void OnApplyChanges();
    void OnBackButton(); // without saving
    bool HasSlotsChanged() const;
    bool CommitSlots();
    std::string FindTeamMateUsingItems(const Uids& items) const; // the first one; empty when nobody does

private:
    static constexpr int SLOTS = 3; // that are shown
    void OnTransitionInStarted();
    void ShowSlots();
    engine::Value DescribeSlot(int index) const;
    void ShowItems();
    void Swap(const std::string& mateUid, const std::string& itemUid);
    engine::Ref<ZT::Variables> m_slotsDD;
    engine::Ref<ZT::UIGridPopulator> m_itemGrid;
    RosterData::HeroPtr m_heroData;
    Uids m_teamMates;
    Uids m_currentSlotItems; // as they are chosen now; an empty text is a free slot
    int m_selectedSlot = -1;
    EquipmentData::Items m_allItems; // as they are listed
    static const bool g_described;
};
