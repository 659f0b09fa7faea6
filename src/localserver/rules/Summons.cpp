// Calls over the radio, which bring somebody new.
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/TableHooks.h"
#include "localserver/rules/Rules.h"
#include "rules/SummonPrice.h"

using engine::Value;
using Summon = SummonParams::SummonDefinition;
using Ids = std::vector<std::string>;

// The first call of the day and the first golden one have a given answer.
static std::string FirstAnswer(Call& call, const Summon& summon)
{
    const bool isDaily = summon.m_id == "summon_daily", isGolden = summon.m_id == "summon_epic_hero";
    if (!(isDaily || isGolden) || call.Player().Counted(summon.m_id)) return {};
    return isDaily ? HeroParams::Instance()->m_tutorialSummonHero : HeroParams::Instance()->m_tutorialSummonEpicHero;
}

static std::string DrawOne(Call& call, const Ids& ids) { return ids.empty() ? "" : ids[size_t(call.Dice().Range(0, int(ids.size())))]; }

// Of two who would come, the one of whom the player has fewer: the same face again and again is no fun.
static std::string DrawRarer(Call& call, const Ids& ids)
{
    const std::string one = DrawOne(call, ids), other = DrawOne(call, ids);
    int more = 0; // of the second one
    for (const auto [uid, hero] : call.Player().Heroes().Entries()) more += (hero["d"].AsText() == other) - (hero["d"].AsText() == one);
    return more < 0 ? other : one;
}

// Those whom the carousel shows first are featured, and may come more often.
static std::string DrawHero(Call& call, const Summon& summon, const SummonParams::SummonScore& score)
{
    Rows<HeroDefinition> heroes = SummonParams::Instance()->GetAvailableHeroes(summon.m_id, HeroParams::Instance()->m_heroes);
    std::erase_if(heroes, [&](const auto& hero) {
        return hero->m_rarity != score.m_rarity || hero->m_summonTypes.find(score.m_bucket) == std::string::npos;
    });
    Ids all, featured;
    for (const auto& hero : heroes) {
        if (!SummonParams::AnswersYet(*hero, heroes, call.Player().GetNumber("campaign"))) continue;
        all.push_back(hero->m_id);
        if (std::ranges::count(summon.m_carouselPriority, hero->m_id)) featured.push_back(hero->m_id);
    }
    const bool isFeatured = !featured.empty() && call.Dice().Value01() < score.m_featuredChance;
    return DrawRarer(call, isFeatured ? featured : all);
}

static std::string DrawCar(Call& call, const Summon& summon, const SummonParams::SummonScore& score)
{
    Ids all;
    for (const auto& car : SummonParams::Instance()->GetAvailableCars(summon.m_id, CarParams::Instance()->m_cars))
        if (car->m_rarity == score.m_rarity) all.push_back(car->m_id);
    return DrawOne(call, all);
}

static std::string Answer(Call& call, const Summon& summon)
{
    int all = 0;
    for (const auto* scores : {&summon.m_heroScores, &summon.m_carScores})
        for (const auto& score : *scores) all += score.m_score;
    int left = call.Dice().Range(0, all);
    for (const auto& score : summon.m_heroScores)
        if ((left -= score.m_score) < 0) return DrawHero(call, summon, score);
    for (const auto& score : summon.m_carScores)
        if ((left -= score.m_score) < 0) return DrawCar(call, summon, score);
    return {};
}

static void Pay(Call& call, const Summon& summon, int count)
{
    static constexpr std::pair<std::string_view, std::string_view> TOKENS[] = {
        {"SUMMON_TOKEN", "summon_tokens"}, {"EPIC_HERO_TOKEN", "epic_hero_tokens"}, {"EPIC_CAR_TOKEN", "epic_car_tokens"}};
    const std::string cost = call.Text("cost_type");
    const int tokens = count - int(summon.m_id == "summon_epic_hero" && !call.Player().Counted(summon.m_id)); // the first is free
    if (cost == "PAID") {
        call.Player().Take("gems", GetGems(summon, count).value());
    } else if (cost == "FREE_DAILY") {
        if (summon.m_id != "summon_daily") throw Refusal("that call is never free");
        SpendFuel(call, eFuelType::daily_summon, 1);
    } else if (cost == "ALT_COST") {
        if (summon.m_altCost.m_items.empty()) throw Refusal("that call takes no tokens");
        for (int i = 0; i < tokens; ++i) call.Player().Take(summon.m_altCost);
        for (const auto& item : summon.m_altCost.m_items) // whoever believes that he has some hears what he has
            call.Player().Take(engine::EnumText(item.m_resourceType), 0);
    } else {
        const auto token = std::ranges::find(TOKENS, std::string_view(cost), &std::pair<std::string_view, std::string_view>::first);
        if (token == std::end(TOKENS) || !summon.m_altCost.HasResource(*engine::ParseEnum<eResourceType>(token->second)))
            throw Refusal("nobody pays like that");
        call.Player().Take(token->second, tokens);
    }
}

static void SummonHero(Call& call)
{
    const auto summon = SummonParams::Instance()->GetSummonDef(call.Text("summon_id"));
    const int count = call.Number("num_summons");
    if (!summon || !GetGems(*summon, count)) throw Refusal("there is no such call");
    TableHooks::Current().m_timeSinceInstall = [time = call.m_now - call.State()["created"].ToDouble()] { return time; };
    if (!summon->m_eventId.empty() && summon->m_eventId != RunningCall(call)) throw Refusal("nobody answers there now");
    Pay(call, *summon, count);
    const Value heroes = Value::NewObject(), cars = Value::NewObject();
    for (int i = 0; i < count; ++i) {
        const bool isOfTheMonth = summon->m_supportHotm && call.Dice().Value01() < SummonParams::Instance()->m_heroOfTheMonthOdds;
        std::string answer = FirstAnswer(call, *summon);
        if (answer.empty()) answer = isOfTheMonth ? HeroOfTheMonth(call) : Answer(call, *summon);
        call.Player().Count(summon->m_id, 1);
        if (CarParams::Instance()->GetCarDef(answer)) {
            const std::string uid = call.Player().AddCar(answer);
            cars.Set(uid, call.Player().Cars()[uid]);
        } else if (!answer.empty()) {
            const std::string uid = call.Player().AddHero(answer);
            const Value& shown = heroes.Set(uid, call.Player().Heroes()[uid].Copy());
            if (answer == HeroOfTheMonth(call)) shown.Set("draw_type", "hotm");
        }
    }
    call.Player().Count("heroes_summoned", count); // whoever answers: a car counts too
    call.Push("updateRoster", Value::NewObject({{"heroes", heroes}, {"cars", cars}}));
    call.PushResources();
    call.PushCounters();
    call.m_own.Set("new_heroes", heroes);
    call.m_own.Set("new_cars", cars);
}

const Rules& SummonRules()
{
    static const Rules RULES = {{"summonHero", SummonHero}};
    return RULES;
}
