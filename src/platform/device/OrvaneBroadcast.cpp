#include "platform/device/OrvaneBroadcast.h"
#include "engine/core/Describe.h"

void OrvaneBroadcast::AddProvider(std::shared_ptr<IBroadcastProvider> provider)
{
    if (!provider || !provider->IsActive()) return;
    provider->OnFrontWake();
    m_broadcastProviders.emplace(provider->Id(), std::move(provider));
}

const bool OrvaneBroadcast::g_described = engine::Describe<OrvaneBroadcast>("OrvaneBroadcast");
