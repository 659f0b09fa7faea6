// What runs for everybody for a while: the hero of the month, a call that features some heroes, and what the city celebrates.
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/shop/OfferParams.h"
#include "localserver/rules/Rules.h"

using engine::Value;

template <class T> static std::shared_ptr<const T> TakeTurns(const Rows<T>& rows, double turn)
{
    return rows.empty() ? nullptr : rows[size_t(turn) % rows.size()];
}

std::string HeroOfTheMonth(const Call& call)
{
    const auto definition = TakeTurns(OfferParams::Instance()->m_heroOfTheMonthData, call.m_now / MONTH);
    return definition ? definition->m_defId : std::string();
}

// The last week of each month
static double CallStarts(const Call& call) { return (std::floor(call.m_now / MONTH) + 1) * MONTH - WEEK; }

std::string RunningCall(const Call& call)
{
    const auto definition = TakeTurns(OfferParams::Instance()->m_summonEventDefiniton, call.m_now / MONTH);
    return definition && call.m_now >= CallStarts(call) ? definition->m_defId : std::string();
}

// From Friday to Monday
static void Celebrate(Call& call)
{
    const double monday = std::floor((call.m_now + 3 * DAY) / WEEK) * WEEK - 3 * DAY;
    const auto event = TakeTurns(OfferParams::Instance()->m_contextualEventDefinitions, monday / WEEK + 1);
    if (!event || call.m_now < monday + 4 * DAY) return;
    if (call.Player().Level() < ClientTweakParams::Instance()->m_blackMarketUnlockPlayerLevel) return; // it is about quests and the market
    const auto text = [&](const char* part) { return call.m_host.GetText(fmt::format("TEXT_Event_{}_{}", event->m_defId, part)); };
    call.Push("setContextualEvent", Value::NewObject({{"id", fmt::format("{}:{:.0f}", event->m_defId, monday)},
                                                      {"def_id", event->m_defId},
                                                      {"finish_ts", monday + WEEK},
                                                      {"title", text("Title")},
                                                      {"sub_title", text("SubTitle")},
                                                      {"message", text("Message")},
                                                      {"button_text", call.m_host.GetText("TEXT_OK")},
                                                      {"home_button_text", text("Title")}}));
}

void DealEvents(Call& call)
{
    const std::string hero = HeroOfTheMonth(call), event = RunningCall(call);
    if (!hero.empty())
        call.Push(
            "setHeroOfTheMonth",
            Value::NewObject(
                {{"hero_id", hero}, {"offer_id", hero}, {"finish_ts", CallStarts(call) + WEEK}, {"screen_data", Value::NewObject()}}));
    if (!event.empty())
        call.Push("setSummonEvent",
                  Value::NewObject({{"def_id", event}, {"start_ts", CallStarts(call)}, {"finish_ts", CallStarts(call) + WEEK}}));
    Celebrate(call);
}
