#pragma once
// The map of the campaign. It has two views, one over the other: the chapters with their districts, and the missions of one district. Tapping
// a district zooms into it; tapping a mission leads to the enemies who wait there. After a mission it opens in that mission's district again.
//
// Only the view that catches pointers can be used: none does while the screen zooms.
#include "engine/core/Curve.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "gamedata/missions/MissionParams.h"
#include "player/shop/PlayerOffers.h"
#include "ui/screens/SingletonFEScreen.h"
#include <map>
#include <string>
#include <vector>

class CampaignButton;
class CampaignCarsWidget;
class ChapterDistrictButton;
class DialogueArrowWidget;
class TransactionLogic;

namespace engine {
class CanvasGroup;
class Graph;
class RectTransform;
class ScrollView;
}

namespace ZT {
class Variables;
class UIGridPopulator;
}

class CampaignScreen : public ZT::SingletonFEScreen<CampaignScreen> {
public:
    enum class eChestState { InProgress, ReadyToCollect, Complete }; // of the district's next star chest
    using RectRef = engine::Ref<engine::RectTransform>;

    bool IsInChapterView() const;
    bool IsInDistrictView() const;

    // The ways through the map.
    void SetButtonForDistrict(ChapterDistrictButton& button);
    void SelectDistrict(int district); // counted through all chapters
    void OnMissionSelected(const std::string& missionId);
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); } // once, when a mission is chosen
    void OnPanelSelected(int panel); // its furthest mission that can be played
    void TurnToChapter(int chapter);
    void GoToRace();
    void OnBackButton();
    void OnNextDistrictClicked() { OnBackButton(); }
    void ShowLockedPopup(CampaignButton& button);

    // The district's missions. The view scrolls to the focus mission, or else to the one that is next.
    void InitForDistrict(const MissionParams::CampaignMissionDefinition* focusMission);
    void PositionConnector(engine::RectTransform& connector, engine::Vector2 from, engine::Vector2 to) const;
    engine::TaskHandle ShowHintAfterTime(CampaignButton& button, float delay, bool useRewardBounds);
    void HideHintArrow();
    void HideDialog(); // what somebody says on the map

    // The district's star chests.
    void UpdateStarChestWidget(const MissionParams::DistrictStarChests& starChestDef);
    void CollectStarChest();
    void CollectStarChestFinished(TransactionLogic* logic);

    // What people say there, and the offers of the missions beside the road.
    engine::TaskHandle ShowDialog();
    void CheckForSideMissionOfferIntro();
    void CheckForSideMissionOfferIntro(std::shared_ptr<const MissionParams::SideMissionDefinition> sideMission);
    void UpsellSideOffer();
    void UpdateOffers();

    void Awake() override;

private:
    using Buttons = std::vector<engine::Ref<CampaignButton>>;
    using Rects = std::vector<RectRef>;
    struct Reached; // what the layout of a district finds on its way

    void OnTransitionInStarted();
    void OnFocus();
    void InitChapters();
    void FindLastChapter();
    int ChapterforDistrict(int district) const;
    int NextDistrict() const;
    void CentreOnDistrictChapter(int district, bool initialTransition);
    engine::Task SlideToChapter(float targetX);
    void OnChaptersScrolled(engine::Vector2);
    void ShowChapterName(int chapter);
    void ZoomOnDistrict(bool zoomIn, bool panOverDistrict, std::string cutscene);
    engine::Task Zoom(bool zoomIn, engine::Vector2 point, bool panOverDistrict, std::string cutscene);
    engine::Task PlayDistrictCutscene(std::string cutscene);
    engine::Task PanOverDistrict(float topScroll);
    void ShowView(bool districtView);
    void AllowPointers(bool inChapterView, bool inDistrictView);
    void SendDistrictFsmEvent(std::string_view event);

    void FindDistrictObjects();
    void InitMainMissions(Reached& reached, const MissionParams::CampaignMissionDefinition* focusMission);
    void InitSideMissions(Reached& reached, const MissionParams::CampaignMissionDefinition* focusMission);
    void ShowConnector(engine::RectTransform& connector, engine::Vector2 from, engine::Vector2 to, bool isUnlocked, bool isNext) const;
    void ScrollTo(const Reached& reached);
    void HoldNewStars(const MissionParams::CampaignMissionDefinition& won);
    void InitStarChest();
    void InitDecorations();
    engine::Task HintAfterTime(engine::Ref<CampaignButton> button, float delay, bool useRewardBounds);

    engine::Task Dialog();
    bool ShowSideMissionHint(int next, int first);
    void ShowStoryLine(const std::string& line, const std::string& character, int next, int first, int last);
    void ShowRewardHint(int next, int first, int last);
    void OpenOffer(const PlayerOffers::OfferPtr& offer);

    // The two views.
    engine::Ref<engine::CanvasGroup> m_chapterView, m_districtView;
    engine::Ref<ZT::UIGridPopulator> m_populator; // an item for each chapter, the last one first
    engine::Ref<engine::ScrollView> m_chapterScroll;
    std::map<int, engine::Ref<ChapterDistrictButton>> m_buttonForDistrict;
    engine::Ref<engine::SceneObject> m_lockedPopup;
    RectRef m_districtZoomNode, m_contentRect;
    engine::Ref<engine::Graph> m_districtFsm; // may be missing
    float m_targetZoom = 4, m_districtViewZoom = 0.25f, m_zoomTime = 1, m_districtPanDelay = 0.5f, m_districtPanTime = 1.5f;
    engine::Curve m_fadeCurve = engine::Curve::Linear(0, 0, 1, 1);
    int m_districtIndex = -1, m_nextCampaignIndex = 0, m_maxChapterAvailable = 0;
    bool m_delayChapterInit = false; // until the player first goes back to the chapters
    bool m_isZooming = false;
    engine::Action<> m_exitOverrideCallback;

    // The district's missions. Copies are made when a district needs more, and stay.
    Buttons m_campaignButtons, m_sideMissionButtons, m_nextSideMissionButtons;
    Rects m_connectors, m_sideMissionConnectors, m_decorations;
    engine::Ref<CampaignButton> m_sideMissionButtonTemplate, m_nextMissionButton, m_newlyWonButton;
    std::string m_starsShown; // the mission whose first stars have landed last
    RectRef m_missionConnectorTemplate, m_sideMissionConnectorTemplate, m_nextMissionConnector, m_decoration, m_pathStart, m_hintArrow;
    engine::Ref<CampaignCarsWidget> m_carsWidget;
    engine::TaskHandle m_hintArrowCoroutine;
    float m_connectorLengthOffset = 90, m_heightOffset = 350, m_heightOffsetFinalMissionReward = 100;
    int m_currentStars = 0, m_maxStars = 0;

    engine::Ref<ZT::Variables> m_chestWidget;
    eChestState m_chestState = eChestState::InProgress;

    engine::Ref<DialogueArrowWidget> m_dialogBox;
    engine::TaskHandle m_dialogTask;
    std::shared_ptr<const MissionParams::SideMissionDefinition> m_upsellSideMission; // whose offer is still to be introduced
    static const bool g_described;
};
ENUM_NAMES(CampaignScreen::eChestState, InProgress, ReadyToCollect, Complete)
