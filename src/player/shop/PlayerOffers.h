#pragma once
// What the server offers the player beside the fixed shop: offers, the hero of the month, an event with a button on the home screen, a
// special summon, and the daily reward. The server says what there is and how long; here stands what shows now, and when it pops up again.
#include "engine/core/Value.h"
#include "player/PlayerModel.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class PlayerOffers : public PlayerModel { // all times are the server's
public:
    struct Offer {
        int m_id = 0;
        std::string m_defId; // in OfferParams, as those of the events
        double m_startTime = 0, m_finishTime = 0;
        int m_stock = 0;          // how often it can still be taken
        int m_districtIndex = -1; // of the campaign, whose map shows it; below 0 it is in the list of offers
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using OfferPtr = std::shared_ptr<Offer>;
    using Offers = std::vector<OfferPtr>;
    struct HeroOfTheMonth {
        std::string m_heroId;
        std::string m_offerId; // also its definition
        double m_finishTime = 0;
        engine::Value m_screenData = engine::Value::NewObject();
        bool IsActive() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct ContextualEventData {
        std::string m_id, m_defId;
        double m_finishTime = 0;
        std::string m_title, m_subTitle, m_message, m_screenButtonText, m_screenButtonUrl, m_homeButtonText;
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct SummonEvent {
        std::string m_defId;
        double m_startTime = 0, m_finishTime = 0;
        bool IsActive() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    PlayerOffers();
    void Login();

    OfferPtr GetOffer(int id) const; // may be none
    // Those that can be bought now. The list is the same for all callers and filled anew by each call: nobody keeps it.
    const Offers& GetActiveOffers(bool requiresTextures, int districtIndex);
    OfferPtr GetNextUnseenOffer(); // to pop up; none when there is nothing new
    void MarkOfferSeen(int id);
    void PreloadTextures() const;
    void AddTestOffer(const std::string& defId); // for developers: offers it at once

    // None before the server has told of one. The Show operations answer whether it may pop up now, and count that as shown.
    const HeroOfTheMonth* GetHeroOfTheMonth() const { return m_heroOfTheMonth.m_offerId.empty() ? nullptr : &m_heroOfTheMonth; }
    bool ShowHeroOfTheMonth();
    const ContextualEventData* GetContextualEventData() const { return m_contextualEvent.m_id.empty() ? nullptr : &m_contextualEvent; }
    bool IsContextualEventActive() const;
    bool ShowContextualEventPopup(); // a new event at once
    const SummonEvent* GetSummonEvent() const { return m_summonEvent.m_defId.empty() ? nullptr : &m_summonEvent; }
    const SummonEvent* GetActiveSummonEvent() const { return GetSummonEvent() && m_summonEvent.IsActive() ? &m_summonEvent : nullptr; }
    bool ShowSummonEventUpsell();

    // The ladder of DailyRewardParams
    void GetDailyRewardData(int& index, double& collectTS) const { index = m_dailyReward, collectTS = m_dailyRewardTS; }
    bool IsDailyRewardActive() const; // there is a next one
    bool HasDailyRewardToCollect() const;
    void _CollectDailyReward();
    static bool HasSeenDailyReward(); // whoever plays here, on any day
    static void RecordSeenDailyReward();

private:
    void SetDailyReward(ZT::DictReader& reader);
    void SetOffers(ZT::DictReader& reader);
    void SetHeroOfTheMonth(ZT::DictReader& reader);
    void SetContextualEventData(ZT::DictReader& reader);
    void SetSummonEvent(ZT::DictReader& reader);
    void LoadSeenTimes();

    Offers m_offers, m_activeOffers;
    std::map<std::string, double> m_seenOfferTs; // by the offer's id: when it popped up last
    HeroOfTheMonth m_heroOfTheMonth;
    ContextualEventData m_contextualEvent;
    SummonEvent m_summonEvent;
    double m_nextHeroOfTheMonthShowTime = 0, m_nextContextualEventShowTime = 0, m_nextSummonEventShowTime = 0;
    std::string m_lastSeenContextualEventId;
    int m_dailyReward = 0;      // the next one on the ladder
    double m_dailyRewardTS = 0; // when it can be collected; -1 at the end of the ladder
};

namespace PlayerData {
PlayerOffers* GetOffers();
}
