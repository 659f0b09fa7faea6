#pragma once
// The next ascension of a piece of equipment, and what came of it.
#include "player/items/EquipmentData.h"
#include "ui/screens/SingletonFEScreen.h"

class EquipmentAscendScreen : public ZT::SingletonFEScreen<EquipmentAscendScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_ASCEND";
    void Init(EquipmentData::ItemPtr item);
    void OnAscend();
    void OnExitScreen();

private:
    std::string WhatIsMissing(const MultiCollection& cost) const; // empty when nothing is
    void OnCanAfford(bool canAfford);
    EquipmentData::ItemPtr m_itemData;
    bool m_canAfford = false;
    static const bool g_described;
};

class EquipmentAscendedScreen : public ZT::SingletonFEScreen<EquipmentAscendedScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_ASCEND";
    void Init(const EquipmentData::ItemPtr& item);
    void OnExitScreen();

private:
    static const bool g_described;
};
