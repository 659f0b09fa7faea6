#include "mission/hud/BattleItemWidget.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "mission/hud/Match3HUD.h"
#include "ui/dd/Variables.h"

void BattleItemWidget::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_index = engine::ParseInteger(Name()).value_or(0);
}

M3PlayerTeam::EquippedBattleItem& BattleItemWidget::Slot() const { return M3PlayerTeam::Instance()->BattleItems.at(size_t(m_index)); }

void BattleItemWidget::OnEnable()
{
    if (!M3PlayerTeam::Instance() || !BattleItemParams::Instance()) return;
    const M3PlayerTeam::EquippedBattleItem& slot = Slot();
    m_item = FindRow(BattleItemParams::Instance()->m_items, &BattleItemParams::BattleItemDefinition::m_id, slot.m_id);
    m_dd->SetVariable("index", m_index);
    m_dd->SetVariable("id", slot.m_id);
    m_dd->SetVariable("count", slot.m_count - slot.m_spent);
    m_dd->SetVariable("is_selected", false);
    m_dd->SetVariable("has_item", bool(m_item));
}

void BattleItemWidget::OnClick()
{
    Match3HUD& hud = *Match3HUD::Instance();
    if (!m_item || !Slot().IsLeft()) return hud.CancelBattleItem();
    if (M3Game::Instance()->ShouldBlockPlayerActions()) {
        const auto driver = M3Autoplay::Instance(); // leaves hardly a moment for it
        return engine::Notice::Show(
            ZT::Localization::Get(driver && driver->IsActive() ? "TEXT_ItemsNeedADriver" : "TEXT_ItemsNeedAQuietMoment"));
    }
    hud.BattleItemClicked(*this);
    m_dd->SetVariable("is_selected", true);
}

void BattleItemWidget::Deselect() { m_dd->SetVariable("is_selected", false); }

void BattleItemWidget::Consume()
{
    M3PlayerTeam::EquippedBattleItem& slot = Slot();
    ++slot.m_spent;
    slot.m_lastTurnUsed = M3Game::Instance()->TotalTurns();
    m_dd->SetVariable("count", slot.m_count - slot.m_spent);
}

const bool BattleItemWidget::g_described = engine::Describe<BattleItemWidget>("BattleItemWidget").On<&BattleItemWidget::OnClick>("OnClick");
