#include "mission/screens/CutSceneScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Debug.h"
#include "sound/AudioMixerManager.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

using engine::Task;

static void TransitionSound(const char* snapshot)
{
    if (const auto mixer = AudioMixerManager::Instance()) mixer->TransitionToSnapshot(snapshot, 1);
}

void CutSceneScreen::Init(const std::string& scriptName, engine::Action<> callback)
{
    m_callback = std::move(callback);
    m_lineIndex = 0;
    m_script = FindRow(CutSceneParams::Instance()->m_scripts, &CutSceneParams::Script::m_name, scriptName);
    if (!m_script) {
        Debug::LogErrorCat("Failed to find cutscene script: ", scriptName);
        m_script = std::make_shared<CutSceneParams::Script>();
    }
    m_dd->SetVariable("is_fullscreen", m_script->m_fullscreen);
    m_dd->SetVariable("listener", "no_character");
    ShowNextLine();
}

void CutSceneScreen::ShowNextLine()
{
    Stop(m_showing);
    if (IsPlaying())
        StartTask(m_showing, ShowLine(Line()));
    else
        End();
}

// Whoever is called may begin the next script.
void CutSceneScreen::End() { std::exchange(m_callback, {})(); }

Task CutSceneScreen::ShowLine(ScriptLine line)
{
    const bool hasBackground = !line.m_background.empty();
    m_dd->SetVariable("background", line.m_background);
    m_dd->SetVariable("show_background", hasBackground);
    TransitionSound(hasBackground ? "cutscene" : "default");
    if (line.m_delay != 0) {
        m_dd->SetVariable("show_ui", false);
        co_await engine::Seconds(line.m_delay);
    }
    const std::string before = m_dd->GetString("character", "no_character");
    if (m_lineIndex > 0 && m_dd->GetString("character_name") != line.m_character) m_dd->SetVariable("listener", before);
    m_dd->SetVariable("character", line.CharacterVisual());
    m_dd->SetVariable("character_name", line.m_character);
    m_dd->SetVariable("dialogue", line.m_dialogue);
    m_dd->SetVariable("next_button_state", line.m_altNextButton);
    m_dd->SetVariable("show_ui", true);
}

void CutSceneScreen::OnNextClicked()
{
    constexpr double UNTIL_SEEN = 0.4; // seconds: the first tap may have been meant for what was there before
    if (!IsPlaying()) return;          // pressed again while the screen leaves
    if (m_lineIndex == 0 && engine::World::Current().GetClock().RealTime() < m_arrival + UNTIL_SEEN) return;
    ++m_lineIndex;
    ShowNextLine();
}

void CutSceneScreen::OnSkipClicked()
{
    if (!IsPlaying()) return;
    Stop(m_showing);
    m_lineIndex = m_script->m_lines.size();
    End();
}

// Nobody stands there before the screen can be seen.
Task CutSceneScreen::BringCharacter()
{
    m_dd->SetVariable("character", "no_character");
    const auto isHidden = [] {
        const auto screens = ZT::FEScreenManager::Instance();
        return screens->IsScreenOnStack("LoadingScreen", true) || screens->IsTransitioning();
    };
    co_await engine::Until([=] { return !isHidden(); });
    m_arrival = engine::World::Current().GetClock().RealTime();
    if (IsPlaying()) m_dd->SetVariable("character", Line().CharacterVisual());
    co_await MakeWayForNotices();
}

// The press that ends one would skip a line.
Task CutSceneScreen::MakeWayForNotices()
{
    while (IsPlaying()) {
        co_await engine::Until([this] { return engine::Notice::IsShown() || !IsPlaying(); });
        if (!IsPlaying()) co_return;
        Stop(m_showing);
        m_dd->SetVariable("show_ui", false);
        co_await engine::Until([] { return !engine::Notice::IsShown(); });
        if (IsPlaying()) ShowNextLine();
    }
}

void CutSceneScreen::OnTransitionOutStarted() { TransitionSound("default"); }

const bool CutSceneScreen::g_described = engine::Describe<CutSceneScreen>("CutSceneScreen")
                                             .On<&CutSceneScreen::OnNextClicked>("OnNextClicked")
                                             .On<&CutSceneScreen::OnSkipClicked>("OnSkipClicked")
                                             .On<&CutSceneScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&CutSceneScreen::OnTransitionOutStarted>("OnTransitionOutStarted");
