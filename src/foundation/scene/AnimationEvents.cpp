/*
 * Carries marks in animation clips to the rest of the game. A sender climbs from its object to the
 * root and hands the event's name to the receivers it finds, which translate it into events of
 * graphs. Sounds go to a function that the game sets for each world, and engine events go straight
 * to calls bound in content. Names that nothing is bound to are passed over in silence.
 */
#include "foundation/scene/AnimationEvents.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/ClipPlayer.h"

namespace ZT {

void AnimationEventReceiver::ReceiveEvent(std::string_view eventName)
{
    // Works on a copy of the mappings, so the loop holds even if a graph's answer changes the
    // list. A mapping without a graph is skipped.
    for (const Mapping& mapping : std::vector(m_mappings))
        if (mapping.m_eventName == eventName && mapping.m_fsm) mapping.m_fsm->SendEvent(mapping.m_fsmEvent);
}

void AnimationEventSender::SendAnimationEvent(std::string eventName)
{
    // Receivers are gathered before any is called, since an answer may destroy or move objects on
    // the way up. Those that are gone by their turn are skipped by the check below.
    std::vector<engine::Ref<AnimationEventReceiver>> receivers;
    for (engine::SceneObject* object = &Owner(); object; object = object->Parent())
        for (const auto& receiver : object->GetAll<AnimationEventReceiver>()) receivers.push_back(receiver);
    for (const auto& receiver : receivers)
        if (receiver) receiver->ReceiveEvent(eventName);
}

// Kept per world, so a player set in one world doesn't serve another.
static const engine::WorldLocal<std::function<void(const std::string&)>> g_player;

void AnimationEventSoundPlayer::SetPlayer(std::function<void(const std::string&)> player) { *g_player = std::move(player); }

void AnimationEventSoundPlayer::PlaySound(std::string soundId)
{
    // Until a player is set, or after an empty one is set, sounds are dropped without a message.
    if (*g_player) (*g_player)(soundId);
}

// Runs at each enabling, so an object that is switched off and on gets a new moment. It sets only
// the time of the default clip's state and doesn't start the clip itself.
void StartAnimationAtRandomTime::OnEnable()
{
    const engine::Ref<engine::ClipPlayer> player = Get<engine::ClipPlayer>();
    if (!player || !player->DefaultClip()) return;
    if (const engine::Ref<engine::ClipState> state = player->Find(player->DefaultClip()->Name()))
        state->SetTime(engine::World::Current().GetRandom().Range(0.f, state->Length()));
}

const bool AnimationEventReceiver::Mapping::g_described = engine::Describe<Mapping>("ZT.AnimationEventReceiver.Mapping")
                                                              .Set<&Mapping::m_eventName>("event")
                                                              .Set<&Mapping::m_fsm>("graph")
                                                              .Set<&Mapping::m_fsmEvent>("graph_event");
const bool AnimationEventReceiver::g_described =
    engine::Describe<AnimationEventReceiver>("ZT.AnimationEventReceiver").Set<&AnimationEventReceiver::m_mappings>("map");
const bool AnimationEventSender::g_described =
    engine::Describe<AnimationEventSender>("ZT.AnimationEventSender").On<&AnimationEventSender::SendAnimationEvent>("SendAnimationEvent");
const bool AnimationEventSoundPlayer::g_described =
    engine::Describe<AnimationEventSoundPlayer>("ZT.AnimationEventSoundPlayer").On<&AnimationEventSoundPlayer::PlaySound>("PlaySound");
const bool StartAnimationAtRandomTime::g_described = engine::Describe<StartAnimationAtRandomTime>("ZT.StartAnimationAtRandomTime");

}

void AnimationEventEngineEvent::SendEngineEvent(std::string id)
{
    // Two entries with one id don't add up: the first is called and the later one is never
    // reached. Several calls for one event belong in a single entry.
    const auto found = std::ranges::find(m_events, id, &Event::m_id);
    if (found != m_events.end()) engine::CallAll(found->m_event);
}

const bool AnimationEventEngineEvent::Event::g_described =
    engine::Describe<Event>("AnimationEventEngineEvent.Event").Set<&Event::m_id>("id").Set<&Event::m_event>("call");
const bool AnimationEventEngineEvent::g_described = engine::Describe<AnimationEventEngineEvent>("AnimationEventEngineEvent")
                                                        .Set<&AnimationEventEngineEvent::m_events>("event")
                                                        .On<&AnimationEventEngineEvent::SendEngineEvent>("SendEngineEvent");
