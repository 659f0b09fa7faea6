#include "screens/crew/heroes/TrainerCardScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/LevelingParams.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreen.h"

void TrainerCardScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_screen = Get<ZT::FEScreen>();
}

void TrainerCardScreen::Init(RosterData::HeroPtr trainer)
{
    m_heroData = std::move(trainer);
    const eRarity rarity = m_heroData->GetRarity();
    m_dd->SetVariable("id", m_heroData->m_defId);
    m_dd->SetVariable("name", m_heroData->GetName());
    m_dd->SetVariable("feed_xp", LevelingParams::Instance()->GetRarityDef(rarity)->m_xpFeedPowerTrainer);
    m_dd->SetVariable("stars", int(rarity) + 1);
    m_dd->SetVariable("color", engine::EnumText(m_heroData->GetElement()));
    m_dd->SetVariable("in_roster", PlayerData::GetRoster()->IsInRoster(m_heroData.get()));
    m_dd->SetVariable("is_locked", PlayerData::GetRoster()->IsLocked(*m_heroData));
}

void TrainerCardScreen::ToggleLocked()
{
    PlayerData::GetRoster()->ToggleLocked(*m_heroData);
    m_dd->SetVariable("is_locked", PlayerData::GetRoster()->IsLocked(*m_heroData));
}

void TrainerCardScreen::OnExitScreen()
{
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::SendFlowEvent("ON_BACK", m_screen->StackName());
}

const bool TrainerCardScreen::g_described = engine::Describe<TrainerCardScreen>("TrainerCardScreen")
                                                .On<&TrainerCardScreen::ToggleLocked>("ToggleLocked")
                                                .On<&TrainerCardScreen::OnExitScreen>("OnExitScreen")
                                                .On<&TrainerCardScreen::OnExitScreen>("OnBackButton")
                                                .Requires<ZT::Variables>();
