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

// Asks the player for his name, teaches him to level up a hero by giving up others, and at last
// shows him his goals. The levelling lesson picks its pupil before it shows anything: FindPupil
// looks for a hero in a team with a spare teacher, and IsSpare and HasRoomFor keep it from costing
// a needed hero or wasting experience. ChooseTeachers applies the same rules again to the list on
// the screen. Without a pupil or the cash for one teacher, only the closing words are left.
Task TutorialManager::PlayerName() { co_await WaitForFrontend(Buttons{}, "player_name_intro", false); }

Task TutorialManager::PlayerNameSub()
{
    const auto hasName = [] { return PlayerData::Instance()->HasSetPlayerName(); };
    // Whoever has a name already sees nothing of this, and neither substep is logged.
    if (hasName()) co_return;
    LogTutorialEvent("Ftue_Substep", "PlayerNameRequest");
    ZT::FEScreenManager::Instance()->PushScreen("InitialPlayerProfileScreen");
    co_await Arrival("InitialPlayerProfileScreen");
    // The name alone isn't enough: the screen is taken away only when nothing is loading and no
    // transition runs, so that the removal doesn't cut into one.
    co_await Until([=] {
        const auto screens = ZT::FEScreenManager::Instance();
        return hasName() && screens->GetScreenStack("loading")->empty() && !screens->IsTransitioning();
    });
    LogTutorialEvent("Ftue_Substep", "PlayerNameSet");
    ZT::FEScreenManager::Instance()->RemoveScreen("InitialPlayerProfileScreen");
}

// The roster answers with an empty id when no team has him.
static bool IsInTeam(const HeroPtr& hero) { return !PlayerData::GetRoster()->GetFirstTeamIdContainingHero(hero->m_id).empty(); }

// The wheel turns afterwards: whatever it gives, the pupil has to be able to learn it.
static bool HasRoomFor(const HeroPtr& pupil, const RosterData::Heroes& teachers)
{
    const LevelingParams& leveling = *LevelingParams::Instance();
    int most = 0; // percent
    for (const auto& segment : leveling.m_bonusXpChances) most = std::max(most, segment.m_percent);
    const int lesson = HeroLevelUpScreen::GetFeederXp(*pupil, teachers);
    // Reckons with the highest bonus, rounded down. If the teachers give 250 and the highest
    // segment is 50 percent, the pupil must still be below his highest level with 250 + 125 = 375
    // more.
    return !pupil->GetIsMaxLevelAtXp(pupil->m_xp + lesson + lesson * most / 100);
}

// Who only teaches, or drives in a team already under the same name. Nobody else is sent away for a lesson.
static bool IsSpare(const HeroPtr& hero)
{
    const auto replacesHim = [&](const HeroPtr& other) { return other->m_defId == hero->m_defId && IsInTeam(other); };
    // He must be able to teach in any case; whether he could be missed in a fight is asked only of
    // those who can fight.
    return HeroLevelUpScreen::CanTeach(*hero) &&
           (!hero->CanFight() || std::ranges::any_of(PlayerData::GetRoster()->GetHeroes(), replacesHim));
}

static bool IsOfSameColour(const HeroPtr& one, const HeroPtr& other) { return one->GetElement() == other->GetElement(); }

// Somebody in a team who has a teacher, best one of his colour. None when the player has sent them all to the sea already.
static HeroPtr FindPupil(const RosterData::Heroes& heroes)
{
    // The first round takes only teachers of the pupil's own colour, the second takes any. So a
    // pupil late in the list with a teacher of his colour comes before an earlier one who has only
    // others.
    for (const bool isAnyColour : {false, true})
        for (const HeroPtr& pupil : heroes) {
            const auto canTeachHim = [&](const HeroPtr& one) {
                // Tried with this one teacher alone; whether several fit together is for
                // ChooseTeachers to find out.
                return one != pupil && (isAnyColour || IsOfSameColour(one, pupil)) && IsSpare(one) && HasRoomFor(pupil, {one});
            };
            if (IsInTeam(pupil) && std::ranges::any_of(heroes, canTeachHim)) return pupil;
        }
    return nullptr;
}

