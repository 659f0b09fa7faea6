// Who has brought most points in a war, of both clans: while it is on, and on the letter that tells how it has ended.
#include "engine/core/Describe.h"
#include "gamedata/settings/GenericScreenData.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/WarData.h"
#include "screens/account/GamerCard.h"
#include "screens/clan/war/ClanHomeWarPanel.h"
#include "screens/clan/war/ClanWarHistoryWidget.h"
#include "ui/dd/Variables.h"

using engine::Describe, engine::Value;

static WarData& War() { return PlayerData::GetClanData()->GetWarData(); }

class ClanWarLeaderboardItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    // The player is shared with the war rather than copied, while the rank belongs to this list
    // alone.
    struct ItemData {
        WarData::WarPlayerPtr m_player;
        int m_rank = 0; // from 0
    };

private:
    void OnInitItem(const Value& data) override
    {
        // Data of another kind leaves the row as it was. A record that does arrive must have a
        // player, since he is read without a test.
        const auto row = data.AsRecord<const ItemData>();
        if (!row) return;
        m_player = row->m_player;
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("id", m_player->m_playerId);
        dd.SetVariable("name", m_player->m_name);
        dd.SetVariable("avatar", m_player->m_avatar);
        dd.SetVariable("level", m_player->m_level);
        dd.SetVariable("score", m_player->m_score);
        // Ranks count from 0 inside and from 1 on the screen, so the leader's 0 is shown as 1.
        dd.SetVariable("rank", row->m_rank + 1);
        dd.SetVariable("is_player_clan", m_player->m_clanId == PlayerData::GetClanData()->GetClanId());
    }
    void OnOpenGamerCard() { GamerCard::OpenOn("overlay", m_player); }
    WarData::WarPlayerPtr m_player;
    static const bool g_described;
};
const bool ClanWarLeaderboardItem::g_described = Describe<ClanWarLeaderboardItem>("ClanWarLeaderboardItem")
                                                     .On<&ClanWarLeaderboardItem::OnOpenGamerCard>("OnOpenGamerCard")
                                                     .Requires<ZT::Variables>();

class ClanWarLeaderboardWidget : public engine::Component {
public:
    // Builds the ranking anew from the players of both clans, with their scores as they are at
    // this moment. Later changes of score don't move a row until this is called again.
    void Refresh()
    {
        std::vector<std::shared_ptr<ClanWarLeaderboardItem::ItemData>> items;
        for (const WarData::WarClan* clan : {&War().PlayerWarClan, &War().OpponentWarClan})
            for (const WarData::WarPlayerPtr& player : clan->m_players)
                items.push_back(std::make_shared<ClanWarLeaderboardItem::ItemData>(player));
        // The highest score comes first, and equal scores keep the order of gathering, the
        // player's own clan before the other. Own 30 and 10 against 30 and 20 gives own 30, their
        // 30, 20, 10.
        std::ranges::stable_sort(items, std::greater(), [](const auto& item) { return item->m_player->m_score; });
        // Numbered after the sort, by position. Equal scores therefore get different ranks: the
        // two 30s above are 0 and 1.
        for (size_t rank = 0; rank < items.size(); ++rank) items[rank]->m_rank = int(rank);
        Get<ZT::Variables>()->SetVariable("leaderboard", Value::NewList(items));
    }
    // An empty list takes the place of the rows, so that no ranking of another war stays visible.
    void Clear() { Get<ZT::Variables>()->SetVariable("leaderboard", Value::NewList()); }

private:
    static const bool g_described;
};
const bool ClanWarLeaderboardWidget::g_described = Describe<ClanWarLeaderboardWidget>("ClanWarLeaderboardWidget").Requires<ZT::Variables>();

// Fills both lists as the screen opens, so changing the tab merely sets a variable and fetches
// nothing. Both widgets are looked up on this same object. It opens on the leaderboard whichever
// tab was left last.
class ClanWarLeaderboardScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        Get<ClanWarLeaderboardWidget>()->Refresh();
        Get<ClanWarHistoryWidget>()->Refresh();
        OnLeaderboardTab();
    }
    void OnLeaderboardTab() { Get<ZT::Variables>()->SetVariable("tab", "LEADERBOARD"); }
    void OnHistoryTab() { Get<ZT::Variables>()->SetVariable("tab", "HISTORY"); }
    static const bool g_described;
};
const bool ClanWarLeaderboardScreen::g_described = Describe<ClanWarLeaderboardScreen>("ClanWarLeaderboardScreen")
                                                       .On<&ClanWarLeaderboardScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                       .On<&ClanWarLeaderboardScreen::OnLeaderboardTab>("OnLeaderboardTab")
                                                       .On<&ClanWarLeaderboardScreen::OnHistoryTab>("OnHistoryTab")
                                                       .Requires<ZT::Variables>();

// Who opens it late, when the next war has begun, still learns how his own went; its ranking is gone by then.
class WarRewardScreen : public engine::Component {
    // Shows the result of the war that the letter is about. The values of the war now held go in
    // first, and the letter's own replace them when it belongs to another war.
    void OnGenericScreenInit(std::shared_ptr<const ZT::GenericScreenData> data)
    {
        const WarData::WarClan &own = War().PlayerWarClan, &opponent = War().OpponentWarClan;
        const Value& letter = data->m_variables;
        // The start time identifies a war. A letter that carries none is taken to be about the war
        // now held.
        const bool isOfLastWar = letter["start_ts"].IsNull() || letter["start_ts"].ToDouble() == own.m_startTs;
        ZT::Variables& dd = *Get<ZT::Variables>();
        ClanHomeWarPanel::ShowClans(dd);
        dd.SetVariable("clan_score", own.GetScore());
        dd.SetVariable("opponent_score", opponent.GetScore());
        // This has to follow the live values, which would otherwise overwrite the names, signs and
        // scores from the letter.
        if (!isOfLastWar)
            for (const char* variable : {"clan_name", "opponent_name", "clan_symbol", "opponent_symbol", "clan_score", "opponent_score"})
                dd.SetVariable(variable, letter[variable]);
        // Read back from the variables instead of the clans, so that the share fits whichever pair
        // of scores has ended up there. It must therefore come after the loop.
        dd.SetVariable("score_percent", WarData::GetScoreShare(dd.GetInt("clan_score"), dd.GetInt("opponent_score")));
        // The letter brings no players, and those now held belong to a different war, so an older
        // letter gets an empty ranking.
        isOfLastWar ? Get<ClanWarLeaderboardWidget>()->Refresh() : Get<ClanWarLeaderboardWidget>()->Clear();
    }
    static const bool g_described;
};
const bool WarRewardScreen::g_described =
    Describe<WarRewardScreen>("WarRewardScreen").On<&WarRewardScreen::OnGenericScreenInit>("OnGenericScreenInit").Requires<ZT::Variables>();
