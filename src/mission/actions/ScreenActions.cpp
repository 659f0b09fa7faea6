// Which screens show while a mission is played.
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "mission/screens/ResultPopupScreen.h"
#include "player/Lessons.h"
#include "ui/screens/FEScreenManager.h"

namespace Match3 {

using engine::Describe, engine::GraphAction;

static ZT::FEScreenManager& Screens() { return *ZT::FEScreenManager::Instance(); }
static bool HasWaves() { return MissionController::Instance()->IsSequentialMission(false); }

class ShowInitialIngameScreens : public GraphAction {
    void OnEnter() override
    {
        Screens().ClearScreenStack("overlay");
        Screens().SetScreenStack({"AutoplayScreen"}, "game");
        Finish();
    }
    static const bool g_described;
};
const bool ShowInitialIngameScreens::g_described = Describe<ShowInitialIngameScreens>("Match3.ShowInitialIngameScreens");

class ShowGameplayScreens : public GraphAction {
    void OnEnter() override
    {
        std::vector<std::string> screens{"Match3GridScreen", "AutoplayScreen"};
        if (HasWaves()) screens.push_back("WavesPopUpScreen");
        Screens().SetScreenStack(screens, "game");
        if (!Lessons::Current().IsControllingTileSwaps()) Screens().AllowInputDuringTransition();
        Finish();
    }
    static const bool g_described;
};
const bool ShowGameplayScreens::g_described = Describe<ShowGameplayScreens>("Match3.ShowGameplayScreens");

class ShowWavesPopup : public GraphAction {
    void OnEnter() override
    {
        if (HasWaves()) Screens().SetScreenStack({"AutoplayScreen", "WavesPopUpScreen"}, "game");
        Finish();
    }
    static const bool g_described;
};
const bool ShowWavesPopup::g_described = Describe<ShowWavesPopup>("Match3.ShowWavesPopup");

class ShowPostWaveScreens : public GraphAction {
    void OnEnter() override
    {
        Screens().SetScreenStack({"AutoplayScreen"}, "game");
        Finish();
    }
    static const bool g_described;
};
const bool ShowPostWaveScreens::g_described = Describe<ShowPostWaveScreens>("Match3.ShowPostWaveScreens");

class ShowBusyIndicatorOnHud : public GraphAction {
    void OnEnter() override
    {
        ResultPopupScreen::Instance()->ShowBusy();
        Finish();
    }
    static const bool g_described;
};
const bool ShowBusyIndicatorOnHud::g_described = Describe<ShowBusyIndicatorOnHud>("Match3.ShowBusyIndicatorOnHud");

class ShowMissionEndMessage : public GraphAction {
    static constexpr float SHOWN = 5; // seconds

    void OnEnter() override { StartTask(Show()); }
    engine::Task Show()
    {
        co_await engine::Until([] { return !Screens().IsTransitioning(); });
        Screens().PushScreen("ResultPopupScreen");
        co_await engine::Seconds(SHOWN);
        Finish();
    }
    static const bool g_described;
};
const bool ShowMissionEndMessage::g_described = Describe<ShowMissionEndMessage>("Match3.ShowMissionEndMessage");

// Dialogues. Each lasts until its script was heard or skipped.

class CutsceneAction : public GraphAction {
protected:
    static void Play(const std::string& script) { CutSceneScreen::Instance()->Init(script, {}); }
    virtual void OnPlayed() = 0;

private:
    void OnUpdate() override
    {
        if (CutSceneScreen::Instance()->IsPlaying()) return;
        OnPlayed();
        Finish();
    }
};

class ShowIntroCutscene : public CutsceneAction {
    void OnEnter() override
    {
        const std::string& script = MissionController::Instance()->IntroCutscene;
        if (script.empty()) return Finish();
        Play(script);
        Screens().ClearScreenStack("game");
        Screens().SetScreenStack({"CutSceneScreen"});
    }
    void OnPlayed() override
    {
        MissionController::Instance()->IntroCutscene.clear();
        Screens().ClearScreenStack();
        Screens().SetScreenStack({"AutoplayScreen"}, "game");
    }
    static const bool g_described;
};
const bool ShowIntroCutscene::g_described = Describe<ShowIntroCutscene>("Match3.ShowIntroCutscene");

class ShowOutroCutscene : public CutsceneAction {
    void OnEnter() override
    {
        const std::string& script = MissionController::Instance()->OutroCutscene;
        if (script.empty()) return Finish();
        Play(script);
        Screens().ClearScreenStack();
        Screens().PushScreen("CutSceneScreen");
    }
    void OnPlayed() override
    {
        MissionController::Instance()->OutroCutscene.clear();
        Screens().RemoveScreen("CutSceneScreen");
    }
    static const bool g_described;
};
const bool ShowOutroCutscene::g_described = Describe<ShowOutroCutscene>("Match3.ShowOutroCutscene");

class ShowCutscene : public CutsceneAction {
    std::string m_cutscene;
    bool m_requireIntroCutscene = false, m_requireOutroCutscene = false;

    void OnEnter() override
    {
        const MissionController& mission = *MissionController::Instance();
        const bool isLeftOut =
            (m_requireIntroCutscene && mission.IntroCutscene.empty()) || (m_requireOutroCutscene && mission.OutroCutscene.empty());
        if (m_cutscene.empty() || isLeftOut) return Finish();
        Play(m_cutscene);
        Screens().PushScreen("CutSceneScreen");
    }
    void OnPlayed() override { Screens().RemoveScreen("CutSceneScreen"); }
    static const bool g_described;
};
const bool ShowCutscene::g_described = Describe<ShowCutscene>("Match3.ShowCutscene")
                                           .Set<&ShowCutscene::m_cutscene>("script")
                                           .Set<&ShowCutscene::m_requireIntroCutscene>("needs_intro")
                                           .Set<&ShowCutscene::m_requireOutroCutscene>("needs_outro");

}
