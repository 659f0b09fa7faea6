#include "mission/screens/CharacterPopupScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "gamedata/missions/CutSceneParams.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

static double Now() { return engine::World::Current().GetClock().RealTime(); }

void CharacterPopupScreen::Init(const std::string& message, bool clickToDismiss, int timeout, Callback callback)
{
    m_dd->SetVariable("dialogue", message);
    m_clickToDismiss = clickToDismiss;
    m_timeout = timeout == -1 ? -1 : Now() + timeout;
    m_callback = std::move(callback);
    ZT::FEScreenManager::Instance()->PushScreen(Name());
}

void CharacterPopupScreen::InitCutscene(const std::string& scriptName, bool clickToDismiss, int timeout, Callback callback)
{
    const auto script = FindRow(CutSceneParams::Instance()->m_scripts, &CutSceneParams::Script::m_name, scriptName);
    if (!script || script->m_lines.empty()) return Debug::LogErrorFormat("No line in cut scene {}", scriptName);
    Init(script->m_lines.front().m_dialogue, clickToDismiss, timeout, std::move(callback));
}

void CharacterPopupScreen::OnUpdateCurrent()
{
    if (m_timeout != -1 && Now() > m_timeout) Dismiss();
}

void CharacterPopupScreen::Dismiss()
{
    m_clickToDismiss = false;
    m_timeout = -1;
    ZT::FEScreenManager::Instance()->RemoveScreen(Name());
    std::exchange(m_callback, {})(); // which may show the next line
}

void CharacterPopupScreen::OnTap()
{
    if (m_clickToDismiss) Dismiss();
}

const bool CharacterPopupScreen::g_described = engine::Describe<CharacterPopupScreen>("CharacterPopupScreen")
                                                   .On<&CharacterPopupScreen::OnUpdateCurrent>("OnUpdateCurrent")
                                                   .On<&CharacterPopupScreen::OnTap>("OnTap")
                                                   .On<&CharacterPopupScreen::Dismiss>("Dismiss");
