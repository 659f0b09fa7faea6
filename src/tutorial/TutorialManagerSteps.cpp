// What lessons are written with: pointing at things, waiting for screens, and leading there.
#include "app/GameManager.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Selectable.h"
#include "foundation/Debug.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/base/BaseData.h"
#include "player/WhoPlays.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/campaign/CampaignScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include "ui/screens/FEScreenManager.h"

using engine::Ref, engine::SceneObject, engine::Task, engine::Until;

static ZT::FEScreenManager& Screens() { return *ZT::FEScreenManager::Instance(); }

// Pointing

// The first that is seen, when several take turns.
static Ref<TutorialMaskTarget> FindTarget(const SceneObject& root, const std::string& name)
{
    // An inactive match is merely remembered and returned if no active one turns up; the result is
    // empty when the name doesn't occur at all.
    Ref<TutorialMaskTarget> found;
    for (const auto& target : root.GetAllBelow<TutorialMaskTarget>(true)) {
        if (target->m_name != name) continue;
        if (target->Owner().IsActive()) return target;
        if (!found) found = target;
    }
    return found;
}

// An overlay still up from the step before would go on pointing at the old thing, so it is
// removed. The result is always false, which lets callers report and fail in one statement.
static bool ReportMissing(const SceneObject& root, const std::string& target)
{
    Debug::LogErrorCat("Failed to find ", target, " under ", root.Name());
    if (TutorialScreen::IsShown()) Screens().RemoveScreen(TutorialScreen::SCREEN_NAME, TutorialScreen::STACK_NAME);
    return false;
}

bool TutorialManager::Init(std::vector<TutorialScreen::Target> targets, std::vector<TutorialScreen::Picture> images,
                           const std::string& uiState, float highlightScale, bool exitOnPress) const
{
    const auto overlay = TutorialScreen::Instance();
    overlay->Init(std::move(targets), std::move(images), uiState, highlightScale, exitOnPress);
    // Has to follow the overlay's Init, which sets the click mode back to Normal. In Tutorial mode
    // neither a tap nor the back button closes the overlay.
    if (m_isTutorial) overlay->ClickMode = TutorialScreen::eClickMode::Tutorial;
    return true;
}

bool TutorialManager::InitTarget(const SceneObject& root, const std::string& targetName, const std::string& uiState, float highlightScale,
                                 bool exitOnPress)
{
    return InitTarget(root, std::vector{targetName}, uiState, highlightScale, exitOnPress);
}

bool TutorialManager::InitTarget(const SceneObject& root, const std::vector<std::string>& targetNames, const std::string& uiState,
                                 float highlightScale, bool exitOnPress)
{
    std::vector<TutorialScreen::Target> targets;
    std::vector<TutorialScreen::Picture> images;
    for (const std::string& name : targetNames) {
        const Ref<TutorialMaskTarget> found = FindTarget(root, name);
        // One missing name fails the whole call before the overlay is given anything, so a swap is
        // never shown with only one of its tiles.
        if (!found) return ReportMissing(root, name);
        targets.emplace_back(&found->Owner());
        // Targets and pictures are matched by index, so both lists grow together, even where a
        // target has no picture.
        images.emplace_back(found->Image());
    }
    return Init(std::move(targets), std::move(images), uiState, highlightScale, exitOnPress);
}

bool TutorialManager::InitPath(SceneObject& root, const std::string& targetPath, const std::string& uiState, float highlightScale,
                               bool exitOnPress)
{
    const Ref<SceneObject> target = root.Find(targetPath);
    if (!target) return ReportMissing(root, targetPath);
    // Without a picture the overlay measures the object itself and frames it with a plain
    // rectangle.
    return Init({target}, {target->Get<engine::Image>()}, uiState, highlightScale, exitOnPress);
}

// While it is open, the doors of home are away.
static void CloseBuildingPanel()
{
    // A selected plot of -1 means that none is open.
    if (const auto city = BaseWidgetManager::Instance(); city && city->SelectedPlot() != -1) city->OnBackgroundClicked();
}

bool TutorialManager::Highlight(const std::string& layer, const std::vector<std::string>& targetNames, const std::string& message)
{
    // The panel has to go before the search, since FindTarget prefers what is active and would
    // otherwise come upon doors that are away.
    if (layer == "HomeLayer") CloseBuildingPanel();
    return InitTarget(Screens().FindLayer(layer)->Owner(), targetNames, message);
}

void TutorialManager::TestCells(const std::vector<std::string>& cells)
{
    InitTarget(Screens().FindLayer("Match3GridLayer")->Owner(), cells, "", 1, true);
}

// Screens

void TutorialManager::Lead(std::string_view flowEvent)
{
    // Child machines are dropped first, so the event meets the flow without whatever was nested in
    // it.
    ZT::FEFlowController::Instance()->RemoveAllChildFsms();
    ZT::SendFlowEvent(flowEvent);
}

