/*
 * Splits video playback into an interface that a playback backend implements and a scene component
 * that holds a share in one and forwards to it. Game code talks to the component: it sets a player
 * and a target, registers its callbacks and then calls Play. Controls tolerate a missing player,
 * whereas the inline queries and callback setters go through a check that throws.
 */
#pragma once
// Shows a video on a raw image, by whatever player it is given.
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/pointer/Handlers.h"

namespace engine {
// A declaration is enough here, since shared_ptr can hold a type that isn't complete yet.
class Texture;
}

class IMediaPlayer {
public:
    // Lets an implementation be destroyed through this interface.
    virtual ~IMediaPlayer() = default;
    virtual bool IsPlaying() const = 0;
    virtual int64_t LengthInSeconds() const = 0;
    virtual void RenderTarget(engine::Ref<engine::SceneObject> target) = 0;
    virtual engine::Ref<engine::SceneObject> RenderTarget() const = 0;
    // The three playback callbacks are each set and read back as one action, unlike the time and
    // error handlers below, which are added and removed.
    virtual void OnPlaybackComplete(engine::Action<> callback) = 0;
    virtual engine::Action<> OnPlaybackComplete() const = 0;
    virtual void OnPlaybackStopped(engine::Action<> callback) = 0;
    virtual engine::Action<> OnPlaybackStopped() const = 0;
    virtual void OnPlaybackPaused(engine::Action<> callback) = 0;
    virtual engine::Action<> OnPlaybackPaused() const = 0;
    virtual void Play(const std::string& path, bool loop, bool muteAudio) = 0;
    virtual void Resume() = 0;
    virtual void Stop() = 0;
    virtual void Pause() = 0;
    virtual void SetVolume(float value_01) = 0;
    virtual void AddTimeChangedEventHandler(engine::Action<int64_t> handler) = 0;
    virtual void RemoveTimeChangedEventHandler(const engine::Action<int64_t>& handler) = 0;
    virtual void AddErrorEventHandler(engine::Action<> handler) = 0;
    virtual void RemoveErrorEventHandler(const engine::Action<>& handler) = 0;
};

class OrvaneMediaPlayer : public engine::Component, public engine::IPointerClickHandler {
public:
    // Not among the described settings, so code has to assign it; shared, so others may keep the
    // player alive.
    std::shared_ptr<IMediaPlayer> mediaPlayer;
    engine::Ref<engine::SceneObject> renderTarget;
    std::shared_ptr<engine::Texture> bufferImage; // what the player draws into
    engine::Action<> OnPlaybackRegionClicked;

    void Play(const std::string& path, bool loop, bool muteAudio);
    void Resume();
    void Stop();
    void Pause();
    void SetVolume(float value_01);
    void AddTimeChangedEventHandler(engine::Action<int64_t> handler);
    void RemoveTimeChangedEventHandler(const engine::Action<int64_t>& handler);
    void AddErrorEventHandler(engine::Action<> handler);
    void RemoveErrorEventHandler(const engine::Action<>& handler);

    // These need a player; without one they throw.
    bool IsPlaying() const { return Player().IsPlaying(); }
    int64_t LengthInSeconds() const { return Player().LengthInSeconds(); }
    void OnPlaybackComplete(engine::Action<> callback) { Player().OnPlaybackComplete(std::move(callback)); }
    void OnPlaybackStopped(engine::Action<> callback) { Player().OnPlaybackStopped(std::move(callback)); }
    void OnPlaybackPaused(engine::Action<> callback) { Player().OnPlaybackPaused(std::move(callback)); }

    void OnPointerClick(engine::PointerEventData& data) override;

private:
    // Throws std::logic_error when mediaPlayer is null, so callers can use the reference without a
    // test of their own.
    IMediaPlayer& Player() const;
    static const bool g_described;
};
