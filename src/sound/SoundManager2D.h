#pragma once
// Plays the game's sounds by their ids, the same loud wherever they happen. It stands on an object with the sources that it may use:
//
//     <SoundManager2D> <group id="battle" mixer="SFX"> <sound id="metal_hit" clips="metal_hit_1 metal_hit_2" debounce="0.05"/> </group>
#include "engine/core/Random.h"
#include "engine/sound/AudioSource.h"
#include "foundation/scene/SceneSingleton.h"
#include <unordered_map>
#include <vector>

class SoundManager2D : public ZT::SceneSingleton<SoundManager2D> {
public:
    struct Sound {
        std::string m_id; // of all groups, only one has it
        std::vector<std::shared_ptr<engine::AudioClip>> m_clips;
        float m_volume = 1, m_minPitch = 1, m_maxPitch = 1;
        float m_debounceTime = 0;                                   // seconds until it may play again
        float m_weight = 0;                                         // from 0 to 1: how far the music steps back for it
        float m_smallMotor = 0, m_largeMotor = 0, m_rumbleTime = 0; // kept for devices that can be felt
        bool m_bypassReverbZones = false, m_bypassEffects = false;
        double m_lastPlayTime = 0;
        std::string m_mixerGroup;

        bool CheckDebouce(); // whether it may play now, which then counts as played
        static const bool g_described;
    };
    struct SoundGroup {
        std::string m_id, m_mixerGroup;
        bool m_bypassReverbZones = false, m_bypassEffects = false;
        std::vector<Sound> m_sounds;
        static const bool g_described;
    };

    // The source that plays it; none when it may not play again yet, has no clips or is unknown.
    engine::Ref<engine::AudioSource> PlaySound(std::string_view soundId, bool enableRumble = false);
    engine::Ref<engine::AudioSource> PlaySound(const std::shared_ptr<engine::AudioClip>& clip,
                                               std::string_view soundId); // with its settings
    void StopSound(std::string_view soundId);
    bool IsPlaying(std::string_view soundId) const;
    bool DoesSoundExist(std::string_view soundId) const { return m_idToSound.contains(soundId); }
    void AssertSoundExist(std::string_view soundId, const engine::SceneObject* parant) const;
    void ClearEmptyIds();
    void ClearNullClips();

    void Awake() override;

private:
    Sound* Find(std::string_view soundId) const; // an unknown one is logged
    engine::AudioSource& FindFreeSource();
    engine::Ref<engine::AudioSource> Play(const Sound& sound, std::shared_ptr<engine::AudioClip> clip);
    void IndexSounds();

    std::vector<engine::Ref<engine::AudioSource>> m_sources;
    std::vector<SoundGroup> m_groups;
    std::unordered_map<std::string_view, Sound*> m_idToSound;
    engine::Random m_random; // apart from the game's own, whose numbers must not depend on what is heard
    static const bool g_described;
};
