#include "sound/MusicManager.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

using engine::AudioClip, engine::AudioSource, engine::Curve, engine::Ref, engine::Task, engine::World;

static double Now() { return World::Current().Time(); }

void MusicManager::Awake()
{
    SceneSingleton::Awake();
    m_random.Seed(World::Current().GetRandom().Next());
    if (std::ranges::find(m_transitions, m_defaultTransition, &Transition::m_id) == m_transitions.end()) {
        Debug::LogError("Music manager is missing a default transition, creating one");
        m_transitions.push_back({m_defaultTransition, Curve::Linear(0, 1, 2, 0), Curve::Linear(2, 0, 2.5f, 1)});
    }
    if (!m_musicSource) m_musicSource = Get<AudioSource>();
    if (!m_musicSource) return;
    for (const Ref<AudioSource>& source : m_musicSource->Owner().GetAll<AudioSource>())
        if (!m_altMusicSource && source != m_musicSource && source->Group() == m_musicSource->Group()) m_altMusicSource = source;
}

void MusicManager::Start()
{
    if (!m_startAlbum.empty()) PlayMusic(m_startAlbum);
}

const MusicManager::Album* MusicManager::FindAlbum(std::string_view id) const
{
    const auto found = std::ranges::find(m_albums, id, &Album::m_id);
    if (found != m_albums.end()) return &*found;
    Debug::LogError(fmt::format("COUNLDNT FIND ALBUM {}", id));
    return nullptr;
}

const MusicManager::Transition& MusicManager::FindTransition(std::string_view name) const
{
    const auto named = std::ranges::find(m_transitions, name, &Transition::m_id);
    return named != m_transitions.end() ? *named : *std::ranges::find(m_transitions, m_defaultTransition, &Transition::m_id);
}

bool MusicManager::IsPlaying(std::string_view albumId) const
{
    const bool isKnown = std::ranges::find(m_albums, albumId, &Album::m_id) != m_albums.end();
    ZT::Assert::Test(isKnown, fmt::format("NO CLIP OF TYPE{}", albumId));
    return m_playingAlbum && m_playingAlbum->m_id == albumId && m_musicSource && m_musicSource->IsPlaying();
}

void MusicManager::PlayMusic(std::string_view albumId)
{
    if (IsPlaying(albumId)) return;
    EndTransition();
    StartTrack(albumId);
}

void MusicManager::TransitionMusic(std::string_view albumId, std::string_view transitionName, bool ignoreIfAlbumPlaying)
{
    if (ignoreIfAlbumPlaying && m_playingAlbum && m_playingAlbum->m_id == albumId) return;
    StopTasks();
    StartTask(CrossFade(std::string(albumId), std::string(transitionName)));
}

void MusicManager::StopMusic(std::string_view transitionName)
{
    EndTransition();
    StartTask(FadeOut(std::string(transitionName)));
}

void MusicManager::EndTransition()
{
    StopTasks();
    if (m_altMusicSource) m_altMusicSource->Stop(); // what was fading out
}

void MusicManager::StartTrack(std::string_view albumId)
{
    m_playingAlbum = FindAlbum(albumId);
    if (m_playingAlbum && m_musicSource) StartTask(PlayTracks(m_playingAlbum));
}

void MusicManager::SetMasterVolume(float volume)
{
    m_masterVolume = volume;
    if (m_playingAlbum && m_musicSource) m_musicSource->SetVolume(AlbumVolume());
}

std::string MusicManager::GetTrackName() const { return m_musicSource && m_musicSource->Clip() ? m_musicSource->Clip()->Name() : ""; }

int MusicManager::GetTrackIndex() const
{
    if (!m_playingAlbum) return -1;
    const auto& tracks = m_playingAlbum->m_tracks;
    const auto found = std::ranges::find(tracks, GetTrackName());
    return found != tracks.end() ? int(found - tracks.begin()) : -1;
}

std::shared_ptr<AudioClip> MusicManager::LoadTrack(const std::string& track)
{
    auto clip = engine::Assets::Load<AudioClip>("Music/" + track);
    ZT::Assert::Test(clip != nullptr, "Failed to load music clip " + track);
    return clip;
}

void MusicManager::PreloadNextTrack(std::string_view albumId)
{
    const Album* album = FindAlbum(albumId);
    if (!album || album->m_tracks.empty()) return;
    const std::string& track = album->m_tracks[size_t(m_random.Range(0, int(album->m_tracks.size())))];
    m_preloadedClip = LoadTrack(track);
    if (!m_preloadedClip) return;
    if (!m_preloadedClip->IsStreaming()) m_preloadedClip->LoadAudioData();
    m_preloadedTrackId = track;
}

