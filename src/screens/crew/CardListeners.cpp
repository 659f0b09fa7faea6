// Listeners that open the card of what they hold when they are clicked.
#include "engine/core/Describe.h"
#include "engine/ui/pointer/Handlers.h"
#include "gamedata/heroes/CarLevelDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include "screens/base/resources/ResourceCardScreen.h"
#include "screens/crew/heroes/equipment/EquipmentCardScreen.h"
#include "screens/crew/heroes/FullyGrown.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/TrainerCardScreen.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"
#include "ui/screens/FEScreenManager.h"

using engine::Describe, engine::Value;

// Over the screens of whoever opens it, until it is left.
static void Push(const engine::Component& opener, const std::string& screen, engine::Action<>& onExit)
{
    const std::string stack = ZT::FlowStackOf(opener.Owner());
    onExit = [screen, stack] { ZT::FEScreenManager::Instance()->RemoveScreen(screen, stack); };
    ZT::FEScreenManager::Instance()->PushScreen(screen, stack);
}

// For the id of a hero or a car, as it is when new or fully grown.
class DD_OpenHeroCard : public ZT::UIDataDictionaryListener, public engine::IPointerClickHandler {
    enum class eLevelState : int32_t { UNLEVELED, MAXED };
    friend ENUM_NAMES(eLevelState, UNLEVELED, MAXED);
    enum class eFlowState : int32_t { FLOW_EVENT, PUSH_SCREEN };
    friend ENUM_NAMES(eFlowState, FLOW_EVENT, PUSH_SCREEN);

    void OnVariableUpdated(const Value& value) override
    {
        const std::string id = value.ToText();
        if (const auto hero = HeroParams::Instance()->GetHeroDef(id)) {
            m_heroData = m_levelState == eLevelState::MAXED ? FullyGrownHero(id) : std::make_shared<RosterHero>();
            m_heroData->m_defId = id;
            m_carData = nullptr;
        } else if (const auto car = CarParams::Instance()->GetCarDef(id)) {
            m_carData = std::make_shared<RosterCar>(id);
            m_heroData = nullptr;
            if (m_levelState == eLevelState::MAXED)
                m_carData->m_level = CarParams::Instance()->GetCarLevelDef(car->m_rarity)->GetNumLevels() - 1;
        }
    }
    void OnPointerClick(engine::PointerEventData&) override
    {
        if (!m_heroData && !m_carData) return;
        if (m_heroData && m_heroData->GetDefinition()->IsTrainer()) {
            TrainerCardScreen::Instance()->Init(m_heroData);
            return Open("TrainerCardScreen", "ON_TRAINER_CARD", TrainerCardScreen::Instance()->m_exitOverrideCallback);
        }
        HeroCardScreen::Instance()->Init(m_heroData, m_carData, HeroCardScreen::eMode::VIEW_ONLY, false);
        Open("HeroCardScreen", "ON_HERO_CARD", HeroCardScreen::Instance()->m_exitOverrideCallback);
    }
    void Open(const std::string& screen, const char* event, engine::Action<>& onExit) const
    {
        if (m_flowState == eFlowState::PUSH_SCREEN) return Push(*this, screen, onExit);
        ZT::SendFlowEvent(event, ZT::FlowStackOf(Owner()));
    }
    eLevelState m_levelState = eLevelState::UNLEVELED;
    eFlowState m_flowState = eFlowState::FLOW_EVENT;
    std::shared_ptr<RosterHero> m_heroData;
    std::shared_ptr<RosterCar> m_carData;
    static const bool g_described;
};
const bool DD_OpenHeroCard::g_described =
    Describe<DD_OpenHeroCard>("DD_OpenHeroCard").Set<&DD_OpenHeroCard::m_levelState>("level").Set<&DD_OpenHeroCard::m_flowState>("flow");

class DD_OpenResourceCard : public ZT::UIDataDictionaryListener, public engine::IPointerClickHandler {
    void OnVariableUpdated(const Value& value) override
    {
        m_isVip = value == Value("vip"); // no resource, but it is won like one
        m_resource = value.IsNull() ? eResourceType::NUM : engine::ParseEnum<eResourceType>(value.ToText()).value_or(eResourceType::NUM);
    }
    void OnPointerClick(engine::PointerEventData&) override
    {
        if (m_isVip)
            ResourceCardScreen::OpenVip();
        else if (m_resource < eResourceType::NUM)
            ResourceCardScreen::Open(m_resource);
    }
    eResourceType m_resource = eResourceType::NUM;
    bool m_isVip = false;
    static const bool g_described;
};
const bool DD_OpenResourceCard::g_described = Describe<DD_OpenResourceCard>("DD_OpenResourceCard");

// For the id of a kind of equipment, as it is when new.
class DD_OpenEquipmentCard : public ZT::UIDataDictionaryListener, public engine::IPointerClickHandler {
    void OnVariableUpdated(const Value& value) override { m_id = value.ToText(); }
    void OnPointerClick(engine::PointerEventData&) override
    {
        const auto item = std::make_shared<EquipmentData::Item>();
        item->m_defId = m_id;
        if (!item->GetDefinition()) return;
        EquipmentCardScreen::Instance()->Init(item, EquipmentCardScreen::eMode::VIEW_ONLY);
        engine::Action<> onExit;
        Push(*this, "EquipmentCardScreen", onExit);
        EquipmentCardScreen::Instance()->OverrideExitAction(onExit);
    }
    std::string m_id;
    static const bool g_described;
};
const bool DD_OpenEquipmentCard::g_described = Describe<DD_OpenEquipmentCard>("DD_OpenEquipmentCard");
