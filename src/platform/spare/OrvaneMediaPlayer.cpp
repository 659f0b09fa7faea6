/*
 * Passes playback calls on to the player object that was assigned, and turns a click on the
 * component into its region-clicked action. Play first puts the buffer image on the target and
 * hands the target to the player. Without a player, the controls and handler calls do nothing,
 * while Play throws once it has a target.
 */
#include "platform/spare/OrvaneMediaPlayer.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/RawImage.h"

IMediaPlayer& OrvaneMediaPlayer::Player() const
{
    if (!mediaPlayer) throw std::logic_error("OrvaneMediaPlayer has no player");
    return *mediaPlayer;
}

void OrvaneMediaPlayer::Play(const std::string& path, bool loop, bool muteAudio)
{
    // Tested before the player: with no target, Play returns quietly even when there is no player
    // either.
    if (!renderTarget) return;
    if (const auto image = renderTarget->Get<engine::RawImage>()) image->SetTexture(bufferImage);
    // The target is handed over again on each Play, so a changed renderTarget takes effect with
    // the next video.
    Player().RenderTarget(renderTarget);
    Player().Play(path, loop, muteAudio);
}

void OrvaneMediaPlayer::Resume()
{
    if (mediaPlayer) mediaPlayer->Resume();
}
void OrvaneMediaPlayer::Stop()
{
    if (mediaPlayer) mediaPlayer->Stop();
}
void OrvaneMediaPlayer::Pause()
{
    if (mediaPlayer) mediaPlayer->Pause();
}
void OrvaneMediaPlayer::SetVolume(float value_01)
{
    if (mediaPlayer) mediaPlayer->SetVolume(value_01);
}
void OrvaneMediaPlayer::AddTimeChangedEventHandler(engine::Action<int64_t> handler)
{
    if (mediaPlayer) mediaPlayer->AddTimeChangedEventHandler(std::move(handler));
}
void OrvaneMediaPlayer::RemoveTimeChangedEventHandler(const engine::Action<int64_t>& handler)
{
    if (mediaPlayer) mediaPlayer->RemoveTimeChangedEventHandler(handler);
}
void OrvaneMediaPlayer::AddErrorEventHandler(engine::Action<> handler)
{
    if (mediaPlayer) mediaPlayer->AddErrorEventHandler(std::move(handler));
}
void OrvaneMediaPlayer::RemoveErrorEventHandler(const engine::Action<>& handler)
{
    if (mediaPlayer) mediaPlayer->RemoveErrorEventHandler(handler);
}

void OrvaneMediaPlayer::OnPointerClick(engine::PointerEventData&) { OnPlaybackRegionClicked(); }

const bool OrvaneMediaPlayer::g_described = engine::Describe<OrvaneMediaPlayer>("OrvaneMediaPlayer")
                                                .Set<&OrvaneMediaPlayer::renderTarget>("render_target")
                                                .Set<&OrvaneMediaPlayer::bufferImage>("buffer_image");
