#include "screens/crew/summons/SummonScreen.h"
#include "app/GameManager.h"
#include "battle/board/Cell.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/ui/Texts.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/shop/OfferParams.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "report/Analytics.h"
#include "rules/SummonPrice.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/summons/HeroCarousel.h"
#include "screens/crew/summons/SummonRevealScreen.h"
#include "server/ServerTimeWait.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"
#include <algorithm>
#include <cmath>
#include <map>

using engine::EnumText, engine::Value, ZT::Localization;

static constexpr std::string_view DAILY = "summon_daily";

void SummonScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_carousel = GetBelow<HeroCarousel>(true);
}

void SummonScreen::Init(const std::string& id, const std::string& title, const std::string& subtitle,
                        const PlayerOffers::SummonEvent* summonEvent)
{
    m_summonId = id;
    m_summonEvent = summonEvent ? std::optional(*summonEvent) : std::nullopt;
    m_summonEventDef = summonEvent ? OfferParams::Instance()->GetSummonEventDefinition(summonEvent->m_defId) : nullptr;
    m_dd->SetVariable("title", title);
    m_dd->SetVariable("subtitle", subtitle);
    m_carousel->Init(id);
    m_busy = false;
    Refresh();
}

void SummonScreen::InitEpicHero()
{
    Init("summon_epic_hero", engine::Texts::ToUpper(Localization::Get("TEXT_SummonName_EpicHero")),
         Localization::Get("TEXT_SummonDesc_EpicHero"), nullptr);
}

void SummonScreen::InitEvent(const PlayerOffers::SummonEvent& event)
{
    const auto definition = OfferParams::Instance()->GetSummonEventDefinition(event.m_defId);
    const auto summon = SummonParams::Instance()->GetSummonDef(definition->m_summonId);
    std::string name, description;
    SummonParams::Instance()->GetSummonText(*summon, name, description);
    Init(summon->m_id, name, description, &event);
}

void SummonScreen::OnExitScreen() { ZT::SendFlowEvent("ON_BACK"); }

static double RealTime() { return engine::World::Current().GetClock().RealTime(); }

void SummonScreen::OnTransitionInStarted()
{
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &SummonScreen::Refresh);
    Refresh();
}

void SummonScreen::OnTransitionInFinished()
{
    constexpr double PRESSED_TWICE = 0.6;
    m_takesGemsAt = RealTime() + PRESSED_TWICE;
}

// What it costs

void SummonScreen::Refresh()
{
    Stop(m_freeAgain);
    const SummonParams& summons = *SummonParams::Instance();
    const auto definition = summons.GetSummonDef(m_summonId);
    if (!definition) return;
    const SummonDefinition& summon = *definition;
    m_dd->SetVariable("cost_one", summon.m_costOne);
    m_dd->SetVariable("cost_ten", summon.m_costTen);
    m_dd->SetVariable("cost_thirty", summon.m_costThirty);
    const RosterData& roster = *PlayerData::GetRoster();
    m_dd->SetVariable("capacity", roster.GetCapacity());
    m_dd->SetVariable("num_items", summon.m_heroScores.empty() ? roster.GetCarCount() : roster.GetHeroCount());
    const int gems = PlayerData::GetResources()->GetResource(eResourceType::gems);
    m_dd->SetVariable("can_afford_one", gems >= summon.m_costOne);
    m_dd->SetVariable("can_afford_ten", gems >= summon.m_costTen);
    m_dd->SetVariable("can_afford_thirty", gems >= summon.m_costThirty);
    m_dd->SetVariable("summon_amount", 10);
    m_dd->SetVariable("summon_amount_2", 30);
    m_dd->SetVariable("summon_odds", GetOddsString(summon));
    m_dd->SetVariable("chances", GetChances(summon));
    m_dd->SetVariable("has_teachers",
                      std::ranges::any_of(summon.m_heroScores, [](const auto& score) { return score.m_bucket == "trainer"; }));
    m_dd->SetVariable("has_cars", !summon.m_carScores.empty());
    const auto heroOfTheMonth = PlayerData::GetOffers()->GetHeroOfTheMonth();
    m_dd->SetVariable("has_hotm", summon.m_supportHotm && heroOfTheMonth);
    if (heroOfTheMonth) m_dd->SetVariable("hotm_name", "TEXT_HeroName_" + heroOfTheMonth->m_heroId);
    m_dd->SetVariable("hotm_odds", summons.m_heroOfTheMonthOdds * 100);

    int tokensRequired = 0;
    m_numSummonTokens = 0;
    if (!summon.m_altCost.m_items.empty()) {
        const ResourceCollection::Item& token = summon.m_altCost.m_items.front();
        tokensRequired = token.m_amount;
        m_numSummonTokens = PlayerData::GetResources()->GetResource(token.m_resourceType);
        m_dd->SetVariable("alt_cost_type", token.m_resourceType);
    }
    m_dd->SetVariable("num_tokens_required", tokensRequired);
    m_dd->SetVariable("num_tokens_owned", m_numSummonTokens);
    ShowSingleCost(summon);

    const Value featured = Value::NewList();
    if (m_summonEventDef)
        for (const std::string& hero : m_summonEventDef->m_featuredHeroes)
            featured.Add(Value::NewObject({{"id", hero}, {"stars", int(eRarity::Legendary) + 1}}));
    m_dd->SetVariable("featured_heroes", featured);
}

