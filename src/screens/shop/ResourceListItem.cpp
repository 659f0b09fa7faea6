#include "screens/shop/ResourceListItem.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/CarLevelDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/missions/BattleItemParams.h"
#include "gamedata/shop/OfferDefinition.h"
#include "screens/base/resources/ResourceCardScreen.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/TrainerCardScreen.h"
#include "ui/dd/Variables.h"
#include "ui/shared/PopupDescriptionWidget.h"

namespace ZT {

void ResourceListItem::OnInitItem(const engine::Value& data)
{
    if (!m_dd) m_dd = Get<Variables>();
    m_hero = nullptr;
    m_car = nullptr;
    m_type = eResourceType::NUM;
    m_level = FULLY_GROWN;
    if (const auto item = data.AsRecord<const OfferItem>()) return ShowOfferItem(*item);
    if (!data.IsObject()) return Debug::LogError(Name() + " received data that is not a Dictionary<string, object> or OfferItem", this);
    m_dd->SetVariables(data);
    if (!ParseType(data["type"].ToText())) ShowContents();
}

bool ResourceListItem::ParseType(const std::string& type)
{
    if (type == "vip") {
        Show(false, 0, "TEXT_ResourceDesc_vip", "item");
        return true;
    }
    m_hero = HeroParams::Instance()->GetHeroDef(type);
    if (!m_hero) m_car = CarParams::Instance()->GetCarDef(type);
    if (!m_hero && !m_car) m_type = engine::ParseEnum<eResourceType>(type).value_or(eResourceType::NUM);
    return false;
}

void ResourceListItem::ShowOfferItem(const OfferItem& item)
{
    if (ParseType(item.m_type)) return;
    m_level = item.m_level;
    m_ascension = item.m_ascension;
    m_special = item.m_specialSkillLevel;
    ShowContents();
    if (m_hero || m_car) m_dd->SetVariable("level", m_level + 1);
    if (!m_hero) return;
    m_dd->SetVariable("ascension", m_ascension + 1);
    m_dd->SetVariable("special", m_special + 1);
}

void ResourceListItem::ShowContents()
{
    if (m_hero) return Show(false, int(m_hero->m_rarity) + 1, m_hero->GetName(), "hero", m_hero->m_element);
    if (m_car) return Show(false, int(m_car->m_rarity) + 1, m_car->GetName(), "car", m_car->m_element);
    if (const auto item = ResourceParams::Instance()->GetItemDef(m_type)) return Show(true, item->m_stars, item->GetLocationDesc(), "item");
    for (const auto& item : BattleItemParams::Instance()->m_items)
        if (item->m_id == m_type) return Show(true, int(item->m_rarity) + 1, "TEXT_LocationDesc_Forge", "item");
    Show(false, 0, m_type == eResourceType::NUM ? "" : "TEXT_ResourceDesc_" + std::string(engine::EnumText(m_type)), "item");
}

void ResourceListItem::Show(bool isItem, int stars, const std::string& info, const char* generalType, eElement color)
{
    const bool isHeroOrCar = color != eElement::Empty;
    m_dd->SetVariable("is_item", isItem);
    m_dd->SetVariable("stars", stars);
    m_dd->SetVariable("info", info);
    m_dd->SetVariable("is_hero", isHeroOrCar);
    m_dd->SetVariable("is_roster_item", isHeroOrCar);
    m_dd->SetVariable("color", isHeroOrCar ? engine::EnumText(color) : "");
    m_dd->SetVariable("general_type", generalType);
    m_hasInfo = !info.empty();
}

// The card

void ResourceListItem::OnShowInfo(engine::Ref<PopupDescriptionWidget> popup)
{
    if (!m_hasInfo) return;
    if (m_hero || m_car) return ShowHeroOrCar();
    if (m_type < eResourceType::NUM && ResourceCardScreen::Open(m_type)) return;
    if (popup) popup->OnShow();
}

void ResourceListItem::ShowHeroOrCar() const
{
    RosterData::HeroPtr hero;
    if (m_hero) hero = m_level < 0 ? FullyGrownHero(m_hero->m_id) : HeroAtLevel(m_hero->m_id, m_level, m_ascension, m_special);
    if (m_hero && m_hero->IsTrainer()) return TrainerCardScreen::OpenOn("overlay", hero);
    std::shared_ptr<RosterCar> car;
    if (m_car) {
        car = std::make_shared<RosterCar>(m_car->m_id);
        car->m_level = m_level >= 0 ? m_level : CarParams::Instance()->GetCarLevelDef(m_car->m_rarity)->GetNumLevels() - 1;
    }
    HeroCardScreen::OpenOn("overlay", hero, car);
}

const bool ResourceListItem::g_described =
    engine::Describe<ResourceListItem>("ZT.ResourceListItem").On<&ResourceListItem::OnShowInfo>("OnShowInfo").Requires<Variables>();
}
