#pragma once
// A piece of equipment gets better from others, which are used up. The second screen tells what came of it.
#include "player/items/EquipmentData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <vector>

namespace ZT {
class Variables;
class UIGridPopulator;
}

class EquipmentLevelUpScreen : public ZT::SingletonFEScreen<EquipmentLevelUpScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_LEVEL_UP_EQUIPMENT";
    static constexpr size_t MAX_FEEDERS = 10;
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed

    void Init(EquipmentData::ItemPtr item);
    void OnItemSelect(Dictionary feeder);
    void OnLevelUp();
    void OnExitScreen();

    void Update() override;

private:
    void ShowItems();
    void ShowGains();
    void OnCanAfford(bool canAfford);
    engine::Ref<ZT::UIGridPopulator> m_itemPopulator;
    EquipmentData::ItemPtr m_itemData;
    EquipmentData::Items m_equipmentItems; // the player's, as they were when the screen was filled
    std::vector<int> m_selectedItems;      // places among them, in the order in which they were chosen
    int m_oldXP = 0, m_oldLevel = 0;
    float m_xpDelta = 0, m_targetXpDelta = 0; // the bar's level, with its fraction, and where it is going
    bool m_canAfford = false;
    static const bool g_described;
};

class EquipmentLeveledUpScreen : public ZT::SingletonFEScreen<EquipmentLeveledUpScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_LEVEL_UP";
    void Init(EquipmentData::ItemPtr item, int levelDelta, int xpDelta);
    void OnExitScreen();

private:
    EquipmentData::ItemPtr m_itemData;
    static const bool g_described;
};
