#pragma once
// Plays clips on its object. Each clip has a state with a name of its own, which can also be posed at any moment by hand.
//
//     <ClipPlayer clip="Car/idle" clips="Car/idle Car/attack" auto="true"/>
//     <ClipPlayer clip="UI/pop" delay="0.06"/>    shows the clip's first moment until then
#include "engine/core/Blocks.h"
#include "engine/motion/ClipRun.h"
#include "engine/motion/Moving.h"
#include <memory>
#include <span>

namespace engine {

class ClipPlayer;

class ClipState : public Object, public InBlocks {
public:
    ClipState(ClipPlayer& player, std::string name, std::shared_ptr<const Clip> clip);
    const std::string& Name() const { return m_name; }
    const Clip& GetClip() const { return m_run.GetClip(); }
    const std::shared_ptr<const Clip>& SharedClip() const { return m_run.Shared(); }
    float Length() const { return GetClip().Length(); }
    bool IsEnabled() const { return m_isEnabled; } // moves the object
    void SetEnabled(bool enabled);
    float Time() const { return m_time; } // goes on counting when the clip is looping
    void SetTime(float time);             // jumps there: no marks are called on the way
    void Advance(float seconds);          // as if time had passed
    float NormalisedTime() const { return Length() > 0 ? m_time / Length() : 1; }
    void SetNormalisedTime(float time) { SetTime(time * Length()); }
    float Speed() const { return m_speed; }
    void SetSpeed(float speed) { m_speed = speed; }
    float Weight() const { return m_weight; }
    void SetWeight(float weight) { m_weight = weight; } // 0 moves nothing
    int Layer() const { return m_layer; }
    void SetLayer(int layer) { m_layer = layer; } // higher ones have the last word

private:
    friend class ClipPlayer;
    void Start();
    void Stop();
    void Step(float seconds);
    bool IsOver() const { return m_isShown && m_time >= GetClip().End(); }
    ClipPlayer* m_player;
    std::string m_name;
    ClipRun m_run;
    float m_time = 0, m_speed = 1, m_weight = 1;
    int m_layer = 0;
    bool m_isEnabled = false, m_isBound = false, m_isShown = false; // shown: the object was posed at this time
};

class ClipPlayer : public Component, private Moving {
public:
    const Scratch<std::unique_ptr<ClipState>>& States(); // in the order in which their clips were given
    Ref<ClipState> Find(std::string_view name);
    void AddClip(std::shared_ptr<const Clip> clip, std::string name = {}); // under its own name when none is given
    const std::shared_ptr<const Clip>& DefaultClip() const { return m_clip; }
    void SetDefaultClip(std::shared_ptr<const Clip> clip);
    bool PlaysAutomatically() const { return m_playsAutomatically; } // the default clip, whenever it is enabled
    void SetPlaysAutomatically(bool automatically) { m_playsAutomatically = automatically; }

    // From where the state stands: a clip that ran to its end, or was stopped, starts anew. False when there is no such state.
    bool Play();                           // the default clip
    bool Play(std::string_view name);      // ends others on the same layer
    bool PlayAlone(std::string_view name); // ends all others
    void Stop();                           // and rewinds; the object stays as it is
    void Stop(std::string_view name);
    // The end pose shows for a frame in which the clip still counts as playing: who copies a playing movement misses nothing.
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name);
    void Sample(); // poses the object now, without any time passing

private:
    friend class ClipState;
    void OnEnable() override;
    void OnDisable() override { Stop(); }
    bool Step(float seconds) override;
    bool Play(ClipState* state, bool isAlone);
    std::shared_ptr<const Clip> m_clip;
    std::vector<std::shared_ptr<const Clip>> m_clips;
    Scratch<std::unique_ptr<ClipState>> m_states;
    float m_delay = 0; // before the default clip goes on by itself
    bool m_playsAutomatically = true, m_hasStates = false;
    static const bool g_described;
};

}
