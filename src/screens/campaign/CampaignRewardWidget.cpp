#include "screens/campaign/CampaignRewardWidget.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/Mailbox.h"
#include "player/roster/RosterData.h"
#include "screens/base/resources/ResourceCardScreen.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/TrainerCardScreen.h"
#include "screens/shop/MailboxScreen.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

static constexpr const char* VIP = "vip";

void CampaignRewardWidget::Init(std::shared_ptr<const CampaignMissionDefinition> mission)
{
    m_mission = std::move(mission);
    const bool hasReward = m_mission->m_completionRewardsVisible && !m_mission->m_completionRewardType.empty();
    const bool isWon = CampaignProgress::GetStars(*m_mission) > 0;
    m_readyToCollect = hasReward && isWon && CampaignProgress::HasRewardMail(*m_mission);
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("is_ready_to_collect", m_readyToCollect);
    const bool shows = hasReward && (!isWon || m_readyToCollect);
    dd.SetVariable("state", shows && ShowReward(dd) ? "AVAILABLE" : "INACTIVE");
}

bool CampaignRewardWidget::ShowReward(ZT::Variables& dd) const
{
    const std::string& reward = m_mission->m_completionRewardType;
    if (const auto car = CarParams::Instance()->GetCarDef(reward)) {
        dd.SetVariable("reward_category", "CAR");
        dd.SetVariable("stars", int(car->m_rarity) + 1);
        dd.SetVariable("manufacturer", car->m_manufacturer);
        dd.SetVariable("car_id", car->m_vehicleTemplate);
    } else if (const auto hero = HeroParams::Instance()->GetHeroDef(reward)) {
        dd.SetVariable("reward_category", "HERO");
        dd.SetVariable("id", hero->m_id);
        dd.SetVariable("stars", int(hero->m_rarity) + 1);
    } else if (reward == VIP) {
        dd.SetVariable("reward_category", "VIP");
    } else if (const auto resource = engine::ParseEnum<eResourceType>(reward)) {
        dd.SetVariable("reward_category", "RESOURCE");
        dd.SetVariable("resource_type", *resource);
        dd.SetVariable("resource_num", m_mission->m_completionRewardNum);
    } else {
        return false;
    }
    return true;
}

void CampaignRewardWidget::OnShowDetails()
{
    if (m_readyToCollect) return OpenMail();
    OpenCard();
}

void CampaignRewardWidget::OpenMail()
{
    m_readyToCollect = false;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("state", "INACTIVE");
    dd.SetVariable("position", "");
    ZT::MailboxScreen::InitScreen(PlayerData::GetMailbox()->GetMail(m_mission->m_id, true), true);
    ZT::FEScreenManager::Instance()->PushScreen("MailboxScreen");
    CampaignScreen::Instance()->HideHintArrow();
}

void CampaignRewardWidget::OpenCard() const
{
    const std::string& reward = m_mission->m_completionRewardType;
    if (CarParams::Instance()->GetCarDef(reward)) {
        HeroCardScreen::OpenOn("overlay", nullptr, std::make_shared<RosterCar>(reward));
    } else if (const auto definition = HeroParams::Instance()->GetHeroDef(reward)) {
        const auto hero = std::make_shared<RosterHero>();
        hero->m_defId = reward;
        definition->IsTrainer() ? TrainerCardScreen::OpenOn("overlay", hero) : HeroCardScreen::OpenOn("overlay", hero);
    } else if (reward == VIP) {
        ResourceCardScreen::OpenVip();
    } else if (const auto resource = engine::ParseEnum<eResourceType>(reward)) {
        ResourceCardScreen::Open(*resource);
    }
}

const bool CampaignRewardWidget::g_described = engine::Describe<CampaignRewardWidget>("CampaignRewardWidget")
                                                   .On<&CampaignRewardWidget::OnShowDetails>("OnShowDetails")
                                                   .Requires<ZT::Variables>();
