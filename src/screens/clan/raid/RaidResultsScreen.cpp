// After a raid: who has won, and what was carried home.
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/clan/raid/RaidBattleScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "sound/AudioMixerManager.h"
#include "ui/dd/Variables.h"

class RaidResultsScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        if (const auto mixer = AudioMixerManager::Instance()) mixer->TransitionToSnapshot("no_sfx", 1);
        ZT::Variables& dd = *Get<ZT::Variables>();
        RaidBattleScreen::ShowPlayer(dd);
        ShowOpponent(dd);
        dd.SetVariable("rewards_title", "TEXT_ResourcesWon");
        const auto results = ServerDataBucketController::Instance()->GetBucket("mission.results");
        if (results) dd.SetVariables(results->GetData());
        const std::string lost = results ? NameGoods(results->GetObject("no_room")) : "";
        if (!lost.empty()) dd.SetVariable("rewards_title", ZT::Localization::Format("TEXT_StoreRefused", lost));
        dd.SetVariable("has_rewards", !lost.empty() || (results && results->GetObject("rewards").Size() > 0));
    }
    static void ShowOpponent(ZT::Variables& dd) // of the raid that was just fought
    {
        const auto& history = PlayerData::GetRaidData()->GetHistory();
        if (history.empty()) return;
        dd.SetVariable("opponent_id", history.front().m_defenderId);
        dd.SetVariable("opponent_name", history.front().m_name);
        dd.SetVariable("opponent_avatar", history.front().m_avatar);
        dd.SetVariable("opponent_level", history.front().m_level);
    }
    static const bool g_described;
};
const bool RaidResultsScreen::g_described = engine::Describe<RaidResultsScreen>("RaidResultsScreen")
                                                .On<&RaidResultsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .Requires<ZT::Variables>();
