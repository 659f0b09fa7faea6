#pragma once
// The ways to summon, each with somebody whom it could bring: the one of an event or of the colour that is on now, the epic ones and the
// daily one. Above them stands the event, or the hero of the month.
#include "engine/core/Value.h"
#include "gamedata/GameEnums.h"
#include "player/shop/PlayerOffers.h"
#include "ui/screens/SingletonFEScreen.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct SummonEventDefinition;
namespace engine {
class RectTransform;
}
namespace ZT {
class UIBasePopulator;
class Variables;
}

class SummonSelectScreen : public ZT::SingletonFEScreen<SummonSelectScreen> {
public:
    std::string ScrollFocus; // the id of the summon that the list scrolls to

    void OnSummonSelect(engine::Ref<ZT::Variables> item);
    void OnSummonEventBannerClicked();
    void OnLeftBannerHeroClicked() { ShowHeroCard(m_leftBannerHero); }
    void OnRightBannerHeroClicked() { ShowHeroCard(m_rightBannerHero); }
    void OnExitScreen();

private:
    using Elements = std::vector<eElement>;
    struct Offer {
        std::string m_summonId, m_type;
        int m_freeSummons = 0;
        double m_dailyWaitTime = 0;       // seconds
        double m_summonTimeAvailable = 0; // the moment when it ends, or 0
    };
    void OnTransitionInStarted();
    void AddEvent(const engine::Value& summons, Elements& elements);
    void AddElemental(const engine::Value& summons, Elements& elements);
    void AddSummon(const engine::Value& summons, const Offer& offer, Elements& elements) const;
    static void ChooseShowcase(const engine::Value& entry, const std::string& summonId, Elements& elements);
    bool ShowIfSummonEventExpired() const;
    static void ShowHeroCard(const std::string& defId);

    engine::Ref<ZT::UIBasePopulator> m_summonPopulator;
    engine::Ref<engine::RectTransform> m_viewportRect;
    float m_viewportMarginHotm = 0, m_viewportMarginNoHotm = 0; // above the list
    std::optional<PlayerOffers::SummonEvent> m_summonEvent;
    std::shared_ptr<const SummonEventDefinition> m_summonEventDef;
    std::string m_leftBannerHero, m_rightBannerHero;
    static const bool g_described;
};
