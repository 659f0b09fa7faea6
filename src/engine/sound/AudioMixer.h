#pragma once
// Groups of sounds with their volumes, and snapshots: whole settings that it blends to over time. What the player has set stays apart.
//
//     <mixer>
//       <group name="SFX" volume="SFXVolume"/>   (the name under which the program sets it, in decibels)
//       <group name="Engines" parent="SFX"/>
//       <group name="Music" gives_way="6"/>     (decibels by which it steps back for heavy sounds, so that they needn't be louder)
//       <snapshot name="no_sfx"> <set group="SFX" decibels="-80"/> </snapshot>
//     </mixer>
#include "engine/core/Asset.h"
#include <map>
#include <span>
#include <vector>

namespace engine {

struct AudioMixerSnapshot {
    std::string m_name;
    std::vector<float> m_decibels; // of each group
};

class AudioMixer : public Asset {
public:
    static AudioMixer& Main();                            // sounds/Main.xml; without such a file every group is at full volume
    bool SetFloat(std::string_view name, float decibels); // false when no group has such a volume
    float GetFloat(std::string_view name) const;
    const AudioMixerSnapshot* FindSnapshot(std::string_view name) const;
    void TransitionToSnapshots(std::span<const AudioMixerSnapshot* const> snapshots, std::span<const float> weights, float seconds);
    void GiveWay(float share);                // for a heavy sound that begins now: from 0 to 1 of what each group gives
    float Gain(std::string_view group) const; // as a factor, with all that lies above it

private:
    struct Group {
        std::string m_name, m_volumeName;
        int m_parent = -1;
        float m_volume = 0;         // in decibels, as set by the program
        float m_from = 0, m_to = 0; // of the snapshots
        float m_givesWay = 0;       // decibels
    };
    static std::shared_ptr<AudioMixer> FromFile(const std::string& file);
    int Find(std::string_view group) const;
    float BlendedAt(const Group& group) const;
    float WayGiven() const; // as a share
    std::vector<Group> m_groups;
    std::vector<AudioMixerSnapshot> m_snapshots;
    double m_blendStart = 0;
    float m_blendSeconds = 0;
    double m_heavyStart = 0; // the latest heavy sound
    float m_heavyShare = 0;
    static const bool g_kind;
};

}