// Lights one teacher after another until the cash is used up, the list ends or the pupil would
// have no more room. It may return early, and the caller then goes on with those chosen so far.
Task TutorialManager::ChooseTeachers(HeroPtr pupil, int count)
{
    const auto screen = HeroLevelUpScreen::Instance();
    const auto isFree = [=](int index) { return screen->GetHeroState(index) == HeroLevelUpScreen::eHeroState::AVAILABLE; };
    const auto& listed = screen->RosterHeroes;
    // Settled once, before anybody is chosen: if there is even one spare hero of the right colour,
    // the others are passed over throughout.
    const bool hasOwn = std::ranges::any_of(listed, [&](const HeroPtr& hero) { return IsSpare(hero) && IsOfSameColour(hero, pupil); });
    RosterData::Heroes chosen;
    for (int i = 0; int(chosen.size()) < count && i < int(listed.size()); ++i) {
        // The index does double duty: it is the place in the screen's list and also the name of
        // the target, hero_0 for the first. The two have to keep the same order.
        const HeroPtr& hero = listed[size_t(i)];
        if (!isFree(i) || !IsSpare(hero) || (hasOwn && !IsOfSameColour(hero, pupil))) continue; // others would teach somebody else better
        chosen.push_back(hero);
        // From the second on, all those chosen are counted together. The first who is too much
        // ends the choosing; nobody looks further down the list for a smaller one.
        if (chosen.size() > 1 && !HasRoomFor(pupil, chosen)) co_return;
        Highlight("HeroLevelUpLayer", fmt::format("hero_{}", i), chosen.size() == 1 ? "SelectHeroesToBurn" : "");
        co_await Until([=] { return !isFree(i); });
    }
}

Task TutorialManager::LevelUpHero()
{
    const Buttons open{eButton::City, eButton::Summon, eButton::Crew};
    const RosterData::Heroes heroes = PlayerData::GetRoster()->GetAllHeroes(RosterData::eSortOrder::NONE);
    // Levels count from 0, so anything above it in a team shows that the player has done this
    // before.
    const bool hasTaught = std::ranges::any_of(heroes, [](const HeroPtr& hero) { return IsInTeam(hero) && hero->GetLevel() > 0; });
    const HeroPtr pupil = hasTaught ? nullptr : FindPupil(heroes); // who knows it needs no lesson
    const int cost = pupil ? pupil->GetCashCostPerFeeder() : 0;
    // Whole teachers only: 1000 in cash at 300 each pays for 3. No pupil means a cost of 0, which
    // mustn't be divided by.
    const int teachers = cost > 0 ? PlayerData::GetResources()->GetResource(eResourceType::cash) / cost : 0;
    if (teachers > 0) {
        co_await WaitForFrontend(open, "level_hero_intro", true);
        Highlight("HomeLayer", "roster");
        co_await Arrival("RosterScreen");
        Highlight("RosterLayer", "hero_" + pupil->m_id);
        co_await Arrival("HeroCardScreen");
        Highlight("HeroCardLayer", "level_up");
        co_await Arrival("HeroLevelUpScreen");
        // The guard lives only in this block, so cancelling is possible again before the closing
        // words. It asks for the loaded screen, as that may be gone by then.
        const AtEnd canCancel([] {
            if (const auto screen = HeroLeveledUpScreen::Loaded()) screen->CanCancel = true;
        });
        HeroLeveledUpScreen::Instance()->CanCancel = false;
        co_await ChooseTeachers(pupil, teachers);
        // Lit even if fewer were chosen than the cash allows.
        Highlight("HeroLevelUpLayer", "level_up");
        co_await Arrival("HeroLeveledUpScreen");
        ClearOverlay();
        co_await ExitOf<HeroLeveledUpScreen>();
    }
    // Spoken on both ways, with a lesson or without.
    co_await WaitForFrontend(open, "level_hero_outro", true);
}

Task TutorialManager::Epilogue()
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon, eButton::Crew, eButton::Goal}, "tutorial_district_outro", true);
    co_await Arrival("HomeScreen");
    Highlight("HomeLayer", "goal", "PressGoalButton");
    co_await Arrival("AchievementsScreen");
    // The full set of buttons comes back only now that the goals are open; until then the four
    // named above are enough.
    HomeScreen::Instance()->SetAllButtonsEnabled();
}
