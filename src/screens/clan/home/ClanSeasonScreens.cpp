// A season of the clan league: what brings points, that it ends soon, and what the clan has won.
#include "engine/core/Describe.h"
#include "gamedata/clan/ClanLeagueParams.h"
#include "gamedata/missions/TitanDefinition.h"
#include "gamedata/settings/GenericScreenData.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/UiUtils.h"

using engine::Describe;

static const PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

class ClanLeagueInfoScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        const ClanLeagueParams& params = *ClanLeagueParams::Instance();
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("war_win_points", params.m_warWinPoints);
        dd.SetVariable("war_kill_points", params.m_warKillPoints);
        dd.SetVariable("points_divide", params.m_seasonPointsDivide);
        ShowTitan(dd);

        constexpr double DAY = 86'400;
        const auto own = Clan().FindPlayerData(PlayerData::GetPlayerId());
        const double sharesFrom = (own ? own->m_joinTs : 0) + params.m_rewardCutoffDays * DAY;
        dd.SetVariable("reward_cutoff_days", params.m_rewardCutoffDays);
        dd.SetVariable("cutoff_timer", sharesFrom);
        dd.SetVariable("is_player_cutoff", sharesFrom > ServerTime::GetCurrentTimeInSeconds());
        ZT::UiUtils::ForceRebuildLayoutImmediate(engine::RectTransform::Of(*this));
    }
    static void ShowTitan(ZT::Variables& dd)
    {
        const TitanData& titan = Clan().GetTitanData();
        const auto definition = titan.m_state == TitanData::eState::NONE ? nullptr : titan.GetTitanDefinition();
        const auto& points = ClanLeagueParams::Instance()->m_titanPoints;
        const bool hasTitan = definition && definition->m_difficulty >= 0 && size_t(definition->m_difficulty) < points.size();
        dd.SetVariable("has_titan", hasTitan);
        if (!hasTitan) return;
        const auto& [finish, health] = points[size_t(definition->m_difficulty)];
        const int won = std::clamp(Clan().LeagueData().m_titanPoints, 0, std::max(health, 0));
        dd.SetVariable("titan_stars", definition->m_difficulty);
        dd.SetVariable("titan_finish_points", finish);
        dd.SetVariable("titan_health_points", health);
        dd.SetVariable("titan_points_won", won);
        dd.SetVariable("dents", health > 0 ? float(won) / float(health) : 0.0f);
    }
    static const bool g_described;
};
const bool ClanLeagueInfoScreen::g_described = Describe<ClanLeagueInfoScreen>("ClanLeagueInfoScreen")
                                                   .On<&ClanLeagueInfoScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                   .Requires<ZT::Variables>();

class ClanSeasonEndingDialog : public engine::Component {
    void OnTransitionInStarted() { Get<ZT::Variables>()->SetVariable("finish_time", Clan().LeagueData().m_finishTime); }
    static const bool g_described;
};
const bool ClanSeasonEndingDialog::g_described = Describe<ClanSeasonEndingDialog>("ClanSeasonEndingDialog")
                                                     .On<&ClanSeasonEndingDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                                     .Requires<ZT::Variables>();

// Also for who has left the clan meanwhile, or is in another one: then the mail alone tells which it was.
class ClanSeasonRewardScreen : public engine::Component {
    void OnGenericScreenInit(std::shared_ptr<const ZT::GenericScreenData> data)
    {
        ZT::Variables& dd = *Get<ZT::Variables>();
        const auto clan = Clan().GetPlayerClan();
        dd.SetVariable("name", clan ? clan->m_name : "");
        dd.SetVariable("owner_name", clan ? clan->GetOwnerName() : "");
        dd.SetVariable("symbol", clan ? clan->m_symbol : 0);
        dd.SetVariable("reward_cutoff_days", ClanLeagueParams::Instance()->m_rewardCutoffDays);
        for (const auto [variable, value] : data->m_variables.Entries()) dd.SetVariable(variable, value);
    }
    static const bool g_described;
};
const bool ClanSeasonRewardScreen::g_described = Describe<ClanSeasonRewardScreen>("ClanSeasonRewardScreen")
                                                     .On<&ClanSeasonRewardScreen::OnGenericScreenInit>("OnGenericScreenInit")
                                                     .Requires<ZT::Variables>();
