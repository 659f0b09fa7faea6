/*
 * Keeps the enabled listeners in the order of their enabling: the last one counts, and when it
 * goes, the one before takes over.
 */
#include "engine/sound/AudioListener.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<std::vector<AudioListener*>> g_listening;

Ref<AudioListener> AudioListener::Current() { return g_listening->empty() ? nullptr : g_listening->back(); }
void AudioListener::OnEnable() { g_listening->push_back(this); }
void AudioListener::OnDisable() { std::erase(*g_listening, this); }

const bool AudioListener::g_described = Describe<AudioListener>("AudioListener");

}
