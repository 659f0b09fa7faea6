#include "screens/crew/summons/SummonRevealScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "requests/RosterRequests.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

void SummonRevealScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_fsm = GetBelow<engine::Graph>(true);
}

void SummonRevealScreen::SetLogic(std::shared_ptr<SummonHeroLogic> logic)
{
    Stop(m_waiting); // for what was summoned before
    m_items.clear();
    m_hotmHeroes.clear();
    m_logic = std::move(logic);
    m_dd->SetVariable("can_skip", false);
    constexpr int LINES = 5; // while it rings
    m_dd->SetVariable("line", engine::World::Current().GetRandom().Range(0, LINES));
}

void SummonRevealScreen::OnTransitionInFinished() { m_fsm->SendEvent("ON_START_FLOW"); }

void SummonRevealScreen::WaitForTransaction()
{
    if (m_logic) StartTask(m_waiting, WaitForHeroes());
}

// What fails begins the whole session anew, so there is nothing to go on with then.
engine::Task SummonRevealScreen::WaitForHeroes()
{
    co_await engine::Until([logic = m_logic] { return logic->HasSucceded(); });
    for (const auto& hero : m_logic->GetNewHeroes()) m_items.push_back({.m_hero = hero, .m_car = {}});
    for (const auto& car : m_logic->GetNewCars()) m_items.push_back({.m_hero = {}, .m_car = car});
    const Value all = Value::NewList();
    for (const Item& item : m_items) {
        const Value entry = Describe(item);
        entry.Set("rarity", engine::EnumText(item.m_hero ? item.m_hero->GetRarity() : item.m_car->GetRarity()));
        entry.Set("place", int(all.Size()));
        all.Add(entry);
    }
    m_dd->SetVariable("heroes", all);
    m_dd->SetVariable("num_heroes", int(m_items.size()));
    m_dd->SetVariable("is_multiple_heroes", m_items.size() > 1);
    m_dd->SetVariable("can_skip", true);

    m_shownHeroOfTheMonth = false;
    m_hotmHeroes.clear();
    for (size_t i = m_items.size(); i-- > 0;)
        if (const auto hero = m_items[i].m_hero; hero && m_logic->IsHeroOfTheMonth(hero->m_id)) {
            m_hotmHeroes.push_back(hero);
            m_items.erase(m_items.begin() + ptrdiff_t(i));
        }
    ShowNextHero("ON_NEXT_HERO");
}

Value SummonRevealScreen::Describe(const Item& item) const
{
    const auto describe = [](const std::string& id, const auto& owned) {
        return Value::NewObject({{"id", id},
                                 {"name", owned.GetName()},
                                 {"stars", int(owned.GetRarity()) + 1},
                                 {"color", owned.GetElement()},
                                 {"rarity", owned.GetRarity()}});
    };
    if (const auto& hero = item.m_hero) {
        const Value shown = describe(hero->m_defId, *hero);
        shown.Set("is_hero", true);
        const auto isSame = [&](const RosterData::HeroPtr& other) { return other->m_defId == hero->m_defId; };
        shown.Set("is_second", std::ranges::count_if(PlayerData::GetRoster()->GetHeroes(), isSame) > 1);
        shown.Set("hero_id", hero->m_defId);
        shown.Set("ride", "Cab"); // goes again: cars are summoned for themselves
        shown.Set("is_hotm", m_logic->IsHeroOfTheMonth(hero->m_id));
        return shown;
    }
    const Value shown = describe(item.m_car->m_defId, *item.m_car);
    shown.Set("is_hero", false);
    shown.Set("is_hotm", false);
    if (const auto& definition = item.m_car->GetDefinition()) {
        shown.Set("car_id", definition->m_vehicleTemplate);
        shown.Set("ride", definition->m_vehicleTemplate);
        shown.Set("car_class", definition->m_category);
        shown.Set("manufacturer", definition->m_manufacturer);
    }
    return shown;
}

void SummonRevealScreen::ShowNextHero(std::string_view eventName)
{
    if (m_items.empty() && m_hotmHeroes.empty()) return OnClaim(); // nobody came
    const Item next =
        m_items.empty() ? Item{.m_hero = ZT::ListExtensions::PopFront(m_hotmHeroes), .m_car = {}} : ZT::ListExtensions::PopFront(m_items);
    const Value shown = Describe(next);
    for (const auto [key, value] : shown.Entries()) m_dd->SetVariable(key, value);
    m_dd->SetVariable("num_shown", m_dd->GetInt("num_heroes") - int(m_items.size() + m_hotmHeroes.size()));
    m_fsm->SendEvent(eventName);
}

void SummonRevealScreen::HeroFinished()
{
    if (!m_items.empty()) return ShowNextHero("ON_NEXT_HERO");
    if (m_hotmHeroes.empty()) return m_fsm->SendEvent("ON_SHOW_CLAIM");
    const bool isFirst = !m_shownHeroOfTheMonth;
    m_shownHeroOfTheMonth = true;
    ShowNextHero(isFirst ? "ON_HOTM" : "ON_NEXT_HERO");
}

void SummonRevealScreen::OnSkip()
{
    if (m_logic && m_logic->HasSucceded()) m_fsm->FindVariable("skip")->Set(true);
}

void SummonRevealScreen::OnClaim()
{
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    ZT::SendFlowEvent("ON_CLAIM");
}

void SummonRevealScreen::OnBackButton()
{
    const std::string moment = m_dd->GetString("moment");
    moment == "CLAIM" || moment == "ALL" ? OnClaim() : OnSkip();
}

const bool SummonRevealScreen::g_described = engine::Describe<SummonRevealScreen>("SummonRevealScreen")
                                                 .On<&SummonRevealScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                                 .On<&SummonRevealScreen::WaitForTransaction>("WaitForTransaction")
                                                 .On<&SummonRevealScreen::HeroFinished>("HeroFinished")
                                                 .On<&SummonRevealScreen::OnSkip>("OnSkip")
                                                 .On<&SummonRevealScreen::OnClaim>("OnClaim")
                                                 .On<&SummonRevealScreen::OnBackButton>("OnBackButton")
                                                 .Requires<ZT::Variables>();