void SummonScreen::ShowSingleCost(const SummonDefinition& summon)
{
    const bool isDaily = m_summonId == DAILY;
    const int tokensRequired = summon.m_altCost.m_items.empty() ? 0 : summon.m_altCost.m_items.front().m_amount;
    float wait = 0;
    const int free = isDaily ? PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::daily_summon, wait) : 0;
    const double freeAgain = ServerTime::GetCurrentTimeInSeconds() + double(wait);
    if (wait > 0 && IsRunning()) StartTask(m_freeAgain, RefreshAt(freeAgain));
    if (free > 0) {
        m_singleCost = eCostType::FREE_DAILY;
        m_dd->SetVariable("free_description", fmt::format("{} x {}", free, Localization::Get("TEXT_SummonFree")));
    } else if (!summon.m_altCost.m_items.empty() && m_numSummonTokens >= tokensRequired) {
        m_singleCost = eCostType::ALT_COST;
        m_dd->SetVariable("free_description",
                          tokensRequired == 1 ? fmt::format("x {}", m_numSummonTokens) : std::to_string(tokensRequired));
    } else {
        m_singleCost = eCostType::PAID;
        m_dd->SetVariable("free_summon_in", freeAgain);
    }
    m_dd->SetVariable("summon_type", m_singleCost == eCostType::PAID && isDaily ? "DAILY" : "OTHER");
    m_dd->SetVariable("cost_type", EnumText(m_singleCost));
}

engine::Task SummonScreen::RefreshAt(double serverTime)
{
    co_await ServerTimeAfter(serverTime);
    Refresh();
}

// How likely it is

static std::string Tag(eRarity rarity)
{
    static constexpr std::string_view COLOURS[] = {"cccccc", "cceeff", "ffffff", "ffff99", "ffccff"};
    return fmt::format("<color=#{}>{}</color>", COLOURS[size_t(rarity)], Localization::Get("TEXT_" + std::string(EnumText(rarity))));
}

static int TotalScore(const SummonParams::SummonDefinition& summon)
{
    int total = 0;
    for (const auto* scores : {&summon.m_heroScores, &summon.m_carScores})
        for (const auto& score : *scores) total += score.m_score;
    return total;
}

static double Percent(int score, int total) { return total > 0 ? std::clamp(double(score) / total * 100, 0.0, 100.0) : 0; }

