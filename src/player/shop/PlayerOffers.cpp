#include "player/shop/PlayerOffers.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/DailyRewardParams.h"
#include "gamedata/shop/IapParams.h"
#include "gamedata/shop/OfferParams.h"
#include "player/FrontEnd.h"
#include "player/SoundNumbers.h"
#include "player/WhoPlays.h"
#include "server/ServerTime.h"

using ZT::DictReader, ZT::DictSerialiser, ZT::PerPlayerPrefs;

static constexpr double HOUR = 3600, DAY = 86400;
static constexpr const char *SEEN_OFFERS = "offer_ts", *LAST_EVENT = "contextual_event:id", *NEXT_EVENT_TIME = "contextual_event:time";

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

void PlayerOffers::Offer::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("start_time", m_startTime);
    serialiser.Serialise("finish_time", m_finishTime);
    serialiser.Serialise("stock", m_stock);
    serialiser.Serialise("district", m_districtIndex);
}

void PlayerOffers::HeroOfTheMonth::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("hero_id", m_heroId);
    serialiser.Serialise("offer_id", m_offerId);
    serialiser.Serialise("finish_ts", m_finishTime);
    serialiser.Serialise("screen_data", m_screenData);
    if (!m_screenData.IsObject()) m_screenData = engine::Value::NewObject();
}

void PlayerOffers::ContextualEventData::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("finish_ts", m_finishTime);
    serialiser.Serialise("title", m_title);
    serialiser.Serialise("sub_title", m_subTitle);
    serialiser.Serialise("message", m_message);
    serialiser.Serialise("button_text", m_screenButtonText);
    serialiser.Serialise("button_url", m_screenButtonUrl);
    serialiser.Serialise("home_button_text", m_homeButtonText);
}

void PlayerOffers::SummonEvent::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("start_ts", m_startTime);
    serialiser.Serialise("finish_ts", m_finishTime);
}

bool PlayerOffers::HeroOfTheMonth::IsActive() const { return Now() < m_finishTime; }
bool PlayerOffers::SummonEvent::IsActive() const { return m_startTime < Now() && Now() < m_finishTime; }

PlayerOffers::PlayerOffers()
{
    Handle("setDailyReward", &PlayerOffers::SetDailyReward);
    Handle("setOffers", &PlayerOffers::SetOffers);
    Handle("setHeroOfTheMonth", &PlayerOffers::SetHeroOfTheMonth);
    Handle("setContextualEvent", &PlayerOffers::SetContextualEventData);
    Handle("setSummonEvent", &PlayerOffers::SetSummonEvent);
}

void PlayerOffers::Login()
{
    m_nextContextualEventShowTime = PerPlayerPrefs::GetDouble(NEXT_EVENT_TIME);
    m_lastSeenContextualEventId = PerPlayerPrefs::GetString(LAST_EVENT);
}

// Offers

void PlayerOffers::SetOffers(ZT::DictReader& reader)
{
    reader.Serialise("offers", m_offers);
    if (ClientTweakParams::Instance()->m_persistOfferSeenTimers) LoadSeenTimes();
    PreloadTextures();
}

void PlayerOffers::LoadSeenTimes() // only of offers that there are
{
    const std::string stored = PerPlayerPrefs::GetString(SEEN_OFFERS);
    if (stored.empty()) return;
    m_seenOfferTs.clear();
    const engine::Value times = DictReader(stored).GetValue("seen_times");
    for (const OfferPtr& offer : m_offers)
        if (const engine::Value& time = times[std::to_string(offer->m_id)]; time.IsNumber())
            m_seenOfferTs[std::to_string(offer->m_id)] = time.AsDouble();
}

PlayerOffers::OfferPtr PlayerOffers::GetOffer(int id) const { return FindRow(m_offers, &Offer::m_id, id); }

static bool CanBeShown(const OfferDefinition& definition) { return FrontEnd::Current().HasScreen(definition.m_screenName); }

static bool CanBeBought(const OfferDefinition& definition)
{
    const auto product = IapParams::Instance()->GetIap(definition.m_productId);
    return product && product->m_available && !product->m_localisedPrice.empty();
}

const PlayerOffers::Offers& PlayerOffers::GetActiveOffers(bool requiresTextures, int districtIndex)
{
    const double now = Now();
    m_activeOffers.clear();
    for (const OfferPtr& offer : m_offers) {
        if (offer->m_districtIndex != districtIndex || now <= offer->m_startTime || now >= offer->m_finishTime) continue;
        const auto definition = OfferParams::Instance()->GetDefinition(offer->m_defId);
        if (!definition || !CanBeShown(*definition) || !CanBeBought(*definition)) continue;
        if (!requiresTextures || definition->HasRequiredTextures()) m_activeOffers.push_back(offer);
    }
    return m_activeOffers;
}

PlayerOffers::OfferPtr PlayerOffers::GetNextUnseenOffer()
{
    const double pause = double(ClientTweakParams::Instance()->m_hoursToReshowOffer) * HOUR, now = Now();
    for (const OfferPtr& offer : GetActiveOffers(true, -1)) {
        const auto seen = m_seenOfferTs.find(std::to_string(offer->m_id));
        if (seen == m_seenOfferTs.end() || now > seen->second + pause) return offer;
    }
    return nullptr;
}

void PlayerOffers::MarkOfferSeen(int id)
{
    m_seenOfferTs[std::to_string(id)] = Now();
    ZT::DictWriter writer;
    writer.Serialise("seen_times", m_seenOfferTs);
    PerPlayerPrefs::SetString(SEEN_OFFERS, writer.ToJSON());
}

