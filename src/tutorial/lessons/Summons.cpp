// Calls: the free one of each day, and the first golden one.
#include "gamedata/heroes/HeroParams.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "screens/crew/summons/SummonRevealScreen.h"
#include "screens/crew/summons/SummonSelectScreen.h"
#include "tutorial/TutorialManager.h"

using engine::Task;

// The same name serves twice: as the entry the list scrolls to and, with free_ before it, as the
// button to point at. For summon_daily that is free_summon_daily.
Task TutorialManager::MakeSummon(std::string summon)
{
    Highlight("HomeLayer", "summon_free");
    SummonSelectScreen::Instance()->ScrollFocus = summon;
    co_await Arrival("SummonSelectScreen");
    Highlight("SummonSelectLayer", "free_" + summon);
    co_await Arrival("SummonScreen");
    Highlight("SummonLayer", "collect");
    co_await ExitOf<SummonRevealScreen>();
}

Task TutorialManager::Summon()
{
    // Without a free call left, the player goes straight to the closing scene.
    if (PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::daily_summon) > 0) {
        co_await WaitForFrontend(Buttons{eButton::Summon}, "summon_intro", true);
        co_await MakeSummon("summon_daily");
    }
    co_await WaitForFrontend(Buttons{eButton::Summon}, "summon_outro", true);
}

Task TutorialManager::EpicSummon()
{
    // Whoever owns the hero already gets neither the token nor the lesson.
    if (PlayerData::GetRoster()->HasHeroOfDefId(HeroParams::Instance()->m_tutorialSummonEpicHero)) co_return;
    // Given before the player is led to the call, so that it is there when he arrives.
    PlayerData::GetResources()->_RewardResource(eResourceType::epic_hero_tokens, 1, true);
    co_await WaitForFrontend(Buttons{eButton::Summon}, "epic_summon_intro", true);
    co_await MakeSummon("summon_epic_hero");
}