std::string SummonScreen::GetOddsString(const SummonDefinition& summon)
{
    const int total = TotalScore(summon);
    const auto percent = [total](int score) { return fmt::format("{:.1f}%", Percent(score, total)); };
    const auto& heroes = summon.m_heroScores;
    const bool isSplit =
        std::ranges::adjacent_find(heroes, std::ranges::not_equal_to(), &SummonParams::SummonScore::m_bucket) != heroes.end();
    std::string text;
    for (size_t i = 0; i < heroes.size(); ++i) {
        const auto& [rarity, bucket, score, featuredChance] = heroes[i];
        if (i > 0 && bucket != heroes[i - 1].m_bucket) text += "\n";
        const std::string who =
            Localization::Format(isSplit ? "TEXT_SummonCrewAtRarityX_" + bucket : "TEXT_SummonCrewAtRarityX", Tag(rarity));
        if (featuredChance <= 0) {
            text += fmt::format("{}: {}\n", who, percent(score));
            continue;
        }
        const int featured = int(std::nearbyint(float(score) * featuredChance));
        text += fmt::format("{}: {}*\n*{}\n\n{}: {}\n", who, percent(score - featured), Localization::Get("TEXT_NonFeatured"),
                            Localization::Format("TEXT_SummonFeaturedCrewAtRarityX", Tag(rarity)), percent(featured));
    }
    if (!heroes.empty() && !summon.m_carScores.empty()) text += "\n";
    for (const auto& car : summon.m_carScores)
        text += fmt::format("{}: {}\n", Localization::Format("TEXT_CarAtRarityX", Tag(car.m_rarity)), percent(car.m_score));
    text.erase(text.find_last_not_of('\n') + 1);
    return text;
}

// The same in short: an entry for each kind and rarity.
Value SummonScreen::GetChances(const SummonDefinition& summon)
{
    std::map<std::pair<std::string_view, eRarity>, int> scores;
    for (const auto& score : summon.m_heroScores)
        scores[{score.m_bucket == "trainer" ? "TRAINER" : "HERO", score.m_rarity}] += score.m_score;
    for (const auto& score : summon.m_carScores) scores[{"CAR", score.m_rarity}] += score.m_score;
    const int total = TotalScore(summon);
    const Value chances = Value::NewList();
    for (const std::string_view kind : {"HERO", "TRAINER", "CAR"})
        for (const auto& [who, score] : scores) {
            if (who.first != kind) continue;
            const double percent = Percent(score, total);
            chances.Add(Value::NewObject({{"stars", int(who.second) + 1},
                                          {"kind", kind},
                                          {"percent", fmt::format("{:.{}f} %", percent, percent == std::floor(percent) ? 0 : 1)}}));
        }
    return chances;
}

// Summoning

bool SummonScreen::ShowIfExpired(const PlayerOffers::SummonEvent& event)
{
    if (ServerTime::GetCurrentTimeInSeconds() <= event.m_finishTime) return false;
    ConfirmationDialog::Instance()->Tell("TEXT_SummonExpired", "TEXT_SummonExpiredBody");
    return true;
}

void SummonScreen::OnBuyOne()
{
    if (m_singleCost == eCostType::PAID && RealTime() < m_takesGemsAt) return;
    if (m_summonId == DAILY && m_singleCost == eCostType::PAID &&
        PlayerData::GetResources()->GetResource(eResourceType::gems) >= SummonParams::Instance()->GetSummonDef(m_summonId)->m_costOne)
        return ZT::SendFlowEvent("ON_EPIC_UPSELL");
    OnBuy(1, m_singleCost);
}

void SummonScreen::OnBuy(int numSummons, eCostType costType)
{
    if (m_summonEvent && ShowIfExpired(*m_summonEvent)) return;
    if (m_busy) return;
    if (costType != eCostType::PAID) return DoSummon(numSummons, costType);
    const auto found = SummonParams::Instance()->GetSummonDef(m_summonId);
    const SummonDefinition& summon = NeedRow(found, m_summonId);
    const auto gems = GetGems(summon, numSummons);
    if (!gems) return Debug::LogErrorFormat("Don't know the cost for {} summons for {}", numSummons, m_summonId);
    ResourceCollection cost;
    cost.SetResource(eResourceType::gems, *gems);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::BUY_SUMMON, cost,
                               {this,
                                [this, numSummons, gems = *gems](bool canAfford) {
                                    if (canAfford) AskAndSummon(numSummons, gems);
                                }},
                               true);
}

