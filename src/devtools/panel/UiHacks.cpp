/*
 * Draws switches and rows of choices, and refreshes the screens concerned only in the pass in
 * which one changes. Switches for the battle's HUD and the home screen live in the shared
 * UiDebugConfig, the others in this component. A change is kept even when its screen isn't there;
 * most refreshes wait for the right state of the game, mission or home.
 */
#include "devtools/panel/UiHacks.h"
#include "app/GameManager.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "devtools/panel/DebugGui.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/debug/DebugPanel.h"
#include "foundation/debug/UiDebugConfig.h"
#include "gamedata/shop/OfferParams.h"
#include "mission/hud/Match3HUD.h"
#include "mission/screens/AutoplayScreen.h"
#include "player/clan/PlayerClanData.h"
#include "screens/base/HintArrowWidget.h"
#include "screens/home/HomeScreen.h"
#include "screens/shop/gifts/DailyRewardButtonWidget.h"
#include "screens/shop/offers/ContextualEventButton.h"
#include "screens/shop/offers/OfferButtonList.h"

using engine::World;

static constexpr const char* SECTION = "UI Hacks";

void UiHacks::Start() { DebugPanel::RegisterSection(SECTION, 10, {this, &UiHacks::OnRenderDisableUiGUI}); }
void UiHacks::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

// Both are false while there is no GameManager, so the section can be drawn before the game is set
// up.
static bool IsInMission() { return GameManager::Instance() && GameManager::Instance()->IsInMission(); }
static bool IsAtHome() { return GameManager::Instance() && GameManager::Instance()->IsInFrontend(); }

// Whether it was switched.
static bool Switch(bool& isOn, const char* text)
{
    const bool before = isOn;
    isOn = DebugGui::Toggle(isOn, text);
    return isOn != before;
}

// Finds one T in the current world and hands it to refresh; without one, nothing happens.
template <class T, class F> static void ForTheOneShown(F refresh)
{
    if (const auto found = World::Current().Find<T>()) refresh(*found);
}
static void RefreshHome()
{
    if (const auto home = HomeScreen::Loaded()) home->Refresh();
}
static void RefreshEvent()
{
    // Runs the button's own enabling again by hand, to make it choose its event anew.
    ForTheOneShown<ContextualEventButton>([](auto& button) { button.OnEnable(); });
}

size_t UiHacks::ChosenOption(const std::vector<std::string>& options, std::string_view value)
{
    // In {"None", "A", "B"} the value "B" gives 2, while an empty value isn't found and gives 0.
    const auto found = std::ranges::find(options, value);
    return found == options.end() ? 0 : size_t(found - options.begin());
}

static bool Choose(const char* title, const std::vector<std::string>& options, std::string& value)
{
    // The choice is kept as text and its index sought in each pass, so it survives a list that
    // changes its order.
    const size_t before = UiHacks::ChosenOption(options, value), now = DebugGui::Choose(title, options, before);
    // The first option stands for no choice and is stored as an empty string, whatever its text.
    // Each list must therefore begin with such an entry.
    if (now != before) value = now == 0 ? "" : options[now];
    return now != before;
}

void UiHacks::OnRenderDisableUiGUI()
{
    DrawBattleSwitches();
    DrawHomeSwitches();
}

void UiHacks::DrawBattleSwitches()
{
    UiDebugConfig& config = UiDebugConfig::Instance();
    const bool isTopChanged = Switch(config.DisableTopButtons, "HUD: Disable top buttons");
    bool isHudChanged = isTopChanged;
    // |= and not ||, which would stop at the first change and leave the remaining switches undrawn
    // in that pass.
    isHudChanged |= Switch(config.DisableGrid, "HUD: Disable grid");
    isHudChanged |= Switch(config.DisableHudPortraits, "HUD: Disable crew portraits");
    isHudChanged |= Switch(config.DisableFloatingUi, "HUD: Disable floating ui");
    if (const auto hud = Match3HUD::Loaded(); hud && isHudChanged && IsInMission()) hud->UpdateUiEnabled();
    // Of the four HUD switches, the autoplay screen is told of the top buttons alone, hence the
    // separate flag.
    if (const auto autoplay = AutoplayScreen::Loaded(); autoplay && isTopChanged) autoplay->UpdateUiEnabled();
    // Switch stands first in the condition, because it also draws: behind IsInMission it would
    // vanish outside missions. The home switches keep the same order.
    if (Switch(config.DisableEnemyPlinths, "HUD: Disable enemy plinths") && IsInMission() && M3Game::Instance())
        for (const auto& enemy : M3Game::Instance()->GetEnemies()) enemy->UpdatePlinthVisibility();
    // The answer is dropped, as there is nothing to refresh; the reference has already stored the
    // new state.
    Switch(DisableWaves, "Waves Popup: Disable popup");
}

void UiHacks::DrawHomeSwitches()
{
    const bool isAtHome = IsAtHome();
    if (Switch(UiDebugConfig::Instance().DisableHomeScreen, "Home: Disable UI") && isAtHome)
        if (const auto home = HomeScreen::Loaded()) home->UpdateUiEnabled();
    if (Switch(ForceMaxOffers, "Home: Force Max Offers") && isAtHome)
        ForTheOneShown<OfferButtonList>([](auto& list) { list.OnTransitionInStarted(); });
    if (Switch(FakeClanHelp, "Home: Fake Clan Help") && isAtHome) PlayerData::GetClanData()->_UpdateClanHelp();
    if (Switch(ForceDailyReward, "Home: Force Daily Reward") && isAtHome) {
        ForTheOneShown<DailyRewardButtonWidget>([](auto& button) { button.Refresh(); });
        // The contextual event's button is refreshed along with the daily reward's, though its own
        // choice hasn't changed.
        RefreshEvent();
    }
    if (Switch(ForceChatUnlocked, "Home: Force Chat Unlocked") && isAtHome) RefreshHome();
    if (Switch(ForceRaidsUnlocked, "Home: Force Raids Unlocked") && isAtHome) RefreshHome();
    if (Switch(ForceUpdateButton, "Home: Force Update Button") && isAtHome) RefreshHome();

    // Built anew in each pass, since the definitions may arrive later; until then "None" stands
    // alone. It must stay first, for Choose turns index 0 into an empty value.
    std::vector<std::string> events{"None"};
    if (const auto offers = OfferParams::Instance())
        for (const auto& event : offers->m_contextualEventDefinitions) events.push_back(event->m_defId);
    if (Choose("Home: Contextual Event", events, ForceContextualEvent) && isAtHome) RefreshEvent();
    // "(default)" is stored as empty and so overrides nothing, whereas "OFF" is a value of its
    // own, stored as that text.
    static const std::vector<std::string> HINTS{"(default)", "OFF", "SUMMON", "GOAL", "CITY", "RAID_CHEST", "ENEMY_CHEST", "LEVELUP_HERO"};
    if (Choose("Home: Override Hint Arrow", HINTS, ForceHintState) && isAtHome)
        ForTheOneShown<HintArrowWidget>([](auto& arrow) { arrow.Refresh(); });
}

const bool UiHacks::g_described = engine::Describe<UiHacks>("UiHacks");
