// Who the player is, how his heroes learn, and where he looks when he doesn't know what to do.
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "screens/crew/heroes/HeroLeveledUpScreen.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/screens/FEScreenManager.h"

using engine::Task, engine::Until;
using HeroPtr = RosterData::HeroPtr;

Task TutorialManager::PlayerName() { co_await WaitForFrontend(Buttons{}, "player_name_intro", false); }

Task TutorialManager::PlayerNameSub()
{
    const auto hasName = [] { return PlayerData::Instance()->HasSetPlayerName(); };
    if (hasName()) co_return;
    LogTutorialEvent("Ftue_Substep", "PlayerNameRequest");
    ZT::FEScreenManager::Instance()->PushScreen("InitialPlayerProfileScreen");
    co_await Arrival("InitialPlayerProfileScreen");
    co_await Until([=] {
        const auto screens = ZT::FEScreenManager::Instance();
        return hasName() && screens->GetScreenStack("loading")->empty() && !screens->IsTransitioning();
    });
    LogTutorialEvent("Ftue_Substep", "PlayerNameSet");
    ZT::FEScreenManager::Instance()->RemoveScreen("InitialPlayerProfileScreen");
}

static bool IsInTeam(const HeroPtr& hero) { return !PlayerData::GetRoster()->GetFirstTeamIdContainingHero(hero->m_id).empty(); }

// Of somebody in a team, whom one of his colour could teach: best one who does nothing else
static HeroPtr FindPupil(const RosterData::Heroes& heroes)
{
    for (const bool mayDrive : {false, true})
        for (const HeroPtr& pupil : heroes) {
            const auto isTeacher = [&](const HeroPtr& one) {
                return !IsInTeam(one) && one->GetElement() == pupil->GetElement() && (mayDrive || !one->CanFight());
            };
            if (IsInTeam(pupil) && std::ranges::any_of(heroes, isTeacher)) return pupil;
        }
    return heroes.front();
}

// The wheel turns afterwards: whatever it gives, the pupil has to be able to learn it.
static bool HasRoomFor(const HeroPtr& pupil, const RosterData::Heroes& teachers)
{
    const LevelingParams& leveling = *LevelingParams::Instance();
    int most = 0; // percent
    for (const auto& segment : leveling.m_bonusXpChances) most = std::max(most, segment.m_percent);
    const int lesson = HeroLevelUpScreen::GetFeederXp(*pupil, teachers);
    return !pupil->GetIsMaxLevelAtXp(pupil->m_xp + lesson + lesson * most / 100);
}

Task TutorialManager::ChooseTeachers(HeroPtr pupil, int count)
{
    const auto screen = HeroLevelUpScreen::Instance();
    const auto isFree = [=](int index) { return screen->GetHeroState(index) == HeroLevelUpScreen::eHeroState::AVAILABLE; };
    const auto& listed = screen->RosterHeroes;
    // Nobody who could drive is sent away while there are others, and nobody who would teach somebody else better.
    const auto teaches = [](const HeroPtr& hero) { return !hero->CanFight(); };
    const auto teachesHim = [&](const HeroPtr& hero) { return teaches(hero) && hero->GetElement() == pupil->GetElement(); };
    const bool hasTeachers = std::ranges::any_of(listed, teaches), hasOwn = std::ranges::any_of(listed, teachesHim);
    RosterData::Heroes chosen;
    for (int i = 0; int(chosen.size()) < count && i < int(listed.size()); ++i) {
        const HeroPtr& hero = listed[size_t(i)];
        if (!isFree(i) || (hasOwn ? !teachesHim(hero) : hasTeachers && !teaches(hero))) continue;
        chosen.push_back(listed[size_t(i)]);
        if (chosen.size() > 1 && !HasRoomFor(pupil, chosen)) co_return;
        Highlight("HeroLevelUpLayer", fmt::format("hero_{}", i), chosen.size() == 1 ? "SelectHeroesToBurn" : "");
        co_await Until([=] { return !isFree(i); });
    }
}

Task TutorialManager::LevelUpHero()
{
    const Buttons open{eButton::City, eButton::Summon, eButton::Crew};
    const HeroPtr pupil = FindPupil(PlayerData::GetRoster()->GetAllHeroes(RosterData::eSortOrder::NONE));
    const int cost = pupil->GetCashCostPerFeeder();
    const int teachers = cost > 0 ? PlayerData::GetResources()->GetResource(eResourceType::cash) / cost : 0;
    if (teachers > 0) {
        co_await WaitForFrontend(open, "level_hero_intro", true);
        Highlight("HomeLayer", "roster");
        co_await Arrival("RosterScreen");
        Highlight("RosterLayer", "hero_" + pupil->m_id);
        co_await Arrival("HeroCardScreen");
        Highlight("HeroCardLayer", "level_up");
        co_await Arrival("HeroLevelUpScreen");
        const AtEnd canCancel([] {
            if (const auto screen = HeroLeveledUpScreen::Loaded()) screen->CanCancel = true;
        });
        HeroLeveledUpScreen::Instance()->CanCancel = false;
        co_await ChooseTeachers(pupil, teachers);
        Highlight("HeroLevelUpLayer", "level_up");
        co_await Arrival("HeroLeveledUpScreen");
        ClearOverlay();
        co_await ExitOf<HeroLeveledUpScreen>();
    }
    co_await WaitForFrontend(open, "level_hero_outro", true);
}

Task TutorialManager::Epilogue()
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon, eButton::Crew, eButton::Goal}, "tutorial_district_outro", true);
    co_await Arrival("HomeScreen");
    Highlight("HomeLayer", "goal", "PressGoalButton");
    co_await Arrival("AchievementsScreen");
    HomeScreen::Instance()->SetAllButtonsEnabled();
}
