/*
 * Declares the card screen, which keeps the shown item and its mode so that it can be filled again
 * when it comes into view, and an exit action that can take the place of the usual way back.
 */
#pragma once
// The card of a piece of equipment.
#include "engine/core/Event.h"
#include "player/items/EquipmentData.h"
#include "ui/screens/SingletonFEScreen.h"

class EquipmentCardScreen : public ZT::SingletonFEScreen<EquipmentCardScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_EQUIPMENT_CARD";
    enum class eMode { NORMAL, VIEW_ONLY };
    void Init(EquipmentData::ItemPtr item, eMode mode);
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); } // once
    void OnExitScreen();
    void OnLevelUp();
    void OnAscend();

private:
    void OnTransitionInStarted(); // it may have grown
    EquipmentData::ItemPtr m_itemData;
    eMode m_mode = eMode::NORMAL;
    engine::Action<> m_exitOverrideCallback;
    static const bool g_described;
};
