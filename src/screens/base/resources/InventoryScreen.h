#pragma once
// All items that the player has, on five shelves, with those that are new since the last visit.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/GameEnums.h"
#include "ui/lists/UIGridPopulator.h"
#include <functional>
#include <map>

class PopupDescriptionWidget;
namespace ZT {
class Variables;
}

class InventoryScreen : public ZT::SceneSingleton<InventoryScreen> {
public:
    enum class eTab { Ascension, Crafting, Battle, General, Component };
    enum class eWay { None, Crew, Garage, Map, Shop, Forge, Scrapyard };

    // What the tabs call; one that is switched off does nothing.
    void PopulateAscension(bool enabled) { ShowTab(eTab::Ascension, enabled); }
    void PopulateCrafting(bool enabled) { ShowTab(eTab::Crafting, enabled); }
    void PopulateBattleItems(bool enabled) { ShowTab(eTab::Battle, enabled); }
    void PopulateGeneral(bool enabled) { ShowTab(eTab::General, enabled); }
    void PopulateComponent(bool enabled) { ShowTab(eTab::Component, enabled); }
    void OnTabSelected(std::string tab);

    void ChooseItem(engine::Ref<ZT::Variables> dd); // tells what it is for, and where it is found
    void UseItem(engine::Ref<ZT::Variables> dd);
    void FollowWay(); // to where the chosen item is used, or from an empty tab to where its things are found
    void OnShowInfo(engine::Ref<PopupDescriptionWidget> popup);
    void OnExitScreen();
    void ResourcesUpdate() { PopulateItems(); }

    void Awake() override;

private:
    struct Item {
        eResourceType m_type;
        int m_stars;
        std::function<std::string()> m_describeLocation; // only for what the player has
        bool m_canUse = false;
    };
    static std::vector<Item> ItemsOf(eTab tab);
    void OnTransitionInStarted();
    void CountNewItems();
    void ShowTab(eTab tab, bool enabled);
    void PopulateItems();
    void ShowWay(eWay way);
    eTab m_tab = eTab::Ascension;
    eWay m_way = eWay::None;
    eResourceType m_chosen = eResourceType::NUM;
    std::map<eResourceType, bool> m_isResourceNew;
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<ZT::UIGridPopulator> m_inventoryPopulator;
    static const bool g_described;
};
ENUM_NAMES(InventoryScreen::eWay, None, Crew, Garage, Map, Shop, Forge, Scrapyard)