void MusicManager::SkipTrack()
{
    if (!m_playingAlbum || m_playingAlbum->m_tracks.empty()) return;
    const auto& tracks = m_playingAlbum->m_tracks;
    m_preloadedTrackId = tracks[size_t(GetTrackIndex() + 1) % tracks.size()];
    m_preloadedClip = LoadTrack(m_preloadedTrackId);
    EndTransition();
    StartTask(PlayTracks(m_playingAlbum));
}

std::shared_ptr<AudioClip> MusicManager::NextClip(std::vector<std::string>& pool, const Album& album)
{
    if (m_preloadedClip)
        if (const auto ahead = std::ranges::find(pool, m_preloadedTrackId); ahead != pool.end()) {
            pool.erase(ahead);
            return std::exchange(m_preloadedClip, nullptr);
        }
    if (pool.empty()) pool = album.m_tracks;
    if (pool.empty()) return nullptr;
    const auto chosen = pool.begin() + m_random.Range(0, int(pool.size()));
    const std::string track = *chosen;
    pool.erase(chosen);
    return LoadTrack(track);
}

Task MusicManager::PlayTracks(const Album* album)
{
    std::vector<std::string> pool = album->m_tracks;
    if (pool.size() > 1 && m_musicSource->Clip()) // what has just played doesn't open the new round
        std::erase_if(pool, [now = GetTrackName()](const std::string& track) { return track.ends_with(now); });
    while (true) {
        if (const std::shared_ptr<AudioClip> clip = NextClip(pool, *album)) {
            m_musicSource->SetClip(clip);
            m_musicSource->SetVolume(AlbumVolume());
            m_musicSource->SetLooping(album->m_tracks.size() == 1);
            m_musicSource->Play();
            co_await engine::Until(
                [this, album, clip] { return !m_musicSource->IsPlaying() || m_playingAlbum != album || m_musicSource->Clip() != clip; });
            if (pool.empty()) pool = album->m_tracks;
        }
        co_await engine::NextFrame();
    }
}

Task MusicManager::FadeVolume(Curve curve, double start, float volume)
{
    for (float time = 0; time < curve.Length();) {
        time = float(Now() - start);
        if (m_musicSource) m_musicSource->SetVolume(curve.Evaluate(time) * volume);
        co_await engine::NextFrame();
    }
}

Task MusicManager::CrossFade(std::string albumId, std::string transitionName)
{
    const Transition transition = FindTransition(transitionName);
    const double start = Now();
    if (!m_altMusicSource) {
        if (m_playingAlbum) co_await FadeVolume(transition.m_out, start, HeardVolume());
        StartTrack(albumId);
        co_await FadeVolume(transition.m_in, start, AlbumVolume());
        co_return;
    }
    const float outgoing = HeardVolume();
    std::swap(m_musicSource, m_altMusicSource);
    StartTrack(albumId);
    const float longest = std::max(transition.m_out.Length(), transition.m_in.Length());
    for (float time = 0; time < longest;) {
        time = float(Now() - start);
        m_altMusicSource->SetVolume(transition.m_out.Evaluate(time) * outgoing);
        m_musicSource->SetVolume(transition.m_in.Evaluate(time) * AlbumVolume());
        co_await engine::NextFrame();
    }
    if (m_altMusicSource->Volume() == 0) m_altMusicSource->Stop();
}

Task MusicManager::FadeOut(std::string transitionName)
{
    co_await FadeVolume(FindTransition(transitionName).m_out, Now(), HeardVolume());
    if (m_musicSource) m_musicSource->Stop();
    m_playingAlbum = nullptr;
}

const bool MusicManager::Album::g_described =
    engine::Describe<Album>("MusicManager.Album").Set<&Album::m_id>("id").Set<&Album::m_tracks>("tracks").Set<&Album::m_volume>("volume");
const bool MusicManager::Transition::g_described = engine::Describe<Transition>("MusicManager.Transition")
                                                       .Set<&Transition::m_id>("id")
                                                       .Set<&Transition::m_out>("out")
                                                       .Set<&Transition::m_in>("in");
const bool MusicManager::g_described = engine::Describe<MusicManager>("MusicManager")
                                           .Set<&MusicManager::m_musicSource>("source")
                                           .Set<&MusicManager::m_startAlbum>("start_album")
                                           .Set<&MusicManager::m_albums>("album")
                                           .Set<&MusicManager::m_masterVolume>("volume")
                                           .Set<&MusicManager::m_transitions>("transition")
                                           .Set<&MusicManager::m_defaultTransition>("default_transition");