// Many calls at once cost what was saved for days: that isn't gone by a slip of the finger.
void SummonScreen::AskAndSummon(int numSummons, int gems)
{
    const auto summon = [this, numSummons](bool isSure) {
        if (isSure && !m_busy) DoSummon(numSummons, eCostType::PAID);
    };
    if (numSummons == 1) return summon(true);
    ConfirmationDialog::Instance()->InitGems(ZT::Localization::Format("TEXT_ManyCallsTitle", numSummons), "TEXT_ManyCallsMessage", gems,
                                             "overlay", {this, summon});
}

void SummonScreen::DoSummon(int numSummons, eCostType costType)
{
    m_busy = true;
    const auto logic = std::make_shared<SummonHeroLogic>(m_summonId, numSummons, costType, m_summonEvent ? m_summonEvent->m_defId : "");
    logic->Submit({this, [this, numSummons, costType](TransactionLogic& answered) { OnSummoned(answered, numSummons, costType); }});
    SummonRevealScreen::Instance()->SetLogic(logic);
    ZT::SendFlowEvent("ON_SUMMON_REVEAL");
}

void SummonScreen::OnSummoned(TransactionLogic& logic, int numSummons, eCostType costType)
{
    m_busy = false;
    if (!logic.HasSucceded()) return;
    const auto& summon = static_cast<const SummonHeroLogic&>(logic);
    Refresh();
    PlayerData::GetRoster()->AddNewHeroes(summon.GetNewHeroes());
    PlayerData::GetRoster()->AddNewCars(summon.GetNewCars());
    LogSummonToBI(m_summonId, numSummons, costType, summon.GetNewHeroes(), summon.GetNewCars());
}

void SummonScreen::LogSummonToBI(const std::string& summonId, int numSummons, eCostType costType, const RosterData::Heroes& heroes,
                                 const RosterData::Cars& cars)
{
    const int all = int(heroes.size() + cars.size());
    const Value parameters = Value::NewObject(
        {{"summon_id", summonId}, {"num_summons", all}, {"bonus_draws", all - numSummons}, {"cost_type", EnumText(costType)}});
    const auto count = [&parameters](const std::string& prefix, const auto& items) {
        const auto add = [&](const auto& kinds, auto kindOf) {
            for (const auto kind : kinds)
                parameters.Set(prefix + engine::LowerCase(EnumText(kind)),
                               int(std::ranges::count_if(items, [&](const auto& item) { return kindOf(*item) == kind; })));
        };
        using enum eRarity;
        add(std::initializer_list<eRarity>{Common, Uncommon, Rare, Epic, Legendary}, [](const auto& item) { return item.GetRarity(); });
        add(Cell::ALL_COLOURS, [](const auto& item) { return item.GetElement(); });
    };
    count("heroes_", heroes);
    count("cars_", cars);
    Analytics::Log("summon", parameters);
}

void SummonScreen::ShowHeroInfo()
{
    RosterData::HeroPtr hero;
    RosterData::CarPtr car;
    m_carousel->GetCentreItem(hero, car);
    if (hero || car) HeroCardScreen::Open(hero, car);
}

const bool SummonScreen::g_described = engine::Describe<SummonScreen>("SummonScreen")
                                           .On<&SummonScreen::OnBuyOne>("OnBuyOne")
                                           .On<&SummonScreen::OnBuyTen>("OnBuyTen")
                                           .On<&SummonScreen::OnBuyThirty>("OnBuyThirty")
                                           .On<&SummonScreen::ShowHeroInfo>("ShowHeroInfo")
                                           .On<&SummonScreen::OnExitScreen>("OnExitScreen")
                                           .On<&SummonScreen::OnExitScreen>("OnBackButton")
                                           .On<&SummonScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                           .On<&SummonScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                           .Requires<ZT::Variables>();
