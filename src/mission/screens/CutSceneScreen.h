#pragma once
// Plays a dialogue of the cut-scene table, line by line: who speaks, where, and what. Whoever starts one shows the screen as well:
//
//     CutSceneScreen::Instance()->Init("docks_5_intro", {});
//     ZT::FEScreenManager::Instance()->PushScreen("CutSceneScreen");
#include "engine/core/Event.h"
#include "gamedata/missions/CutSceneParams.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>
#include <string>

class CutSceneScreen : public ZT::SingletonFEScreen<CutSceneScreen> {
public:
    void Init(const std::string& scriptName, engine::Action<> callback); // called back when it was heard to the end or skipped
    bool IsPlaying() const { return m_script && m_lineIndex < m_script->m_lines.size(); }
    std::string CurrentCutScene() const { return m_script ? m_script->m_name : ""; }
    bool CurrentLineHasBackground() const { return IsPlaying() && !Line().m_background.empty(); }

    void OnNextClicked();
    void OnSkipClicked();

private:
    using ScriptLine = CutSceneParams::ScriptLine;
    const ScriptLine& Line() const { return m_script->m_lines[m_lineIndex]; }
    void ShowNextLine();
    void End();
    engine::Task ShowLine(ScriptLine line);
    engine::Task BringCharacter();
    engine::Task MakeWayForNotices();
    void OnTransitionInStarted() { StartTask(m_bringing, BringCharacter()); }
    void OnTransitionOutStarted();

    size_t m_lineIndex = 0;
    double m_arrival = 0; // of the screen
    std::shared_ptr<const CutSceneParams::Script> m_script;
    engine::Action<> m_callback;
    engine::TaskHandle m_showing, m_bringing;
    static const bool g_described;
};
