#pragma once
// The map of a clan's war: a garage for each who takes part, theirs above and ours below. One sees who is ahead and where somebody is needed,
// chooses whom to attack, and hears of one piece of news at a time.
#include "engine/core/SceneObject.h"
#include "engine/core/Vectors.h"
#include "player/versus/WarData.h"
#include "ui/screens/SingletonFEScreen.h"
#include <functional>
#include <set>
#include <string>
#include <vector>

class ClanWarHistoryWidget;
class ClanWarPlayerWidget;
class UIZoomImage;
namespace engine {
class RectTransform;
}

class ClanWarScreen : public ZT::SingletonFEScreen<ClanWarScreen> {
public:
    using Widget = engine::Ref<ClanWarPlayerWidget>;

    void ResetScrollZoom(); // for who comes from elsewhere: who returns from an attack finds the map as he left it
    void Refresh();
    void RefreshPlayer(const WarData::WarPlayer& player);

    // Whose defeat the player has seen
    bool WasPlayerDead(int playerId) const { return m_deadPlayers.contains(playerId); }
    void MarkPlayerSeenDead(int playerId) { m_deadPlayers.insert(playerId); }

    void OnSelected(Widget widget);
    void OnBackgroundClicked();
    void OnAttack();
    void OnFindOpponent();
    void OnEditTeam();
    void SetWaitingForNotification() { m_notificationShowing = false; } // the last one has been seen

    void Awake() override;

private:
    using Widgets = std::vector<Widget>;
    struct Side { // of the map
        engine::Ref<engine::SceneObject> m_root, m_streets;
        Widgets m_widgets;    // those of a side that has shrunk stay, hidden
        int m_lastCount = -1; // of players, when its places were last laid out
        float m_scale = 0;    // likewise
        float m_flipTime = 0; // real time at which it is shown that all were beaten; 0 for never
    };
    void OnTransitionInStarted();
    void OnTransitionOutStarted();
    void OnUpdateCurrent();
    void SetSmallestZoom();
    void ShowFacts();
    void ShowBuffs();
    void CommonRefresh();
    void UpdateActionButton();
    engine::Task UpdateWarFuelState();

    void PopulatePlayers(Side& side, const WarData::WarClan& clan);
    float ScaleOfGarages(const Side& side) const;
    void LayOut(Side& side, int count, float scale);
    bool RefreshGarage(Side& side, const WarData::WarClan& clan, int playerId); // false when he isn't of that side
    bool IsOurs(const Side& side) const { return &side == &m_allies; }

    void SelectWidget(Widget widget, std::function<void()> then = {});
    void StartZoom(float zoom, engine::Vector3 position, std::function<void()> then = {});
    engine::Task DoZoomOnWidget(float zoom, engine::Vector3 position);

    void ReportOnce(const std::string& fault);
    void Notify(const std::string& notification, const std::string& shownAs = {});
    bool CheckWarState();
    bool CheckForFlip(Side& side, WarData::WarClan& clan, const char* text);

    engine::Ref<engine::SceneObject> m_alliesRoot, m_opponentRoot; // their children are the places for garages
    engine::Ref<engine::SceneObject> m_alliesStreets, m_opponentStreets;
    Side m_allies, m_opponents;
    engine::Ref<engine::SceneObject> m_playerWidgetTemplate;
    Widget m_selectedWidget;
    engine::Ref<UIZoomImage> m_zoomArea;
    engine::Ref<ClanWarHistoryWidget> m_history;
    engine::Ref<engine::RectTransform> m_activeArea;
    std::set<int> m_deadPlayers;
    bool m_notificationShowing = false;
    std::string m_lastFault;
    float m_thinAspect = 0.62f, m_fatAspect = 0.86f, m_thinAspectZoom = 0.62f, m_fatAspectZoom = 0.51f, m_maxZoom = 2.2f;
    engine::TaskHandle m_zoomTask, m_fuelTask;
    std::function<void()> m_afterZoom;
    static const bool g_described;
};
