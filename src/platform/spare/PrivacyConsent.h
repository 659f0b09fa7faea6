#pragma once
// Counts the starts of the game, and tells from which one on the player may be asked whether adverts may be chosen for him.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/WorldLocal.h"

class PrivacyConsent : public engine::Component {
public:
    static inline const engine::WorldLocal<engine::Event<>> AskForConsent;
    bool CanAskForConsent() const { return m_currentSession >= SessionUntilConsentPrompt; }
    static void HasGivenConsent();
    static void HasNotGivenConsent();
    void Awake() override;

private:
    int SessionUntilConsentPrompt = 2, m_currentSession = 0;
    static const bool g_described;
};
