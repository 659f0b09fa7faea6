#include "screens/crew/heroes/HeroSortOrderWidget.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "ui/dd/Variables.h"

void HeroSortOrderWidget::Awake() { Dictionary(); }

ZT::Variables& HeroSortOrderWidget::Dictionary()
{
    if (!m_dd) m_dd = Get<ZT::Variables>(); // it is asked before it is first opened
    return *m_dd;
}

void HeroSortOrderWidget::Refresh()
{
    SortBy(engine::ParseEnum<eSortOrder>(ZT::PerPlayerPrefs::GetString(SortOrderPrefId(), "POWER")).value_or(eSortOrder::POWER));
}

void HeroSortOrderWidget::SortBy(eSortOrder order)
{
    SortOrder = order;
    const std::string name = engine::EnumText(order);
    Dictionary().SetVariable("sort_order", name);
    SetOpen(false);
    m_sortOrderchangedEvent();
    ZT::PerPlayerPrefs::SetString(SortOrderPrefId(), name);
    ZT::PerPlayerPrefs::Save();
}

void HeroSortOrderWidget::Show()
{
    SetOpen(!Owner().IsActiveSelf());
    if (Owner().IsActiveSelf()) Dictionary().SetVariable("sort_order", engine::EnumText(SortOrder));
}

void HeroSortOrderWidget::SetOpen(bool isOpen)
{
    Owner().SetActive(isOpen);
    Dictionary().SetVariable("is_open", isOpen); // the list makes room
}

const bool HeroSortOrderWidget::g_described = engine::Describe<HeroSortOrderWidget>("HeroSortOrderWidget")
                                                  .On<&HeroSortOrderWidget::Show>("Show")
                                                  .On<&HeroSortOrderWidget::SortByPower>("SortByPower")
                                                  .On<&HeroSortOrderWidget::SortByRarity>("SortByRarity")
                                                  .On<&HeroSortOrderWidget::SortByElement>("SortByElement")
                                                  .On<&HeroSortOrderWidget::SortByName>("SortByName")
                                                  .Requires<ZT::Variables>();
