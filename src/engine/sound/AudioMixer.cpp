/*
 * Turns volumes in decibels into one factor for a group. Gain multiplies three parts at each step
 * up the parents: what the program set, the snapshot blend and the way given to heavy sounds. The
 * latter two are worked out from the unscaled clock whenever they are asked for, so nothing has to
 * be updated each frame.
 */
#include "engine/sound/AudioMixer.h"
#include "engine/content/Documents.h"
#include "engine/core/World.h"

namespace engine {

AudioMixer& AudioMixer::Main()
{
    static const WorldLocal<std::shared_ptr<AudioMixer>> g_main;
    std::shared_ptr<AudioMixer>& main = *g_main;
    if (!main) main = Assets::Load<AudioMixer>("Main");
    // An empty mixer finds no group, so Gain gives 1 for every name.
    if (!main) main = std::make_shared<AudioMixer>();
    return *main;
}

int AudioMixer::Find(std::string_view group) const
{
    const auto found = std::ranges::find(m_groups, group, &Group::m_name);
    return found == m_groups.end() ? -1 : int(found - m_groups.begin());
}

bool AudioMixer::SetFloat(std::string_view name, float decibels)
{
    const auto group = std::ranges::find(m_groups, name, &Group::m_volumeName);
    if (group == m_groups.end()) return false;
    group->m_volume = decibels;
    return true;
}

float AudioMixer::GetFloat(std::string_view name) const
{
    const auto group = std::ranges::find(m_groups, name, &Group::m_volumeName);
    return group == m_groups.end() ? 0 : group->m_volume;
}

const AudioMixerSnapshot* AudioMixer::FindSnapshot(std::string_view name) const
{
    const auto found = std::ranges::find(m_snapshots, name, &AudioMixerSnapshot::m_name);
    return found == m_snapshots.end() ? nullptr : &*found;
}

void AudioMixer::TransitionToSnapshots(std::span<const AudioMixerSnapshot* const> snapshots, std::span<const float> weights, float seconds)
{
    float sum = 0;
    for (const float weight : weights) sum += weight;
    if (sum <= 0) return;
    // Must come before m_to and the start time change, as BlendedAt reads both. A blend broken off
    // halfway thus goes on from where it is, without a jump.
    for (Group& group : m_groups) group.m_from = BlendedAt(group);
    for (size_t i = 0; i < m_groups.size(); ++i) {
        m_groups[i].m_to = 0;
        // A weighted mean in decibels: -80 with weight 1 and 0 with weight 3 give -20. Snapshots
        // need a value for each group of this mixer.
        for (size_t s = 0; s < snapshots.size() && s < weights.size(); ++s)
            m_groups[i].m_to += snapshots[s]->m_decibels[i] * weights[s] / sum;
    }
    m_blendStart = World::Current().GetClock().UnscaledTime();
    m_blendSeconds = seconds;
}

float AudioMixer::BlendedAt(const Group& group) const
{
    const auto passed = float(World::Current().GetClock().UnscaledTime() - m_blendStart);
    // Without a duration the target holds at once, and nothing is divided by 0.
    return m_blendSeconds > 0 && passed < m_blendSeconds ? group.m_from + (group.m_to - group.m_from) * passed / m_blendSeconds
                                                         : group.m_to;
}

void AudioMixer::GiveWay(float share)
{
    // A lighter sound doesn't cut short the way still given to a heavier one; an equal or heavier
    // one starts the time anew.
    if (share < WayGiven()) return;
    m_heavyStart = World::Current().GetClock().UnscaledTime();
    m_heavyShare = share;
}

float AudioMixer::WayGiven() const
{
    constexpr float HELD = 0.12f, BACK = 0.35f; // seconds
    const auto passed = float(World::Current().GetClock().UnscaledTime() - m_heavyStart);
    // Full for 0.12 seconds, then falling evenly: after 0.295 seconds half the share is left,
    // after 0.47 nothing.
    return m_heavyShare * std::clamp(1 - (passed - HELD) / BACK, 0.0f, 1.0f);
}

float AudioMixer::Gain(std::string_view name) const
{
    constexpr float SILENCE = -80;
    float gain = 1;
    // Ends because a parent always stands before its children in the list. An unknown name skips
    // the loop and gives 1.
    for (int i = Find(name); i >= 0; i = m_groups[size_t(i)].m_parent)
        for (const float decibels :
             {m_groups[size_t(i)].m_volume, BlendedAt(m_groups[size_t(i)]), -m_groups[size_t(i)].m_givesWay * WayGiven()})
            gain *= decibels <= SILENCE ? 0 : std::pow(10.0f, decibels / 20);
    return gain;
}

std::shared_ptr<AudioMixer> AudioMixer::FromFile(const std::string& file)
{
    const ElementScope scope = Documents::Open(file);
    auto mixer = std::make_shared<AudioMixer>();
    const auto find = [&](const Element& element, std::string_view attribute) {
        const int group = mixer->Find(element.NeededText(attribute));
        if (group < 0) element.Fail("no group " + element.Text(attribute) + " stands above");
        return group;
    };
    for (const Element& one : Element::Root(scope).Children()) {
        if (one.Name() == "group") {
            // Looked up before the group itself is added, so that it can't be its own parent.
            const int parent = one.Find("parent") ? find(one, "parent") : -1;
            mixer->m_groups.push_back({.m_name = one.NeededText("name"),
                                       .m_volumeName = one.Text("volume"),
                                       .m_parent = parent,
                                       .m_givesWay = one.Find("gives_way") ? float(one.Number("gives_way")) : 0});
        } else if (one.Name() == "snapshot") {
            AudioMixerSnapshot& snapshot = mixer->m_snapshots.emplace_back(one.NeededText("name"));
            snapshot.m_decibels.resize(mixer->m_groups.size());
            for (const Element& set : one.Children()) snapshot.m_decibels[size_t(find(set, "group"))] = float(set.Number("decibels"));
        } else {
            one.Fail("a mixer has groups and, behind them, snapshots");
        }
    }
    // Groups may still follow a snapshot; they get 0 decibels in it, and every list is as long as
    // TransitionToSnapshots needs.
    for (AudioMixerSnapshot& snapshot : mixer->m_snapshots) snapshot.m_decibels.resize(mixer->m_groups.size());
    return mixer;
}

const bool AudioMixer::g_kind = Assets::AddKind<AudioMixer>({{"", "sounds/", {".xml"}}}, &AudioMixer::FromFile);

}
