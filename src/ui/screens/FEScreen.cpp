/*
 * Connects a screen's object to the manager: the screen registers itself at the start, and the
 * manager's calls become messages to the object. Going out is announced at once, but coming in
 * waits in a task until the manager allows it. Both directions stop running tasks first, so a
 * start that still waits can't be announced after the screen has turned back.
 */
#include "ui/screens/FEScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "ui/screens/FEScreenManager.h"

namespace ZT {

using engine::Ref;

bool FEScreen::IsLayerRequired(std::string_view layerName) const
{
    return std::ranges::find(m_activeLayers, layerName) != m_activeLayers.end();
}

void FEScreen::Start()
{
    const Ref<FEScreenManager> manager = FEScreenManager::Instance();
    if (!manager) return;
    manager->RegisterScreen(*this);
    for (const Ref<FELayer>& layer : Owner().GetAllBelow<FELayer>(true)) layer->Init();
}

void FEScreen::OnDestroy()
{
    // The manager may be gone before its screens.
    if (FEScreenManager::Instance()) FEScreenManager::Instance()->UnregisterScreen(*this);
}

void FEScreen::RemoveScreen() { FEScreenManager::Instance()->RemoveScreen(Name()); }

void FEScreen::SetFocus(bool focus)
{
    // A repeated value sends nothing. Handlers run before the flag changes, so HasFocus still
    // gives them the old answer.
    if (m_hasFocus == focus) return;
    Owner().Send(focus ? "OnFocus" : "OnUnfocus");
    m_hasFocus = focus;
}

void FEScreen::TransitionIn()
{
    StopTasks();
    StartTask(WaitToComeIn());
}

engine::Task FEScreen::WaitToComeIn()
{
    co_await engine::Until([] { return FEScreenManager::Instance()->MayTransitionIn(); });
    Owner().Send("OnTransitionInStarted");
}

void FEScreen::TransitionOut()
{
    StopTasks();
    m_visit.End();
    Owner().Send("OnTransitionOutStarted");
}

void FEScreen::TransitionInFinished() { Owner().Send("OnTransitionInFinished"); }
void FEScreen::TransitionOutFinished() { Owner().Send("OnTransitionOutFinished"); }
void FEScreen::UpdateCurrent() { Owner().Send("OnUpdateCurrent"); }

void FEScreen::BackButtonPressed()
{
    Owner().Send("OnBackButton");
    for (const std::string& name : m_activeLayers)
        if (const Ref<FELayer> layer = FEScreenManager::Instance()->FindLayer(name)) layer->Owner().Broadcast("OnBackButton");
}

const bool FEScreen::g_described =
    engine::Describe<FEScreen>("ZT.FEScreen").Set<&FEScreen::m_activeLayers>("layers").Set<&FEScreen::m_sharesFocus>("shares_focus");

}
