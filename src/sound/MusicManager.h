#pragma once
// Plays the music, album by album: its tracks follow each other in random order, and albums change at once or through a transition. With a
// second source of the same mixer group on its object the one fades out while the next fades in.
//
//     <MusicManager> <album id="mission" tracks="mission" volume="0.8"/> <transition id="default" out="linear 0:1 1:0" in="linear 0.5:0 1.5:1"/>
#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "engine/sound/AudioSource.h"
#include "foundation/scene/SceneSingleton.h"
#include <vector>

class MusicManager : public ZT::SceneSingleton<MusicManager> {
public:
    struct Album {
        std::string m_id;
        std::vector<std::string> m_tracks; // below "Music/"
        float m_volume = 1;
        static const bool g_described;
    };
    struct Transition { // factors of the volume, by the seconds since its start
        std::string m_id;
        engine::Curve m_out, m_in;
        static const bool g_described;
    };

    void PlayMusic(std::string_view albumId); // at once; nothing when it plays already
    void TransitionMusic(std::string_view albumId, std::string_view transitionName, bool ignoreIfAlbumPlaying);
    void StopMusic(std::string_view transitionName);
    bool IsPlaying(std::string_view albumId) const;
    const Album* FindAlbum(std::string_view id) const; // a missing one is logged
    void StartTrack(std::string_view albumId);
    void SetMasterVolume(float volume);
    std::string GetAlbumName() const { return m_playingAlbum ? m_playingAlbum->m_id : ""; }
    std::string GetTrackName() const;
    int GetTrackIndex() const; // in the playing album; -1 when it has no such track
    void PreloadNextTrack(std::string_view albumId);
    void SkipTrack();

    void Awake() override;
    void Start() override;

private:
    engine::Task PlayTracks(const Album* album);
    engine::Task FadeVolume(engine::Curve curve, double start, float volume);
    engine::Task CrossFade(std::string albumId, std::string transitionName);
    engine::Task FadeOut(std::string transitionName);
    void EndTransition();
    const Transition& FindTransition(std::string_view name) const;
    std::shared_ptr<engine::AudioClip> NextClip(std::vector<std::string>& pool, const Album& album);
    static std::shared_ptr<engine::AudioClip> LoadTrack(const std::string& track);
    float HeardVolume() const { return m_musicSource ? m_musicSource->Volume() : 0; } // less than the album's within a transition
    float AlbumVolume() const { return m_masterVolume * (m_playingAlbum ? m_playingAlbum->m_volume : 0); }

    engine::Ref<engine::AudioSource> m_musicSource, m_altMusicSource;
    std::string m_startAlbum;
    std::vector<Album> m_albums;
    const Album* m_playingAlbum = nullptr; // of m_albums
    float m_masterVolume = 1;
    std::vector<Transition> m_transitions;
    std::string m_defaultTransition = "default";
    std::shared_ptr<engine::AudioClip> m_preloadedClip;
    std::string m_preloadedTrackId;
    engine::Random m_random; // apart from the game's own, whose numbers must not depend on what is heard
    static const bool g_described;
};
