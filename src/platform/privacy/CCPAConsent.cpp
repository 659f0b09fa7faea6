#include "platform/privacy/CCPAConsent.h"
#include "engine/core/Describe.h"

namespace OrvanePlatform {

void CCPAConsent::OnEnable() { m_consentListeners->push_back(this); }
void CCPAConsent::OnDisable() { std::erase(*m_consentListeners, this); }

void CCPAConsent::Decide(CCPADecision decision)
{
    *m_ccpaDecision = decision;
    const auto listeners = *m_consentListeners;
    for (const engine::Ref<CCPAConsent>& listener : listeners)
        if (listener) listener->CCPAConsentUpdated(decision);
}

const bool CCPAConsent::g_described = engine::Describe<CCPAConsent>("OrvanePlatform.CCPAConsent");

}
