#pragma once
// One way to summon: whom it can bring and how likely, what one, ten or thirty cost, and whether one is free now. Whoever opens it says which:
//
//     SummonScreen::Open("summon_epic_hero", name, description, nullptr);
#include "gamedata/heroes/SummonParams.h"
#include "player/shop/PlayerOffers.h"
#include "requests/RosterRequests.h"
#include "ui/screens/SingletonFEScreen.h"
#include <optional>
#include <string>

struct SummonEventDefinition;
class HeroCarousel;

class SummonScreen : public ZT::SingletonFEScreen<SummonScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_SUMMON";
    using eCostType = SummonHeroLogic::eCostType;
    using SummonDefinition = SummonParams::SummonDefinition;

    void Init(const std::string& id, const std::string& title, const std::string& subtitle, const PlayerOffers::SummonEvent* summonEvent);
    void InitEpicHero();
    void InitEvent(const PlayerOffers::SummonEvent& event);
    void Init(const PlayerOffers::SummonEvent& event) { InitEvent(event); }
    void Refresh();
    void OnBuyOne();
    void OnBuyTen() { OnBuy(10, eCostType::PAID); }
    void OnBuyThirty() { OnBuy(30, eCostType::PAID); }
    void OnBuy(int numSummons, eCostType costType);
    void ShowHeroInfo();
    void OnExitScreen();
    void OnTransitionInStarted();
    void OnTransitionInFinished();

    static std::string GetOddsString(const SummonDefinition& summon);
    static engine::Value GetChances(const SummonDefinition& summon);
    static bool ShowIfExpired(const PlayerOffers::SummonEvent& event); // tells the player that it is over; false while it isn't

    void Awake() override;

private:
    void AskAndSummon(int numSummons, int gems);
    void DoSummon(int numSummons, eCostType costType);
    void OnSummoned(TransactionLogic& logic, int numSummons, eCostType costType);
    static void LogSummonToBI(const std::string& summonId, int numSummons, eCostType costType, const RosterData::Heroes& heroes,
                              const RosterData::Cars& cars);
    void ShowSingleCost(const SummonDefinition& summon);
    engine::Task RefreshAt(double serverTime);

    bool m_busy = false; // a summon is on its way
    engine::TaskHandle m_freeAgain;
    double m_takesGemsAt = 0; // real time: the press that greeted somebody, done twice, would call the next one
    std::string m_summonId;
    eCostType m_singleCost = eCostType::PAID;
    int m_numSummonTokens = 0;
    std::optional<PlayerOffers::SummonEvent> m_summonEvent;
    std::shared_ptr<const SummonEventDefinition> m_summonEventDef;
    engine::Ref<HeroCarousel> m_carousel;
    static const bool g_described;
};
