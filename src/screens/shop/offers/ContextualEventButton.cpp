#include "screens/shop/offers/ContextualEventButton.h"
#include "engine/core/Describe.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/shop/PlayerOffers.h"
#include "player/WhoPlays.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "server/http/HttpUtils.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Describe;

void ContextualEventButton::OnEnable()
{
    m_dd = Get<ZT::Variables>();
    const bool isFree = PlayerData::Instance() && !PlayerData::GetOffers()->IsDailyRewardActive();
    m_isClanSeason = isFree && ShowSeasonEnd();
    m_dd->SetVariable("is_clan_season", m_isClanSeason);
    m_dd->SetVariable("is_active", m_isClanSeason || (isFree && ShowEvent()));
}

bool ContextualEventButton::ShowSeasonEnd()
{
    constexpr double HOUR = 3600;
    const PlayerClanData& clan = *PlayerData::GetClanData();
    const double finish = clan.LeagueData().m_finishTime;
    const double shown = ClientTweakParams::Instance()->m_showClanSeasonEndUpsellHours * HOUR;
    const double now = ServerTime::GetCurrentTimeInSeconds();
    if (!clan.IsPlayerInClan() || now <= finish - shown || now >= finish) return false; // or it isn't known
    m_dd->SetVariable("finish_time", finish);
    m_dd->SetVariable("label", "TEXT_AllianceSeasonEnding");
    return true;
}

bool ContextualEventButton::ShowEvent()
{
    const PlayerOffers& offers = *PlayerData::GetOffers();
    const auto* event = offers.GetContextualEventData();
    if (!event || !offers.IsContextualEventActive() || event->m_homeButtonText.empty()) return false;
    const auto definition = OfferParams::Instance()->GetContextualEventDefinition(event->m_defId);
    m_dd->SetVariable("hero_id", definition->m_heroId);
    m_dd->SetVariable("finish_time", event->m_finishTime);
    m_dd->SetVariable("label", event->m_homeButtonText);
    m_dd->SetVariable("position", definition->m_homeButtonHeroPosition);
    StartTask(WaitForEnd(event->m_finishTime));
    return true;
}

engine::Task ContextualEventButton::WaitForEnd(double end)
{
    co_await ServerTimeAfter(end);
    m_dd->SetVariable("is_active", false);
}

void ContextualEventButton::ShowDialog()
{
    if (m_isClanSeason) ClanHomeScreen::Instance()->OnAlliancesTab();
    ZT::SendFlowEvent(m_isClanSeason ? "ON_ENTER_CLAN" : "ON_CONTEXTUAL_EVENT");
}

const bool ContextualEventButton::g_described =
    Describe<ContextualEventButton>("ContextualEventButton").On<&ContextualEventButton::ShowDialog>("ShowDialog").Requires<ZT::Variables>();

// The poster
class ContextualEventDialog : public engine::Component {
    static const PlayerOffers::ContextualEventData* FindEvent()
    {
        return PlayerData::Instance() ? PlayerData::GetOffers()->GetContextualEventData() : nullptr;
    }
    void OnEnable() override
    {
        const auto* event = FindEvent();
        const auto definition = event ? OfferParams::Instance()->GetContextualEventDefinition(event->m_defId) : nullptr;
        if (!definition) return;
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("is_active", true);
        dd.SetVariable("finish_time", event->m_finishTime);
        dd.SetVariable("title", event->m_title);
        dd.SetVariable("sub_title", event->m_subTitle);
        dd.SetVariable("title_variant", definition->m_titleVariant);
        dd.SetVariable("message", event->m_message);
        dd.SetVariable("button_text", event->m_screenButtonText);
        dd.SetVariable("hero_id", definition->m_heroId);
        dd.SetVariable("hero_position", definition->m_heroPosition);
        dd.SetVariable("bg_image", definition->m_backgroundImage);
        dd.SetVariable("bg_position", definition->m_backgroundPosition);
        dd.SetVariable("has_theme", !definition->m_theme.empty());
        dd.SetVariable("theme", definition->m_theme);
    }
    void OnGoClicked()
    {
        const auto* event = FindEvent();
        if (event && !event->m_screenButtonUrl.empty())
            HttpUtils::OpenWebPage(event->m_screenButtonUrl);
        else
            ZT::SendFlowEvent("ON_BACK");
    }
    static const bool g_described;
};
const bool ContextualEventDialog::g_described = Describe<ContextualEventDialog>("ContextualEventDialog")
                                                    .On<&ContextualEventDialog::OnGoClicked>("OnGoClicked")
                                                    .Requires<ZT::Variables>();