bool TutorialManager::IsWaitingForTransitionTo(const std::string& screenName)
{
    // A pushed screen is on the dirty stack before it reaches the real one. It counts as arrived
    // when it is on both and no longer in transition.
    return Screens().IsTransitioning(screenName) || !Screens().IsScreenOnDirtyStack(screenName) || !Screens().IsScreenOnStack(screenName);
}

bool TutorialManager::IsWaitingForTransitionFrom(const std::string& screenName)
{
    return Screens().IsTransitioning(screenName) || Screens().IsScreenOnStack(screenName, true);
}

bool TutorialManager::IsFrontendThere() { return GameManager::Instance()->IsInFrontend() && !GameManager::Instance()->IsLoading(); }
bool TutorialManager::IsTutorialScreenActive() { return TutorialScreen::IsShown() || Screens().IsTransitioning(); }

// Being told something

static auto Heard()
{
    // This also ends when nothing is playing, so the callers hand the cutscene to Init before they
    // wait.
    return Until([] { return !CutSceneScreen::Instance()->IsPlaying(); });
}
static auto LoadingOver()
{
    return Until([] { return !GameManager::Instance()->IsLoading(); });
}

Task TutorialManager::WaitForCutscene(std::string cutscene)
{
    Lead("ON_LOAD_CUTSCENE");
    co_await LoadingOver();
    // The screen is told what to play after loading and before the event that shows it.
    CutSceneScreen::Instance()->Init(cutscene, {});
    ZT::SendFlowEvent("ON_SHOW_CUTSCENE");
    co_await Heard();
}

Task TutorialManager::WaitForCutsceneOverlay(std::string cutscene, bool remove)
{
    CutSceneScreen::Instance()->Init(cutscene, {});
    // The screen may still be up from an earlier call with remove set to false; it is then used
    // again instead of being pushed twice.
    if (!Screens().IsScreenOnDirtyStack("CutSceneScreen")) Screens().PushScreen("CutSceneScreen");
    co_await Heard();
    if (!remove) co_return;
    Screens().RemoveScreen("CutSceneScreen");
    co_await Departure("CutSceneScreen");
}

// A lesson that begins anew, after a restart for instance, doesn't tell again what the player has heard to the end.
static std::string HeardKey(const std::string& cutscene) { return "heard_" + cutscene; }

// There are two ways through: a cutscene already heard leads straight home, another is played
// first. Without homeScreenButtons the buttons stay as they are.
Task TutorialManager::WaitForFrontend(std::optional<Buttons> homeScreenButtons, std::string cutscene, bool dismiss)
{
    // Asked once and kept, because the answer changes while the frontend loads, and the event
    // chosen further down must match where the player started.
    const bool isLoaded = GameManager::Instance()->IsInFrontend(); // or soon
    if (ZT::PerPlayerPrefs::HasKey(HeardKey(cutscene))) {
        Lead(isLoaded ? "ON_HOME" : "ON_LOAD_FRONTEND");
        co_await Until(&IsFrontendThere);
        co_await Arrival("HomeScreen");
        if (homeScreenButtons) HomeScreen::Instance()->SetButtonsEnabled(*homeScreenButtons);
        co_return;
    }
    if (!isLoaded) Lead("ON_LOAD_FRONTEND_CUTSCENE");
    co_await Until(&IsFrontendThere);
    CutSceneScreen::Instance()->Init(cutscene, {});
    // A frontend that was already loaded has been sent no event so far and skips to the cutscene;
    // one that was loaded for it only has to show it.
    Lead(isLoaded ? "ON_SKIP_TO_CUTSCENE" : "ON_SHOW_CUTSCENE");
    if (homeScreenButtons) HomeScreen::Instance()->SetButtonsEnabled(*homeScreenButtons);
    co_await Arrival("CutSceneScreen");
    // The cutscene screen can have arrived while something still lies on the loading stack.
    co_await Until([] { return Screens().GetScreenStack("loading")->empty(); });
    co_await Heard();
    // Noted only once it has been heard to the end, so a cutscene broken off is told again. Saving
    // at once keeps the note if the game is closed right after.
    ZT::PerPlayerPrefs::SetInt(HeardKey(cutscene), 1);
    ZT::PerPlayerPrefs::Save();
    if (!dismiss) co_return;
    ZT::SendFlowEvent("ON_BACK");
    co_await Departure("CutSceneScreen");
}

Task TutorialManager::ShowMessage(std::string message)
{
    const auto overlay = TutorialScreen::Instance();
    overlay->InitNoTarget(message, true);
    // InitNoTarget sets Normal, with which the tap that closes the message would also deactivate
    // the tutorial manager. This mode closes the overlay alone, so the lesson goes on.
    overlay->ClickMode = TutorialScreen::eClickMode::NormalDontEndTutorial;
    co_await Dismissal();
}

Task TutorialManager::PauseTimeForMessage(std::string message)
{
    constexpr double UNTIL_SEEN = 0.4;
    co_await engine::Seconds(UNTIL_SEEN);
    // The guard is made before time stops, so a task dropped in the middle of the message doesn't
    // leave the world standing. It sets the scale to 1, whatever it was before. The overlay itself
    // reckons in real time and isn't held up.
    const AtEnd timeGoesOn([] { engine::World::Current().GetClock().SetTimeScale(1); });
    engine::World::Current().GetClock().SetTimeScale(0);
    co_await ShowMessage(std::move(message));
}