void PlayerOffers::PreloadTextures() const
{
    for (const OfferPtr& offer : m_offers)
        if (const auto definition = OfferParams::Instance()->GetDefinition(offer->m_defId)) definition->PreloadTextures();
}

void PlayerOffers::AddTestOffer(const std::string& defId)
{
    if (std::ranges::any_of(m_activeOffers, [&](const OfferPtr& offer) { return offer->m_defId == defId; })) return;
    const auto offer = std::make_shared<Offer>();
    const auto idOf = [](const OfferPtr& known) { return known->m_id; };
    offer->m_id = m_offers.empty() ? 100 : std::ranges::max(m_offers, {}, idOf)->m_id + 1;
    offer->m_defId = defId;
    offer->m_startTime = Now() - 60;
    offer->m_finishTime = offer->m_startTime + DAY;
    offer->m_stock = 5;
    m_offers.push_back(offer);
    m_activeOffers.push_back(offer);
    PreloadTextures();
}

// Events. Each push tells all of one, but for the hero of the month's offer, which stays until there is another.

template <class Definition> static void Preload(const std::shared_ptr<const Definition>& definition)
{
    if (definition) definition->PreloadTextures();
}

void PlayerOffers::SetHeroOfTheMonth(ZT::DictReader& reader)
{
    HeroOfTheMonth hero;
    hero.m_offerId = m_heroOfTheMonth.m_offerId;
    hero.Serialise(reader);
    m_heroOfTheMonth = hero;
    Preload(OfferParams::Instance()->GetHOTMDefinition(hero.m_offerId));
}

void PlayerOffers::SetContextualEventData(ZT::DictReader& reader)
{
    ContextualEventData event = m_contextualEvent;
    event.m_finishTime = 0;
    event.Serialise(reader);
    m_contextualEvent = event;
    if (GetContextualEventData()) Preload(OfferParams::Instance()->GetContextualEventDefinition(m_contextualEvent.m_defId));
}

void PlayerOffers::SetSummonEvent(ZT::DictReader& reader)
{
    SummonEvent event;
    event.Serialise(reader);
    m_summonEvent = event;
    Preload(OfferParams::Instance()->GetSummonEventDefinition(m_summonEvent.m_defId));
}

// Whether it is time to show something again; then the next time is that many hours away.
static bool IsDue(double& nextTime, float hours)
{
    if (Now() <= nextTime) return false;
    nextTime = Now() + double(hours) * HOUR;
    return true;
}

bool PlayerOffers::ShowHeroOfTheMonth()
{
    return IsDue(m_nextHeroOfTheMonthShowTime, ClientTweakParams::Instance()->m_heroOfTheMonthPopupHours);
}

bool PlayerOffers::ShowSummonEventUpsell()
{
    return IsDue(m_nextSummonEventShowTime, ClientTweakParams::Instance()->m_summonEventPopupHours);
}

bool PlayerOffers::ShowContextualEventPopup()
{
    if (m_lastSeenContextualEventId != m_contextualEvent.m_id) m_nextContextualEventShowTime = 0;
    if (!IsDue(m_nextContextualEventShowTime, ClientTweakParams::Instance()->m_contextualEventPopupHours)) return false;
    m_lastSeenContextualEventId = m_contextualEvent.m_id;
    PerPlayerPrefs::SetString(LAST_EVENT, m_lastSeenContextualEventId);
    PerPlayerPrefs::SetDouble(NEXT_EVENT_TIME, m_nextContextualEventShowTime);
    return true;
}

bool PlayerOffers::IsContextualEventActive() const
{
    if (!GetContextualEventData() || Now() >= m_contextualEvent.m_finishTime) return false;
    const auto definition = OfferParams::Instance()->GetContextualEventDefinition(m_contextualEvent.m_defId);
    return definition && definition->HasRequiredTextures();
}

// The daily reward

void PlayerOffers::SetDailyReward(ZT::DictReader& reader)
{
    SerialiseWithin(reader, "daily_reward", m_dailyReward, -1, LARGEST_AMOUNT);
    reader.Serialise("daily_reward_ts", m_dailyRewardTS);
}

bool PlayerOffers::IsDailyRewardActive() const
{
    const DailyRewardParams& ladder = *DailyRewardParams::Instance();
    return PlayerData::GetNextCampaignLevel() > ladder.m_startAfterMission && m_dailyRewardTS >= 0 && m_dailyReward >= 0 &&
           ladder.GetDefinition(m_dailyReward);
}

bool PlayerOffers::HasDailyRewardToCollect() const { return IsDailyRewardActive() && Now() >= m_dailyRewardTS; }

static std::string ShownDailyRewardKey() { return fmt::format("ShownDailyReward:{}", PlayerData::GetPlayerId()); }

bool PlayerOffers::HasSeenDailyReward() { return ZT::PerPlayerPrefs::GetInt(ShownDailyRewardKey()) == 1; }

void PlayerOffers::RecordSeenDailyReward()
{
    if (HasSeenDailyReward()) return;
    ZT::PerPlayerPrefs::SetInt(ShownDailyRewardKey(), 1);
    ZT::PerPlayerPrefs::Save();
}

void PlayerOffers::_CollectDailyReward()
{
    const auto next = DailyRewardParams::Instance()->GetDefinition(++m_dailyReward);
    m_dailyRewardTS = next ? Now() + next->m_days * DAY : -1;
}
