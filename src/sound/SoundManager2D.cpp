#include "sound/SoundManager2D.h"
#include "engine/core/Describe.h"
#include "engine/sound/AudioMixer.h"
#include "engine/ui/widgets/Button.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/scene/AnimationEvents.h"

using engine::AudioClip, engine::AudioSource, engine::Ref, engine::World;

bool SoundManager2D::Sound::CheckDebouce()
{
    const double now = World::Current().GetClock().UnscaledTime();
    if (m_debounceTime > 0 && now - m_lastPlayTime < double(m_debounceTime)) return false;
    m_lastPlayTime = now;
    return true;
}

void SoundManager2D::Awake()
{
    SceneSingleton::Awake();
    m_sources = Owner().GetAll<AudioSource>();
    for (const Ref<AudioSource>& source : m_sources) {
        source->m_bypassEffects = source->m_bypassListenerEffects = source->m_bypassReverbZones = false;
        source->SetPriority(0);
        source->SetSpatialBlend(0);
    }
    IndexSounds();
    const auto play = [self = Ref<SoundManager2D>(this)](const std::string& soundId) {
        if (self) self->PlaySound(soundId);
    };
    ZT::AnimationEventSoundPlayer::SetPlayer(play);
    engine::Button::SetSoundPlayer(play);
}

void SoundManager2D::IndexSounds()
{
    m_idToSound.clear();
    for (SoundGroup& group : m_groups)
        for (Sound& sound : group.m_sounds) {
            sound.m_mixerGroup = group.m_mixerGroup;
            sound.m_bypassReverbZones |= group.m_bypassReverbZones;
            sound.m_bypassEffects |= group.m_bypassEffects;
            m_idToSound[sound.m_id] = &sound;
        }
}

SoundManager2D::Sound* SoundManager2D::Find(std::string_view soundId) const
{
    const auto found = m_idToSound.find(soundId);
    if (found != m_idToSound.end()) return found->second;
    Debug::LogError(fmt::format("Sound not found {}", soundId));
    return nullptr;
}

Ref<AudioSource> SoundManager2D::PlaySound(std::string_view soundId, bool)
{
    Sound* sound = Find(soundId);
    if (!sound || sound->m_clips.empty() || !sound->CheckDebouce()) return {};
    // Never the last one, which has played before: so none plays twice in a row.
    auto& clips = sound->m_clips;
    const int chosen = m_random.Range(0, int(clips.size()) - 1);
    std::rotate(clips.begin() + chosen, clips.begin() + chosen + 1, clips.end());
    return Play(*sound, clips.back());
}

Ref<AudioSource> SoundManager2D::PlaySound(const std::shared_ptr<AudioClip>& clip, std::string_view soundId)
{
    Sound* sound = Find(soundId);
    return sound && sound->CheckDebouce() ? Play(*sound, clip) : nullptr;
}

Ref<AudioSource> SoundManager2D::Play(const Sound& sound, std::shared_ptr<AudioClip> clip)
{
    if (m_sources.empty()) return {};
    AudioSource& source = FindFreeSource();
    source.SetClip(std::move(clip));
    source.SetGroup(sound.m_mixerGroup);
    source.m_bypassReverbZones = sound.m_bypassReverbZones;
    source.m_bypassEffects = sound.m_bypassEffects;
    source.SetVolume(sound.m_volume);
    source.SetPitch(m_random.Range(sound.m_minPitch, sound.m_maxPitch));
    source.SetLooping(false);
    source.Play();
    if (sound.m_weight > 0) engine::AudioMixer::Main().GiveWay(sound.m_weight);
    return &source;
}

AudioSource& SoundManager2D::FindFreeSource()
{
    AudioSource *oldest = nullptr, *oldestLooping = nullptr;
    for (const Ref<AudioSource>& source : m_sources) {
        if (!source->IsPlaying()) return *source;
        AudioSource*& older = source->IsLooping() ? oldestLooping : oldest;
        if (!older || source->Time() > older->Time()) older = source;
    }
    if (oldest) return *oldest;
    Debug::LogError("Out of audio sources");
    return *oldestLooping;
}

static bool PlaysOne(const AudioSource& source, const SoundManager2D::Sound& sound)
{
    return source.IsPlaying() && std::ranges::find(sound.m_clips, source.Clip()) != sound.m_clips.end();
}

void SoundManager2D::StopSound(std::string_view soundId)
{
    const auto found = m_idToSound.find(soundId);
    if (found == m_idToSound.end()) return;
    for (const Ref<AudioSource>& source : m_sources)
        if (PlaysOne(*source, *found->second)) source->Stop();
}

bool SoundManager2D::IsPlaying(std::string_view soundId) const
{
    const auto found = m_idToSound.find(soundId);
    return found != m_idToSound.end() &&
           std::ranges::any_of(m_sources, [&](const Ref<AudioSource>& source) { return PlaysOne(*source, *found->second); });
}

void SoundManager2D::AssertSoundExist(std::string_view soundId, const engine::SceneObject* parant) const
{
    ZT::Assert::Test(DoesSoundExist(soundId), fmt::format("Sound doesn't exist {}", soundId), parant);
}

void SoundManager2D::ClearEmptyIds()
{
    for (SoundGroup& group : m_groups) std::erase_if(group.m_sounds, [](const Sound& sound) { return sound.m_id.empty(); });
    IndexSounds();
}

void SoundManager2D::ClearNullClips()
{
    for (SoundGroup& group : m_groups)
        for (Sound& sound : group.m_sounds) std::erase(sound.m_clips, nullptr);
}

const bool SoundManager2D::Sound::g_described = engine::Describe<Sound>("SoundManager2D.Sound")
                                                    .Set<&Sound::m_id>("id")
                                                    .Set<&Sound::m_clips>("clips")
                                                    .Set<&Sound::m_volume>("volume")
                                                    .Set<&Sound::m_minPitch>("min_pitch")
                                                    .Set<&Sound::m_maxPitch>("max_pitch")
                                                    .Set<&Sound::m_debounceTime>("debounce")
                                                    .Set<&Sound::m_weight>("weight")
                                                    .Set<&Sound::m_smallMotor>("small_motor")
                                                    .Set<&Sound::m_largeMotor>("large_motor")
                                                    .Set<&Sound::m_rumbleTime>("rumble_time")
                                                    .Set<&Sound::m_bypassReverbZones>("bypass_reverb")
                                                    .Set<&Sound::m_bypassEffects>("bypass_effects");
const bool SoundManager2D::SoundGroup::g_described = engine::Describe<SoundGroup>("SoundManager2D.SoundGroup")
                                                         .Set<&SoundGroup::m_id>("id")
                                                         .Set<&SoundGroup::m_mixerGroup>("mixer")
                                                         .Set<&SoundGroup::m_bypassReverbZones>("bypass_reverb")
                                                         .Set<&SoundGroup::m_bypassEffects>("bypass_effects")
                                                         .Set<&SoundGroup::m_sounds>("sound");
const bool SoundManager2D::g_described = engine::Describe<SoundManager2D>("SoundManager2D").Set<&SoundManager2D::m_groups>("group");
