#include "screens/base/resources/InventoryScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/missions/BattleItemParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/resources/ResourceWidget.h"
#include "screens/base/resources/UseFuelFlaskDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/PopupDescriptionWidget.h"
#include <cstring>

using engine::Ref, engine::Value, ZT::Localization, ZT::Variables;

static const char* const SEEN = "inventory"; // names of what the player had when he was here last, with a comma behind each
static constexpr int ON_A_SHELF = 4;
static constexpr float SHELF_HEIGHT = 400;

using eWay = InventoryScreen::eWay;
struct TabInfo {
    const char *m_name, *m_newCount, *m_empty;
    eWay m_use, m_source; // where its things are used, and found
};
static constexpr TabInfo TABS[] = {{"ascension", "num_new_promotion", "state_ascension_empty", eWay::Crew, eWay::Map},
                                   {"crafting", "num_new_crafting", "state_crafting_empty", eWay::Forge, eWay::Map},
                                   {"battle_items", "num_new_battle", "state_battle_items_empty", eWay::Map, eWay::Forge},
                                   {"general", "num_new_general", "state_general_empty", eWay::None, eWay::Map},
                                   {"component", "num_new_component", "state_component_empty", eWay::Garage, eWay::Scrapyard}};

static bool IsFlask(eResourceType type)
{
    return type == eResourceType::campaign_flasks || type == eResourceType::raid_flasks || type == eResourceType::titan_flasks;
}

std::vector<InventoryScreen::Item> InventoryScreen::ItemsOf(eTab tab)
{
    std::vector<Item> items;
    const ResourceParams& resources = *ResourceParams::Instance();
    switch (tab) {
    case eTab::Ascension:
    case eTab::Crafting:
        for (const auto& item : tab == eTab::Ascension ? resources.GetAscensionItems() : resources.GetCraftingItems())
            items.push_back({item->m_id, item->m_stars, [item] { return item->GetLocationDesc(); }});
        break;
    case eTab::Battle:
        for (const auto& item : BattleItemParams::Instance()->m_items)
            items.push_back({item->m_id, int(item->m_rarity) + 1, [] { return Localization::Get("TEXT_LocationDesc_Forge"); }});
        break;
    case eTab::General:
        for (const auto& item : resources.m_generalItems)
            items.push_back({item->m_id, item->m_stars, [item] { return Localization::Get(item->m_locationDesc); }, IsFlask(item->m_id)});
        break;
    case eTab::Component:
        for (const auto& item : CarParams::Instance()->m_components)
            items.push_back({item->m_id, int(item->m_rarity) + 1, [] { return Localization::Get("TEXT_LocationDesc_Salvage"); }});
        break;
    }
    return items;
}

void InventoryScreen::Awake()
{
    SceneSingleton::Awake();
    m_dd = Get<Variables>();
}

void InventoryScreen::OnTransitionInStarted()
{
    CountNewItems();
    PopulateAscension(true);
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &InventoryScreen::ResourcesUpdate);
}

void InventoryScreen::CountNewItems()
{
    const std::string before = "," + ZT::PerPlayerPrefs::GetString(SEEN);
    std::string now;
    m_isResourceNew.clear();
    for (size_t tab = 0; tab < std::size(TABS); ++tab) {
        int count = 0;
        for (const Item& item : ItemsOf(eTab(tab))) {
            const std::string name = engine::EnumText(item.m_type) + ",";
            const bool isHeld = PlayerData::GetResources()->GetResource(item.m_type) > 0;
            const bool isNew = isHeld && before.find("," + name) == std::string::npos;
            m_isResourceNew[item.m_type] = isNew;
            count += isNew;
            if (isHeld) now += name;
        }
        m_dd->SetVariable(TABS[tab].m_newCount, count);
    }
    ZT::PerPlayerPrefs::SetString(SEEN, now);
}

void InventoryScreen::ShowTab(eTab tab, bool enabled)
{
    if (!enabled) return;
    m_tab = tab;
    m_dd->SetVariable("tab", TABS[size_t(tab)].m_name);
    PopulateItems();
}

void InventoryScreen::OnTabSelected(std::string tab)
{
    const auto* found = std::ranges::find(TABS, tab, &TabInfo::m_name);
    if (found == std::end(TABS)) return;
    m_tab = eTab(found - TABS);
    PopulateItems();
}

