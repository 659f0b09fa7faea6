#pragma once
// Actors that follow moving placeholders: the children of a root, each named after the actor whose place it shows. One with a child of its own
// shows it by that. Clips on the root or below it move them.
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace engine {
class ClipPlayer;
}

class ActorGroup {
public:
    enum class ePose { Place, PlaceAndSize, FacingTheWay }; // the last also takes the size, and turns to where the actor goes

    void Gather(engine::SceneObject& root); // which wakes; a child that names nobody is left out
    void CopyPoses(ePose pose) const;

    // The clip of the only player below the root is chosen by its name, those of several by their number. What isn't there counts as over.
    void ChooseClips(const std::string& name, int index);
    void Sample(float normalisedTime) const;
    bool Advance(float seconds) const; // true when all have come to their ends
    void Play() const;
    bool IsPlaying() const;

private:
    struct Follower {
        engine::Ref<engine::Transform> m_actor, m_place;
    };
    struct Animation {
        engine::Ref<engine::ClipPlayer> m_player;
        std::string m_clip;
    };
    std::vector<Follower> m_followers;
    std::vector<Animation> m_animations;
};
