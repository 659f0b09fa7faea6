#pragma once
// The decision whether the use of the player's data is limited: one for the game, not stored. Who must respect it adds this component to
// its object, reads the decision once, and hears of every later one while the component is enabled.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "foundation/scene/TrackedObject.h"

namespace OrvanePlatform {

class CCPAConsent : public ZT::TrackedActiveObject<CCPAConsent> {
public:
    enum class CCPADecision { None, DontLimitDataUse, LimitedDataUse };
    engine::Event<CCPADecision> CCPAConsentUpdated;

    bool HasCCPADecision() const { return UserCCPADecision() != CCPADecision::None; }
    CCPADecision UserCCPADecision() const { return *m_ccpaDecision; }
    static void DontLimitDataUse() { Decide(CCPADecision::DontLimitDataUse); }
    static void LimitDataUse() { Decide(CCPADecision::LimitedDataUse); }

private:
    static void Decide(CCPADecision decision);
    static inline const engine::WorldLocal<CCPADecision> m_ccpaDecision;
    static const bool g_described;
};
ENUM_NAMES(CCPAConsent::CCPADecision, None, DontLimitDataUse, LimitedDataUse)

}
