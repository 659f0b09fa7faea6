#pragma once
// The hub of the raids, with a tab each for the road of trophies, for who came and went, and for the best players. From here one goes to look
// for an opponent.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <memory>
#include <string>

class RaidTrophyRoadWidget;
class TransactionLogic;
namespace ZT {
class Variables;
class UIMultiGridTypePopulator;
}

class RaidScreen : public engine::Component {
public:
    void OnTabSelected(const std::string& tab); // "PROGRESS", "HISTORY" or "LEADERBOARD"
    void OnProgressClicked();
    void OnHistoryClicked();
    void OnLeaderboardClicked();
    void OnFindOpponent();
    void PopulateResources();
    void PopulateLeaderboard();
    // False when there is none: then the value is the default.
    template <class T>
    static bool TryGetValue(const engine::Value& dictionary, std::string_view key, T& value, const std::type_identity_t<T>& other = {})
    {
        const engine::Value* found = dictionary.Find(key);
        value = found ? found->To<T>() : other;
        return found;
    }

    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted() { m_onLeaderboard = false; } // an answer may still come
    void OnFocus();
    void ShowOwnScore();
    engine::Task SetScrollPosition();
    engine::Value ListRows(int& ownRow);
    void ScrollTo(int row);

    engine::Ref<ZT::Variables> m_dd, m_playerScoreDD;
    engine::Ref<ZT::UIMultiGridTypePopulator> m_populator;
    engine::Ref<RaidTrophyRoadWidget> m_trophyRoad;
    bool m_onLeaderboard = false;
    std::weak_ptr<TransactionLogic> m_getLeaderboardLogic; // until it is answered or dropped
    engine::TaskHandle m_scroll;
    static const bool g_described;
};
