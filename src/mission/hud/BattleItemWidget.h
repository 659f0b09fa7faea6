#pragma once
// A slot with a battle item and how often it can still be used. Its object's name is its number. A press chooses the item; the HUD then marks
// whom it can be used on.
#include "battle/actors/M3PlayerTeam.h"
#include "gamedata/missions/BattleItemParams.h"
#include <memory>

namespace ZT {
class Variables;
}

class BattleItemWidget : public engine::Component {
public:
    using Definition = std::shared_ptr<const BattleItemParams::BattleItemDefinition>;

    const Definition& Item() const { return m_item; } // none in an empty slot
    void OnClick();
    void Deselect();
    void Consume();

    void Awake() override;
    void OnEnable() override;

private:
    M3PlayerTeam::EquippedBattleItem& Slot() const;

    engine::Ref<ZT::Variables> m_dd;
    int m_index = 0;
    Definition m_item;
    static const bool g_described;
};
