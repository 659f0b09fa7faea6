#include "battleview/staging/ActorGroup.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "engine/core/Transform.h"
#include "foundation/Debug.h"
#include "foundation/scene/AnimationHelper.h"

using engine::ClipPlayer, engine::Quaternion, engine::Ref, engine::SceneObject, engine::Transform, engine::Vector3;
using ZT::AnimationHelper;

void ActorGroup::Gather(SceneObject& root)
{
    root.SetActive(true);
    m_followers.clear();
    m_animations.clear();
    const auto actors = ActorController::Instance();
    for (const auto& child : root.Children())
        if (const auto actor = actors ? actors->GetActor(child->Name(), true) : nullptr)
            m_followers.push_back({&actor->GetTransform(), &(child->ChildCount() > 0 ? child->Child(0) : *child).GetTransform()});
    for (const auto& player : root.GetAllBelow<ClipPlayer>()) m_animations.push_back({player, {}});
}

void ActorGroup::CopyPoses(ePose pose) const
{
    for (const Follower& one : m_followers) {
        if (!one.m_actor || !one.m_place) continue;
        const Vector3 position = one.m_place->Position();
        if (pose == ePose::FacingTheWay) {
            Vector3 way = position - one.m_actor->Position();
            way.y = 0;
            if (way != Vector3()) one.m_actor->SetRotation(Quaternion::LookRotation(way));
        } else {
            one.m_actor->SetRotation(one.m_place->Rotation());
        }
        one.m_actor->SetPosition(position);
        if (pose != ePose::Place) one.m_actor->SetLocalScale(one.m_place->LocalScale());
    }
}

void ActorGroup::ChooseClips(const std::string& name, int index)
{
    for (Animation& animation : m_animations) {
        const auto& clips = animation.m_player->States();
        if (m_animations.size() == 1)
            animation.m_clip = animation.m_player->Find(name) ? name : "";
        else
            animation.m_clip = size_t(index) < clips.size() ? clips[size_t(index)]->Name() : "";
        if (animation.m_clip.empty()) Debug::LogErrorFormat("{} has no clip {} to move actors", animation.m_player->Owner().Path(), name);
    }
    std::erase_if(m_animations, [](const Animation& animation) { return animation.m_clip.empty(); });
}

static AnimationHelper& HelperOf(const ClipPlayer& player) { return player.Owner().GetOrAdd<AnimationHelper>(); }

void ActorGroup::Sample(float normalisedTime) const
{
    for (const Animation& animation : m_animations) HelperOf(*animation.m_player).SampleClip(animation.m_clip, normalisedTime, true);
}

bool ActorGroup::Advance(float seconds) const
{
    bool isOver = true;
    for (const Animation& animation : m_animations)
        if (animation.m_player) isOver &= HelperOf(*animation.m_player).UpdateAndSample(animation.m_clip, seconds);
    return isOver;
}

void ActorGroup::Play() const
{
    for (const Animation& animation : m_animations) HelperOf(*animation.m_player).PlayClip(animation.m_clip);
}

bool ActorGroup::IsPlaying() const
{
    return std::ranges::any_of(m_animations, [](const Animation& one) { return one.m_player && one.m_player->IsPlaying(); });
}