TutorialManager::WayMark::WayMark(const std::string& layer, const std::string& targetName)
{
    const Ref<TutorialMaskTarget> target = FindTarget(Screens().FindLayer(layer)->Owner(), targetName);
    // The hand is hung on the control around the target, not on the target itself. If either is
    // missing, m_hand stays empty and the destructor has nothing to take away.
    const auto button = target ? target->GetAbove<engine::Selectable>() : Ref<engine::Selectable>();
    if (button) m_hand = &engine::World::Current().Instantiate("Frontend/Lessons/WayMark", &button->Owner());
}

TutorialManager::WayMark::~WayMark()
{
    if (m_hand) engine::World::Current().Destroy(*m_hand);
}

// Whoever knows the way may do as he likes first: collect something, open a chest, visit somebody.
Task TutorialManager::LetLookAround(std::string screen, std::string wayOn, std::string layer, std::string target)
{
    // The task may be dropped after the player data is gone, so the guard asks for it first.
    const AtEnd collectingIsHidden([] {
        if (PlayerData::Instance()) PlayerData::GetBase()->HideCollectAndUpgrade = true;
    });
    PlayerData::GetBase()->HideCollectAndUpgrade = false;
    HomeScreen::Instance()->SetAllButtonsEnabled();
    HomeScreen::Instance()->SetButtonEnabled(eButton::HintArrow, false); // it would show another way
    if (const auto city = BaseWidgetManager::Instance()) city->SetSupressPlayerInput(false);
    CloseBuildingPanel();
    ClearOverlay();
    // Lives as long as this task, so the hand disappears on both ways out of the loop.
    const WayMark hand(layer, target);
    while (!Screens().IsScreenOnDirtyStack(wayOn)) {
        // Renewed each frame, so this time doesn't grow old while the player looks around.
        m_homeSince = engine::World::Current().GetClock().RealTime();
        // Someone who set out from another screen and went home has left the way. The task then
        // ends without wayOn being open, so the caller has to look where the player is.
        if (screen != "HomeScreen" && Screens().IsAtScreen("HomeScreen")) co_return;
        co_await engine::NextFrame();
    }
}

// From the city map to the missions of the first district
Task TutorialManager::GuideToDistrict()
{
    constexpr double UNTIL_MAP_RESTS = 0.45;
    co_await Arrival("CampaignScreen");
    BlockInput();
    // A map that already shows the district needs no tap, and the wait below then has nothing to
    // wait for.
    if (CampaignScreen::Instance()->IsInChapterView()) Highlight("CampaignLayer", "district_0", "ChooseDistrict");
    co_await Until([] { return !CampaignScreen::Instance()->IsInChapterView(); });
    // The tap has closed the chapter view, but the district isn't ready yet; further taps are held
    // off until it is.
    BlockInput();
    co_await Until([] { return !IsWaitingForTransitionTo("CampaignScreen") && CampaignScreen::Instance()->IsInDistrictView(); });
    co_await engine::Seconds(UNTIL_MAP_RESTS);
}

Task TutorialManager::GuideToCampaignMission(int missionIndex, bool guideFromHome)
{
    // Mission 0 is led by the hand all the way, mission 1 leaves the player free at home, and from
    // mission 2 on he is free on the map as well.
    const bool knowsHome = missionIndex > 0, knowsMap = missionIndex > 1;
    const bool isLarge = !MissionParams::Instance()->m_missions.at(size_t(missionIndex))->m_3dTemplate.empty();
    // The target's name depends on the kind of mission: number 2 is "mission_large_2" if it has a
    // 3D template, otherwise "mission_2".
    const std::string mission = (isLarge ? "mission_large_" : "mission_") + std::to_string(missionIndex);
    // Another round is needed when the player strays. In mission 2, going home from the map ends
    // LetLookAround; the campaign is then off the stack, guideFromHome becomes true, and the way
    // starts again at home.
    do {
        if (guideFromHome && knowsHome) co_await LetLookAround("HomeScreen", "CampaignScreen", "HomeLayer", "campaign");
        // After LetLookAround the campaign is already open, so this points at the door for those
        // who don't know the way yet.
        if (guideFromHome && !Screens().IsScreenOnDirtyStack("CampaignScreen")) Highlight("HomeLayer", "campaign");
        co_await GuideToDistrict();
        if (knowsMap) co_await LetLookAround("CampaignScreen", "CampaignEnemiesScreen", "CampaignLayer", mission);
        // The player opened the mission himself, and there is nothing left to point at.
        if (Screens().IsScreenOnDirtyStack("CampaignEnemiesScreen")) co_return;
        guideFromHome = !Screens().IsScreenOnDirtyStack("CampaignScreen");
    } while (guideFromHome || !CampaignScreen::Instance()->IsInDistrictView());
    CampaignScreen::Instance()->HideDialog();
    Highlight("CampaignLayer", mission);
}