void InventoryScreen::PopulateItems()
{
    const Value list = Value::NewList();
    for (const Item& item : ItemsOf(m_tab)) {
        const int held = PlayerData::GetResources()->GetResource(item.m_type);
        if (held <= 0) continue;
        list.Add(Value::NewObject({{"id", item.m_type},
                                   {"quantity", held},
                                   {"stars", item.m_stars},
                                   {"location_desc", item.m_describeLocation()},
                                   {"is_new", m_isResourceNew[item.m_type]},
                                   {"can_use", item.m_canUse}}));
    }
    m_dd->SetVariable(TABS[size_t(m_tab)].m_empty, list.Size() == 0);
    const float room = m_inventoryPopulator->GetAbove<engine::ScrollView>()->Viewport().Size().y; // is full of shelves, also of empty ones
    m_dd->SetVariable("num_shelves", std::max(int(std::ceil(room / SHELF_HEIGHT)), (int(list.Size()) + ON_A_SHELF - 1) / ON_A_SHELF));
    m_dd->SetVariable("has_items", list.Size() > 0);
    m_inventoryPopulator->Populate(list);
    m_dd->SetVariable("can_use", false);
    if (list.Size() == 0) return ShowWay(TABS[size_t(m_tab)].m_source);
    const auto items = list.Items();
    const auto chosen = std::ranges::find(items, Value(m_chosen), [](const Value& item) { return item["id"]; });
    ChooseItem(m_inventoryPopulator->GetItem(chosen == items.end() ? 0 : int(chosen - items.begin())).Get<Variables>());
}

// As one paragraph: the tables' texts have lists in them.
static std::string InOneLine(std::string text)
{
    if (Localization::Exists(text)) text = Localization::Get(text);
    for (const auto& [from, to] : {std::pair("\n\n\u2022 ", " "), std::pair("\n\u2022 ", ", "), std::pair("\n", " ")})
        for (size_t place; (place = text.find(from)) != std::string::npos;) text.replace(place, std::strlen(from), to);
    return text;
}

void InventoryScreen::ChooseItem(Ref<Variables> dd)
{
    m_chosen = eResourceType(dd->GetInt("id"));
    for (int i = 0; i < m_inventoryPopulator->DataCount(); ++i) {
        Variables& item = *m_inventoryPopulator->GetItem(i).Get<Variables>();
        item.SetVariable("is_chosen", &item == &*dd);
    }
    m_dd->SetVariable("id", m_chosen);
    ResourceWidget::SetResourceData(*m_dd, m_chosen);
    m_dd->SetVariable("usage", InOneLine(m_dd->GetString("usage")));
    m_dd->SetVariable("location", InOneLine(dd->GetString("location_desc")));
    m_dd->SetVariable("can_use", dd->GetBool("can_use"));
    ShowWay(m_chosen == eResourceType::loot_tickets ? eWay::Map : m_chosen == eResourceType::keys ? eWay::Shop : TABS[size_t(m_tab)].m_use);
}

void InventoryScreen::UseItem(Ref<Variables> dd)
{
    const auto type = eResourceType(dd->GetInt("id", int(eResourceType::campaign_flasks)));
    if (!IsFlask(type)) return Debug::LogError("Don't know how to use " + engine::EnumText(type), this);
    UseFuelFlaskDialog::Instance()->Init(PlayerResources::GetFuelTypeForFlask(type));
    ZT::FEScreenManager::Instance()->PushScreen("UseFuelFlaskDialog");
}

void InventoryScreen::ShowWay(eWay way)
{
    m_way = way;
    m_dd->SetVariable("way", way);
}

static void GoToBuilding(eBuildingType type)
{
    PlayerData::GetBase()->StorageFullSuggestionPlot = PlayerData::GetBase()->GetPlotOf(type);
    ZT::SendFlowEvent("ON_HOME");
}

void InventoryScreen::FollowWay()
{
    switch (m_way) {
    case eWay::None: return;
    case eWay::Crew: return ZT::SendFlowEvent("ON_ROSTER");
    case eWay::Garage: return ZT::SendFlowEvent("ON_GARAGE");
    case eWay::Map: return ZT::SendFlowEvent("ON_CAMPAIGN");
    case eWay::Shop: return ZT::SendFlowEvent("ON_ENTER_SHOP", "overlay");
    case eWay::Forge: return GoToBuilding(eBuildingType::forge);
    case eWay::Scrapyard: return GoToBuilding(eBuildingType::scrapyard);
    }
}

void InventoryScreen::OnShowInfo(Ref<PopupDescriptionWidget> popup)
{
    if (popup) popup->OnShow();
}

void InventoryScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

const bool InventoryScreen::g_described = engine::Describe<InventoryScreen>("InventoryScreen")
                                              .Set<&InventoryScreen::m_inventoryPopulator>("items")
                                              .On<&InventoryScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                              .On<&InventoryScreen::PopulateAscension>("PopulateAscension")
                                              .On<&InventoryScreen::PopulateCrafting>("PopulateCrafting")
                                              .On<&InventoryScreen::PopulateBattleItems>("PopulateBattleItems")
                                              .On<&InventoryScreen::PopulateGeneral>("PopulateGeneral")
                                              .On<&InventoryScreen::PopulateComponent>("PopulateComponent")
                                              .On<&InventoryScreen::OnTabSelected>("OnTabSelected")
                                              .On<&InventoryScreen::ChooseItem>("ChooseItem")
                                              .On<&InventoryScreen::UseItem>("UseItem")
                                              .On<&InventoryScreen::FollowWay>("FollowWay")
                                              .On<&InventoryScreen::OnShowInfo>("OnShowInfo")
                                              .On<&InventoryScreen::OnExitScreen>("OnExitScreen")
                                              .Requires<Variables>();
