#include "sound/PlaySoundComponents.h"
#include "engine/core/Describe.h"
#include "sound/SoundManager2D.h"

using engine::Describe;

static void Play(const std::string& soundId, bool enableRumble = true)
{
    if (const auto manager = SoundManager2D::Instance()) manager->PlaySound(soundId, enableRumble);
}

void PlaySoundOnClick::OnPointerClick(engine::PointerEventData&) { ::Play(m_soundId, m_enableRumble); }

void PlaySoundOnEnable::OnEnable() { StartTask(PlayLater()); }

engine::Task PlaySoundOnEnable::PlayLater()
{
    // What is only woken for a moment, as a screen while it is loaded, stays silent.
    m_delay > 0 ? co_await engine::Seconds(m_delay) : co_await engine::EndOfFrame();
    Play();
}

void PlaySoundOnEnable::Play()
{
    const auto manager = SoundManager2D::Instance();
    if (!manager) return;
    const auto source = m_clip ? manager->PlaySound(m_clip, m_soundId) : manager->PlaySound(m_soundId, true);
    if (!source || !m_loop) return;
    source->SetLooping(true);
    m_source = source;
}

void PlaySoundOnEnable::OnDisable()
{
    if (m_source) m_source->Stop();
    m_source = {};
}

void PlaySoundOnHover::OnHover(bool on)
{
    if (on == m_onHoverIn) ::Play(m_soundId);
}

void PlaySoundOnPlay::OnPlay() { ::Play(m_soundId); }

engine::Task PlaySoundOnTransitionIn::OnTransitionInStarted()
{
    if (m_delay > 0) co_await engine::Seconds(m_delay);
    ::Play(m_soundId);
}

engine::Task PlaySoundOnTransitionOut::OnTransitionOutStarted()
{
    if (m_delay > 0) co_await engine::Seconds(m_delay);
    ::Play(m_soundId);
}

const bool PlaySoundOnClick::g_described = Describe<PlaySoundOnClick>("PlaySoundOnClick")
                                               .Set<&PlaySoundOnClick::m_soundId>("sound")
                                               .Set<&PlaySoundOnClick::m_enableRumble>("rumble");
const bool PlaySoundOnEnable::g_described = Describe<PlaySoundOnEnable>("PlaySoundOnEnable")
                                                .Set<&PlaySoundOnEnable::m_soundId>("sound")
                                                .Set<&PlaySoundOnEnable::m_clip>("clip")
                                                .Set<&PlaySoundOnEnable::m_delay>("delay")
                                                .Set<&PlaySoundOnEnable::m_loop>("loop");
const bool PlaySoundOnHover::g_described = Describe<PlaySoundOnHover>("PlaySoundOnHover")
                                               .Set<&PlaySoundOnHover::m_soundId>("sound")
                                               .Set<&PlaySoundOnHover::m_onHoverIn>("on_hover_in")
                                               .On<&PlaySoundOnHover::OnHover>("OnHover");
const bool PlaySoundOnPlay::g_described =
    Describe<PlaySoundOnPlay>("PlaySoundOnPlay").Set<&PlaySoundOnPlay::m_soundId>("sound").On<&PlaySoundOnPlay::OnPlay>("OnPlay");
const bool PlaySoundOnTransitionIn::g_described = Describe<PlaySoundOnTransitionIn>("PlaySoundOnTransitionIn")
                                                      .Set<&PlaySoundOnTransitionIn::m_soundId>("sound")
                                                      .Set<&PlaySoundOnTransitionIn::m_delay>("delay")
                                                      .On<&PlaySoundOnTransitionIn::OnTransitionInStarted>("OnTransitionInStarted");
const bool PlaySoundOnTransitionOut::g_described = Describe<PlaySoundOnTransitionOut>("PlaySoundOnTransitionOut")
                                                       .Set<&PlaySoundOnTransitionOut::m_soundId>("sound")
                                                       .Set<&PlaySoundOnTransitionOut::m_delay>("delay")
                                                       .On<&PlaySoundOnTransitionOut::OnTransitionOutStarted>("OnTransitionOutStarted");
