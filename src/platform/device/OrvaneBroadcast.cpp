/*
 * Registers the ReplayKit provider with its configured switches when the component wakes, and
 * keeps only providers that are active.
 */
#include "platform/device/OrvaneBroadcast.h"
#include "engine/core/Describe.h"
#include "platform/device/ReplayKitProvider.h"

void OrvaneBroadcast::Awake() { AddProvider(std::make_shared<ReplayKitProvider>(m_replayKitActive, m_replayKitLogging)); }

void OrvaneBroadcast::AddProvider(std::shared_ptr<IBroadcastProvider> provider)
{
    // An inactive provider is dropped before it is woken, so it gets no later calls either.
    if (!provider || !provider->IsActive()) return;
    m_eProvidersActive |= provider->Id();
    provider->OnFrontWake();
    // Moving last is fine here: emplace takes the pointer by reference, so Id is read before it is
    // emptied.
    m_broadcastProviders.emplace(provider->Id(), std::move(provider));
}

const bool OrvaneBroadcast::g_described = engine::Describe<OrvaneBroadcast>("OrvaneBroadcast")
                                              .Set<&OrvaneBroadcast::m_replayKitActive>("replay_kit_active")
                                              .Set<&OrvaneBroadcast::m_replayKitLogging>("replay_kit_logging")
                                              .On<&OrvaneBroadcast::OnApplicationFocus>("OnApplicationFocus");
