/*
 * Stores the decision, then tells each enabled instance of it.
 */
#include "platform/privacy/CCPAConsent.h"
#include "engine/core/Describe.h"

namespace OrvanePlatform {

// Stored first, so a handler that asks UserCCPADecision gets the new value.
void CCPAConsent::Decide(CCPADecision decision)
{
    *m_ccpaDecision = decision;
    const auto listeners = GetInstances();
    for (const engine::Ref<CCPAConsent>& listener : listeners)
        if (listener) listener->CCPAConsentUpdated(decision);
}

const bool CCPAConsent::g_described = engine::Describe<CCPAConsent>("OrvanePlatform.CCPAConsent");

}
