#include "screens/crew/summons/SummonRevealAction.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "requests/RosterRequests.h"
#include "screens/crew/heroes/equipment/EquipmentCardScreen.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "sound/SoundManager2D.h"
#include "ui/connection/BusyTransactionDialog.h"

namespace Match3 {

static const engine::WorldLocal<RosterData::Heroes> g_heroesToReveal;
static const engine::WorldLocal<EquipmentData::Items> g_equipmentToReveal;

static void OpenCard(const RosterData::HeroPtr& hero)
{
    HeroCardScreen::Open(hero);
    HeroCardScreen::Instance()->Greet(g_heroesToReveal->size());
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound("reveal_rare");
}

void SummonRevealAction::AddHeroes(RosterData::Heroes heroes) { *g_heroesToReveal = std::move(heroes); }

void SummonRevealAction::AddEquipment(EquipmentData::Items items) { *g_equipmentToReveal = std::move(items); }

void SummonRevealAction::OnEnter()
{
    if (!g_heroesToReveal->empty()) return OpenCard(ZT::ListExtensions::PopFront(*g_heroesToReveal));
    if (g_equipmentToReveal->empty()) return SendEvent("ON_BACK");
    EquipmentCardScreen::Open(ZT::ListExtensions::PopFront(*g_equipmentToReveal), EquipmentCardScreen::eMode::VIEW_ONLY);
}

const bool SummonRevealAction::g_described = engine::Describe<SummonRevealAction>("Match3.SummonRevealAction");

// Makes the free call of the day, and shows the first who answers.
class SummonHeroAction : public engine::GraphAction {
    void OnEnter() override
    {
        Debug::LogError("SummonHeroAction called");
        m_logic = std::make_shared<SummonHeroLogic>("summon_daily", 1, SummonHeroLogic::eCostType::FREE_DAILY, "");
        m_logic->Submit();
        BusyTransactionDialog::Show(m_logic, {this, &SummonHeroAction::OnSummoned});
    }
    void OnSummoned(TransactionLogic*)
    {
        if (!m_logic->HasSucceded()) return SendEvent("ON_BACK");
        PlayerData::GetRoster()->AddNewHeroes(m_logic->GetNewHeroes());
        PlayerData::GetRoster()->AddNewCars(m_logic->GetNewCars());
        if (!m_logic->GetNewHeroes().empty()) OpenCard(m_logic->GetNewHeroes().front());
        Finish();
    }
    std::shared_ptr<SummonHeroLogic> m_logic;
    static const bool g_described;
};
const bool SummonHeroAction::g_described = engine::Describe<SummonHeroAction>("Match3.SummonHeroAction");

}
